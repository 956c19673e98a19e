#pragma once

#include <map>
#include <set>

#include "Utils/KivULongList.h"
#include "frame/base/ClassRegistration.h"
#include "frame/base/DatabaseHooks.h"
#include "frame/base/DrawingParts.h"
#include "frame/base/FileTimeCache.h"
#include "frame/base/FiledNumbers.h"
#include "framework/KivAppVersion.h"
#include "framework/KivDatabaseData.h"
#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"

class OxDbAuditInfo;
class OxDbDwgFiler;
class VyreBaseTransactionReactor;

// The product's data of a drawing; the framework makes, keeps and destroys it.
class VyreDatabaseData : public KivDatabaseData {
    VYRE_DECLARE_CLASS(VyreDatabaseData);
};

// An object that can bring itself up to date once its drawing is open.
class IVyreDwgUpgradeObject {
public:
    virtual ~IVyreDwgUpgradeObject() = default;
    virtual void upgradeAfterOpen() = 0;
};

// One pointer that other modules keep for a drawing. It isn't owned.
class VyreNetworkData {
public:
    virtual ~VyreNetworkData() = default;
    virtual void setData(void* data) { data_ = data; }
    virtual void* getData() const { return data_; }

    // Of the working drawing for null. Null where there is no data.
    static VyreNetworkData* getNetworkData(OxDbDatabase* drawing);

private:
    void* data_ = nullptr;
};

// The module's memory of one drawing. It is never filed and lives exactly as long as the drawing.
//
// `VyreBaseServices::getDatabaseData` answers it. The static operations take a drawing and answer their empty result
// (0, false, null) where that has no data: before the services have started, after their end, or for null.
//
// It also gives its name to the process-wide hooks and the file-time cache that go with drawings.
class VyreDatabaseDataVyreBase : public VyreDatabaseData, public DatabaseHooks, public FileTimeCache {
    VYRE_DECLARE_CLASS(VyreDatabaseDataVyreBase);

    VyreDatabaseDataVyreBase();
    ~VyreDatabaseDataVyreBase() override;

    static VyreDatabaseDataVyreBase* of(OxDbDatabase* drawing);

    // Begins to follow the drawing's transactions.
    void initForDatabase(OxDbDatabase* drawing) override;
    // Null for a drawing without transactions.
    VyreBaseTransactionReactor* transactionReactor() const { return transactionReactor_.get(); }

    // --- ids that have other numbers in the drawing's file ---
    // The first new id for an old one stays; 0 when there is one already.
    int addIdRemap(const std::uint32_t& oldId, const std::uint32_t& newId, const CString& name = {});
    // 0 when the id was not remapped.
    std::uint32_t findIdRemap(std::uint32_t oldId) const;
    FiledNumbers& filedNumbers() { return filedNumbers_; }
    static int addIdRemapFor(OxDbDatabase* drawing, const std::uint32_t& oldId, const std::uint32_t& newId);
    // For readers and writers of fields. The drawing that they work for: the filer's own, else the one in work, else
    // the working one. Only files have numbers of their own: copies and undo records have the ids of this process.
    static OxDbDatabase* findDrawingOf(const OxDbDwgFiler* filer);
    static VyreDatabaseDataVyreBase* ofFileOf(const OxDbDwgFiler* filer);
    static void noteIdRead(const OxDbDwgFiler* filer, std::uint32_t oldId, std::uint32_t newId);
    // What an id is filed as.
    static std::uint32_t numberInFile(const OxDbDwgFiler* filer, std::uint32_t id);
    // The id behind a number that was filed without its name; the number itself where nothing else is known of it.
    static std::uint32_t findIdRead(const OxDbDwgFiler* filer, std::uint32_t filed);

    // --- attribute ids to apply again, object by object ---
    // Id 0 only enters the object.
    int addToObjectIdList(OxDbObjectId object, std::uint32_t attributeId);
    static int addToObjectIdListFor(OxDbObjectId object, std::uint32_t attributeId);
    // Tells each object's bin of its ids, once: the lists are gone then. Answers how many objects had one.
    int applyIdLists();
    static int applyIdListsOf(OxDbDatabase* drawing);

    // --- objects to upgrade after opening ---
    int registerUpgradeObject(OxDbObjectId object);
    // Opens each for write and upgrades it; the set stays. Answers how many were upgraded.
    int upgradeRegisteredObjects();

