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

// Functions that can be called for any object, whatever its class. They return its attributes, its name, or how the
// property palette shows it.
//
// The functions form a protocol extension: an object that is attached to a class, and that works for all objects of
// this class. Each function gets the object in question as the first argument. If a class has no extension, the one of
// the nearest parent class is used. The root class has one, so every object is supported.
//
//     if (IVyreAttributeBin* attributes = vyreGetAttributeBin(object)) …
//     if (VyreBaseProtocols* protocols = VyreBaseProtocols::of(object)) protocols->getDisplayName(object, name);
//
// The extension for the product's entities calls virtual functions of the entity (VyreDbEntity). To change the results
// for a class of entities, override these virtual functions: that is easier than writing an extension.
//
// The functions of this base class return defaults such as false or null. Status `eNotImplementedYet` means that the
// object doesn't support the function, `eNullEntityPointer` that no object was passed, and `eIllegalEntityType` that
// the object has the wrong class. Don't reorder the virtual functions: other modules are compiled against this order.
class VyreBaseProtocols : public OxRxObject {
    VYRE_DECLARE_CLASS(VyreBaseProtocols);

    using Key = VyreAttributeTableKey;
    using Status = Quarn::ErrorStatus;

    // Returns the functions for an object's class, or null if the object is null or the module isn't running.
    static VyreBaseProtocols* of(const OxRxObject* object);
    // Returns the object whose settings are used to format the values of `object`: the result of `getDisplayContextId`,
    // or `object` itself if that result is null. Nodes of the settings tree use their own settings.
    static OxDbObjectId formatSettingsOf(OxDbObjectId object);

    // Return the interface to the object's attributes, or to its parent and children in the settings tree. Return null
    // if the object has no such interface. The caller may use the result while the object is open, and must not delete
    // it.
    virtual IVyreAttributeBin* getAttributeBin(OxRxObject* object);
    virtual VyreITreeoidObject* getTreeoidObject(OxRxObject* object);
    // Returns the class node of a class: the node that stores what all objects of the class share in a drawing, such as
    // default values. Doesn't create a missing node.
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
    // Sets `record` to the null id. Derived classes can set it to the id of the object.
    virtual void getObjectIdNotification(OxRxObject* object, KivDbObjectIdNotificationData& record);
    virtual Status reserved32(OxRxObject*) { return Quarn::eNotImplementedYet; }
    virtual Status reserved33(OxRxObject*) { return Quarn::eNotImplementedYet; }
    // An attribute can have a separate value for each part of an object. Sets `key` to the key with which the values of
    // the given part are read.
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
    // Returns the object whose properties the palette shows when this object is selected. The null id stands for the
    // object itself.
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
    // The property palette sorts attributes by their weight. Usually, the weight and the category of an attribute are
    // the same for all objects. If this object uses another weight or category, these functions set the value and
    // return true.
    virtual bool getPropertyWeight(OxRxObject*, std::uint32_t /*id*/, std::uint32_t& /*weight*/) { return false; }
    virtual bool getPropertyCategory(OxRxObject*, std::uint32_t /*id*/, std::uint32_t& /*category*/) { return false; }
    virtual void collectAttributeValues(OxRxObject*, KivULongList& /*ids*/, std::vector<Key>& /*keys*/) {}
    // Returns the object whose settings are used to format this object's values. The property palette uses the
    // settings that are registered for the object's class instead (properties/VyreAttrPropertySource.h).
    virtual OxDbObjectId getDisplayContextId(OxRxObject*) { return {}; }
    // Returns false and leaves `name` unchanged if the object has no name.
    virtual bool getDisplayName(OxRxObject* object, CString& name);

    // --- class nodes: the settings that all objects of a class share ---
    // Returns the class whose class node stores the settings for objects of the given class. Usually, this is the given
    // class itself, but several classes can share one node. Returns null if the given class has no class node.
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
    // Returns whether every drawing gets a class node for each class that uses this extension. This is true for the
    // product's own classes.
    virtual bool wantsClassNode() { return false; }
    virtual void recordUndoClass(OxRxObject*) {}
    // `beforeClassNodeSave` is called before a class node is saved. `upgradeClassNode` is called when a class node from
    // an older release is upgraded. The first argument is a new object of the node's class, which isn't in a drawing.
    // `version` is the version of the node's saved data.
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
    // Called when `property` is destroyed. The property palette has used it to show an attribute of this object.
    virtual void propertyDestroyed(OxRxObject*, VyreAttrDynamicProperty* /*property*/) {}
    virtual void beginRegen(OxRxObject*, bool /*standard*/) {}
    virtual void endRegen(OxRxObject*, bool /*standard*/) {}

protected:
    VyreBaseProtocols() = default;

    static Status notFor(const OxRxObject* object) {
        return object ? Quarn::eNotImplementedYet : Quarn::eNullEntityPointer;
    }
};

// The extension that is attached to the root class. It is used for all objects whose class and parent classes have no
// other extension.
class VyreBaseProtocolsOxRxObject : public VyreBaseProtocols {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsOxRxObject);
};

class VyreBaseProtocolsVyreDbObject : public VyreBaseProtocolsOxRxObject {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsVyreDbObject);
    bool wantsClassNode() override { return true; }
};

// Base classes with which other modules can implement the functions of VyreBaseProtocols for the host's curves. This
// module doesn't use these classes itself.
class VyreBaseProtocolsOxDbCurve : public VyreBaseProtocolsOxRxObject {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsOxDbCurve);
};
class VyreBaseProtocolsOxDbLine : public VyreBaseProtocolsOxDbCurve {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsOxDbLine);
};
