#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>

#include "atoms/VyreAtom.h"
#include "attributes/VyreAttributeBucket.h"
#include "database/OxDbFullSubentPath.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "framework/KivImpEnt.h"
#include "geometry/OxGeVector3d.h"
#include "machine/Guid.h"

class KivStreamQuarn;
class VyreDbEntity;
struct VyreDataShortcutKey;

// Contains the data of a product entity: name, description and attributes. Each entity (VyreDbEntity.h) has one object
// of this class, which is called its implementation. If the entity shows an object of another drawing, the
// implementation also contains the key that identifies that object.
//
// For undo, each setter records only the field that it changes, so it is quick even if the entity has much data. Only
// the setters of the offsets record the whole entity. Functions that record nothing say so in their comments. If undo
// must restore what they change, call `assertWriteEnabled()` before the change.
//
// A product class derives its own implementation and describes its fields as shown in VyreOwnFields.h.
//
// To add a field to all entities:
//
//     1. Raise the class version (ClassVersions.h).
//     2. Add a member here, and a number for its undo records to `Field`.
//     3. In EntityFiling.cpp, file it at the end of `fileFields` with a check of the version, copy it in `copyFrom`,
//        write a setter that calls `change`, and add it to `visitField`.
//     4. Add a row for the setter to `edits` in EntityRecordTest.cpp.
class VyreImpEnt : public VyreVersionedFiling<VyreImpEnt, KivImpEnt> {
    VYRE_DECLARE_CLASS(VyreImpEnt);

    VyreImpEnt();
    ~VyreImpEnt() override;

    // Copies the data of another entity, except those that depend on its drawing: the object GUID, the parent folder
    // and, if the entity shows an object of another drawing, what is known about that object.
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;

    // These two functions replace all data of the entity, so they first record the whole entity for undo.
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dxfInFields(OxDbDxfFiler* filer) override;

