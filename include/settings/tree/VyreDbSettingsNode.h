#pragma once

#include <span>

#include "settings/tree/VyreDbTreeNode.h"

// The settings of one command or feature. Its nodes form paths of names below the drawing's root settings node, such as
// "VyreMultipurposeStyles\VyreExportRondalDrawing".
//
// What a node doesn't hold, its parent answers, and so on up to the root: a setting there is the default of all nodes.
// Some settings go in pairs, like the unit of angles and its format: changing one may change the other.
class VyreDbSettingsNode : public VyreTypedOpen<VyreDbSettingsNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbSettingsNode);

    explicit VyreDbSettingsNode(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // --- finding nodes --- (the null id where there is none)
    // `create`: makes it then, where drawings may get settings (isTreeCreationSuppressed). That is no step of the
    // user's, so it can't be undone.
    static OxDbObjectId getRootSettingsNode(OxDbDatabase* drawing, bool create);
    // A drawing that is being saved borrows the working drawing's, unless it has its own.
    static OxDbObjectId getRootSettingsNodeOrWorking(OxDbDatabase* drawing, bool create);

    enum class PathMode {
        Find,
        Create,   // what is missing
        Deepest,  // the last node that is there
    };
    // From the root settings node, unless there is a start. ".." leads to the parent. An empty path leads nowhere.
    static OxDbObjectId findSettingsNodeByPath(OxDbDatabase* drawing, const CString& path,
                                               PathMode mode = PathMode::Find, OxDbObjectId start = {});
    static OxDbObjectId findSettingsNodeByAtoms(OxDbDatabase* drawing, std::span<const VyreAtom> path,
                                                PathMode mode = PathMode::Find, OxDbObjectId start = {});
    // Appends; 1000001 for an empty path.
    static Quarn::ErrorStatus splitSettingsPath(const CString& path, std::vector<VyreAtom>& atoms);

    // --- the node as a bin ---
    using VyreDbTreeNode::getAttrIds;
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    // The parent's first.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    VyreAttributeTypeInfo* getTypeInfoCopy(std::uint32_t id) const override;
    bool supportsParentLookup(std::uint32_t id) const override;
    // Both also for the other setting of a pair.
    bool removeAttribute(std::uint32_t id) override;
    void setEntryFlag(std::uint32_t id, bool flag) override;
    // Not what lives outside the tree: nodes don't hear of changes there.
    bool isCacheableAttribute(std::uint32_t id) const override;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

    // The settings that the running change has touched so far, for classes that have more to do then.
    virtual const KivULongList& getSettingsData() const { return changedIds_; }

private:
    class Change;

    bool askParent(VyreAttribute& attribute, const Key& key) const;
    void keepPairs(const VyreAttribute& changed);
    bool isFirstChange(std::uint32_t id);
    void upgrade(int version);

    KivULongList changedIds_;
    int changeDepth_ = 0;
    mutable bool asksParent_ = false;  // owners in a damaged drawing may form a ring
    CString displayName_;              // where it isn't the key's
};

// False when the drawing's settings for that export say otherwise.
bool checkExportRondalDrawingSetting(OxDbDatabase* drawing);
// In bytes, of all settings nodes of the working drawing but the root.
std::uint64_t settingsNodesMemoryUsage();
