#pragma once

#include "projects/VyreProjectStore.h"

// A list that owns its projects.
class VyreProjectStoreArray : public VyreProjectItemArrayTempl<VyreProjectStore> {
public:
    VyreProjectStore* FindById(std::int64_t id) const;
    // Upper and lower case don't matter.
    VyreProjectStore* Find(const CString& folder, const CString& name) const;
};

// The list of projects that the user can work with. The document server decides which projects these are.
//
// There is one list for the process. To be notified when it changes, add a callback; it is called with
// `kProjectListChanged`.
class VyreProjectStoreCol : public VyreRefreshCallbackOriginator, public StovraProjects {
public:
    // Called when the module starts and ends. `GetInstance` creates the list if it doesn't exist yet.
    static void Create();
    static void Destroy();
    static VyreProjectStoreCol* GetInstance();

    ~VyreProjectStoreCol() override;

    // --- reading the list ---
    // Reads all projects again. The objects of projects that are still listed are kept, but their extensions are
    // deleted, and are created again when they are needed. If `onlyManaged` is set, local projects are left out.
    virtual void Refresh(bool onlyManaged);
    // Reads a single project and leaves the others unchanged.
    virtual void LoadProject(std::int64_t id);
    // Clears the cached data about the projects' files and folders, and reads the shared objects again.
    virtual void ReleaseProjects(bool releaseFiles, bool releaseFolders);

    // --- finding a project ---
    // These functions return null if there is no such project. In spite of its name, `GetCount` finds a project by its
    // id.
    virtual VyreProjectStore* GetCount(std::int64_t id);
    virtual VyreProjectStore* FindStore(const CString& folder, const CString& name);
    // Returns the project only if the server still knows it, and updates the project's detail.
    virtual VyreProjectStore* FindStoreByName(const CString& name);
    // Returns the project that contains a file of the working folder.
    virtual VyreProjectStore* Load(const CString& filePath);
    // Return the project that contains a path. The second function expects a document path.
    virtual VyreProjectStore* FindStoreOfFile(const CString& path);
    virtual VyreProjectStore* FindStoreOfRelativePath(const CString& path);
    virtual VyreFilename& GetProjectPathOfFile(VyreFilename& projectPath, const CString& path);
    // Return the project that shares an item. The item is identified by its type name and its master-file id, or by its
    // source drawing.
    VyreProjectStore* FindStoreOfItem(const CString& sharedObject, std::int64_t itemId, CString* sourceDrawing);
    VyreProjectStore* FindStoreOfItemPath(const CString& sourceDrawing);
    // How often `FindStoreOfItem` may still try to read the list if it is empty and has never been read. If the server
    // can't be reached, each attempt takes long. So an update of references allows only one attempt for all of them.
    enum class ReadAttempts { Any, One, None };
    static ReadAttempts remainingReadAttempts;

    // --- all projects ---
    virtual VyreProjectStoreArray& GetStores() { return stores_; }
    virtual void GetProjectDetails(std::vector<StovraProjectEntry>& entries) const;
    virtual void GetProjectPaths(std::vector<VyreFilename>& paths, bool = false) const;
    virtual VyreProjectStoreExtension* GetExtension(const CString& relativePath, const CRuntimeClass* extensionClass);
    virtual VyreProjectStoreExtension* GetExtensionByName(const CString& relativePath, const CString& className);
    // Returns -1 if there is no such project.
    virtual std::int64_t GetStoreId(const CString& folder, const CString& name);

    // --- the user's current project; -1 if there is none ---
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
    bool PrepareToRead();
    // Return false if the server refuses to describe the projects. The list is then unchanged. `isChanged` is set if a
    // project was added or renamed.
    bool UpdateStores(const StovraIds& ids, bool keepUnlisted, bool onlyManaged);
    bool ListProjects(StovraIds ids, VyreProjectStoreArray& oldStores, bool onlyManaged, bool& isChanged);
    VyreProjectStore& FindOrCreateStore(const StovraFolderRecord& record,
                                        const VyreProjectInfo::VyreProjectDetail* detail,
                                        VyreProjectStoreArray& oldStores, bool& isChanged);

    VyreProjectStoreArray stores_;
    std::int64_t current_ = -1;
    StovraIds usedIds_;
    bool isUpdating_ = false;
    bool isRead_ = false;  // if set, an empty list means that there are no projects
};
