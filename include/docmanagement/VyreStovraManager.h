#pragma once

#include "docmanagement/VyreStovraInterface.h"
#include "docmanagement/VyreStovraProjectPathTree.h"

class OxDbDatabase;
class StovraProject;

// The way to the document server, where teams keep their projects.
//
// The server belongs to an add-in (StovraSlots.h), and there is a manager only once that is there. What needs no server
// is static and always works: the working folder and the mapping of paths.
//
//     $/P1/Data/a.dwg       a document path; "\" is as good
//     C:\Work\P1\Data\a.dwg its local copy, below the working folder
//
// An operation answers false, 0, -1 or an empty list where the add-in offers nothing. Those that go through
// `VyreStovraInterface` let `stovraNotAvailable` pass instead, unless they say otherwise. Statuses are the host's:
// 0 done, `eInvalidInput` refused, `eFileNotFound` no such file, `eCreateFailed` not made, `eDelDoesNotExist` failed on
// the server.
class VyreStovraManager {
public:
    // Null without the add-in; else always the same one.
    static VyreStovraManager* getInstance();
    static bool isAddInPresent() { return bool(stovraSlots.connectSlot); }
    // Whether the add-in's files are on this machine, loaded or not.
    static bool isAddInInstalled();

    VyreStovraManager();
    // Ends the connection.
    virtual ~VyreStovraManager();
    VyreStovraManager(const VyreStovraManager&) = delete;
    VyreStovraManager& operator=(const VyreStovraManager&) = delete;

    // --- more of the add-in's functions: most stand at the end, made from StovraSlots.def ---
    // These let `stovraNotAvailable` pass.
    template <class... A>
    auto forwardSlot4858(A&&... arguments) const {
        return VyreStovraInterface::callSlot4858(std::forward<A>(arguments)...);
    }
    auto forwardSlot4863() const { return VyreStovraInterface::callSlot4863(); }
    auto forwardSlot4864() const { return VyreStovraInterface::callSlot4864(); }

    bool callSlot4809(const CString& text, void* a2, std::int32_t a3, void* a4) const;
    // 0 also where the add-in throws: the first answers so after any exception, the others after a VyreEllipsis.
    std::int64_t callSlot4887() const;
    std::int64_t callSlot4889() const;
    std::int64_t callSlot4890(void* a1) const;

    // --- connection ---
    // The add-in calls this when it has logged in. The texts come from the log-in: they are neither logged nor filed.
    bool startConnection(const CString& text1, void* unused, const CString& text2, const CString& text3,
                         const std::int64_t* value, bool flag);
    // Asks the add-in, and reads the server's root folder anew.
    bool checkConnection();
    bool updateRootFolder();
    void disconnect();
    // The add-in calls this when its connection has ended.
    void resetConnection();
    bool isConnectionStateDecided();
    bool isConnectionRestricted();
    // Asks the add-in only when told to.
    bool isLoggedIn(bool refresh);
    void setConnected(bool connected) { connected_ = connected; }
    // In this order: the first, the third and the second one.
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

    // Whether the add-in may ask the user, for three occasions. All are off while the module asks on its own.
    struct Interaction {
        bool first = true, second = true, latestFile = true;
    };
    const Interaction& interaction() const { return interaction_; }

    // --- working folder: the local home of all projects ---
    // Never empty afterwards. False when neither this process nor the user's file knew one, and the default was taken.
    static bool getWorkingFolder(VyreFilename& folder);
    // Makes it when it's missing, and reads the projects anew.
    static void setWorkingFolder(const VyreFilename& folder);
    static bool setWorkingFolderInStovra(const VyreFilename& folder);
    // The user's own folder for it, relative to that for roaming data.
    static void ensureProjectManagementFolder();
    static CString getWorkingFoldersFile();
    static CString getProjectsSelectInfoPath();
    // Whether the working folder came from the server.
    static bool isServerWorkingFolder();
    static bool queryServerText(bool* flag, VyreFilename& path);
    bool fetchServerWorkingFolder(VyreFilename& folder);
    static bool isFolderWritable(const VyreFilename& folder);

