#pragma once

#include "settings/tree/VyreDbSettingsNode.h"

// The root settings node. Each drawing has one. It contains the settings for the drawing as a whole (SettingIds.h):
// units and formats for all kinds of values, the drawing's position on the earth, and options for the exchange with
// other programs. All other settings nodes inherit these settings.
//
// Some of the settings are stored elsewhere in the drawing: in the host's variables, the coordinate system or the
// geographic data. The node reads and writes them there.
class VyreDbRootSettingsNode : public VyreTypedOpen<VyreDbRootSettingsNode, VyreDbSettingsNode> {
    VYRE_DECLARE_CLASS(VyreDbRootSettingsNode);

    explicit VyreDbRootSettingsNode(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // Returns whether the drawing unit is imperial. Also returns true if the drawing has no unit.
    bool isImperialDrawingUnit() const;
    // Sets the host's variables for units to the units in the settings. If `kSettingsSetQuarnUnitVars` is on, this also
    // happens after each change of a unit. That setting is off by default. Returns false if the node isn't in a
    // drawing.
    virtual bool updateDatabaseUnits();
    // Sets the unit of grid coordinates to the unit of the coordinate system with this code. If the drawing unit is the
    // foot, also selects the kind of foot that the coordinate system uses. If `code` is empty or ".", there is no
    // coordinate system, and grid coordinates get the same unit as other coordinates.
    void applyCoordinateSystem(const CString& code);

    enum class DefaultsFor { NewNode, Upgrade, Audit };
    // Sets each missing setting to its default. During an audit, the missing settings are reported to `audit` as
    // errors, and are added only if the audit fixes errors.
    Quarn::ErrorStatus ensureDefaultSettings(DefaultsFor reason, OxDbAuditInfo* audit = nullptr);

    // --- reading and writing attributes ---
    using VyreDbSettingsNode::getAttrIds;
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    // Lists all settings, including those that aren't stored in the node.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    // Returns a copy of a setting's type info, which says how users see and change the setting.
    // `kSettingsPopUpEventViewer` and `kSettingsDrivingDirection` can be changed only in the root settings node, so
    // their type infos are read-only in all other nodes, but not here.
    VyreAttributeTypeInfo* getTypeInfoCopy(std::uint32_t id) const override;
    bool hasAttribute(std::uint32_t id) const override;
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override;

    void afterAddNew() override { ensureDefaultSettings(DefaultsFor::NewNode); }
    void upgradeAfterOpen() override;
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    void upgradeCoordinateSystem();
    void upgradeDesignPoint();

    int filedVersion_ = 0;                 // version with which the node was saved
    bool scaleConversionPending_ = false;  // whether the drawing scale must still be converted from millimetres
};
