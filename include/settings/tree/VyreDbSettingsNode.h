#pragma once

#include <span>

#include "settings/tree/VyreDbTreeNode.h"

// The settings of one command or feature. The node is found by a path of names that begins below the drawing's root
// settings node, such as "VyreMultipurposeStyles\VyreExportRondalDrawing".
//
// If a node doesn't store a setting, it inherits the value from its parent. Some settings form pairs, such as the unit
// of angles and their format: changing one of them may change the other.
class VyreDbSettingsNode : public VyreTypedOpen<VyreDbSettingsNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbSettingsNode);

    explicit VyreDbSettingsNode(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // --- finding nodes ---
    // Returns the drawing's root settings node, which contains the settings for the drawing as a whole. Returns the
    // null id if there is none. If `create` is set, a missing node is created, unless `mayCreateTreeIn` forbids this.
    // Creating the node can't be undone, because a look-up isn't a change made by the user.
    static OxDbObjectId getRootSettingsNode(OxDbDatabase* drawing, bool create);
    // Returns the drawing's root settings node. If `create` is set, a missing node is created. This isn't possible
    // while the drawing is being saved, so the root settings node of the working drawing is then returned instead.
    static OxDbObjectId getRootSettingsNodeOrWorking(OxDbDatabase* drawing, bool create);

    enum class PathMode {
        Find,
        Create,   // creates missing nodes
        Deepest,  // returns the last existing node of the path
    };
    // Finds the node at the end of a path. The path begins below `start`, or below the root settings node if `start` is
    // null. The name ".." stands for the parent. Returns the null id if the path is empty or there is no such node.
    static OxDbObjectId findSettingsNodeByPath(OxDbDatabase* drawing, const CString& path,
                                               PathMode mode = PathMode::Find, OxDbObjectId start = {});
    static OxDbObjectId findSettingsNodeByAtoms(OxDbDatabase* drawing, std::span<const VyreAtom> path,
                                                PathMode mode = PathMode::Find, OxDbObjectId start = {});
    // Splits a path into its names, and appends them to `atoms`. Returns `eUnknownFailure` if the path is empty.
    static Quarn::ErrorStatus splitSettingsPath(const CString& path, std::vector<VyreAtom>& atoms);

    // --- reading and writing attributes ---
    using VyreDbTreeNode::getAttrIds;
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    // Lists the settings of the parent node first, then those of this node.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    VyreAttributeTypeInfo* getTypeInfoCopy(std::uint32_t id) const override;
    bool supportsParentLookup(std::uint32_t id) const override;
    // Some settings form pairs, such as the unit of angles and their format. If one setting of a pair is removed, the
    // other is removed too. If the flag that locks one of them is changed, the other gets the same flag.
    bool removeAttribute(std::uint32_t id) override;
    void setEntryFlag(std::uint32_t id, bool flag) override;
    // Returns false for settings that are stored outside the settings tree. Nodes aren't notified when such a value
    // changes, so a cached value could be wrong.
    bool isCacheableAttribute(std::uint32_t id) const override;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

    // Changing one setting may change others in the same node. Returns the ids of all settings that were changed
    // together, including the first one. Derived classes can use this to react to several settings at once.
    virtual const KivULongList& getSettingsData() const { return changedIds_; }

private:
    class Change;

    bool getFromParent(VyreAttribute& attribute, const Key& key) const;
    void updatePairedSetting(const VyreAttribute& changed);
    bool isFirstChange(std::uint32_t id);
    void upgrade(int version);

    KivULongList changedIds_;
    int changeDepth_ = 0;
    mutable bool isReadingParent_ = false;  // prevents endless recursion: owners in a damaged drawing may form a ring
    CString displayName_;                   // empty if users see the node's key instead
};

// Reads a switch in the settings node "VyreMultipurposeStyles\VyreExportRondalDrawing". Returns false if the switch is
// on, and true if it is off or the node is missing.
bool checkExportRondalDrawingSetting(OxDbDatabase* drawing);
// Returns an estimate of the memory that the settings nodes of the working drawing use, in bytes. The root settings
// node isn't included.
std::uint64_t settingsNodesMemoryUsage();