    // --- document paths and local paths ---
    // What can't be mapped comes back as it is, also the working folder without a "\" at its end.
    static VyreFilename getStovraPath(TextView localPath);
    static VyreFilename getLocalPath(TextView documentPath);
    // Empty for what is no document path.
    VyreFilename getLocalFilePath(TextView documentFolder, TextView fileName) const;
    // By the project's name; the file's own path stays.
    VyreFilename getProjectXmlPath(TextView project) const;
    void getPointsDatabasePaths(TextView project, VyreFilename& geometry, VyreFilename& status) const;
    CString getProjectStoreFolder(const StovraFolderRecord& record) const;
    // "$" in place of the working folder, wherever that stands. Without a manager nothing is replaced.
    static VyreFilename replaceWorkingFolder(VyreFilename path);
    // Appends the elements without "$".
    static void splitStovraPath(const VyreFilename& path, std::vector<VyreFilename>& elements);
    // Of the project that the path lies in; empty when there is none.
    static void getProjectNameOfPath(CString& name, const VyreFilename& documentPath);
    static void getProjectNameOfRecord(CString& name, const StovraFolderRecord& record);

    // --- folders on the server ---
    // Out lists are replaced, except for the ids. False for an empty list.
    bool getFolderIds(const std::vector<VyreFilename>& paths, StovraIds& ids) const;
    bool getFolderId(const VyreFilename& path, std::int64_t& id) const;
    // -1 when not connected, and when the add-in fails.
    std::int64_t lookUpFolderId(const VyreFilename& path);
    bool getFolderRecordOfPath(const VyreFilename& path, StovraFolderRecord& record) const;
    // False, and the record stays, after any exception.
    bool getFolderRecord(std::int64_t id, StovraFolderRecord& record) const;
    StovraFolders getFoldersByIds(const StovraIds& ids) const;
    // False after any exception.
    bool getSubFolders(std::int64_t folderId, StovraFolders& folders, bool recursive) const;
    bool getFolderLists(std::int64_t folderId, std::vector<StovraFolders>& lists, bool recursive) const;
    bool getProjectFolders(StovraFolders& folders) const;
    bool getFolderContents(std::int64_t folderId, StovraFolders& folders, StovraEntities& files) const;

    StovraFolderRecord& createFolder(StovraFolderRecord& record, std::int64_t parentId, const VyreFilename& name) const;
    // Without case. The parent's id when the folder can't be made.
    std::int64_t getOrCreateChildFolder(std::int64_t unused, std::int64_t parentId, const VyreFilename& name) const;
    // Makes what is missing of a path that begins with "$/". `failed` is the first folder that couldn't be made.
    bool ensureFolderPath(const VyreFilename& path, std::int64_t& id, VyreFilename& failed) const;
    // Makes what is missing below a folder that is there, and enters all in `made`. Answers the last one; the base for
    // a path that isn't below it.
    std::int64_t getOrCreateFolderPath(std::int64_t baseId, const VyreFilename& path, StovraEntityCache* made) const;
    // Below a local folder, marked as a project.
    Quarn::ErrorStatus createProjectFolder(const CString& name, const CString& description, const VyreFilename& parent,
                                           std::int64_t& id) const;
    bool createProjectFolders(const CString& description, StovraFolders& folders) const;

