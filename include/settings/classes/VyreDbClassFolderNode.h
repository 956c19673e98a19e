#pragma once

#include "settings/tree/VyreDbTreeNode.h"

// A folder in which users group the objects of a class. Its key is its name.
//
// Each class node has a root folder, without a name; folders lie in one another. An object knows its folder, and the
// null id stands for the class itself.
class VyreDbClassFolderNode : public VyreTypedOpen<VyreDbClassFolderNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbClassFolderNode);

    explicit VyreDbClassFolderNode(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // The class's root folder, or the null id. `fromParents`: then that of the nearest parent class that has one.
    // `create`: makes it where there is none.
    static OxDbObjectId getClassFolderNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create,
                                           bool fromParents = false);

    // --- questions ---
    // The objects in this folder. `recursive`: also those in the folders below. Answers how many.
    int getObjectIds(std::vector<OxDbObjectId>& ids, bool recursive = false) const;
    OxDbObjectId getClassNodeId() const;
    // What product modules have marked it as, or a folder above it. False without a mark.
    bool getFolderKind(std::int32_t& kind) const;
    bool hasAncestor(OxDbObjectId folder) const;
    // The root, and marked folders directly in it, can't be deleted.
    bool isProtected() const;

    // --- changes --- (false, and nothing has changed, where a name is taken or missing)
    bool createSubFolder(const CString& name);
    bool renameFolder(const CString& name);
    // Within the class. Where the target has such a folder, the moved one gets another name or is merged into it.
    bool moveSubFolder(VyreAtom key, VyreDbClassFolderNode& target, bool renameOnClash);
    // Take over all that the source has. The source stays, empty.
    void mergeFolder(VyreDbClassFolderNode& source);
    void mergeFolderRenaming(VyreDbClassFolderNode& source);
    // With all objects in it.
    bool deleteSubFolder(const CString& name);
    // What is in it comes here. Mode 1: folders whose names are taken get others; else they are merged.
    bool removeSubFolder(const CString& name, int mode);

    int addChild(OxDbObjectId child, bool fromObject, VyreAtom key, Ownership ownership,
                 OxDbObject* open = nullptr) override;
    // The folder above loses its entry, and gets it back.
    Quarn::ErrorStatus subErase(bool erasing) override;

private:
    // All objects of the class by their folders, found in one walk for a whole merge.
    class Members;

    bool moveSubFolder(VyreAtom key, VyreDbClassFolderNode& target, bool renameOnClash, Members& members);
    void merge(VyreDbClassFolderNode& source, bool renameOnClash, Members& members);
    void takeObjects(const VyreDbClassFolderNode& source, Members& members) const;
};
