#pragma once

#include "geometry/OxArray.h"
#include "runtime/OxRxClass.h"
#include "text/CString.h"

class OxDbEntity;
class OxDbGripData;

// One way of editing with a grip that has several. The host offers them in a menu.
struct OxDbGripMode {
    std::uint32_t mode = 0;
    CString displayText = {}, toolTip = {}, commandLine = {}, keyword = {}, helpText = {};
    std::int32_t cursor = 0, actionType = 0;
    CString icon = {};

    friend bool operator==(const OxDbGripMode&, const OxDbGripMode&) = default;
};

// The extension of an entity's class that tells the host about its grips' modes.
class OxDbMultiModesGripPE : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbMultiModesGripPE);

    // False, or no modes: there is no menu.
    virtual bool getGripModes(OxDbEntity* entity, OxDbGripData* grip, OxArray<OxDbGripMode>& modes,
                              std::uint32_t& current) const = 0;
    virtual int gripType(OxDbEntity*, OxDbGripData*) const { return 0; }
    virtual std::uint32_t mode(OxDbEntity* entity, OxDbGripData* grip) const = 0;
    virtual OxDbGripMode modeEx(OxDbEntity* entity, OxDbGripData* grip) const = 0;
    virtual void reset(OxDbEntity*) {}
    virtual bool setMode(OxDbEntity* entity, OxDbGripData* grip, std::uint32_t mode) = 0;
};
