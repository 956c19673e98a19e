#pragma once

#include "docmanagement/VyreStovraInterface.h"
#include "docmanagement/VyreStovraProjectPathTree.h"

class OxDbDatabase;
class StovraProject;

// Connects the product with the document server, on which teams keep their projects.
//
// The server is accessed through an add-in (StovraSlots.h). The manager exists only if that add-in is loaded. Functions
// that need no server are static and always work: the working folder and the conversion of paths.
//
//     $/P1/Data/a.dwg          a document path; "\" is also allowed
//     C:\Work\P1\Data\a.dwg    the local copy of this file; the working folder is C:\Work
//
// If the add-in doesn't provide a function, the manager returns false, 0, -1 or an empty list. Functions that call
// VyreStovraInterface throw `stovraNotAvailable` instead, unless their comment says otherwise. A returned status has
// one of these meanings:
//
//     eOk                success
//     eInvalidInput      the request was refused
//     eFileNotFound      the file doesn't exist
//     eCreateFailed      the object couldn't be created
//     eDelDoesNotExist   the server failed
class VyreStovraManager {
public:
    // Returns null if the add-in isn't loaded. Otherwise, always returns the same manager.
    static VyreStovraManager* getInstance();
    static bool isAddInPresent() { return bool(stovraSlots.connectSlot); }
    // Returns whether the add-in is installed on this machine. It doesn't have to be loaded.
    static bool isAddInInstalled();

    VyreStovraManager();
    // Ends the connection.
    virtual ~VyreStovraManager();
    VyreStovraManager(const VyreStovraManager&) = delete;
    VyreStovraManager& operator=(const VyreStovraManager&) = delete;

    // --- functions of the add-in that are only known by number ---
    // Most functions of the add-in are generated from StovraSlots.def at the end of this class. The following three
    // throw `stovraNotAvailable` if the add-in doesn't provide them.
    template <class... A>
    auto forwardSlot4858(A&&... arguments) const {
        return VyreStovraInterface::callSlot4858(std::forward<A>(arguments)...);
    }
    auto forwardSlot4863() const { return VyreStovraInterface::callSlot4863(); }
    auto forwardSlot4864() const { return VyreStovraInterface::callSlot4864(); }

    bool callSlot4809(const CString& text, void* a2, std::int32_t a3, void* a4) const;
    // Return 0 if the add-in throws VyreEllipsis. `callSlot4887` also returns 0 if the add-in throws
    // VyreProxy::Exception.
    std::int64_t callSlot4887() const;
    std::int64_t callSlot4889() const;
    std::int64_t callSlot4890(void* a1) const;

    // --- connection ---
    // The add-in calls this function after it has logged in. The strings come from the log-in, so they must never be
    // logged or filed.
    bool startConnection(const CString& text1, void* unused, const CString& text2, const CString& text3,
                         const std::int64_t* value, bool flag);
    // Read the server's root folder again. `checkConnection` first asks the add-in to connect.
    bool checkConnection();
    bool updateRootFolder();
    void disconnect();
    // The add-in calls this function after its connection has ended.
    void resetConnection();
    bool isConnectionStateDecided();
    bool isConnectionRestricted();
    // If `refresh` is set, asks the add-in. Otherwise returns the last known state.
    bool isLoggedIn(bool refresh);
    void setConnected(bool connected) { connected_ = connected; }
    // Note that `text3` comes before `text2`.
    bool getConnectionTexts(CString& text1, CString& text3, CString& text2) const;
    const char16_t* getConnectedText() const;
    void getRootFolderInfo(std::int64_t& id, CString& path, CString& name) const;
    void setRootFolderInfo(std::int64_t id, const CString& path, const CString& name);

    void setProjectModeOff(const bool& off) { projectModeOff_ = off; }
    bool isProjectModeOff() const { return projectModeOff_; }
    static void setOptionFlagA(bool flag) { optionFlagA_ = flag; }
    static bool getOptionFlagA() { return optionFlagA_; }
    static void setOptionFlagB(bool flag) { optionFlagB_ = flag; }
    static bool getOptionFlagB() { return optionFlagB_; }

