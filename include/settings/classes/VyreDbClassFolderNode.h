#pragma once

#include "settings/tree/VyreDbTreeNode.h"

// A folder in which users group the objects of a class. The node's key is the name of the folder.
//
// Each class node has a root folder without a name, and folders can contain other folders. Each object stores the id of
// its folder, or the null id if it is in none.
class VyreDbClassFolderNode : public VyreTypedOpen<VyreDbClassFolderNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbClassFolderNode);

    explicit VyreDbClassFolderNode(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // Returns the root folder of a class, or the null id if there is none. If `fromParents` is set, the parent classes
    // are searched too, from the nearest one up. If `create` is set and no folder is found, creates one for `oxClass`.
    static OxDbObjectId getClassFolderNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create,
                                           bool fromParents = false);

    // --- queries ---
    // Sets `ids` to the objects in this folder. If `recursive` is set, includes the objects in the folders below it.
    // Returns the number of objects.
    int getObjectIds(std::vector<OxDbObjectId>& ids, bool recursive = false) const;
    OxDbObjectId getClassNodeId() const;
    // Product modules can mark a folder with a kind, which also applies to the folders in it. Returns false if neither
    // this folder nor one above it is marked.
    bool getFolderKind(std::int32_t& kind) const;
    bool hasAncestor(OxDbObjectId folder) const;
    // Returns true for the root folder and for marked folders directly below it. These can't be deleted.
    bool isProtected() const;

    // --- changes --- (return false and change nothing if a name is taken or doesn't exist)
    bool createSubFolder(const CString& name);
    bool renameFolder(const CString& name);
    // Moves a folder to another folder of the same class. If the target already contains a folder with this name, the
    // moved folder is renamed if `renameOnClash` is set, and otherwise merged into the existing one.
    bool moveSubFolder(VyreAtom key, VyreDbClassFolderNode& target, bool renameOnClash);
    // Move all objects and folders from the source to this folder. The source is empty afterwards, but isn't deleted.
    void mergeFolder(VyreDbClassFolderNode& source);
    void mergeFolderRenaming(VyreDbClassFolderNode& source);
    // Also deletes all objects in the folder.
    bool deleteSubFolder(const CString& name);
    // Deletes the folder, but first moves its content to this folder. In mode 1, folders whose names are taken are
    // renamed; otherwise they are merged.
    bool removeSubFolder(const CString& name, int mode);

    int addChild(OxDbObjectId child, bool fromObject, VyreAtom key, Ownership ownership,
                 OxDbObject* open = nullptr) override;
    // Also removes the entry in the folder above. Restoring the folder restores the entry.
    Quarn::ErrorStatus subErase(bool erasing) override;

private:
    // All objects of the class, sorted by folder. Searching for them takes long, so a merge does it only once.
    class Members;

    bool moveSubFolder(VyreAtom key, VyreDbClassFolderNode& target, bool renameOnClash, Members& members);
    void merge(VyreDbClassFolderNode& source, bool renameOnClash, Members& members);
    void takeObjects(const VyreDbClassFolderNode& source, Members& members) const;
};
