#pragma once

#include "geometry/OxArray.h"
#include "runtime/OxRxClass.h"
#include "text/CString.h"

class OxDbEntity;
class OxDbGripData;

// One of several ways to edit an entity with the same grip. The host offers them in a menu.
struct OxDbGripMode {
    std::uint32_t mode = 0;
    CString displayText = {}, toolTip = {}, commandLine = {}, keyword = {}, helpText = {};
    std::int32_t cursor = 0, actionType = 0;
    CString icon = {};

    friend bool operator==(const OxDbGripMode&, const OxDbGripMode&) = default;
};

// Base class of extensions that tell the host which modes the grips of an entity have. An extension is attached to the
// class of the entity.
class OxDbMultiModesGripPE : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbMultiModesGripPE);

    // If this returns false or no modes, the grip has no menu.
    virtual bool getGripModes(OxDbEntity* entity, OxDbGripData* grip, OxArray<OxDbGripMode>& modes,
                              std::uint32_t& current) const = 0;
    virtual int gripType(OxDbEntity*, OxDbGripData*) const { return 0; }
    virtual std::uint32_t mode(OxDbEntity* entity, OxDbGripData* grip) const = 0;
    virtual OxDbGripMode modeEx(OxDbEntity* entity, OxDbGripData* grip) const = 0;
    virtual void reset(OxDbEntity*) {}
    virtual bool setMode(OxDbEntity* entity, OxDbGripData* grip, std::uint32_t mode) = 0;
};
