#pragma once

#include "graphics/OxGiDrawableEvent.h"

// Tells the protocol extension of each drawable (VyreBaseProtocols) when the host begins and ends to draw it anew.
class VyreDrawableReactor final : public OxGiDrawableReactor {
public:
    VyreDrawableReactor();
    ~VyreDrawableReactor() override;
    VyreDrawableReactor(const VyreDrawableReactor&) = delete;
    VyreDrawableReactor& operator=(const VyreDrawableReactor&) = delete;

    void beginRegen(OxGiDrawable* drawable, std::uint32_t flags) override;
    void endRegen(OxGiDrawable* drawable, std::uint32_t flags) override;
};
