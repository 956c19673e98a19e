#pragma once

#include "projects/VyreProjectStore.h"

class OxDbDatabase;

// A file of a project that other projects can use. Usually it is the shortcut of an object.
struct VyreProjectObject {
    bool flag = false;
    VyreProjectFileProperties file;
};
using VyreProjectObjectArray = VyreProjectItemArrayTempl<VyreProjectObject>;

// The objects of one type that a project shares. Derived classes define the name of the type and the local folder.
class VyrePseShareObjectBase : public VyreProjectStoreExtension {
    MFC_DECLARE_MEMBERS(VyrePseShareObjectBase, VyreProjectStoreExtension);

    void Attach(VyreProjectStore* project) override;

    // --- items ---
    virtual VyreProjectObjectArray& GetItems();
    // Upper and lower case don't matter. Returns false if there is no such item.
    virtual bool RemoveItem(const CString& path);
    // Also adds the item's shortcut to the project's shortcuts. Always returns true.
    virtual bool AddItem(const VyreProjectFileProperties& file, bool flag);
    // If the reload flag is set, reads the items from the document server.
    virtual void LoadItems();
    virtual void SetReloadFlag(bool reload) { needsReload_ = reload; }
    bool GetReloadFlag() const { return needsReload_; }

    // --- type and folder ---
    virtual CString GetLocalFolder() const { return {}; }
    virtual CString GetTypeName() const { return {}; }
    virtual void AppendLocalFolder(std::vector<CString>& folders) const { folders.push_back(GetLocalFolder()); }
    virtual void AppendTypeName(std::vector<CString>& names) const { names.push_back(GetTypeName()); }
    virtual bool MatchesTypeName(const CString& name) const { return GetTypeName().CompareNoCase(name) == 0; }
    virtual void SetFolderKind(std::int32_t kind) { folderKind_ = kind; }
    std::int32_t GetFolderKind() const { return folderKind_; }
    // Returns the folder for this type on the server, or else the folder for all data. Returns -1 if neither exists.
    virtual std::int64_t GetFolderId();
    // Creates the folder for this type if it is missing, and returns its id.
    virtual std::int64_t EnsureFolder();

    // --- publishing ---
    // Publishes all files of this type in the project's detail. Always returns true.
    bool PublishPendingFiles() override;
    // Write a shortcut for an object of the drawing, and add it to the project on the server. Return 0 if this fails.
    virtual int PublishShortcut(const CString& sourceDrawing, const VyreProjectFileProperties& file,
                                const StovraDependencies& dependencies);
    virtual int PublishDrawing(const OxDbDatabase* drawing, const VyreProjectFileProperties& file);
    // Return the files on which a published file depends. By default, there are none.
    virtual VyreFilename GetTargetPath(const VyreProjectFileProperties& /*file*/,
                                       const std::vector<VyreProjectFileProperties>& /*files*/) const {
        return {};
    }
    virtual void AddDependencies(const OxDbDatabase* /*drawing*/, const VyreProjectFileProperties& /*file*/,
                                 StovraDependencies& /*dependencies*/) const {}
    // Returns the path for a new file in the local folder. Neither this machine nor the server has a file with this
    // path.
    virtual VyreFilename MakeUniquePath(const CString& typeName, const CString& displayName);
    // Returns the master-file id of the drawing that contains the object of a published file, or -1 if it isn't known.
    virtual std::int64_t GetSourceDrawingMasterFileId(const CString& path) const;

private:
    VyreProjectObjectArray items_;
    bool needsReload_ = false;
    std::int32_t folderKind_ = 0;
};

class VyreProjectFileName {
public:
    // Replaces the characters "<>|:" by underscores. Returns a negative number if the text contains none of them.
    static int MakeValid(CString& text);
};

// Sets `key` and `value` to the shortcut of a project's file. Both must be newly created objects.
void makeShortcutOfProjectFile(const VyreProjectFileProperties& file, VyreDataShortcutKey& key,
                               VyreDataShortcutValue& value);
void addShortcutOf(const VyreProjectFileProperties& file, VyreDataShortcuts& shortcuts);
