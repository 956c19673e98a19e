#pragma once

#include "settings/tree/VyreDbTreeNode.h"

// A folder in which users group the objects of a class. The node's key is the name of the folder.
//
// Each class has a root folder without a name. Folders can contain other folders. Each object stores the id of the
// folder that contains it, or the null id.
class VyreDbClassFolderNode : public VyreTypedOpen<VyreDbClassFolderNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbClassFolderNode);

    explicit VyreDbClassFolderNode(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // Returns the root folder of a class, or the null id if the class has none. If `fromParents` is set, also searches
    // the parent classes, from the nearest one up. If `create` is set and no folder is found, creates one for
    // `oxClass`.
    static OxDbObjectId getClassFolderNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create,
                                           bool fromParents = false);

    // --- queries ---
    // Sets `ids` to the objects in this folder, and returns their number. If `recursive` is set, this includes the
    // objects in all folders below this one.
    int getObjectIds(std::vector<OxDbObjectId>& ids, bool recursive = false) const;
    OxDbObjectId getClassNodeId() const;
    // Product modules can give a folder a kind, which is a number. It also applies to all folders below. Returns false
    // if neither this folder nor a folder above it has a kind.
    bool getFolderKind(std::int32_t& kind) const;
    bool hasAncestor(OxDbObjectId folder) const;
    // Returns whether the folder can't be deleted. This is true for the root folder, and for folders directly below the
    // root folder that have a kind (`getFolderKind`).
    bool isProtected() const;

    // --- changes ---
    // Return false and change nothing if there already is a folder with this name.
    bool createSubFolder(const CString& name);
    bool renameFolder(const CString& name);
    // Moves a folder into `target`, another folder of the same class. If `target` already contains a folder with the
    // same name, the moved folder gets a new name if `renameOnClash` is set. Otherwise, the two folders are merged.
    bool moveSubFolder(VyreAtom key, VyreDbClassFolderNode& target, bool renameOnClash);
    // Move all objects and folders from `source` to this folder, but don't delete `source`. If both contain a subfolder
    // with the same name, `mergeFolder` merges the two, and `mergeFolderRenaming` renames the one from `source`.
    void mergeFolder(VyreDbClassFolderNode& source);
    void mergeFolderRenaming(VyreDbClassFolderNode& source);
    // Deletes a subfolder with all objects in it. Returns false if there is no such subfolder or it can't be deleted
    // (`isProtected`). Also returns false if an object can't be erased; the subfolder then remains with this object.
    bool deleteSubFolder(const CString& name);
    // Moves the content of a subfolder to this folder, then deletes the empty subfolder. If this folder already
    // contains a folder with the same name as a moved one, the moved folder is renamed if `mode` is 1. Otherwise, the
    // two are merged.
    bool removeSubFolder(const CString& name, int mode);

    int addChild(OxDbObjectId child, bool fromObject, VyreAtom key, Ownership ownership,
                 OxDbObject* open = nullptr) override;
    // When the folder is erased, it is also removed from its parent folder's list of children. When it is restored, it
    // is added to this list again.
    Quarn::ErrorStatus subErase(bool erasing) override;

private:
    // Lists the objects in each folder of the class. Finding them takes long, so it is done only once while folders are
    // merged.
    class Members;

    bool moveSubFolder(VyreAtom key, VyreDbClassFolderNode& target, bool renameOnClash, Members& members);
    void merge(VyreDbClassFolderNode& source, bool renameOnClash, Members& members);
    void takeObjects(const VyreDbClassFolderNode& source, Members& members) const;
};
