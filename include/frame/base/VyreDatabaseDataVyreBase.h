#pragma once

#include <map>
#include <set>

#include "Utils/KivULongList.h"
#include "frame/base/ClassRegistration.h"
#include "frame/base/DatabaseHooks.h"
#include "frame/base/DrawingParts.h"
#include "frame/base/FileIdMap.h"
#include "frame/base/FileTimeCache.h"
#include "framework/KivAppVersion.h"
#include "framework/KivDatabaseData.h"
#include "geometry/OxArray.h"
#include "runtime/OxDbObjectId.h"

class OxDbAuditInfo;
class OxDbDwgFiler;
class VyreBaseTransactionReactor;

// Base class of the product's data for a drawing. The framework creates, stores and deletes such data.
class VyreDatabaseData : public KivDatabaseData {
    VYRE_DECLARE_CLASS(VyreDatabaseData);
};

// An object that can upgrade itself after its drawing has been opened.
class IVyreDwgUpgradeObject {
public:
    virtual ~IVyreDwgUpgradeObject() = default;
    // May be called several times for the same object. If the drawing is attached to another one, it is called once
    // after reading and once more after attaching.
    virtual void upgradeAfterOpen() = 0;
};

// A pointer that other modules can store for a drawing. It isn't owned.
class VyreNetworkData {
public:
    virtual ~VyreNetworkData() = default;
    virtual void setData(void* data) { data_ = data; }
    virtual void* getData() const { return data_; }

    // If `drawing` is null, the working drawing is used. Returns null if the drawing has no product data.
    static VyreNetworkData* getNetworkData(OxDbDatabase* drawing);

private:
    void* data_ = nullptr;
};

// The data that this module keeps in memory for a drawing. It isn't saved, and exists as long as the drawing is open.
//
// `VyreBaseServices::getDatabaseData` returns it. The static functions find the data of the given drawing themselves.
// If there is none, they return an empty result (0, false or null). That is the case for a null pointer and while the
// base services aren't running.
//
// The class also inherits the static functions of `DatabaseHooks` and `FileTimeCache`, because other modules call them
// by its name. They don't belong to a single drawing.
class VyreDatabaseDataVyreBase : public VyreDatabaseData, public DatabaseHooks, public FileTimeCache {
    VYRE_DECLARE_CLASS(VyreDatabaseDataVyreBase);

    VyreDatabaseDataVyreBase();
    ~VyreDatabaseDataVyreBase() override;

    static VyreDatabaseDataVyreBase* of(OxDbDatabase* drawing);

    // Also starts to follow the drawing's transactions.
    void initForDatabase(OxDbDatabase* drawing) override;
    // Returns null if the drawing has no transactions.
    VyreBaseTransactionReactor* transactionReactor() const { return transactionReactor_.get(); }

    // --- ids with other numbers in the drawing's file: see FileIdMap ---
    // Returns 0 if the old id already has a new id. `findIdRemap` then still returns the first one.
    int addIdRemap(const std::uint32_t& oldId, const std::uint32_t& newId, const CString& name = {});
    // Returns 0 if the id hasn't changed.
    std::uint32_t findIdRemap(std::uint32_t oldId) const;
    FileIdMap& fileIdMap() { return fileIdMap_; }
    static int addIdRemapFor(OxDbDatabase* drawing, const std::uint32_t& oldId, const std::uint32_t& newId);
    // The following functions are for code that files objects. They use the drawing of the filer. If it has none, they
    // use the drawing that is being read or attached, or else the working drawing.
    //
    // Only files can contain numbers that differ from the ids of this process. Filers for copying and undo always
    // contain the ids themselves, so `ofFileOf` returns null for them.
    static OxDbDatabase* findDrawingOf(const OxDbDwgFiler* filer);
    static VyreDatabaseDataVyreBase* ofFileOf(const OxDbDwgFiler* filer);
    // Returns the drawing from which objects were last copied to this one, or null.
    static OxDbDatabase* findSourceOfClones(OxDbDatabase* drawing);
    static void recordIdRead(const OxDbDwgFiler* filer, std::uint32_t oldId, std::uint32_t newId);
    // Returns the number to write for an id. A module that files an id without its name must write this number, not the
    // id itself. The two can differ if the drawing contains objects whose module isn't loaded.
    static std::uint32_t numberInFile(const OxDbDwgFiler* filer, std::uint32_t id);
    // Returns the id for a number that was read without its name. If nothing is known about the number, returns the
    // number itself.
    static std::uint32_t findIdRead(const OxDbDwgFiler* filer, std::uint32_t filed);

