#include "graphics/OxGiDriver.h"

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "graphics/OxGiDrawableEvent.h"
#include "runtime/UnloadingModule.h"

OxGiDrawableEvent* OxGiDrawableEvent::instance() {
    // Never deleted: if the host ends while modules are still loaded, they unregister their listeners later.
    static OxGiDrawableEvent* const event = new OxGiDrawableEvent;
    return event;
}

static const OnModuleUnload forget([](const UnloadingModule& module) {
    OxGiDrawableEvent::instance()->reactors.removeAllOf(module);
});

// A nested drawable may be deleted before its owner is drawn for the viewports. So if it needs a viewport, draw it for
// all viewports now.
OxGiDriver::OxGiDriver(OxDbDatabase* database) {
    world.database = database;
    world.drawForMissingViewport = [this](OxGiDrawable& drawable) {
        drawInViewports(drawable, world.getModelToWorldTransform(), world.traits);
    };
}

OxGiRecorder& OxGiDriver::viewport(std::int16_t number, OxDbObjectId objectId) {
    const auto [found, isNew] = viewports.try_emplace(number);
    OxGiRecorder& sink = found->second;
    if (isNew) {
        sink.database = world.database;
        sink.view.number = number;
        sink.view.objectId = objectId;
    }
    return sink;
}

void OxGiDriver::drawInViewports(OxGiDrawable& drawable, const OxGeMatrix3d& transform, const OxGiTraits& traits) {
    for (auto& [number, sink] : viewports) {
        sink.traits = traits;
        sink.pushModelTransform(transform);
        sink.drawForViewport(drawable);
        sink.popModelTransform();
    }
}

void OxGiDriver::regen(OxGiDrawable& drawable, std::uint32_t flags) {
    ReactorList<OxGiDrawableReactor>& reactors = OxGiDrawableEvent::instance()->reactors;
    struct Regeneration {
        Regeneration(ReactorList<OxGiDrawableReactor>& reactors, OxGiDrawable& drawable, std::uint32_t flags)
            : reactors(reactors), drawable(drawable), flags(flags) {
            reactors.notify([&](OxGiDrawableReactor& r) { r.beginRegen(&drawable, flags); });
        }
        ~Regeneration() {
            reactors.notify([&](OxGiDrawableReactor& r) { r.endRegen(&drawable, flags); });
        }
        ReactorList<OxGiDrawableReactor>& reactors;
        OxGiDrawable& drawable;
        const std::uint32_t flags;
    } const regeneration(reactors, drawable, flags);
    world.traits = {};
    world.worldDraw();
    if (!world.drawForAllViewports(drawable)) drawInViewports(drawable, {}, {});
}

void OxGiDriver::regen(OxDbObjectId blockId) {
    const SmartObject<OxDbBlockTableRecord> block(blockId);
    if (!block) return;
    for (const OxDbObjectId id : block->entities()) regen(*ObjectStore::objectOf(id));
}

void OxGiDriver::regen() {
    if (world.database) regen(world.database->modelSpaceId());
}
