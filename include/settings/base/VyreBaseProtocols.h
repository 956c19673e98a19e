#pragma once

#include "atoms/VyreAtom.h"
#include "atoms/VyreAttributeTableKey.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbFullSubentPath.h"
#include "frame/base/ClassRegistration.h"
#include "geometry/OxGeMatrix3d.h"

class IVyreAttributeBin;
class KivDbObjectIdNotificationData;
class KivULongList;
class VyreAttrDynamicProperty;
class VyreITreeoidObject;

// What generic code asks of an object, whatever its class: its attributes, its name, how the property palette shows it.
//
// This is a protocol extension. The host finds the one that is attached to the object's class or to the nearest parent;
// one is attached to the root, so every object answers. Product entities answer by their own virtual operations
// (VyreDbEntity), which is mostly the easier way to change an answer. The object always comes as the first argument.
//
//     if (IVyreAttributeBin* attributes = vyreGetAttributeBin(object)) …
//     if (VyreBaseProtocols* protocols = VyreBaseProtocols::of(object)) protocols->getDisplayName(object, name);
//
// What stands here are the answers for any object: none, no, null. A status of `eNotImplementedYet` says that the
// object can't do it, `eNullEntityPointer` that there was none, `eIllegalEntityType` that it's of the wrong kind. The
// order of the operations is part of the interface.
class VyreBaseProtocols : public OxRxObject {
    VYRE_DECLARE_CLASS(VyreBaseProtocols);

    using Key = VyreAttributeTableKey;
    using Status = Quarn::ErrorStatus;

    // Null for null, and while the module isn't running.
    static VyreBaseProtocols* of(const OxRxObject* object);

    // Parts of the object: valid while it's open, and never deleted. Null where it has none.
    virtual IVyreAttributeBin* getAttributeBin(OxRxObject* object);
    virtual VyreITreeoidObject* getTreeoidObject(OxRxObject* object);
    // The settings of a class in a drawing. It isn't made.
    virtual OxDbObjectId getClassNodeId(OxDbDatabase*, const OxRxClass*) { return {}; }

    virtual Status gripQuery(OxRxObject*, void* /*argument*/, std::uint32_t /*value*/) { return Quarn::eInvalidInput; }
    virtual void* reserved12(OxRxObject*) { return nullptr; }
    virtual void* reserved13(OxRxObject*) { return nullptr; }
    virtual Status reserved14(OxRxObject* object) { return notFor(object); }
    virtual Status reserved15(OxRxObject* object) { return notFor(object); }
    virtual bool queryCapability(OxRxObject*, void* /*argument*/, bool& capable) { return capable = true; }
    virtual Status reserved17(OxRxObject* object) { return notFor(object); }
    virtual OxGeMatrix3d getTransform(OxRxObject*) { return {}; }
    virtual bool reserved19(OxRxObject*) { return false; }
    virtual bool reserved20(OxRxObject*) { return false; }
    virtual void* reserved21(OxRxObject*) { return nullptr; }
    virtual bool reserved22(OxRxObject*) { return false; }
    virtual bool reserved23(OxRxObject*) { return false; }
    virtual bool reserved24(OxRxObject*) { return false; }
    virtual bool reserved25(OxRxObject*) { return false; }
    virtual bool reserved26(OxRxObject*) { return false; }
    virtual bool reserved27(OxRxObject*) { return false; }
    virtual OxDbObjectId reserved28(OxRxObject*) { return {}; }
    virtual OxDbObjectId reserved29(OxRxObject*) { return {}; }
    virtual void reserved30(OxRxObject*) {}
    // Sets the record to the object's id, which only some have.
    virtual void getObjectIdNotification(OxRxObject* object, KivDbObjectIdNotificationData& record);
    virtual Status reserved32(OxRxObject*) { return Quarn::eNotImplementedYet; }
    virtual Status reserved33(OxRxObject*) { return Quarn::eNotImplementedYet; }
    // The key of the table entries that belong to a part of the object.
    virtual void getTableKeyFromSubentPath(OxRxObject*, const OxDbFullSubentPath&, Key& key) {
        key = vyreDefaultAttributeKey;
    }
    virtual bool reserved35(OxRxObject*) { return false; }
    virtual bool reserved36(OxRxObject*) { return false; }
    virtual Status reserved37(OxRxObject*) { return Quarn::eNotImplementedYet; }
    virtual void reserved38(OxRxObject*) {}
    virtual bool reserved39(OxRxObject*) { return false; }
    virtual bool reserved40(OxRxObject*) { return false; }
    virtual bool reserved41(OxRxObject*) { return false; }
    virtual bool reserved42(OxRxObject*) { return false; }

