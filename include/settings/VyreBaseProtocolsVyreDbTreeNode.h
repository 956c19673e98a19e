#pragma once

#include "settings/base/VyreBaseProtocols.h"

// Of the settings tree's nodes.
class VyreBaseProtocolsVyreDbTreeNode : public VyreBaseProtocolsOxRxObject {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsVyreDbTreeNode);
    IVyreAttributeBin* getAttributeBin(OxRxObject* node) override;
    VyreITreeoidObject* getTreeoidObject(OxRxObject* node) override;
    OxDbObjectId getPaletteObjectId(OxRxObject* node) override;
    // Definitions of users' attributes are called like these.
    bool getDisplayName(OxRxObject* node, CString& name) override;
    bool wantsClassNode() override { return true; }
};
