#pragma once

#include "settings/tree/VyreDbSettingsNode.h"

// The root settings node. Each drawing has one. It contains the settings for the drawing as a whole (SettingIds.h):
// units and formats for all kinds of values, the drawing's position on the earth, and how it is exchanged. All other
// settings nodes inherit these settings.
//
// Some of them are stored elsewhere: in the drawing's set-up variables, its coordinate system, or its geographic data.
// The node reads and writes them there.
class VyreDbRootSettingsNode : public VyreTypedOpen<VyreDbRootSettingsNode, VyreDbSettingsNode> {
    VYRE_DECLARE_CLASS(VyreDbRootSettingsNode);

    explicit VyreDbRootSettingsNode(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // Also returns true if no unit is set.
    bool isImperialDrawingUnit() const;
    // Sets the host's unit variables to match the settings. This happens automatically after each change of a unit if
    // `kSettingsSetQuarnUnitVars` is on, which it isn't by default. Returns false if the node isn't in a drawing.
    virtual bool updateDatabaseUnits();
    // Sets the units to those of the coordinate system. If `code` is empty or ".", sets the unit of grid coordinates to
    // that of other coordinates.
    void applyCoordinateSystem(const CString& code);

    enum class DefaultsFor { NewNode, Upgrade, Audit };
    // Sets each missing setting to its default. If `audit` isn't null, reports the missing settings to it, and adds
    // them only if the audit fixes errors.
    Quarn::ErrorStatus ensureDefaultSettings(DefaultsFor reason, OxDbAuditInfo* audit = nullptr);

    // --- the node as a bin ---
    using VyreDbSettingsNode::getAttrIds;
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    // Lists all settings, even those that aren't stored in the node.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    // Makes two settings editable that are read-only in all other nodes.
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

    int filedVersion_ = 0;                 // version of the drawing that the node was read from
    bool scaleConversionPending_ = false;  // the drawing scale was stored for millimetres
};
