#include "dbobject/VyreBaseProtocolsVyreDbEntity.h"

#include "Utils/ModuleText.h"
#include "dbobject/VyreDbEntity.h"
#include "dbobject/base/VyreProtocolExtensionManager.h"
#include "settings/base/DrawingSettings.h"

VYRE_DEFINE_CLASS(VyreBaseProtocolsVyreDbEntity, VyreBaseProtocolsOxRxObject)
VYRE_DEFINE_CLASS(OxDbAnnotativeObjectPEVyreDbEntity, OxDbAnnotativeObjectPE)

static VyreProtocolExtensionManagerT<VyreBaseProtocols, VyreBaseProtocolsVyreDbEntity, VyreDbEntity> ofEntities(
    vyreResourceModule);

using EntityProtocols = VyreBaseProtocolsVyreDbEntity;
using Status = Quarn::ErrorStatus;

static VyreDbEntity* entityOf(OxRxObject* object) {
    return static_cast<VyreDbEntity*>(object);
}

IVyreAttributeBin* EntityProtocols::getAttributeBin(OxRxObject* entity) {
    return entityOf(entity);
}
VyreITreeoidObject* EntityProtocols::getTreeoidObject(OxRxObject* entity) {
    return entityOf(entity);
}
OxDbObjectId EntityProtocols::getClassNodeId(OxDbDatabase* drawing, const OxRxClass* oxClass) {
    return findClassNode(drawing, oxClass);
}
OxDbObjectId EntityProtocols::getPaletteObjectId(OxRxObject* entity) {
    return entity ? entityOf(entity)->objectId() : OxDbObjectId();
}
bool EntityProtocols::queryCapability(OxRxObject* entity, void* argument, bool& capable) {
    capable = true;
    return !entity || entityOf(entity)->queryCapability(argument, capable);
}
Status EntityProtocols::copyProjectDataFrom(OxRxObject* entity, OxRxObject* other) {
    if (!entity) return Quarn::eNullEntityPointer;
    VyreDbEntity* const source = VyreDbEntity::cast(other);
    return source ? entityOf(entity)->copyProjectDataFrom(source) : Quarn::eWrongObjectType;
}

// Each of the remaining functions only calls a function of the entity: the argument `question`. If the entity is null,
// the function returns `none`.
#define VYRE_FORWARD(Result, operation, parameters, question, none) \
    Result EntityProtocols::operation parameters {                  \
        return entity ? entityOf(entity)->question : none;          \
    }
// clang-format off
VYRE_FORWARD(Status, gripQuery, (OxRxObject* entity, void* argument, std::uint32_t value),
             impGripQuery(argument, value, 1), Quarn::eInvalidInput)
VYRE_FORWARD(void*, reserved12, (OxRxObject* entity), reserved48(), nullptr)
VYRE_FORWARD(void*, reserved13, (OxRxObject* entity), reserved51(), nullptr)
VYRE_FORWARD(Status, reserved14, (OxRxObject* entity), reserved25(), Quarn::eNullEntityPointer)
VYRE_FORWARD(Status, reserved15, (OxRxObject* entity), reserved26(), Quarn::eNullEntityPointer)
VYRE_FORWARD(Status, reserved17, (OxRxObject* entity), reserved28(), Quarn::eNullEntityPointer)
VYRE_FORWARD(void, getTableKeyFromSubentPath, (OxRxObject* entity, const OxDbFullSubentPath& part, Key& key),
             getDefaultAttributeKey(part, key), void())
VYRE_FORWARD(void, getPropertyAttrIds, (OxRxObject* entity, KivULongList& ids, const Key& key),
             getAttributeIds(ids, key), void())
VYRE_FORWARD(bool, isPropertyReadOnly, (OxRxObject* entity, std::uint32_t id, const Key& key),
             isLocked(id, key), false)
VYRE_FORWARD(bool, isPropertyUnspecified, (OxRxObject* entity, std::uint32_t id, const Key& key),
             isAttributeReadOnly(id, key), false)
VYRE_FORWARD(bool, setPropertyUnspecified, (OxRxObject* entity, std::uint32_t id, const Key& key),
             removeAttribute(id, key), false)
VYRE_FORWARD(bool, isUnspecifiedAllowed, (OxRxObject* entity, std::uint32_t id, const Key& key),
             isAttributeValueSet(id, key), false)
VYRE_FORWARD(CString, getUnspecifiedText, (OxRxObject* entity, std::uint32_t id, const Key& key),
             getAttributeValueText(id, key), CString())
VYRE_FORWARD(bool, isPropertyEnabled, (OxRxObject* entity, std::uint32_t id, const Key& key),
             hasAttribute(id, key), false)
VYRE_FORWARD(bool, reserved51, (OxRxObject* entity), reserved40(), false)
VYRE_FORWARD(bool, getPropertyWeight, (OxRxObject* entity, std::uint32_t id, std::uint32_t& weight),
             getAttributeResourceId(id, weight), false)
VYRE_FORWARD(bool, getPropertyCategory, (OxRxObject* entity, std::uint32_t id, std::uint32_t& category),
             getAttributeResourceId2(id, category), false)
VYRE_FORWARD(void, collectAttributeValues, (OxRxObject* entity, KivULongList& ids, std::vector<Key>& keys),
             collectAttributeValues(ids, keys), void())
VYRE_FORWARD(OxDbObjectId, getDisplayContextId, (OxRxObject* entity), getDrawingSettings(), OxDbObjectId())
VYRE_FORWARD(void, recordUndoClass, (OxRxObject* entity), recordUndoClass(), void())
VYRE_FORWARD(void, beforeClassNodeSave, (OxRxObject* entity, IVyreAttributeBin& node, std::int16_t version),
             beforeClassNodeSave(node, version), void())
VYRE_FORWARD(void, upgradeClassNode, (OxRxObject* entity, IVyreAttributeBin& node, std::int16_t version),
             initGeneralAttributeDisplayNames(node, version), void())
VYRE_FORWARD(Status, reserved72, (OxRxObject* entity), reserved21(), Quarn::eNullEntityPointer)
VYRE_FORWARD(Status, fillObjectIdNotification, (OxRxObject* entity, KivDbObjectIdNotificationData& record),
             fillObjectIdNotification(record), Quarn::eNullEntityPointer)
VYRE_FORWARD(Status, reserved74, (OxRxObject* entity), reserved22(), Quarn::eNullEntityPointer)
VYRE_FORWARD(void, beginRegen, (OxRxObject* entity, bool standard), beginRegen(standard), void())
VYRE_FORWARD(void, endRegen, (OxRxObject* entity, bool standard), endRegen(standard), void())
// clang-format on