    // --- files on the server ---
    // False, and the record stays, after any exception.
    bool getEntityRecord(std::int64_t id, StovraEntityRecord& record) const;
    bool getEntityRecordByPath(const VyreFilename& path, StovraEntityRecord& record) const;
    // Exactly one for each id, else false.
    bool getEntityRecordsByIds(StovraIds ids, StovraEntities& records);
    // Appends them.
    bool getLatestVersions(StovraIds ids, StovraEntities& records) const;
    bool getFilesInFolder(std::int64_t folderId, StovraEntities& records, bool recursive) const;
    bool getEntityListsInFolder(std::int64_t folderId, std::vector<StovraEntities>& lists, bool flag) const;
    Quarn::ErrorStatus findFilesByNames(const StovraTexts& names, std::vector<StovraCandidates>& lists) const;
    bool findFileByName(std::int64_t folderId, const VyreFilename& name, StovraEntityRecord& record) const;
    // Takes the record of one of a project's data files out of what `findFilesByNames` has found.
    bool takeProjectDataFileRecord(TextView project, TextView fileName, const StovraTexts& fileNames,
                                   std::vector<StovraCandidates>& lists, StovraEntityRecord& record) const;
    bool getAssociatedValue(std::int64_t fileId, std::int64_t otherId, std::int64_t& value) const;
    // Appends those of the ids that have nothing to do with the file. Their signs stay.
    void filterUnassociatedIds(std::int64_t fileId, const StovraIds& ids, StovraIds& unassociated) const;
    bool hasRequiredPropertyDefinitions() const;

    // The server's record of a local file.
    bool findLocalFileRecord(const CString& localPath, StovraEntityRecord& record, std::int64_t& folderId);
    bool findLocalFileRecordInProject(const CString& projectPath, const CString& localPath, StovraEntityRecord& record,
                                      std::int64_t& projectId, std::int64_t& folderId);
    bool getFile(const CString& localPath, StovraEntityRecord& record);
    // Brings the file's latest version to its local place.
    bool getLatestFile(const VyreFilename& documentPath);

    // A new file on the server.
    Quarn::ErrorStatus addFile(std::int64_t folderId, const VyreFilename& localPath, const CString& comment,
                               StovraEntityRecord& record, bool flagA, std::int32_t number, bool followUp) const;
    // With the files that it's associated with. `eInvalidInput` also when only the follow-up failed: the file may be
    // there then.
    Quarn::ErrorStatus addFile(std::int64_t folderId, const VyreFilename& localPath, const CString& comment,
                               const StovraAssociationItems* extraList, StovraEntityRecord& record, bool flagA,
                               std::int32_t number, bool followUp, const VyreStovraAssociationItem& associated) const;
    // A new version of the folder's file of that name; with `flagB` of one below it when it has none itself. Its
    // associations stay.
    bool checkInFile(std::int64_t folderId, const VyreFilename& localPath, const CString& comment,
                     const StovraAssociationItems* extraList, bool flagA, StovraEntityRecord& record, bool flagB,
                     std::int32_t number, bool followUp, const VyreStovraAssociationItem& associated) const;
    enum AddStatus { added, noLocalFile, alreadyThere, noFolder, notAdded };
    AddStatus addFileByPath(const VyreFilename& localPath, const VyreFilename& documentPath,
                            StovraEntityRecord& record) const;
    // By local path. Answers how many are on the server afterwards; the others' statuses come back.
    int addFilesByPath(const std::map<VyreFilename, VyreFilename>& files, StovraEntityCache& records,
                       std::map<VyreFilename, AddStatus>& statuses) const;
    // Checks the file out; its record is the one from then.
    bool runFileAction(const StovraFolderRecord& folder, const StovraEntityRecord& file, const CString& text,
                       const void* unused, StovraEntityRecord& record) const;

    // --- what the add-in knows of local files ---
    void refreshFiles(const VyreFilename& path) const;
    bool getFileInfo(const char16_t* path, StovraEntityRecord& record, void* a3 = nullptr, void* a4 = nullptr) const;
    std::int32_t getFileNumber(const VyreFilename& path) const;
    // 0 no such file, 1 another number, 2 the same one.
    int compareFileNumber(const VyreFilename& path, std::int32_t number) const;
    // Whether the file's two-letter status begins with M or N.
    static bool isFileStatusMOrN(const VyreFilename& file);
    bool addDependentFiles(const VyreFilename& path, const VyreFilename& normalisedPath, const VyreFilename& source,
                           const CString& file) const;
    // Kind 6 checks files out.
    bool callWithFileList(int kind, const VyreFilename& path, const CString& text) const;
    bool callWithFileArray(int kind, const CArray<VyreFilename>& files, const CString& text) const;

