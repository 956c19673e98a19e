#pragma once

#include <set>
#include <vector>

#include "atoms/VyreAttributeTableKey.h"
#include "attributes/VyreAttribute.h"
#include "runtime/OxDbObjectId.h"

class OxDbAuditInfo;
class OxDbObject;

// One attribute of each id, by the number of the id.
struct VyreAttributeIdOrder {
    bool operator()(const VyreAttribute& a, const VyreAttribute& b) const { return a.id() < b.id(); }
};
using VyreAttributeSet = std::set<VyreAttribute, VyreAttributeIdOrder>;

// What a watcher of an attribute gets. A removed attribute has a new value without content.
struct VyreAttributeChange {
    OxDbObjectId object;
    VyreAttribute oldValue;
    VyreAttribute newValue;
};

// How attributes are read and written wherever they are kept: in buckets, tables, settings nodes and entities.
//
// A key other than the default names one entry of a table-valued attribute. Other modules call the operations by their
// place, so the order stays. VyreAttributeBin has a default for all but get and set.
class IVyreAttributeBin {
public:
    using Key = VyreAttributeTableKey;

    // Reads each id; what was found goes from the one list to the other. Answers how many that were.
    virtual std::uint32_t getAttributes(KivULongList& ids, std::vector<VyreAttribute>& found,
                                        const Key& key = vyreDefaultAttributeKey) const = 0;
    // The caller sets the id; the bin fills in the value. False without one.
    virtual bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const = 0;
    // Stores a copy. False when refused.
    virtual bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) = 0;
    // Appends the ids of the attributes that are there.
    virtual void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const = 0;
    // Those that may be named in texts.
    virtual void getAttrIds(KivULongList& ids, const Key& key, bool flag) const = 0;
    // The caller owns the copy. Null for an id without type info.
    virtual VyreAttributeTypeInfo* getTypeInfoCopy(std::uint32_t id) const = 0;
    virtual void reserved7() = 0;
    // Those that name templates may use.
    virtual void getNameTemplateAttrIds(KivULongList& ids, const Key& key) const = 0;
    virtual void reserved9() = 0;
    virtual bool reserved10() const = 0;

    // Whether the value may come from, and be locked by, a parent's bin.
    virtual bool supportsParentLookup(std::uint32_t id) const = 0;
    virtual bool hasAttribute(std::uint32_t id) const = 0;
    // False when there was nothing to remove.
    virtual bool removeAttribute(std::uint32_t id) = 0;
    virtual void clearValuesKeepFlags() = 0;
    // Each id has a flag beside its value. In a settings node it locks the value for the nodes below.
    virtual bool getEntryFlag(std::uint32_t id) const = 0;
    virtual void setEntryFlag(std::uint32_t id, bool flag) = 0;
    virtual void clearEntryFlags() = 0;
    virtual void removeAll() = 0;

    // The watching object's own bin hears of changes by `attributeChanged`. A tree node opens its watchers for write,
    // and is filed with them. An entity opens them for read, and forgets them when its drawing is closed.
    virtual void addWatcher(std::uint32_t id, OxDbObjectId watcher) = 0;
    virtual void removeWatcher(std::uint32_t id, OxDbObjectId watcher) = 0;
    virtual void attributeChanged(const VyreAttributeChange& change) = 0;

    virtual OxDbDatabase* database() const = 0;
    virtual bool isValidName(const CString& name) const = 0;
    // The new attribute's id, or 0. A null GUID asks for a new one.
    virtual std::uint32_t createUserAttribute(VyreAtom kindTemplate, const CString& name, const GUID& guid,
                                              const VyreAttributeTypeInfo* typeInfo) = 0;
    virtual bool reserved25() const = 0;
    virtual Quarn::ErrorStatus getAttributeSet(VyreAttributeSet& attributes) const = 0;
    virtual Quarn::ErrorStatus reserved27() = 0;
    // Those of the collections that the object belongs to; answers how many were added.
    virtual std::uint32_t getCollectionAttrIds(KivULongList& ids, const Key& key, bool flag) const = 0;
    virtual std::uint32_t reserved29() const = 0;
    // Before attributes are changed behind the bin's back.
    virtual Quarn::ErrorStatus prepareForWrite(const KivULongList& changedIds) = 0;

    // The object that the bin belongs to; null when it is none of the host's.
    virtual OxRxClass* objectClass() const = 0;
    virtual const OxDbObject* asDbObject() const = 0;
    virtual OxDbObject* asDbObject() = 0;
    virtual ~IVyreAttributeBin() = default;

    // By the name that users see; 0 when there is none.
    virtual std::uint32_t findUserAttrIdByName(const CString& name) const = 0;
    virtual Quarn::ErrorStatus audit(OxDbAuditInfo* info) = 0;
    virtual void reserved37() = 0;
    virtual bool getPropertySetValue(const CString& name, VyreAttribute& value) const = 0;
};