    // --- attributes that are set again after opening, for each object ---
    // If the attribute id is 0, only the object is added to the list.
    int addToObjectIdList(OxDbObjectId object, std::uint32_t attributeId);
    static int addToObjectIdListFor(OxDbObjectId object, std::uint32_t attributeId);
    // Notifies each object of the attributes in its list, and clears all lists. Returns the number of notified objects.
    int applyIdLists();
    static int applyIdListsOf(OxDbDatabase* drawing);

    // --- objects to upgrade after opening ---
    int registerUpgradeObject(OxDbObjectId object);
    // Opens each registered object for write and upgrades it. The objects remain registered. Returns how many were
    // upgraded.
    int upgradeRegisteredObjects();

    // --- first use of a drawing ---
    // Callbacks are called once for each drawing that contains objects of the product when it is read from its file.
    // They aren't called for new drawings: modules prepare these in `onDrawingOpened` (framework/KivAppMox.h). A
    // callback returns 0 if it was successful.
    using FirstUseCallback = std::uint32_t (*)(OxDbDatabase*);
    static Quarn::ErrorStatus addFirstUseCallback(FirstUseCallback callback);
    static Quarn::ErrorStatus removeFirstUseCallback(FirstUseCallback callback);
    // Returns 1000001 if a callback has failed. The remaining ones are still called, unless a callback throws an
    // exception.
    static Quarn::ErrorStatus runFirstUseCallbacks(OxDbDatabase* drawing);
    // Prepares the drawing for its first use: creates the container of the class nodes, calls the callbacks, and
    // creates the settings if the drawing may have any. Does this only once. If the drawing is still being read, this
    // is postponed until all of it has been read.
    Quarn::ErrorStatus firstUseInit(OxDbDatabase* drawing);
    bool isFirstUseWaiting() const { return initWaiting_; }
    static Quarn::ErrorStatus initDatabaseDataFor(OxDbDatabase* drawing);

    // --- class versions found while reading ---
    static void setHighestObjectVersion(OxDbDatabase* drawing, std::int16_t version);
    static void setHasOlderObjects(OxDbDatabase* drawing);
    static void setHasNewerObjects(OxDbDatabase* drawing);
    // Records that the drawing is being audited, and notifies the framework of this. Does nothing if `audit` is null.
    static void setAuditedRead(OxDbAuditInfo* audit, OxDbDatabase* drawing);
    std::int16_t highestVersion() const { return highestVersion_; }
    bool hasOlderObjects() const { return olderObjects_; }
    bool hasNewerObjects() const { return newerObjects_; }
    bool isAuditing() const { return auditing; }

    // --- a pointer that other modules can store for an object; it can be removed, but not replaced ---
    void setObjectAnnotation(void* annotation, const OxDbObject* object);
    void* getObjectAnnotation(const OxDbObject* object) const;
    void removeObjectAnnotation(const OxDbObject* object);

    // --- versions of applications ---
    // The version that was last saved by `saveAppVersion`, or 0.0.0.0 if there is none.
    static KivAppVersion getLastSavedAppVersion(OxDbDatabase* drawing);
    static Quarn::ErrorStatus saveAppVersion(OxDbDatabase* drawing, const KivAppVersion& version);
    // Saves the version of this module.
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
    // Returns whether a service for the level of detail was active when this data was created.
    bool lodState() const { return lodState_; }

    // Returns the pool with the strings of script parameters, and creates it if it is missing. Returns the null id if
    // it can't be created. Defined in the same file as the pool's class.
    OxDbObjectId getScriptStringPoolId() const;

    // Returns a dictionary for temporary data. It is created at the first call. Returns the null id if it can't be
    // created.
    OxDbObjectId getScratchDictionary();
    static bool clearSaveNames(OxDbDatabase* drawing);

    // Variables that are set by the base services and when the drawing is saved.
    bool auditing = false;
    bool saving = false;
    bool isDocument = false;  // the user has opened the drawing
    bool drawingSwitch = true;
    CString sourceFileName, saveFileName, autoSaveFileName;
    OxDbObjectId clonesSource;  // an object of the drawing from which objects were last copied to this one

private:
    std::unique_ptr<VyreBaseTransactionReactor> transactionReactor_;
    FileIdMap fileIdMap_;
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
    // Data that other rooms keep for the drawing, for example `data->parts.get<VyreEventLog>()`. It is destroyed before
    // all other members, so it can still use them.
    DrawingParts<VyreDatabaseDataVyreBase> parts{*this};
};
