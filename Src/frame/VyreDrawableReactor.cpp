#include "frame/VyreDrawableReactor.h"

#include "settings/base/VyreBaseProtocols.h"

VyreDrawableReactor::VyreDrawableReactor() {
    OxGiDrawableEvent::instance()->addReactor(this);
}

VyreDrawableReactor::~VyreDrawableReactor() {
    OxGiDrawableEvent::instance()->removeReactor(this);
}

void VyreDrawableReactor::beginRegen(OxGiDrawable* drawable, std::uint32_t flags) {
    if (auto* const protocols = VyreBaseProtocols::of(drawable)) protocols->beginRegen(drawable, flags == 0);
}

void VyreDrawableReactor::endRegen(OxGiDrawable* drawable, std::uint32_t flags) {
    if (auto* const protocols = VyreBaseProtocols::of(drawable)) protocols->endRegen(drawable, flags == 0);
}
