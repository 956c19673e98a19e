#pragma once

#include <map>

#include "docmanagement/StovraProjects.h"
#include "docmanagement/base/StovraRecords.h"
#include "projects/VyreProjectItemArray.h"
#include "projects/VyreProjectStoreExtension.h"

class VyrePseShareObjectBase;
class VyreStovraManager;

using VyreProjectStoreExtensionArray = VyreProjectItemArrayTempl<VyreProjectStoreExtension>;

// A project: a folder in the working folder, and the data that the document server has about it.
//
// A project is either local or managed on the server. Only a managed project has extensions. Some extensions contain
// the objects that the project shares with drawings of other projects.
class VyreProjectStore : public VyreRefreshCallbackOriginator, public StovraProject {
public:
    enum State : std::int32_t { kLocal = 1, kManaged = 2 };

    // The caller must then set the name with `SetName`.
    VyreProjectStore(const CString& folder, const StovraProjectEntry& entry);
    ~VyreProjectStore() override;
    VyreProjectStore(const VyreProjectStore&) = delete;
    VyreProjectStore& operator=(const VyreProjectStore&) = delete;

    // --- name and folder ---
    std::int64_t GetId() const { return entry_.folder.id; }
    const CString& GetName() const { return name_; }
    void SetName(const CString& name);
    // The folder that contains the project's own folder. `SetFolder` deletes the extensions and everything that depends
    // on them.
    const CString& GetFolder() const { return folder_; }
    void SetFolder(const CString& folder);
    // Return the local path and the document path of the project's folder, such as "C:\Work\P1" and "$/P1".
    CString GetProjectPath() const;
    CString GetRelativeProjectPath() const;

    // --- data from the server ---
    const StovraProjectEntry& GetEntry() const { return entry_; }
    void SetEntry(const StovraProjectEntry& entry) { entry_ = entry; }
    bool IsManaged() const { return entry_.state == kManaged; }
    // Returns the document manager of the process, or null if there is none.
    VyreStovraManager* GetManager() const;
    // Returns the server's data about the project. They are read again if the document state requires it.
    VyreProjectInfo::VyreProjectDetail& GetProjectDetail();
    void SetDetail(const VyreProjectInfo::VyreProjectDetail& detail) { detail_ = detail; }
    // With 0, the project's detail is up to date. With 1 or 3, it must be read again.
    void setDocumentState(std::int32_t state) { documentState_ = state; }
    void UpdateDescription(const CString& description);
    // For a local project: whether the server lists it as one of the user's projects.
    bool IsListed() const { return isListed_; }
    void SetListed(bool listed) { isListed_ = listed; }
    bool IsCurrent() const;
    // Turns a local project into a managed one: creates all its extensions, and publishes their files.
    bool SetUpManagedProject();

    // --- folders by kind (docmanagement/StovraNames.h) ---
    // Returns -1 if there is no such folder. If `create` is set, creates it and the folders above it.
    std::int64_t GetFolderId(int kind, bool create);
    void RefreshFolderTable();
    // Returns the project's own name for the folder, or else the usual name in the user's language.
    CString GetFolderName(int kind) const;
#define VYRE_PROJECT_FOLDER_NAME(kind, operation) \
    CString operation() const {                   \
        return GetFolderName(kind);               \
    }
    VYRE_PROJECT_FOLDER_NAME(1, GetDataFolderName)
    VYRE_PROJECT_FOLDER_NAME(2, GetPointsFolderName)
    VYRE_PROJECT_FOLDER_NAME(3, GetSurveyDatabaseFolderName)
    VYRE_PROJECT_FOLDER_NAME(4, GetAlignmentsFolderName)
    VYRE_PROJECT_FOLDER_NAME(5, GetCenterlineAlignmentsFolderName)
    VYRE_PROJECT_FOLDER_NAME(6, GetOffsetAlignmentsFolderName)
    VYRE_PROJECT_FOLDER_NAME(7, GetCurbReturnAlignmentsFolderName)
    VYRE_PROJECT_FOLDER_NAME(8, GetMiscellaneousAlignmentsFolderName)
    VYRE_PROJECT_FOLDER_NAME(9, GetRailAlignmentsFolderName)
    VYRE_PROJECT_FOLDER_NAME(10, GetProfilesFolderName)
    VYRE_PROJECT_FOLDER_NAME(11, GetSurfacesFolderName)
    VYRE_PROJECT_FOLDER_NAME(12, GetPipeNetworksFolderName)
    VYRE_PROJECT_FOLDER_NAME(13, GetPressurePipeNetworksFolderName)
    VYRE_PROJECT_FOLDER_NAME(14, GetViewFrameGroupsFolderName)
    VYRE_PROJECT_FOLDER_NAME(15, GetCorridorsFolderName)
    VYRE_PROJECT_FOLDER_NAME(16, GetSampleLineGroupsFolderName)
#undef VYRE_PROJECT_FOLDER_NAME

    // --- extensions ---
    // Find the extension of this class or of a derived class. Return null if there is none, or if it can't be created.
    VyreProjectStoreExtension* GetExtension(const CRuntimeClass* extensionClass) const;
    VyreProjectStoreExtension* GetOrCreateExtension(const CRuntimeClass* extensionClass);
    // Finds the project by its document path. Upper and lower case don't matter.
    static VyreProjectStoreExtension* GetExtensionOfProject(const CString& relativePath,
                                                            const CRuntimeClass* extensionClass);
    // All extensions of a kind are created together, except those of the kind `kOther`.
    enum ExtensionKind { kOther, kShortcuts, kSharedObjects, kPointsAndSurvey };
    static ExtensionKind GetExtensionKind(const CRuntimeClass* extensionClass);
    void CreateExtension(const CRuntimeClass* extensionClass);
    void CreateExtensionsOfKind(int kind);  // 0 creates all kinds
    void DeleteExtension(VyreProjectStoreExtension* extension);
    void DeleteExtensionsOf(const CRuntimeClass* extensionClass);

    // --- shared objects ---
    // Appends the extensions that contain shared objects.
    void GetSharedObjects(std::vector<VyrePseShareObjectBase*>& objects);
    // Maps the type names of shared objects to the extensions that contain these objects. Upper and lower case differ.
    // If two extensions have the same type name, the first one is used.
    using SharedObjects = std::map<CString, VyrePseShareObjectBase*>;
    const SharedObjects& BuildItemNameIndex();
    VyrePseShareObjectBase* FindSharedObjectByName(const CString& name);
    // Returns the shortcuts of all objects that the project publishes. Never returns null.
    VyreDataShortcuts* GetShortcuts();

    CString projectName() const override {
        return name_;
    }
    VyreFilename projectPath() const override {
        return VyreFilename(GetProjectPath());
    }
    VyreFilename relativeProjectPath() const override {
        return VyreFilename(GetRelativeProjectPath());
    }
    void updateDescription(const CString& description) override {
        UpdateDescription(description);
    }

private:
    void ReleaseFilesOfKind(const CRuntimeClass* extensionClass);
    void DropExtensions();

    CString name_, folder_;
    StovraProjectEntry entry_;
    VyreProjectInfo::VyreProjectDetail detail_;
    std::int32_t documentState_ = 0;
    bool isListed_ = false;
    bool shortcutsNeedReload_ = true;
    std::shared_ptr<VyreDataShortcuts> shortcuts_;  // shared with VyreBaseProjectStoreExtension, if the project has one
    SharedObjects sharedObjects_;
    VyreProjectStoreExtension::ClassArray indexedClasses_;  // the registered classes when `sharedObjects_` was filled
    VyreProjectStoreExtensionArray extensions_;
};