    // --- property palette ---
    // The object whose properties are shown in place of this one's.
    virtual OxDbObjectId getPaletteObjectId(OxRxObject*) { return {}; }
    virtual void getPropertyAttrIds(OxRxObject*, KivULongList& /*ids*/, const Key&) {}
    virtual bool isPropertyReadOnly(OxRxObject*, std::uint32_t /*id*/, const Key&) { return false; }
    virtual bool isPropertyUnspecified(OxRxObject*, std::uint32_t /*id*/, const Key&) { return false; }
    // The object is open for write.
    virtual bool setPropertyUnspecified(OxRxObject*, std::uint32_t /*id*/, const Key&) { return false; }
    virtual bool isUnspecifiedAllowed(OxRxObject*, std::uint32_t /*id*/, const Key&) { return false; }
    virtual CString getUnspecifiedText(OxRxObject*, std::uint32_t /*id*/, const Key&) { return {}; }
    virtual bool isPropertyEnabled(OxRxObject*, std::uint32_t /*id*/, const Key&) { return false; }
    virtual bool reserved51(OxRxObject*) { return false; }
    // True where they differ from those of the attribute's type info.
    virtual bool getPropertyWeight(OxRxObject*, std::uint32_t /*id*/, std::uint32_t& /*weight*/) { return false; }
    virtual bool getPropertyCategory(OxRxObject*, std::uint32_t /*id*/, std::uint32_t& /*category*/) { return false; }
    virtual void collectAttributeValues(OxRxObject*, KivULongList& /*ids*/, std::vector<Key>& /*keys*/) {}
    // Whose settings say how the object's values are shown.
    virtual OxDbObjectId getDisplayContextId(OxRxObject*) { return {}; }
    // False, and the text stays, for an object without a name.
    virtual bool getDisplayName(OxRxObject* object, CString& name);

    // --- class nodes: the settings that all objects of a class share ---
    // The class whose node serves this one; null for none.
    virtual OxRxClass* getClassNodeClass(OxRxClass*) { return nullptr; }
    virtual bool reserved58(OxRxObject*) { return false; }
    virtual bool reserved59(OxRxObject*) { return false; }
    virtual bool reserved60(OxRxObject*) { return false; }
    virtual void reserved61(OxRxObject*) {}
    virtual bool reserved62(OxRxObject*) { return false; }
    virtual bool reserved63(OxRxObject*) { return false; }
    virtual bool reserved64(OxRxObject*) { return false; }
    virtual bool reserved65(OxRxObject*) { return false; }
    virtual bool reserved66(OxRxObject*) { return false; }
    // True for the product's own objects.
    virtual bool wantsClassNode() { return false; }
    virtual void recordUndoClass(OxRxObject*) {}
    // The object is a prototype of the node's class. `version`: what the node was last brought to.
    virtual void beforeClassNodeSave(OxRxObject*, IVyreAttributeBin& /*node*/, std::int16_t /*version*/) {}
    virtual void upgradeClassNode(OxRxObject*, IVyreAttributeBin& /*node*/, std::int16_t /*version*/) {}

