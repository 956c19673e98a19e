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

// The half of a product entity that owns its data: name, description, attributes, and what it is a reference to.
//
// Every setter records the one field that it changes, so undo costs what the change costs. Offsets and the object GUID
// are the exception: who wants them back calls `assertWriteEnabled()` first, which saves the whole entity.
//
// A product class derives its own implementation and describes its fields once, see VyreOwnFields.h.
//
// A new field of all entities takes its member and its number in `Field` here; its place in the record, its copy, its
// setter and its undo in EntityFiling.cpp; a new class version (ClassVersions.h); and its line in EntityRecordTest.cpp.
class VyreImpEnt : public VyreVersionedFiling<VyreImpEnt, KivImpEnt> {
    VYRE_DECLARE_CLASS(VyreImpEnt);

    VyreImpEnt();
    ~VyreImpEnt() override;

    // Leaves out what belongs to the other entity's place in its drawing: its object GUID, its folder, and how far it
    // is in step with a source.
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;

    // Both save the whole entity for undo.
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dxfInFields(OxDbDxfFiler* filer) override;

    // --- what classes override, in the interface's order ---
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler*, int) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler*, int) const override { return Quarn::eNotImplementedYet; }
    // Puts back one field, and records what it was, for redo. `recorder`: the class that wrote the record.
    virtual Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder);
    virtual std::int64_t reserved6() const { return 0; }
    virtual std::int64_t reserved7() { return 0; }
    // For which viewport a drawing is made; `noViewport` when it's for none.
    virtual std::int64_t viewportKey(const KivStreamQuarn* stream) const;
    // The viewport that is being edited.
    virtual std::int64_t currentViewportKey() const;
    // Of class `style`, and below a tree node with the key; null and 0 take any.
    virtual Quarn::ErrorStatus getReferencedStyleIds(OxArray<OxDbObjectId>& ids, void*, void*, const OxRxClass* style,
                                                     const VyreAtom& key) const;
    virtual void getDefaultAttributeKey(VyreAttributeTableKey& key) const { key = vyreDefaultAttributeKey; }
    // `name`: "set:property".
    virtual bool getPropertySetValue(const CString& name, VyreAttribute& value) const;
    virtual bool skipsReferenceRegistration() const { return false; }
    virtual void setDataShortcutKey(const VyreDataShortcutKey& key, bool markPending);
    // A class whose entities can be references copies its data from the source here, says so with
    // `allowUpdateFromSource`, and answers what this one does. Without that the reference counts as without a source.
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
    // What was left for the end of the command (VyreCommandEndedCallbackMgr).
    virtual void commandEndedUpdate(const std::uint64_t& /*context*/, std::uint64_t /*value*/) {}
    virtual Quarn::ErrorStatus onErase(bool erasing);
    // Brings up to date what follows from the entity's data: once, as the entity is closed after `markModified`.
    virtual void updateImplementation() {}
    virtual bool isModelSpaceKey(std::int64_t viewportKey, bool flag) const;
    virtual bool setParentFolderId(OxDbObjectId folder);
    // Takes over the extended data.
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
    // A sum over what a property of the entity depends on; false where there is none. Two entities with the same
    // fingerprint need no comparison.
    virtual bool computeFingerprint(std::int32_t /*property*/, std::uint64_t& /*fingerprint*/) const { return false; }
    virtual void prepareFingerprintUpdate(std::int32_t /*property*/, std::uint64_t /*value*/, bool /*recompute*/) {}

    // --- fields; setters that get the present value record nothing ---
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
    // Filed for project objects only.
    const GUID& projectGuid() const { return projectGuid_; }
    void setProjectGuid(const GUID& guid);
    std::int32_t projectVersion() const { return projectVersion_; }
    void setProjectVersion(std::int32_t version);
    std::int32_t projectObjectEditCount() const { return projectObjectEditCount_; }
    void setProjectObjectEditCount(std::int32_t count);
    // Null while the folder is erased: undo may bring it back.
    OxDbObjectId parentFolderId() const {
        return parentFolder_.isEffectivelyErased() ? OxDbObjectId() : OxDbObjectId(parentFolder_);
    }
    const VyreDataShortcutKey* dataShortcutKey() const { return shortcutKey_.get(); }

    // These need write access, but record nothing for undo.
    const GUID& objectGuid() const { return objectGuid_; }
    void setObjectGuid(const GUID& guid) {
        assertWriteEnabled(false);
        objectGuid_ = guid;
    }
    void addToProjectObjectEditCount(std::int32_t change) {
        assertWriteEnabled(false);
        projectObjectEditCount_ += change;
    }
    // The entity that this one's data were last copied from; null after reading.
    OxDbObjectId copiedFromId() const { return copiedFrom_; }

    // --- references to objects of other drawings (VyreDbEntity has the operations) ---
    // How far a reference is in step with its source: found out anew in each session, also while the entity is open for
    // read, and never undone.
    struct ReferenceState {
        std::uint32_t unrecordedUpdate = 0;  // the number of its last one (UndoLog::noteUnrecorded)
        std::uint8_t status = 0;             // 0: not known yet; else as VyreDbEntity::dataReferenceStatus says
        bool sourceMissing = false;
        bool updatePending = false;
        bool updateAllowed = false;
    };
    ReferenceState& referenceState() const { return reference_; }
    void allowUpdateFromSource() { reference_.updateAllowed = true; }
    bool isDataReference() const;
    // Each makes it a reference. One that becomes a reference takes its source's data, whatever it was before.
    void setReferenceMarks(bool flag, bool mark);
    // Its own key, for the marks that it carries through a session.
    VyreDataShortcutKey* referenceKey() const { return shortcutKey_.get(); }
    // Its data are those of no known state of its source, so they are taken anew.
    void forgetTakenData() const;
    // Enters the key among the drawing's references, or takes it out; so too when the entity is none any more.
    void registerDataReference(bool remove) const;
    // Tells whoever follows references (VyreDatabaseDataVyreBase::callObjectAccessHook).
    void notifyObjectAccess() const;
    // The drawing that the source lies in; entities keep it relative to their own drawing where they can. No undo.
    void setSourceDrawingPath(const CString& path);
    CString getSourceDrawingPath() const;
    CString getStoredSourceDrawingPath() const;

    // --- attributes ---
    // Null before the first one.
    VyreAttributeBucket* attributes() { return attributes_ ? &*attributes_ : nullptr; }
    const VyreAttributeBucket* attributes() const { return attributes_ ? &*attributes_ : nullptr; }
    // These record the attribute for undo. False when it can't be stored, or when there was none.
    bool setAttribute(const VyreAttribute& attribute);
    bool removeAttribute(std::uint32_t id);
    // These don't.
    void dropAttribute(std::uint32_t id);
    void dropAttributes(const KivULongList& ids);
    void dropAllAttributes();

    // --- pointers by id, for the product's own use: neither owned nor filed ---
    Quarn::ErrorStatus addPointer(std::uint32_t id, void* pointer);
    Quarn::ErrorStatus getPointer(std::uint32_t id, void*& pointer) const;

    // --- displacements of the entity's parts by id, filed but not undone ---
    struct Offset {
        OxGeVector3d offset;
        bool flag = false;
    };
    // Never found under id 0.
    Quarn::ErrorStatus getOffset(std::uint32_t id, OxGeVector3d& offset, bool& flag) const;
    Quarn::ErrorStatus setOffset(std::uint32_t id, const OxGeVector3d& offset, bool flag);
    Quarn::ErrorStatus removeOffset(std::uint32_t id);

    // --- fingerprints, kept with the attributes under `fingerprintsId` ---
    using Fingerprints = std::map<std::int32_t, std::uint64_t>;
    static constexpr std::uint32_t fingerprintsId = 0xB001083;
    const Fingerprints& fingerprints() const { return fingerprints_; }
    // Replaces them all, or adds to them.
    void setFingerprints(const Fingerprints& fingerprints, bool replace);
    // As the properties are now. One that has none loses what was stored.
    void refreshFingerprints(const std::set<std::int32_t>& properties);
    void updateFingerprint(std::int32_t property, std::uint64_t value, bool recompute);
    void removeFingerprints(const std::set<std::int32_t>& properties);
    // False for a property without a stored one.
    bool isFingerprintChanged(std::int32_t property) const;

    // --- the record of the entity's parts that are being edited (VyreSubEntServices) ---
    bool subentRecordExists() const;
    bool isSubentRecordMarked() const;
    // Makes the record, marked. False when there is one already.
    bool markSubentRecord() const;
    // The parts in it, without 0.
    std::set<std::uint64_t> getSubEntityIds() const;
    // Those that no earlier call has answered.
    std::set<std::uint64_t> collectNewSubEntityIds() const;

    // The other entity gets this one's layer.
    Quarn::ErrorStatus copyProjectDataFrom(VyreImpEnt& other);
    void recordGraphicsModified();

    static constexpr std::int64_t noViewport = 0x7FFFFFFF;
    std::int64_t viewportKeyOf(const OxGiViewportDraw& draw) const;

protected:
    // What a single undo record is about. The numbers stand in the records.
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
    // Call it before the change. `attribute`: the id of the one that changes. False where undo won't take it back.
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
    // Records have the source's drawing among the attributes, and all of the key for references by attribute. In memory
    // only the key has them.
    void writeKeyAttributes(const OxDbDwgFiler* filer);
    void readKeyAttributes();
    void dropKeyAttributes();
    template <class Record>
    void fileOffsets(Record& record);
    void replaceDates();

    VyreAttributeBucket& madeAttributes();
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
