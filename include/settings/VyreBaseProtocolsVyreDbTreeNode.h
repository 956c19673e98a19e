#pragma once

#include "settings/base/VyreBaseProtocols.h"

// Implements the functions of VyreBaseProtocols for the nodes of the settings tree.
class VyreBaseProtocolsVyreDbTreeNode : public VyreBaseProtocolsOxRxObject {
    VYRE_DECLARE_CLASS(VyreBaseProtocolsVyreDbTreeNode);
    IVyreAttributeBin* getAttributeBin(OxRxObject* node) override;
    VyreITreeoidObject* getTreeoidObject(OxRxObject* node) override;
    OxDbObjectId getPaletteObjectId(OxRxObject* node) override;
    // Sets `name` to the name of the node. But if the node defines an attribute that users have added, sets `name` to
    // the name of this attribute.
    bool getDisplayName(OxRxObject* node, CString& name) override;
    bool wantsClassNode() override { return true; }
};