    // Decides on which occasions the add-in may ask the user questions. While the module itself starts an operation,
    // usually no questions are allowed.
    struct Interaction {
        bool first = true, second = true, latestFile = true;
    };
    const Interaction& interaction() const { return interaction_; }

    // --- working folder ---
    // The working folder contains the local copies of all projects. `getWorkingFolder` always returns a folder. It
    // returns false if neither this process nor the user's file had a working folder, so that the default was used.
    static bool getWorkingFolder(VyreFilename& folder);
    // Creates the folder if it is missing, and refreshes the list of projects.
    static void setWorkingFolder(const VyreFilename& folder);
    static bool setWorkingFolderInStovra(const VyreFilename& folder);
    // Determines the folder for the user's two project management files below. The paths are relative to the folder for
    // roaming data.
    static void ensureProjectManagementFolder();
    static CString getWorkingFoldersFile();
    static CString getProjectsSelectInfoPath();
    // Returns whether the working folder was specified by the server.
    static bool isServerWorkingFolder();
    static bool queryServerText(bool* flag, VyreFilename& path);
    bool fetchServerWorkingFolder(VyreFilename& folder);
    static bool isFolderWritable(const VyreFilename& folder);

    // --- document paths and local paths ---
    // A path that can't be converted is returned unchanged. One example is the working folder itself without a "\" at
    // its end.
    static VyreFilename getStovraPath(TextView localPath);
    static VyreFilename getLocalPath(TextView documentPath);
    // Returns an empty path if the folder can't be converted.
    VyreFilename getLocalFilePath(TextView documentFolder, TextView fileName) const;
    // Returns the path of a project's "project.xml". `project` is the name or the folder of the project. If it is
    // already the path of that file, it is returned unchanged.
    VyreFilename getProjectXmlPath(TextView project) const;
    void getPointsDatabasePaths(TextView project, VyreFilename& geometry, VyreFilename& status) const;
    CString getProjectStoreFolder(const StovraFolderRecord& record) const;
    // Replaces the working folder by "$" wherever it occurs in the path. If there is no manager, nothing is replaced.
    static VyreFilename replaceWorkingFolder(VyreFilename path);
    // Appends the elements of the path without the "$".
    static void splitStovraPath(const VyreFilename& path, std::vector<VyreFilename>& elements);
    // Return the name of the project that contains the folder, or an empty name if there is none.
    static void getProjectNameOfPath(CString& name, const VyreFilename& documentPath);
    static void getProjectNameOfRecord(CString& name, const StovraFolderRecord& record);

    // --- folders on the server ---
    // The functions replace the contents of a list, but append to a list of ids. They return false if the list is then
    // empty.
    bool getFolderIds(const std::vector<VyreFilename>& paths, StovraIds& ids) const;
    bool getFolderId(const VyreFilename& path, std::int64_t& id) const;
    // Returns -1 if there is no connection or if the add-in fails.
    std::int64_t lookUpFolderId(const VyreFilename& path);
    bool getFolderRecordOfPath(const VyreFilename& path, StovraFolderRecord& record) const;
    // After any exception, returns false and leaves the record unchanged.
    bool getFolderRecord(std::int64_t id, StovraFolderRecord& record) const;
    StovraFolders getFoldersByIds(const StovraIds& ids) const;
    // After any exception, leaves the list unchanged.
    bool getSubFolders(std::int64_t folderId, StovraFolders& folders, bool recursive) const;
    bool getFolderLists(std::int64_t folderId, std::vector<StovraFolders>& lists, bool recursive) const;
    // Return false after any exception.
    bool getProjectFolders(StovraFolders& folders) const;
    bool getFolderContents(std::int64_t folderId, StovraFolders& folders, StovraEntities& files) const;

