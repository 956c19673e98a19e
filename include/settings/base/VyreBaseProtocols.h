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

// Questions that generic code can ask any object, whatever its class: for its attributes, its name, or how the property
// palette shows it.
//
// This is a protocol extension: an object that is attached to a class and answers for all objects of that class. The
// host finds the extension of the object's class or of the nearest parent class that has one. Since one is attached to
// the root class, there is an extension for every object. Product entities also answer through their own virtual
// functions (VyreDbEntity); overriding those is usually easier than writing an extension. The first argument of each
// function is the object.
//
//     if (IVyreAttributeBin* attributes = vyreGetAttributeBin(object)) …
//     if (VyreBaseProtocols* protocols = VyreBaseProtocols::of(object)) protocols->getDisplayName(object, name);
//
// This base class returns the defaults that apply to any object, such as false or null. Status `eNotImplementedYet`
// means that the object doesn't support the function, `eNullEntityPointer` that no object was passed, and
// `eIllegalEntityType` that the object has the wrong class. Don't reorder the virtual functions: other modules are
// compiled against this order.
class VyreBaseProtocols : public OxRxObject {
    VYRE_DECLARE_CLASS(VyreBaseProtocols);

    using Key = VyreAttributeTableKey;
    using Status = Quarn::ErrorStatus;

    // Returns null if the object is null or the module isn't running.
    static VyreBaseProtocols* of(const OxRxObject* object);

    // These return a part of the object, or null if it has none. The caller may use the part while the object is open,
    // and must not delete it.
    virtual IVyreAttributeBin* getAttributeBin(OxRxObject* object);
    virtual VyreITreeoidObject* getTreeoidObject(OxRxObject* object);
    // Returns the class node (settings/classes/VyreDbClassNode.h) of a class in a drawing. Doesn't create it.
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
    // Sets the record to the object's id, or clears the record if the class doesn't support this.
    virtual void getObjectIdNotification(OxRxObject* object, KivDbObjectIdNotificationData& record);
    virtual Status reserved32(OxRxObject*) { return Quarn::eNotImplementedYet; }
    virtual Status reserved33(OxRxObject*) { return Quarn::eNotImplementedYet; }
    // Sets `key` to the key under which attribute tables store the values of a subentity.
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
    // Returns the object whose properties the palette shows instead of this object's. The null id means the object
    // itself.
    virtual OxDbObjectId getPaletteObjectId(OxRxObject*) { return {}; }
    virtual void getPropertyAttrIds(OxRxObject*, KivULongList& /*ids*/, const Key&) {}
    virtual bool isPropertyReadOnly(OxRxObject*, std::uint32_t /*id*/, const Key&) { return false; }
    virtual bool isPropertyUnspecified(OxRxObject*, std::uint32_t /*id*/, const Key&) { return false; }
    // The object must be open for write.
    virtual bool setPropertyUnspecified(OxRxObject*, std::uint32_t /*id*/, const Key&) { return false; }
    virtual bool isUnspecifiedAllowed(OxRxObject*, std::uint32_t /*id*/, const Key&) { return false; }
    virtual CString getUnspecifiedText(OxRxObject*, std::uint32_t /*id*/, const Key&) { return {}; }
    virtual bool isPropertyEnabled(OxRxObject*, std::uint32_t /*id*/, const Key&) { return false; }
    virtual bool reserved51(OxRxObject*) { return false; }
    // These return true if the object has its own weight or category for an attribute, which replaces the one in the
    // attribute's type info. The property palette sorts attributes by their weight.
    virtual bool getPropertyWeight(OxRxObject*, std::uint32_t /*id*/, std::uint32_t& /*weight*/) { return false; }
    virtual bool getPropertyCategory(OxRxObject*, std::uint32_t /*id*/, std::uint32_t& /*category*/) { return false; }
    virtual void collectAttributeValues(OxRxObject*, KivULongList& /*ids*/, std::vector<Key>& /*keys*/) {}
    // Returns the object whose settings are used to format this object's values.
    virtual OxDbObjectId getDisplayContextId(OxRxObject*) { return {}; }
    // Returns false and leaves `name` unchanged if the object has no name.
    virtual bool getDisplayName(OxRxObject* object, CString& name);

    // --- class nodes: the settings that all objects of a class share ---
    // Returns the class whose class node is used for objects of this class, or null if there is none.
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
    // Returns whether the class gets a class node in every drawing. True for the product's own objects.
    virtual bool wantsClassNode() { return false; }
    virtual void recordUndoClass(OxRxObject*) {}
    // Called when a class node is saved or upgraded. The first argument is a new object of the class that the node is
    // for. This object is in no drawing. `version` is the current version for a node that is saved, and the version of
    // the last upgrade for a node that is upgraded.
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
    // Called when a palette property that showed the object is destroyed.
    virtual void propertyDestroyed(OxRxObject*, VyreAttrDynamicProperty* /*property*/) {}
    virtual void beginRegen(OxRxObject*, bool /*standard*/) {}
    virtual void endRegen(OxRxObject*, bool /*standard*/) {}

protected:
    VyreBaseProtocols() = default;

    static Status notFor(const OxRxObject* object) {
        return object ? Quarn::eNotImplementedYet : Quarn::eNullEntityPointer;
    }
};

// The extension attached to the root class. It is used for all objects that have no more specific one.
class VyreBaseProtocolsOxRxObject : public VyreBaseProtocols {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsOxRxObject);
};

class VyreBaseProtocolsVyreDbObject : public VyreBaseProtocolsOxRxObject {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsVyreDbObject);
    bool wantsClassNode() override { return true; }
};

// Base classes for extensions that other modules write for the host's curves. This module doesn't attach them itself.
class VyreBaseProtocolsOxDbCurve : public VyreBaseProtocolsOxRxObject {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsOxDbCurve);
};
class VyreBaseProtocolsOxDbLine : public VyreBaseProtocolsOxDbCurve {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsOxDbLine);
};
