#pragma once

#include "projects/VyreProjectStore.h"

// Owns its projects.
class VyreProjectStoreArray : public VyreProjectItemArrayTempl<VyreProjectStore> {
public:
    VyreProjectStore* FindById(std::int64_t id) const;
    // Without case.
    VyreProjectStore* Find(const CString& folder, const CString& name) const;
};

// The projects that the user can work with, as the document server lists them.
//
// There is one list for the process. Who wants to know when it changes adds a callback; the change is 3.
class VyreProjectStoreCol : public VyreRefreshCallbackOriginator, public StovraProjects {
public:
    // The module's start and end. Whoever asks for the list before gets it made.
    static void Create();
    static void Destroy();
    static VyreProjectStoreCol* GetInstance();

    ~VyreProjectStoreCol() override;

    // --- reading the list ---
    // All projects anew. Those that are still listed stay the same objects, and make their extensions anew when asked.
    // `onlyManaged`: none that are only local.
    virtual void Refresh(bool onlyManaged);
    // One project, and the others stay.
    virtual void LoadProject(std::int64_t id);
    // Forgets what the server has reported of the projects' files and folders, and reads what they share again.
    virtual void ReleaseProjects(bool releaseFiles, bool releaseFolders);

    // --- one project: null when there is none ---
    // The name notwithstanding, it answers the project with the id.
    virtual VyreProjectStore* GetCount(std::int64_t id);
    virtual VyreProjectStore* FindStore(const CString& folder, const CString& name);
    // Only one that the server still knows; its detail is brought up to date.
    virtual VyreProjectStore* FindStoreByName(const CString& name);
    // Which a file in the working folder belongs to.
    virtual VyreProjectStore* Load(const CString& filePath);
    // With the longest path that the given one begins with; the second takes document paths.
    virtual VyreProjectStore* FindStoreOfFile(const CString& path);
    virtual VyreProjectStore* FindStoreOfRelativePath(const CString& path);
    virtual VyreFilename& GetProjectPathOfFile(VyreFilename& projectPath, const CString& path);
    // That shares an item: by the name of its kind and its id, or by its source drawing.
    VyreProjectStore* FindStoreOfItem(const CString& sharedObject, std::int64_t itemId, CString* sourceDrawing);
    VyreProjectStore* FindStoreOfItemPath(const CString& sourceDrawing);
    // How often `FindStoreOfItem` still tries to read an empty list that was never read. A synchronisation allows one
    // try for all its references: each waits for a server that is away.
    enum class Readings { Any, One, None };
    static Readings itemReadings;

    // --- all of them ---
    virtual VyreProjectStoreArray& GetStores() { return stores_; }
    virtual void GetProjectDetails(std::vector<StovraProjectEntry>& entries) const;
    virtual void GetProjectPaths(std::vector<VyreFilename>& paths, bool = false) const;
    virtual VyreProjectStoreExtension* GetExtension(const CString& relativePath, const CRuntimeClass* extensionClass);
    virtual VyreProjectStoreExtension* GetExtensionByName(const CString& relativePath, const CString& className);
    // -1 when there is none.
    virtual std::int64_t GetStoreId(const CString& folder, const CString& name);

    // --- the project that the user works in; -1 for none ---
    virtual void SetCurrentIndex(std::int64_t id);
    virtual std::int64_t GetCurrentIndex() const { return current_; }
    virtual bool IsIndexUsed(std::int64_t id) const;

    StovraProject* projectWithId(std::int64_t folderId) override { return GetCount(folderId); }
    StovraProject* projectOfRelativePath(const VyreFilename& path) override {
        return FindStoreOfRelativePath(path.text());
    }
    void refreshProjects() override { Refresh(false); }

private:
    VyreProjectStoreCol() = default;
    bool IsReadable();
    void UpdateStores(const StovraIds& ids, bool keepUnlisted, bool onlyManaged);
    // Whether there is a new project, or one with another name.
    bool ListProjects(StovraIds ids, VyreProjectStoreArray& oldStores, bool onlyManaged, bool deleteReplaced);
    VyreProjectStore& FindOrCreateStore(const StovraFolderRecord& record,
                                        const VyreProjectInfo::VyreProjectDetail* detail,
                                        VyreProjectStoreArray& oldStores, bool deleteReplaced, bool& isChanged);

    VyreProjectStoreArray stores_;
    std::int64_t current_ = -1;
    StovraIds usedIds_;
    bool isUpdating_ = false;
    bool isRead_ = false;  // an empty list then means that there is no project
};