    StovraFolderRecord& createFolder(StovraFolderRecord& record, std::int64_t parentId, const VyreFilename& name) const;
    // Finds or creates a folder. Upper and lower case don't matter. If the folder can't be created, returns the
    // parent's id.
    std::int64_t getOrCreateChildFolder(std::int64_t unused, std::int64_t parentId, const VyreFilename& name) const;
    // Creates all missing folders of a path, which must begin with "$/". If this fails, returns false, and `failed` is
    // the path of the first folder that couldn't be created.
    bool ensureFolderPath(const VyreFilename& path, std::int64_t& id, VyreFilename& failed) const;
    // Creates all missing folders of a path below the folder `baseId`, and returns the id of the last one. `made`
    // receives all folders on the path. If the path isn't below the base folder, returns `baseId`.
    std::int64_t getOrCreateFolderPath(std::int64_t baseId, const VyreFilename& path, StovraEntityCache* made) const;
    // Creates a folder and marks it as a project. `parent` is the local path of the folder above it.
    Quarn::ErrorStatus createProjectFolder(const CString& name, const CString& description, const VyreFilename& parent,
                                           std::int64_t& id) const;
    bool createProjectFolders(const CString& description, StovraFolders& folders) const;

    // --- files on the server ---
    // After any exception, returns false and leaves the record unchanged.
    bool getEntityRecord(std::int64_t id, StovraEntityRecord& record) const;
    bool getEntityRecordByPath(const VyreFilename& path, StovraEntityRecord& record) const;
    // Returns true only if the server has returned a record for each id.
    bool getEntityRecordsByIds(StovraIds ids, StovraEntities& records);
    // Appends the latest version of each file. A version that is still being changed is skipped if there is an older
    // one.
    bool getLatestVersions(StovraIds ids, StovraEntities& records) const;
    bool getFilesInFolder(std::int64_t folderId, StovraEntities& records, bool recursive) const;
    bool getEntityListsInFolder(std::int64_t folderId, std::vector<StovraEntities>& lists, bool flag) const;
    Quarn::ErrorStatus findFilesByNames(const StovraTexts& names, std::vector<StovraCandidates>& lists) const;
    bool findFileByName(std::int64_t folderId, const VyreFilename& name, StovraEntityRecord& record) const;
    // Finds the record of one of a project's data files in the results of `findFilesByNames`, and removes it from these
    // results.
    bool takeProjectDataFileRecord(TextView project, TextView fileName, const StovraTexts& fileNames,
                                   std::vector<StovraCandidates>& lists, StovraEntityRecord& record) const;
    bool getAssociatedValue(std::int64_t fileId, std::int64_t otherId, std::int64_t& value) const;
    // Appends all given ids whose files aren't associated with the file `fileId`. The ids may be negative, and are
    // appended unchanged.
    void filterUnassociatedIds(std::int64_t fileId, const StovraIds& ids, StovraIds& unassociated) const;
    bool hasRequiredPropertyDefinitions() const;

    // Find the server's record of a local file.
    bool findLocalFileRecord(const CString& localPath, StovraEntityRecord& record, std::int64_t& folderId);
    bool findLocalFileRecordInProject(const CString& projectPath, const CString& localPath, StovraEntityRecord& record,
                                      std::int64_t& projectId, std::int64_t& folderId);
    bool getFile(const CString& localPath, StovraEntityRecord& record);
    // Gets the latest version of the file from the server and stores it at its local path.
    bool getLatestFile(const VyreFilename& documentPath);

    // Adds a new file to a folder on the server.
    Quarn::ErrorStatus addFile(std::int64_t folderId, const VyreFilename& localPath, const CString& comment,
                               StovraEntityRecord& record, bool flagA, std::int32_t number, bool followUp) const;
    // Also sends the list of files with which the new file is associated. Returns `eInvalidInput` after any exception.
    // The file may then be on the server, because the add-in may have thrown the exception after the file was sent.
    Quarn::ErrorStatus addFile(std::int64_t folderId, const VyreFilename& localPath, const CString& comment,
                               const StovraAssociationItems* extraList, StovraEntityRecord& record, bool flagA,
                               std::int32_t number, bool followUp, const VyreStovraAssociationItem& associated) const;
    // Sends a new version of a file. The file is found by its name in the given folder. If `flagB` is set, it can also
    // be in a folder below. But if the local file is in a subfolder of the given folder's local copy, only the same
    // subfolder on the server and those below it are searched. Returns false if there is no such file. The file keeps
    // its associations.
    bool checkInFile(std::int64_t folderId, const VyreFilename& localPath, const CString& comment,
                     const StovraAssociationItems* extraList, bool flagA, StovraEntityRecord& record, bool flagB,
                     std::int32_t number, bool followUp, const VyreStovraAssociationItem& associated) const;
    enum AddStatus { added, noLocalFile, alreadyThere, noFolder, notAdded };
    AddStatus addFileByPath(const VyreFilename& localPath, const VyreFilename& documentPath,
                            StovraEntityRecord& record) const;
    // Adds several files. `files` contains their local paths and document paths. Returns the number of files that are
    // on the server afterwards. For each of the other files, `statuses` receives the reason.
    int addFilesByPath(const std::map<VyreFilename, VyreFilename>& files, StovraEntityCache& records,
                       std::map<VyreFilename, AddStatus>& statuses) const;
    // Checks the file out. `record` receives the file's new record. Returns false if the server refuses.
    bool runFileAction(const StovraFolderRecord& folder, const StovraEntityRecord& file, const CString& text,
                       const void* unused, StovraEntityRecord& record) const;

