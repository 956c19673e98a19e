#pragma once

#include "settings/tree/VyreDbSettingsNode.h"

// The settings of a drawing as a whole (SettingIds.h): units and formats of all kinds of values, where the drawing lies
// on the earth, how it is exchanged. They are the defaults of all other settings nodes. Each drawing has one such node.
//
// Some of them live elsewhere: in the drawing's set-up variables, its coordinate system and its geographic data. They
// are read there each time, and written there.
class VyreDbRootSettingsNode : public VyreTypedOpen<VyreDbRootSettingsNode, VyreDbSettingsNode> {
    VYRE_DECLARE_CLASS(VyreDbRootSettingsNode);

    explicit VyreDbRootSettingsNode(VyreAtom key = {}) : VyreTypedOpen(key) {}

    // True also without a unit.
    bool isImperialDrawingUnit() const;
    // Brings the host's own unit variables in line with the settings. While kSettingsSetQuarnUnitVars is on, each
    // change of a unit does so; at first it is off. False outside a drawing.
    virtual bool updateDatabaseUnits();
    // Takes over the units of the coordinate system; without a code, the grid's unit becomes that of coordinates.
    void applyCoordinateSystem(const CString& code);

    // Gives each setting that is missing its default. `audit` hears of them, and may refuse.
    enum class DefaultsFor { NewNode, Upgrade, Audit };
    Quarn::ErrorStatus ensureDefaultSettings(DefaultsFor reason, OxDbAuditInfo* audit = nullptr);

    // --- the node as a bin ---
    using VyreDbSettingsNode::getAttrIds;
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    // All that there are, whether stored or not.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    // Two settings that are read-only elsewhere can be changed here.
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

    int filedVersion_ = 0;                 // of the drawing that it was read from
    bool scaleConversionPending_ = false;  // the drawing scale was kept for millimetres
};
