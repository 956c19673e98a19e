/*
 * Answers questions about an object that arrives as a plain OxRxObject, by passing them on to the
 * entity behind it. The object comes in as an argument and the class declares no data, so nothing
 * is remembered between two calls. The questions about class nodes are different: they get a class
 * instead of an entity, and two of them are answered right here. A second extension adds no
 * members, because being attached to a class is its whole message.
 */
#pragma once

#include "database/OxDbAnnotativeObjectPE.h"
#include "settings/base/VyreBaseProtocols.h"

// Lets generic code ask any entity of the product a question without knowing its class (VyreBaseProtocols.h). Each
// function calls a virtual function of the entity.
class VyreBaseProtocolsVyreDbEntity : public VyreBaseProtocolsOxRxObject {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsVyreDbEntity);

    IVyreAttributeBin* getAttributeBin(OxRxObject* entity) override;
    VyreITreeoidObject* getTreeoidObject(OxRxObject* entity) override;
    OxDbObjectId getClassNodeId(OxDbDatabase* drawing, const OxRxClass* oxClass) override;
    Status gripQuery(OxRxObject* entity, void* argument, std::uint32_t value) override;
    void* reserved12(OxRxObject* entity) override;
    void* reserved13(OxRxObject* entity) override;
    Status reserved14(OxRxObject* entity) override;
    Status reserved15(OxRxObject* entity) override;
    bool queryCapability(OxRxObject* entity, void* argument, bool& capable) override;
    Status reserved17(OxRxObject* entity) override;
    void getTableKeyFromSubentPath(OxRxObject* entity, const OxDbFullSubentPath& part, Key& key) override;
    OxDbObjectId getPaletteObjectId(OxRxObject* entity) override;
    void getPropertyAttrIds(OxRxObject* entity, KivULongList& ids, const Key& key) override;
    bool isPropertyReadOnly(OxRxObject* entity, std::uint32_t id, const Key& key) override;
    // VyreDbEntity asks this under a misleading name: its `isAttributeReadOnly` returns whether
    // the attribute has no value.
    bool isPropertyUnspecified(OxRxObject* entity, std::uint32_t id, const Key& key) override;
    bool setPropertyUnspecified(OxRxObject* entity, std::uint32_t id, const Key& key) override;
    bool isUnspecifiedAllowed(OxRxObject* entity, std::uint32_t id, const Key& key) override;
    CString getUnspecifiedText(OxRxObject* entity, std::uint32_t id, const Key& key) override;
    bool isPropertyEnabled(OxRxObject* entity, std::uint32_t id, const Key& key) override;
    bool reserved51(OxRxObject* entity) override;
    // In VyreDbEntity, false means that the class has no weight of its own, so the one from the
    // attribute's type info applies.
    bool getPropertyWeight(OxRxObject* entity, std::uint32_t id, std::uint32_t& weight) override;
    bool getPropertyCategory(OxRxObject* entity, std::uint32_t id, std::uint32_t& category) override;
    // VyreDbEntity appends one key for each id, so the two lists must stay equally long.
    void collectAttributeValues(OxRxObject* entity, KivULongList& ids, std::vector<Key>& keys) override;
    OxDbObjectId getDisplayContextId(OxRxObject* entity) override;
    // Returning the class itself gives a derived class its own node instead of the node of its
    // base class.
    OxRxClass* getClassNodeClass(OxRxClass* oxClass) override { return oxClass; }
    bool wantsClassNode() override { return true; }
    void recordUndoClass(OxRxObject* entity) override;
    void beforeClassNodeSave(OxRxObject* entity, IVyreAttributeBin& node, std::int16_t version) override;
    void upgradeClassNode(OxRxObject* entity, IVyreAttributeBin& node, std::int16_t version) override;
    // In VyreDbEntity, this also changes `other`, which is put on the layer of `entity`.
    Status copyProjectDataFrom(OxRxObject* entity, OxRxObject* other) override;
    Status reserved72(OxRxObject* entity) override;
    Status fillObjectIdNotification(OxRxObject* entity, KivDbObjectIdNotificationData& record) override;
    Status reserved74(OxRxObject* entity) override;
    void beginRegen(OxRxObject* entity, bool standard) override;
    void endRegen(OxRxObject* entity, bool standard) override;
};

// Marks entities that keep their size on paper when the drawing's scale changes. Modules attach this protocol extension
// to the classes of such entities.
class OxDbAnnotativeObjectPEVyreDbEntity : public OxDbAnnotativeObjectPE {
    VYRE_DECLARE_CLASS(OxDbAnnotativeObjectPEVyreDbEntity);
};