    // --- information about local files ---
    void refreshFiles(const VyreFilename& path) const;
    bool getFileInfo(const char16_t* path, StovraEntityRecord& record, void* a3 = nullptr, void* a4 = nullptr) const;
    std::int32_t getFileNumber(const VyreFilename& path) const;
    // Returns 0 if there is no such file, 1 if the file's number differs from `number`, and 2 if both are equal.
    int compareFileNumber(const VyreFilename& path, std::int32_t number) const;
    // Returns whether the two-letter code of the file's status begins with M or N.
    static bool isFileStatusMOrN(const VyreFilename& file);
    bool addDependentFiles(const VyreFilename& path, const VyreFilename& normalisedPath, const VyreFilename& source,
                           const CString& file) const;
    // Call the add-in's function for lists of files. With kind 6, it checks the files out.
    bool callWithFileList(int kind, const VyreFilename& path, const CString& text) const;
    bool callWithFileArray(int kind, const CArray<VyreFilename>& files, const CString& text) const;

    // --- projects ---
    bool getProjectDetail(std::int64_t projectId, const CString& path,
                          VyreProjectInfo::VyreProjectDetail& detail) const;
    bool setDescriptionProperties(const VyreFilename& path, const CString& description) const;
    Quarn::ErrorStatus setTypeTagProperties(const VyreFilename& path, const CString& typeTag, bool setVisibility,
                                            bool visible) const;
    Quarn::ErrorStatus updateProjectDescription(std::int64_t projectId, const CString& description) const;
    // If `mirrorLocalFolders` is set, also creates a folder on the server for each folder in `localFolder`.
    Quarn::ErrorStatus createProjectOnServer(const CString& name, const CString& description,
                                             const VyreFilename& localFolder, std::int64_t& id, bool mirrorLocalFolders,
                                             bool quiet) const;
    // Moves the project's data files to the recycle bin. Doesn't fail if a file can't be moved. If `folderId` contains
    // the id of the project's folder, also gets that folder from the server. Then the user must be logged in:
    // otherwise, the function fails and moves nothing.
    Quarn::ErrorStatus deleteLocalProjectData(const CString& localFolder, const std::int64_t* folderId);
    // Compares a project's list of files with a drawing and with the server.
    Quarn::ErrorStatus checkProjectFileTable(OxDbDatabase* drawing, std::int64_t projectId, std::int64_t drawingFileId,
                                             std::int32_t status,
                                             const std::vector<VyreProjectFileProperties>& records);

    // The folders of each project, by kind; for the kinds, see StovraNames.h. Both functions return false if there is
    // no such kind.
    bool getFolderKindEntry(const VyreFilename& project, int kind, std::int64_t& id, VyreFilename& name) const;
    bool setFolderKindEntry(const VyreFilename& project, int kind, std::int64_t id, const VyreFilename& name);
    void clearFolderKindTable() { folderKinds_.clear(); }
    void forgetProjectStores(const std::vector<const StovraProject*>& projects);

