#pragma once

#include "graphics/OxGiDrawableEvent.h"

// Notifies the protocol extension of a drawable (VyreBaseProtocols) when the host begins and ends to regenerate it.
class VyreDrawableReactor final : public OxGiDrawableReactor {
public:
    VyreDrawableReactor();
    ~VyreDrawableReactor() override;
    VyreDrawableReactor(const VyreDrawableReactor&) = delete;
    VyreDrawableReactor& operator=(const VyreDrawableReactor&) = delete;

    void beginRegen(OxGiDrawable* drawable, std::uint32_t flags) override;
    void endRegen(OxGiDrawable* drawable, std::uint32_t flags) override;
};
