#pragma once

#include <set>
#include <vector>

#include "atoms/VyreAttributeTableKey.h"
#include "attributes/VyreAttribute.h"
#include "runtime/OxDbObjectId.h"

class OxDbAuditInfo;
class OxDbObject;

// Compares only the ids of attributes, so that a set contains at most one attribute with each id.
struct VyreAttributeIdOrder {
    bool operator()(const VyreAttribute& a, const VyreAttribute& b) const { return a.id() < b.id(); }
};
using VyreAttributeSet = std::set<VyreAttribute, VyreAttributeIdOrder>;

// Describes a change to the objects that watch an attribute. If the attribute was removed, `newValue` is the value that
// the object's bin returns now. If the bin returns none, it is the default value of the attribute's kind.
struct VyreAttributeChange {
    OxDbObjectId object;
    VyreAttribute oldValue;
    VyreAttribute newValue;
};

// An attribute bin: the interface for reading and writing attributes, wherever they are stored. Buckets in memory,
// tables, settings nodes and entities are bins.
//
// An attribute can have a whole table of values. A key then selects one of them. The default key stands for the
// attribute itself.
//
// `VyreAttributeBin` implements all functions except `getAttribute` and `setAttribute`. Don't reorder the virtual
// functions: other modules are compiled against this order.
class IVyreAttributeBin {
public:
    using Key = VyreAttributeTableKey;

    // Reads the attributes with the given ids. Those that have a value are added to `found`, and their ids are removed
    // from `ids`. Returns how many were found.
    virtual std::uint32_t getAttributes(KivULongList& ids, std::vector<VyreAttribute>& found,
                                        const Key& key = vyreDefaultAttributeKey) const = 0;
    // Gets the value for the id that `attribute` already has. Returns false if there is no value.
    virtual bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const = 0;
    // Stores a copy of the attribute. Returns false if the bin refuses it.
    virtual bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) = 0;
    // Appends the ids of the attributes that the bin has.
    virtual void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const = 0;
    // Appends the ids of the attributes that can be shown in text by property-field codes.
    virtual void getAttrIds(KivULongList& ids, const Key& key, bool flag) const = 0;
    // Returns a copy that the caller owns, or null if the id has no type info.
    virtual VyreAttributeTypeInfo* getTypeInfoCopy(std::uint32_t id) const = 0;
    virtual void reserved7() = 0;
    // Appends the ids of the attributes that can be used in name templates.
    virtual void getNameTemplateAttrIds(KivULongList& ids, const Key& key) const = 0;
    virtual void reserved9() = 0;
    virtual bool reserved10() const = 0;

    // Returns whether the bin of a parent object can provide the value and lock it.
    virtual bool supportsParentLookup(std::uint32_t id) const = 0;
    virtual bool hasAttribute(std::uint32_t id) const = 0;
    // Returns false if there was nothing to remove.
    virtual bool removeAttribute(std::uint32_t id) = 0;
    virtual void clearValuesKeepFlags() = 0;
    // Each id has a flag in addition to its value. In a settings node, the flag locks the value for the nodes below.
    virtual bool getEntryFlag(std::uint32_t id) const = 0;
    virtual void setEntryFlag(std::uint32_t id, bool flag) = 0;
    virtual void clearEntryFlags() = 0;
    virtual void removeAll() = 0;

    // Registers an object that is notified when the attribute changes: `attributeChanged` of its own bin is called.
    // Nodes of the settings tree open the watching objects for writing, and store them in the drawing. Entities open
    // them for reading, and don't store them.
    virtual void addWatcher(std::uint32_t id, OxDbObjectId watcher) = 0;
    virtual void removeWatcher(std::uint32_t id, OxDbObjectId watcher) = 0;
    virtual void attributeChanged(const VyreAttributeChange& change) = 0;

    virtual OxDbDatabase* database() const = 0;
    virtual bool isValidName(const CString& name) const = 0;
    // Returns the id of the new attribute, or 0 if it can't be created. If `guid` is null, a new GUID is generated.
    virtual std::uint32_t createUserAttribute(VyreAtom kindTemplate, const CString& name, const GUID& guid,
                                              const VyreAttributeTypeInfo* typeInfo) = 0;
    virtual bool reserved25() const = 0;
    virtual Quarn::ErrorStatus getAttributeSet(VyreAttributeSet& attributes) const = 0;
    virtual Quarn::ErrorStatus reserved27() = 0;
    // Appends the ids of the attributes that can describe a whole collection of such objects. Returns how many ids were
    // added.
    virtual std::uint32_t getCollectionAttrIds(KivULongList& ids, const Key& key, bool flag) const = 0;
    virtual std::uint32_t reserved29() const = 0;
    // Prepares the object for changes to its attributes that don't go through `setAttribute`.
    virtual Quarn::ErrorStatus prepareForWrite(const KivULongList& changedIds) = 0;

    // Return the class and the object that the bin belongs to, or null if it belongs to no object of the host.
    virtual OxRxClass* objectClass() const = 0;
    virtual const OxDbObject* asDbObject() const = 0;
    virtual OxDbObject* asDbObject() = 0;
    virtual ~IVyreAttributeBin() = default;

    // Finds a user-defined attribute by the name that users see. Returns 0 if there is none.
    virtual std::uint32_t findUserAttrIdByName(const CString& name) const = 0;
    virtual Quarn::ErrorStatus audit(OxDbAuditInfo* info) = 0;
    virtual void reserved37() = 0;
    virtual bool getPropertySetValue(const CString& name, VyreAttribute& value) const = 0;
};
