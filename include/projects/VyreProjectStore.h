#pragma once

#include <map>

#include "docmanagement/StovraProjects.h"
#include "docmanagement/base/StovraRecords.h"
#include "projects/VyreProjectItemArray.h"
#include "projects/VyreProjectStoreExtension.h"

class VyrePseShareObjectBase;
class VyreStovraManager;

using VyreProjectStoreExtensionArray = VyreProjectItemArrayTempl<VyreProjectStoreExtension>;

// One project: a folder in the working folder, and what the document server knows of it.
//
// A project is local or managed on the server. Only a managed one has extensions and, in them, objects that it shares
// with other projects' drawings.
class VyreProjectStore : public VyreRefreshCallbackOriginator, public StovraProject {
public:
    enum State : std::int32_t { kLocal = 1, kManaged = 2 };

    // The name comes afterwards, with `SetName`.
    VyreProjectStore(const CString& folder, const StovraProjectEntry& entry);
    ~VyreProjectStore() override;
    VyreProjectStore(const VyreProjectStore&) = delete;
    VyreProjectStore& operator=(const VyreProjectStore&) = delete;

    // --- where it is ---
    std::int64_t GetId() const { return entry_.folder.id; }
    const CString& GetName() const { return name_; }
    void SetName(const CString& name);
    // That holds the project's own folder. A new one drops the extensions and all that comes from them.
    const CString& GetFolder() const { return folder_; }
    void SetFolder(const CString& folder);
    // "C:\Work\P1" and "$/P1".
    CString GetProjectPath() const;
    CString GetRelativeProjectPath() const;

    // --- what the server knows ---
    const StovraProjectEntry& GetEntry() const { return entry_; }
    void SetEntry(const StovraProjectEntry& entry) { entry_ = entry; }
    bool IsManaged() const { return entry_.state == kManaged; }
    VyreStovraManager* GetManager() const { return manager_; }
    // Read anew when the document state says so.
    VyreProjectInfo::VyreProjectDetail& GetProjectDetail();
    void SetDetail(const VyreProjectInfo::VyreProjectDetail& detail) { detail_ = detail; }
    // 0: the detail is current; 1 or 3: it must be read again.
    void setDocumentState(std::int32_t state) { documentState_ = state; }
    void UpdateDescription(const CString& description);
    // The server names it as a project of the user's.
    bool IsListed() const { return isListed_; }
    void SetListed(bool listed) { isListed_ = listed; }
    bool IsCurrent() const;
    // Makes a local project a managed one, with all extensions, and publishes what they have.
    bool SetUpManagedProject();

    // --- folders by kind (docmanagement/StovraNames.h) ---
    // -1 when there is none. `create`: makes it, with those above it.
    std::int64_t GetFolderId(int kind, bool create);
    void RefreshFolderTable();
    // As the project calls it, else in the user's language.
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
    // Of the class or of one derived from it. Null when there is none, and for a class that can't be made.
    VyreProjectStoreExtension* GetExtension(const CRuntimeClass* extensionClass) const;
    VyreProjectStoreExtension* GetOrCreateExtension(const CRuntimeClass* extensionClass);
    // Of the project with that relative path, without case.
    static VyreProjectStoreExtension* GetExtensionOfProject(const CString& relativePath,
                                                            const CRuntimeClass* extensionClass);
    // Extensions of one kind are made together.
    enum ExtensionKind { kOther, kShortcuts, kSharedObjects, kPointsAndSurvey };
    static ExtensionKind GetExtensionKind(const CRuntimeClass* extensionClass);
    void CreateExtension(const CRuntimeClass* extensionClass);
    void CreateExtensionsOfKind(int kind);  // 0: of all
    void DeleteExtension(VyreProjectStoreExtension* extension);
    void DeleteExtensionsOf(const CRuntimeClass* extensionClass);

    // --- what it shares ---
    // Appends them.
    void GetSharedObjects(std::vector<VyrePseShareObjectBase*>& objects);
    // By the names that they go by, exact; the first one that claims a name has it.
    using SharedObjects = std::map<CString, VyrePseShareObjectBase*>;
    const SharedObjects& BuildItemNameIndex();
    VyrePseShareObjectBase* FindSharedObjectByName(const CString& name);
    // Of all that the project publishes; never null.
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
    VyreStovraManager* manager_;
    std::shared_ptr<VyreDataShortcuts> shortcuts_;  // the base extension's, where there is one
    SharedObjects sharedObjects_;
    VyreProjectStoreExtensionArray extensions_;
};