    // --- projects ---
    bool getProjectDetail(std::int64_t projectId, const CString& path,
                          VyreProjectInfo::VyreProjectDetail& detail) const;
    bool setDescriptionProperties(const VyreFilename& path, const CString& description) const;
    Quarn::ErrorStatus setTypeTagProperties(const VyreFilename& path, const CString& typeTag, bool setVisibility,
                                            bool visible) const;
    Quarn::ErrorStatus updateProjectDescription(std::int64_t projectId, const CString& description) const;
    // `mirrorLocalFolders` also makes a folder for each local one.
    Quarn::ErrorStatus createProjectOnServer(const CString& name, const CString& description,
                                             const VyreFilename& localFolder, std::int64_t& id, bool mirrorLocalFolders,
                                             bool quiet) const;
    // To the recycle bin. A file that stays is no failure.
    Quarn::ErrorStatus deleteLocalProjectData(const CString& localFolder, const std::int64_t* folderId);
    // Compares a project's list of files with a drawing and with the server.
    Quarn::ErrorStatus checkProjectFileTable(OxDbDatabase* drawing, std::int64_t projectId, std::int64_t drawingFileId,
                                             std::int32_t status,
                                             const std::vector<VyreProjectFileProperties>& records);

    // The folders of each project by kind (StovraNames.h); kinds that don't exist are refused.
    bool getFolderKindEntry(const VyreFilename& project, int kind, std::int64_t& id, VyreFilename& name) const;
    bool setFolderKindEntry(const VyreFilename& project, int kind, std::int64_t id, const VyreFilename& name);
    void clearFolderKindTable() { folderKinds_.clear(); }
    void forgetProjectStores(const std::vector<const StovraProject*>& projects);

    // --- what the add-in has reported ---
    bool getCachedEntityRecord(const VyreFilename& path, StovraEntityRecord& record) const;
    void mergeEntityRecords(const StovraEntityCache& records);
    bool findEntriesUnderPath(const VyreFilename& path, std::vector<StovraFolderEntry>& entries) const;
    bool removeCachedFileEntry(const VyreFilename& path);
    // Published objects below a project's folder. False when nothing is known of it.
    bool collectProjectFiles(const VyreFilename& project, std::vector<VyreProjectFileProperties>& files) const;
    // Forget what was reported, of the given paths or of all, and let the add-in fill it in anew.
    void releaseFiles(bool release, bool selectedOnly, const std::vector<VyreFilename>& paths);
    void releaseFolders(bool release, bool selectedOnly, const std::vector<VyreFilename>& paths);
    void releaseAll(const std::vector<VyreFilename>& paths, bool files, bool folders, bool selectedOnly);
    // The add-in reports files, or folders, anew. 0 without one.
    std::int64_t callSlot4822(const StovraPaths& paths);
    std::int64_t callSlot4830(const StovraPaths& paths);

    // --- the rest ---
    // Product objects that go when the server's answer is there. Objects of others stay.
    void setPendingDeletions(const std::vector<OxDbObjectId>& objects) { pendingDeletions_ = objects; }
    void erasePendingObjects();
    VyreStovraProjectPathTree& projectPathTree() { return projectPathTree_; }
    static void showNotice(const CString& text);
    // See StovraSlots.h.
    static void setSuppressDrawingUpkeep(bool suppress) { ::setSuppressDrawingUpkeep(suppress); }
    static bool isSuppressingDrawingUpkeep() { return isDrawingUpkeepSuppressed(); }
    // The same switch, as drawings call it.
    static void setSuspendFlag(bool suspend) { setSuppressDrawingUpkeep(suspend); }
    static bool getSuspendFlag() { return isSuppressingDrawingUpkeep(); }

    // Other modules' holders of what belongs together.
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
    // --- the add-in's functions, one to one ---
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