    // --- caches that the add-in fills ---
    bool getCachedEntityRecord(const VyreFilename& path, StovraEntityRecord& record) const;
    void mergeEntityRecords(const StovraEntityCache& records);
    bool findEntriesUnderPath(const VyreFilename& path, std::vector<StovraFolderEntry>& entries) const;
    bool removeCachedFileEntry(const VyreFilename& path);
    // Appends the objects that are published in a project's folder and below it. Returns false if the cache doesn't
    // contain the folder.
    bool collectProjectFiles(const VyreFilename& project, std::vector<VyreProjectFileProperties>& files) const;
    // Remove entries from the caches, and ask the add-in to fill them again. If `selectedOnly` is set, only entries
    // below the given paths are removed.
    void releaseFiles(bool release, bool selectedOnly, const std::vector<VyreFilename>& paths);
    void releaseFolders(bool release, bool selectedOnly, const std::vector<VyreFilename>& paths);
    void releaseAll(const std::vector<VyreFilename>& paths, bool files, bool folders, bool selectedOnly);
    // Ask the add-in to read files or folders again. Return 0 if there is no add-in.
    std::int64_t callSlot4822(const StovraPaths& paths);
    std::int64_t callSlot4830(const StovraPaths& paths);

    // --- other functions ---
    // Objects that `erasePendingObjects` will erase after the server has answered. Each object is erased only once,
    // because the user may restore it. If it is in use, a later call erases it. Objects that don't belong to the
    // product are never erased.
    void setPendingDeletions(const std::vector<OxDbObjectId>& objects) { pendingDeletions_ = objects; }
    void erasePendingObjects();
    VyreStovraProjectPathTree& projectPathTree() { return projectPathTree_; }
    static void showNotice(const CString& text);
    // See StovraSlots.h.
    static void setSuppressDrawingUpkeep(bool suppress) { ::setSuppressDrawingUpkeep(suppress); }
    static bool isSuppressingDrawingUpkeep() { return isDrawingUpkeepSuppressed(); }
    // The same two functions, under the names that other modules use.
    static void setSuspendFlag(bool suspend) { setSuppressDrawingUpkeep(suspend); }
    static bool getSuspendFlag() { return isSuppressingDrawingUpkeep(); }

    // Used by other modules to pass related values together.
    class PermissionHandler {
    public:
        virtual ~PermissionHandler() = default;
        CString text;
    };
    class OwnerShipHandler {
    public:
        OwnerShipHandler(const CString& path, const StovraIds& ids) : ids(ids), path(path) {}
        OwnerShipHandler(const CString& path, std::int64_t id) : ids{id}, path(path) {}
        virtual ~OwnerShipHandler() = default;
        StovraIds ids, secondIds;
        bool flag = false;
        CString path;
    };

private:
    friend class InteractionFlagsScope;
    void readRootFolder();

    Interaction interaction_;
    std::int64_t rootFolderId_ = -1;
    CString rootFolderPath_, rootFolderName_;
    bool connected_ = false;
    int connectionState_ = 0;  // 0 undecided, 2 decided, -1 restricted
    CString connectionText1_, connectionText2_, connectionText3_;
    std::int64_t connectionValue_ = 0;
    bool connectionFlag_ = false;
    bool projectModeOff_ = false;
    StovraEntityCache entityRecords_;
    StovraFolderCache folderEntries_;
    std::map<VyreFilename, StovraKindFolders> folderKinds_;
    std::vector<OxDbObjectId> pendingDeletions_;
    VyreStovraProjectPathTree projectPathTree_;

    static bool optionFlagA_, optionFlagB_;

public:
    // --- functions of the add-in, generated from StovraSlots.def ---
#define slot(...)
#define quiet(number, name, operation, answer, ...)                            \
    template <class... A>                                                      \
    auto operation(A&&... arguments) const {                                   \
        return stovraSlots.name.orElse(answer, std::forward<A>(arguments)...); \
    }
#define connected(number, name, operation, answer, ...)                              \
    template <class... A>                                                            \
    auto operation(A&&... arguments) const {                                         \
        if (!connected_) return typename decltype(stovraSlots.name)::Answer(answer); \
        return stovraSlots.name.orElse(answer, std::forward<A>(arguments)...);       \
    }
#include "docmanagement/base/StovraSlots.def"
};
