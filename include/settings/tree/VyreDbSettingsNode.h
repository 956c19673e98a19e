#pragma once

#include <span>

#include "settings/tree/VyreDbTreeNode.h"

// The settings of one command or feature. The nodes form paths of names below the drawing's root settings node, such as
// "VyreMultipurposeStyles\VyreExportRondalDrawing".
//
// A node inherits settings that it doesn't store from its parent, and so on up to the root settings node. Some settings
// form pairs, such as the unit of angles and their format: changing one may change the other.
class VyreDbSettingsNode : public VyreTypedOpen<VyreDbSettingsNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbSettingsNode);

    explicit VyreDbSettingsNode(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // --- finding nodes ---
    // These return the null id if there is no node. If `create` is set, a missing node is created, unless the drawing
    // may not get settings (`mayCreateTreeIn`). Since a look-up isn't a change made by the user, creating the node
    // can't be undone.
    static OxDbObjectId getRootSettingsNode(OxDbDatabase* drawing, bool create);
    // Does the same as `getRootSettingsNode`. But if the drawing is being saved and has no settings, returns the node
    // of the working drawing.
    static OxDbObjectId getRootSettingsNodeOrWorking(OxDbDatabase* drawing, bool create);

    enum class PathMode {
        Find,
        Create,   // creates missing nodes
        Deepest,  // returns the last existing node of the path
    };
    // The path begins at `start`, or at the root settings node if `start` is null. ".." stands for the parent. Returns
    // the null id if the path is empty.
    static OxDbObjectId findSettingsNodeByPath(OxDbDatabase* drawing, const CString& path,
                                               PathMode mode = PathMode::Find, OxDbObjectId start = {});
    static OxDbObjectId findSettingsNodeByAtoms(OxDbDatabase* drawing, std::span<const VyreAtom> path,
                                                PathMode mode = PathMode::Find, OxDbObjectId start = {});
    // Appends the names of the path to `atoms`. Returns status 1000001 if the path is empty.
    static Quarn::ErrorStatus splitSettingsPath(const CString& path, std::vector<VyreAtom>& atoms);

    // --- the node as a bin ---
    using VyreDbTreeNode::getAttrIds;
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    // Lists the ids of the parent first.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    VyreAttributeTypeInfo* getTypeInfoCopy(std::uint32_t id) const override;
    bool supportsParentLookup(std::uint32_t id) const override;
    // If the setting is part of a pair, these functions change both settings of the pair.
    bool removeAttribute(std::uint32_t id) override;
    void setEntryFlag(std::uint32_t id, bool flag) override;
    // Values stored outside the tree can't be cached, because nodes aren't notified when they change.
    bool isCacheableAttribute(std::uint32_t id) const override;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

    // Returns the settings that have been changed so far by the current change. Derived classes can use this to react
    // to several settings at once.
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
    CString displayName_;                   // empty if the node is shown by its key
};

// Returns false if the drawing's settings for this export switch it off.
bool checkExportRondalDrawingSetting(OxDbDatabase* drawing);
// Returns an estimate in bytes for all settings nodes of the working drawing, without the root.
std::uint64_t settingsNodesMemoryUsage();
