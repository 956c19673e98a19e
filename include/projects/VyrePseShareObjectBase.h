#pragma once

#include "projects/VyreProjectStore.h"

class OxDbDatabase;

// One file of a project that other projects may use: mostly the shortcut of an object.
struct VyreProjectObject {
    bool flag = false;
    VyreProjectFileProperties file;
};
using VyreProjectObjectArray = VyreProjectItemArrayTempl<VyreProjectObject>;

// The objects of one kind that a project shares. Derived classes say which: their type's name and their local folder.
class VyrePseShareObjectBase : public VyreProjectStoreExtension {
    MFC_DECLARE_MEMBERS(VyrePseShareObjectBase, VyreProjectStoreExtension);

    void Attach(VyreProjectStore* project) override;

    // --- what the project has ---
    virtual VyreProjectObjectArray& GetItems();
    // Without case; false when there is none.
    virtual bool RemoveItem(const CString& path);
    // Also its shortcut to those of the project. Always true.
    virtual bool AddItem(const VyreProjectFileProperties& file, bool flag);
    // From the document server, when the flag says so.
    virtual void LoadItems();
    virtual void SetReloadFlag(bool reload) { needsReload_ = reload; }
    bool GetReloadFlag() const { return needsReload_; }

    // --- the kind ---
    virtual CString GetLocalFolder() const { return {}; }
    virtual CString GetTypeName() const { return {}; }
    virtual void AppendLocalFolder(std::vector<CString>& folders) const { folders.push_back(GetLocalFolder()); }
    virtual void AppendTypeName(std::vector<CString>& names) const { names.push_back(GetTypeName()); }
    virtual bool MatchesTypeName(const CString& name) const { return GetTypeName().CompareNoCase(name) == 0; }
    virtual void SetFolderKind(std::int32_t kind) { folderKind_ = kind; }
    std::int32_t GetFolderKind() const { return folderKind_; }
    // The kind's folder on the server, else that for all data; -1 when neither is there.
    virtual std::int64_t GetFolderId();
    // Makes it.
    virtual std::int64_t EnsureFolder();

    // --- publishing ---
    // All of the kind that the server lists for the project. Always true.
    bool PublishPendingFiles() override;
    // Writes a shortcut to an object in the drawing, and adds it to the project on the server. 0 when that can't be.
    virtual int PublishShortcut(const CString& sourceDrawing, const VyreProjectFileProperties& file,
                                const StovraDependencies& dependencies);
    virtual int PublishDrawing(const OxDbDatabase* drawing, const VyreProjectFileProperties& file);
    // What a published file depends on; nothing here.
    virtual VyreFilename GetTargetPath(const VyreProjectFileProperties& /*file*/,
                                       const std::vector<VyreProjectFileProperties>& /*files*/) const {
        return {};
    }
    virtual void AddDependencies(const OxDbDatabase* /*drawing*/, const VyreProjectFileProperties& /*file*/,
                                 StovraDependencies& /*dependencies*/) const {}
    // A file in the local folder that nobody has yet.
    virtual VyreFilename MakeUniquePath(const CString& typeName, const CString& displayName);
    // That of the drawing which a published file on the server was made from; -1 when it isn't known.
    virtual std::int64_t GetSourceDrawingMasterFileId(const CString& path) const;

private:
    VyreProjectObjectArray items_;
    bool needsReload_ = false;
    std::int32_t folderKind_ = 0;
};

class VyreProjectFileName {
public:
    // Puts underscores in place of "<>|:". Below 0 when the text had none of them.
    static int MakeValid(CString& text);
};

// The shortcut of a project's file, into new ones.
void makeShortcutOfProjectFile(const VyreProjectFileProperties& file, VyreDataShortcutKey& key,
                               VyreDataShortcutValue& value);
void addShortcutOf(const VyreProjectFileProperties& file, VyreDataShortcuts& shortcuts);