    virtual Status copyProjectDataFrom(OxRxObject*, OxRxObject* /*other*/) { return Quarn::eNotImplementedYet; }
    virtual Status reserved72(OxRxObject*) { return Quarn::eNotImplementedYet; }
    virtual Status fillObjectIdNotification(OxRxObject*, KivDbObjectIdNotificationData& /*record*/) {
        return Quarn::eNotImplementedYet;
    }
    virtual Status reserved74(OxRxObject*) { return Quarn::eNotImplementedYet; }
    virtual bool reserved75(OxRxObject*) { return false; }
    virtual Status reserved76(OxRxObject*) { return Quarn::eNotImplementedYet; }
    virtual void reserved77(OxRxObject*) {}
    virtual bool reserved78(OxRxObject*) { return false; }
    virtual bool reserved79(OxRxObject*) { return false; }
    virtual bool reserved80(OxRxObject*) { return false; }
    virtual bool reserved81(OxRxObject*) { return false; }
    virtual bool reserved82(OxRxObject*) { return false; }
    virtual bool reserved83(OxRxObject*) { return false; }
    virtual Status reserved84(OxRxObject*) { return Quarn::eIllegalEntityType; }
    virtual void reserved85(OxRxObject*) {}
    virtual void reserved86(OxRxObject*) {}
    virtual void reserved87(OxRxObject*, std::uint16_t& value) { value = 0; }
    virtual bool reserved88(OxRxObject*) { return false; }
    virtual bool reserved89(OxRxObject*) { return false; }
    virtual bool reserved90(OxRxObject*) { return false; }
    virtual bool reserved91(OxRxObject*) { return false; }
    virtual bool reserved92(OxRxObject*) { return false; }
    virtual bool reserved93(OxRxObject*) { return false; }
    virtual bool reserved94(OxRxObject*) { return false; }
    virtual bool reserved95(OxRxObject*) { return false; }
    virtual void* reserved96(OxRxObject*) { return nullptr; }
    virtual bool reserved97(OxRxObject*) { return false; }
    virtual bool reserved98(OxRxObject*) { return false; }
    virtual bool reserved99(OxRxObject*) { return false; }
    virtual bool reserved100(OxRxObject*) { return false; }
    virtual void* reserved101(OxRxObject*) { return nullptr; }
    virtual bool reserved102(OxRxObject*) { return false; }
    virtual bool reserved103(OxRxObject*) { return false; }
    virtual void* reserved104(OxRxObject*) { return nullptr; }
    virtual bool reserved105(OxRxObject*) { return false; }
    virtual bool reserved106(OxRxObject*) { return false; }
    virtual Status reserved107(OxRxObject*) { return Quarn::eIllegalEntityType; }
    virtual Status reserved108(OxRxObject*) { return Quarn::eIllegalEntityType; }
    virtual Status reserved109(OxRxObject*) { return Quarn::eIllegalEntityType; }
    virtual bool reserved110(OxRxObject*) { return false; }
    virtual bool reserved111(OxRxObject*) { return false; }
    virtual bool reserved112(OxRxObject*) { return false; }
    virtual bool reserved113(OxRxObject*) { return false; }
    virtual bool reserved114(OxRxObject*) { return false; }
    virtual bool reserved115(OxRxObject*) { return true; }
    // A property of the palette that showed the object is gone.
    virtual void propertyDestroyed(OxRxObject*, VyreAttrDynamicProperty* /*property*/) {}
    virtual void beginRegen(OxRxObject*, bool /*standard*/) {}
    virtual void endRegen(OxRxObject*, bool /*standard*/) {}

protected:
    VyreBaseProtocols() = default;

    static Status notFor(const OxRxObject* object) {
        return object ? Quarn::eNotImplementedYet : Quarn::eNullEntityPointer;
    }
};

// Of every object.
class VyreBaseProtocolsOxRxObject : public VyreBaseProtocols {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsOxRxObject);
};

class VyreBaseProtocolsVyreDbObject : public VyreBaseProtocolsOxRxObject {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsVyreDbObject);
    bool wantsClassNode() override { return true; }
};

// The host's curves, for modules that answer for them; this one attaches neither.
class VyreBaseProtocolsOxDbCurve : public VyreBaseProtocolsOxRxObject {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsOxDbCurve);
};
class VyreBaseProtocolsOxDbLine : public VyreBaseProtocolsOxDbCurve {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsOxDbLine);
};
