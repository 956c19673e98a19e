/*
 * Implements the base entity: its link to the implementation, its drawing, and the warnings and
 * graphics items that it owns. Drawing goes from `subViewportDraw` through the display
 * representations, which by default call back `drawTo`, and ends with the warnings.
 */
#include "framework/KivDbEntity.h"

#include "framework/KivClassRecord.h"
#include "framework/KivDbDispRep.h"
#include "framework/KivDbEntityProxy.h"
#include "framework/KivDbEntityWarningData.h"
#include "framework/KivImpEnt.h"
#include "framework/KivObjectLists.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(KivDbEntity)
OXRX_DEFINE_MEMBERS(KivDbEntityProxy)
OXRX_DEFINE_MEMBERS(KivImpEnt)
OXRX_DEFINE_MEMBERS(KivDbEntityWarningData)

static const HostClasses classes{
    {u"KivDbEntity", u"OxDbCurve", oxrxCreate<KivDbEntity>},
    {u"KivDbEntityProxy", u"KivDbEntity", oxrxCreate<KivDbEntityProxy>},
    {u"KivImpEnt", u"KivImpObj"},
    {u"KivDbEntityWarningData", u"OxRxObject"},
};

KivDbEntity::KivDbEntity(bool noImplementation) {
    if (!noImplementation) attach(new KivImpEnt);
}

// Defined here because deleting the warnings needs their complete type, which the header only
// declares.
KivDbEntity::~KivDbEntity() = default;

KivImpEnt* KivDbEntity::entityImplementation() const {
    return dynamic_cast<KivImpEnt*>(impForRead());
}

void KivDbEntity::subViewportDraw(OxGiViewportDraw* draw) {
    KivStreamOxGi stream(draw, this);
    kivDrawEntity(*this, stream);
    // A warning that was added in a drawing is skipped if the stream has none.
    for (const auto& warning : warnings_) warning->drawWarning(&stream, warning->database != nullptr);
}

KivGraphicsItem* KivDbEntity::graphicsItemAt(int index) const {
    return index >= 0 && index < graphicsItemCount() ? graphicsItems_[index].get() : nullptr;
}

// Later items move down by one: after item 0 is removed, the former item 1 has index 0. To remove
// several by index, start with the highest.
void KivDbEntity::removeGraphicsItemAt(int index) {
    if (graphicsItemAt(index)) graphicsItems_.erase(graphicsItems_.begin() + index);
}

CString KivDbEntity::classNameText(const OxRxClass* oxClass) const {
    return kivClassText(oxClass);
}

OxGeMatrix3d KivDbEntity::explodeTransform() const {
    const KivImpEnt* implementation = entityImplementation();
    return implementation ? implementation->transform() : OxGeMatrix3d();
}

Quarn::ErrorStatus KivDbEntity::addWarning(KivDbEntityWarningData* warning) {
    if (!warning) return Quarn::eNullObjectPointer;
    if (isErased()) return Quarn::eWasErased;
    // Records the drawing at this moment. Adding the entity to a drawing later doesn't update it
    // here.
    warning->database = database();
    warnings_.emplace_back(warning);
    return Quarn::eOk;
}

int kivRepairEntities(const OxDbDatabase& drawing) {
    int repaired = 0;
    for (const OxDbObjectId id : kivObjectsOfClass(&drawing, KivDbEntity::desc())) {
        const OpenedObject<KivDbEntity> entity(id);
        // Skips entities that can't be opened or whose implementation isn't a `KivImpEnt`.
        // `repair` adds to the count.
        if (KivImpEnt* const implementation = entity ? entity->entityImplementation() : nullptr)
            implementation->repair(repaired, true);
    }
    return repaired;
}