    // --- functions that classes may override; keep their order, because compiled modules rely on it ---
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler*, int) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler*, int) const override { return Quarn::eNotImplementedYet; }
    // Restores a field from an undo record. First records the present value for redo. `recorder` is the class that
    // wrote the record.
    virtual Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder);
    virtual std::int64_t reserved6() const { return 0; }
    virtual std::int64_t reserved7() { return 0; }
    // Returns a number that identifies the viewport that the stream draws for: the id of its viewport object or, if
    // there is none, the number of its window. Returns `noViewport` if the stream doesn't draw for a viewport.
    virtual std::int64_t viewportKey(const KivStreamQuarn* stream) const;
    // Returns a number that identifies the viewport that is being edited: its id or, if it has none, its number.
    virtual std::int64_t currentViewportKey() const;
    // Sets `ids` to the id of the entity's style. Fails with `eInvalidInput` if this style isn't of the class `style`,
    // or if no node above it in the settings tree has the key `key`. If `style` or `key` is null, any class or any
    // place in the tree is accepted.
    virtual Quarn::ErrorStatus getReferencedStyleIds(OxArray<OxDbObjectId>& ids, void*, void*, const OxRxClass* style,
                                                     const VyreAtom& key) const;
    virtual void getDefaultAttributeKey(VyreAttributeTableKey& key) const { key = vyreDefaultAttributeKey; }
    // Reads a value from one of the entity's property sets. `name` consists of the names of the set and of the
    // property: "set:property".
    virtual bool getPropertySetValue(const CString& name, VyreAttribute& value) const;
    virtual bool skipsReferenceRegistration() const { return false; }
    virtual void setDataShortcutKey(const VyreDataShortcutKey& key, bool markPending);
    // Called if this entity shows an object of another drawing. Copies the data of that object, `source`, to this
    // entity. If a class supports this, it must override the function: copy the fields of the class, call
    // `allowUpdateFromSource`, and return the result of this base function. If `allowUpdateFromSource` isn't called,
    // the update fails, and the source is treated as missing.
    virtual bool updateFromDataReferenceSource(OxDbObject* source);
    virtual bool implementationQuery() const { return false; }
    virtual Quarn::ErrorStatus reserved17() const { return Quarn::eNotImplementedYet; }
    virtual bool hasParentEntity() const { return false; }
    virtual OxDbObjectId parentEntityId() const { return {}; }
    virtual Quarn::ErrorStatus gripQuery(void* /*argument*/, const std::uint32_t& /*first*/,
                                         const std::uint32_t& /*second*/) {
        return Quarn::eInvalidInput;
    }
    virtual void gripStatusChanged() {}
    // Does the work that was postponed until the end of the command (VyreCommandEndedCallbackMgr).
    virtual void commandEndedUpdate(const std::uint64_t& /*context*/, std::uint64_t /*value*/) {}
    virtual Quarn::ErrorStatus onErase(bool erasing);
    // Computes the values that depend on the entity's data. Called once when the entity is closed after `markModified`.
    virtual void updateImplementation() {}
    virtual bool isModelSpaceKey(std::int64_t viewportKey, bool flag) const;
    virtual bool setParentFolderId(OxDbObjectId folder);
    // Copies the extended data of `source`.
    virtual bool copyDataFromSource(const OxDbObject& source);
    virtual bool copyPropertySetsFrom(const OxDbObject& source);
    virtual void onDeleteSubentPaths(const OxArray<OxDbFullSubentPath>&) {}
    virtual Quarn::ErrorStatus deleteSubentPaths(const OxArray<OxDbFullSubentPath>& paths) {
        onDeleteSubentPaths(paths);
        return Quarn::eOk;
    }
    virtual std::uint64_t getMemorySize() const;
    virtual void reserved32() {}
    virtual Quarn::ErrorStatus applyDataSourceMapping(OxDbObjectId mapping);
    // Computes the fingerprint of a property: a hash of all values that the property depends on. Returns false if the
    // property has none. If two entities have the same fingerprint, their properties needn't be compared.
    //
    // Property 0 stands for all data that references to this entity copy. They only copy the data again after this
    // fingerprint has changed. So if the data contain lengths, also add the unit of the entity's drawing.
    virtual bool computeFingerprint(std::int32_t /*property*/, std::uint64_t& /*fingerprint*/) const { return false; }
    virtual void prepareFingerprintUpdate(std::int32_t /*property*/, std::uint64_t /*value*/, bool /*recompute*/) {}

    // --- fields ---
    // If a setter is called with the present value, it records nothing for undo.
    enum Flag : std::uint8_t {
        kIsProjectObject = 0x01,
        kIsDataReference = 0x02,
        kIsLocked = 0x04,
        kShowsTooltips = 0x20,
        kSpecialFlag = 0x40
    };
    bool hasFlag(Flag flag) const { return flags_ & flag; }
    void setFlag(Flag flag, bool on);
    VyreAtom name() const { return name_; }
    void setName(VyreAtom name);
    const CString& description() const { return description_; }
    void setDescription(const CString& description);
    // The project's GUID, the version and the edit count are only filed if the entity belongs to a project.
    const GUID& projectGuid() const { return projectGuid_; }
    void setProjectGuid(const GUID& guid);
    std::int32_t projectVersion() const { return projectVersion_; }
    void setProjectVersion(std::int32_t version);
    std::int32_t projectObjectEditCount() const { return projectObjectEditCount_; }
    void setProjectObjectEditCount(std::int32_t count);
    // Returns the null id while the parent folder is erased. The folder's id is still stored, because undo may restore
    // the folder.
    OxDbObjectId parentFolderId() const {
        return parentFolder_.isEffectivelyErased() ? OxDbObjectId() : OxDbObjectId(parentFolder_);
    }
    const VyreDataShortcutKey* dataShortcutKey() const { return shortcutKey_.get(); }

    // `setObjectGuid` and `addToProjectObjectEditCount` need write access, but record nothing for undo.
    const GUID& objectGuid() const { return objectGuid_; }
    void setObjectGuid(const GUID& guid) {
        assertWriteEnabled(false);
        objectGuid_ = guid;
    }
    void addToProjectObjectEditCount(std::int32_t change) {
        assertWriteEnabled(false);
        projectObjectEditCount_ += change;
    }
    // Returns the id of the entity from which the data were copied. Returns the null id if the data were read from a
    // drawing.
    OxDbObjectId copiedFromId() const { return copiedFrom_; }

    // --- data references: entities that show an object of another drawing, called their source (VyreDbEntity.h) ---
    // What is currently known about the source: the object of another drawing that this entity shows. Changes need no
    // write access and aren't recorded for undo.
    struct ReferenceState {
        std::uint32_t unrecordedUpdate = 0;  // number of the last update without an undo record (UndoLog.h)
        std::uint8_t status = 0;             // 0 if not determined yet, otherwise see VyreDbEntity::dataReferenceStatus
        bool sourceMissing = false;
        bool updatePending = false;
        bool updateAllowed = false;
    };
    ReferenceState& referenceState() const { return reference_; }
    void allowUpdateFromSource() { reference_.updateAllowed = true; }
    bool isDataReference() const;
    // Sets or clears the flag and the attribute that mark an entity as a data reference: an entity that shows an object
    // of another drawing, its source. One of the two marks is enough. If the entity wasn't a data reference before, its
    // own data may have changed since the last update. So the next update copies the source's data even if the source
    // hasn't changed.
    void setReferenceMarks(bool flag, bool mark);
    // Returns the key that identifies the object of another drawing that this entity shows. The caller may change the
    // time stamp in this key without write access.
    VyreDataShortcutKey* referenceKey() const { return shortcutKey_.get(); }
    // This entity shows an object of another drawing. Makes the next update copy the data of that object again, even if
    // it hasn't changed.
    void markSourceDataOutdated() const;
    // Adds the entity to the drawing's list of data references, which are entities that show an object of another
    // drawing. Removes it from the list if `remove` is set, or if the entity isn't a data reference any more.
    void registerDataReference(bool remove) const;
    // Reports a change of this entity to the module that keeps track of all entities that show an object of another
    // drawing (`DatabaseHooks::callObjectAccessHook`).
    void notifyObjectAccess() const;
    // Set and return the path of the drawing that contains the source, which is the object that this entity shows. In
    // drawing files, this path is relative to the entity's own drawing if possible. `getStoredSourceDrawingPath`
    // returns it in this form. The setter records nothing for undo.
    void setSourceDrawingPath(const CString& path);
    CString getSourceDrawingPath() const;
    CString getStoredSourceDrawingPath() const;

    // --- attributes ---
    // Returns the attributes that are stored with the entity, or null until the first one is set.
    VyreAttributeBucket* attributes() { return attributes_ ? &*attributes_ : nullptr; }
    const VyreAttributeBucket* attributes() const { return attributes_ ? &*attributes_ : nullptr; }
    // Set and remove an attribute, and record its old value for undo. Return false if the attribute can't be stored, or
    // if there is no attribute to remove.
    bool setAttribute(const VyreAttribute& attribute);
    bool removeAttribute(std::uint32_t id);
    // Remove attributes without recording them for undo.
    void dropAttribute(std::uint32_t id);
    void dropAttributes(const KivULongList& ids);
    void dropAllAttributes();

    // --- pointers that product modules keep with the entity, by id; not owned and not filed ---
    Quarn::ErrorStatus addPointer(std::uint32_t id, void* pointer);
    Quarn::ErrorStatus getPointer(std::uint32_t id, void*& pointer) const;

    // --- offsets by which parts of the entity are moved, by id ---
    struct Offset {
        OxGeVector3d offset;
        bool flag = false;
    };
    // An offset with the id 0 can be stored, but `getOffset` never finds it.
    Quarn::ErrorStatus getOffset(std::uint32_t id, OxGeVector3d& offset, bool& flag) const;
    Quarn::ErrorStatus setOffset(std::uint32_t id, const OxGeVector3d& offset, bool flag);
    Quarn::ErrorStatus removeOffset(std::uint32_t id);

    // --- fingerprints: hashes that show which properties have changed; filed as the attribute `fingerprintsId` ---
    using Fingerprints = std::map<std::int32_t, std::uint64_t>;
    static constexpr std::uint32_t fingerprintsId = 0xB001083;
    const Fingerprints& fingerprints() const { return fingerprints_; }
    // Stores these fingerprints, which are hashes of the values that the properties depend on. If `replace` is set, the
    // fingerprints of all other properties are removed.
    void setFingerprints(const Fingerprints& fingerprints, bool replace);
    // Computes and stores the present fingerprints of these properties: hashes of the values that they depend on. If
    // the class computes none for a property, the stored fingerprint of this property is removed.
    void refreshFingerprints(const std::set<std::int32_t>& properties);
    void updateFingerprint(std::int32_t property, std::uint64_t value, bool recompute);
    void removeFingerprints(const std::set<std::int32_t>& properties);
    // Returns whether the property has changed since its fingerprint was stored. Returns false if no fingerprint is
    // stored.
    bool isFingerprintChanged(std::int32_t property) const;

    // --- the record of those parts of the entity that are being edited (VyreSubEntServices) ---
    bool subentRecordExists() const;
    bool isSubentRecordMarked() const;
    // Creates the record of the parts that are being edited, and marks it. Returns false if the record already exists.
    bool markSubentRecord() const;
    // Returns the indexes of the parts that are being edited, except the index 0.
    std::set<std::uint64_t> getSubEntityIds() const;
    // Returns the indexes of the parts that are being edited, except those that earlier calls have returned.
    std::set<std::uint64_t> collectNewSubEntityIds() const;

    // Copies from `other`: the object GUID, the project version, and whether the entity belongs to a project. Also puts
    // `other` on the layer of this entity.
    Quarn::ErrorStatus copyProjectDataFrom(VyreImpEnt& other);
    void recordGraphicsModified();

    static constexpr std::int64_t noViewport = 0x7FFFFFFF;
    std::int64_t viewportKeyOf(const OxGiViewportDraw& draw) const;