    // --- first use of a drawing ---
    // A callback answers 0 for success.
    using FirstUseCallback = std::uint32_t (*)(OxDbDatabase*);
    static Quarn::ErrorStatus addFirstUseCallback(FirstUseCallback callback);
    static Quarn::ErrorStatus removeFirstUseCallback(FirstUseCallback callback);
    // 1000001 when one failed; the others still ran. One that throws ends the walk.
    static Quarn::ErrorStatus runFirstUseCallbacks(OxDbDatabase* drawing);
    // Runs once for a drawing, as soon as it is used: it gets its settings, where it may have any, between the
    // callbacks' work. What is asked for while the drawing is read waits until it is whole.
    Quarn::ErrorStatus firstUseInit(OxDbDatabase* drawing);
    bool isFirstUseWaiting() const { return initWaiting_; }
    static Quarn::ErrorStatus initDatabaseDataFor(OxDbDatabase* drawing);

    // --- class versions met while reading ---
    static void setHighestObjectVersion(OxDbDatabase* drawing, std::int16_t version);
    static void setHasOlderObjects(OxDbDatabase* drawing);
    static void setHasNewerObjects(OxDbDatabase* drawing);
    // Also tells the framework, once.
    static void setAuditedRead(OxDbAuditInfo* audit, OxDbDatabase* drawing);
    std::int16_t highestVersion() const { return highestVersion_; }
    bool hasOlderObjects() const { return olderObjects_; }
    bool hasNewerObjects() const { return newerObjects_; }
    bool isAuditing() const { return auditing; }

    // --- one pointer for each object, kept for other modules; the first stays ---
    void setObjectAnnotation(void* annotation, const OxDbObject* object);
    void* getObjectAnnotation(const OxDbObject* object) const;
    void removeObjectAnnotation(const OxDbObject* object);

    // --- versions of applications ---
    // That of the last `saveAppVersion`; 0.0.0.0 without one.
    static KivAppVersion getLastSavedAppVersion(OxDbDatabase* drawing);
    static Quarn::ErrorStatus saveAppVersion(OxDbDatabase* drawing, const KivAppVersion& version);
    // The module's own.
    static void saveCurrentAppVersion(OxDbDatabase* drawing);

    // --- plain values ---
    OxArray<OxDbObjectId>& getIdArray() { return idArray_; }
    std::uint32_t getViewportNumber() const { return viewportNumber_; }
    void setViewportNumber(std::uint32_t number) { viewportNumber_ = number; }
    OxDbObjectId getViewportId() const { return viewportId_; }
    void setViewportId(OxDbObjectId id) { viewportId_ = id; }
    OxDbObjectId getAssocNetworkId() const { return assocNetworkId_; }
    void setAssocNetworkId(OxDbObjectId id) { assocNetworkId_ = id; }
    VyreNetworkData& networkData() { return networkData_; }
    // Whether a level-of-detail service was active when the drawing got its data.
    bool lodState() const { return lodState_; }

    // The pool of the texts of script parameters, made when it is missing; the null id when it can't be added. Defined
    // with the pool's class.
    OxDbObjectId getScriptStringPoolId() const;

    // A dictionary for passing use, made at the first request; the null id when it can't be added.
    OxDbObjectId getScratchDictionary();
    static bool clearSaveNames(OxDbDatabase* drawing);

    // Switches and names that the services and the save handling read and write.
    bool auditing = false;
    bool saving = false;
    bool isDocument = false;  // the user has opened it
    bool drawingSwitch = true;
    CString sourceFileName, saveFileName, autoSaveFileName;
    OxDbObjectId clonesSource;  // of the drawing from which the clones are whose ids are translated

private:
    std::unique_ptr<VyreBaseTransactionReactor> transactionReactor_;
    FiledNumbers filedNumbers_;
    std::map<OxDbObjectId, KivULongList> idLists_;
    std::set<OxDbObjectId> upgradeIds_;
    std::map<OxDbObjectId, void*> objectAnnotations_;
    OxArray<OxDbObjectId> idArray_;
    VyreNetworkData networkData_;
    const bool lodState_;
    std::uint32_t viewportNumber_ = 0;
    OxDbObjectId viewportId_, assocNetworkId_, scratchDictionaryId_;
    std::int16_t highestVersion_ = 0;
    bool newerObjects_ = false, olderObjects_ = false, initPending_ = true, initWaiting_ = false;

public:
    // What other rooms keep for the drawing: `data->parts.get<VyreEventLog>()`. They end first, while all else is
    // there.
    DrawingParts<VyreDatabaseDataVyreBase> parts{*this};
};
