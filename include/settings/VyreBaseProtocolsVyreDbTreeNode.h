#pragma once

#include "settings/base/VyreBaseProtocols.h"

// The extension for the nodes of the settings tree.
class VyreBaseProtocolsVyreDbTreeNode : public VyreBaseProtocolsOxRxObject {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsVyreDbTreeNode);
    IVyreAttributeBin* getAttributeBin(OxRxObject* node) override;
    VyreITreeoidObject* getTreeoidObject(OxRxObject* node) override;
    OxDbObjectId getPaletteObjectId(OxRxObject* node) override;
    // A definition of a user's attribute is shown by the name of that attribute.
    bool getDisplayName(OxRxObject* node, CString& name) override;
    bool wantsClassNode() override { return true; }
};