protected:
    // Each undo record restores one of these fields, and contains the field's number.
    enum class Field : std::int32_t {
        IsProjectObject = 1,
        IsDataReference = 2,
        IsLocked = 3,
        SpecialFlag = 4,
        ShowsTooltips = 5,
        ProjectGuid = 6,
        ProjectVersion = 7,
        ProjectObjectEditCount = 8,
        Name = 9,
        Description = 10,
        Attribute = 11,
        ParentFolder = 12,
        DataShortcutKey = 13
    };
    // Records the present value of a field for undo. Call this before the change. For an attribute, pass its id.
    // Returns false if nothing was recorded, so that undo won't restore the field.
    bool recordPartialUndo(Field field, std::uint32_t attribute = 0);

private:
    OxDbDatabase* databaseOrWorking() const;

    template <class T>
    void change(Field field, T& member, const T& value);
    template <class Visitor>
    void visitField(Field field, Visitor&& visit);
    Quarn::ErrorStatus replayAttribute(OxDbDwgFiler* filer);

    template <class Record>
    void fileFields(Record record);
    template <class Record>
    void fileAttributes(Record& record);
    template <class Record>
    void fileReference(Record& record);
    template <class Record>
    void fileKey(Record& record);
    template <class Record>
    void fileReferenceState(Record& record);
    // Convert the key that identifies the source of a data reference to attributes and back. In records, the path of
    // the source's drawing always is an attribute. The other parts of the key are attributes only if the entity is
    // marked as a data reference by its attribute and not by its flag.
    void writeKeyAttributes(const OxDbDwgFiler* filer);
    void readKeyAttributes();
    void dropKeyAttributes();
    template <class Record>
    void fileOffsets(Record& record);
    void replaceDates();

    VyreAttributeBucket& getOrCreateAttributes();
    void loadFingerprints();
    void storeFingerprints();

    std::uint8_t flags_ = kShowsTooltips;
    mutable ReferenceState reference_;
    VyreAtom name_;
    std::int32_t projectVersion_ = 0;
    std::int32_t projectObjectEditCount_ = 0;
    CString description_;
    std::optional<VyreAttributeBucket> attributes_;
    OxDbSoftPointerId parentFolder_;
    OxDbObjectId copiedFrom_;
    GUID projectGuid_, objectGuid_;
    std::unique_ptr<std::map<std::uint32_t, void*>> pointers_;
    std::unique_ptr<std::map<std::uint32_t, Offset>> offsets_;
    std::unique_ptr<VyreDataShortcutKey> shortcutKey_;
    Fingerprints fingerprints_;
};

extern template class VyreVersionedFrame<VyreImpEnt, KivImpEnt>;
