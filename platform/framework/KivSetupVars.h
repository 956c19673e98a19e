#pragma once

#include "database/ObjectFields.h"
#include "framework/KivAppVersion.h"
#include "framework/KivDict.h"

// The set-up of a drawing: its unit, its scale, and what happens to inserted objects. It is stored as "KIV_VARS" in the
// dictionary of named objects.
//
// Units are numbers of the unit engine (KivUnit.h): metre 2, kilometre 20, decimetre 23, centimetre 24, millimetre 25,
// foot 30, inch 31, yard 33 and mile 44.
class KivSetupVars : public KivDbVars {
public:
    OXRX_DECLARE_MEMBERS(KivSetupVars);

    // Returns the null id if the drawing is null or has no set-up variables.
    static OxDbObjectId idIn(OxDbDatabase* drawing);
    static SmartObject<KivSetupVars> find(OxDbDatabase* drawing);
    // Creates the object if it is missing. This also changes the drawing's own unit variables, so callers may want to
    // save and restore them.
    static SmartObject<KivSetupVars> get(OxDbDatabase* drawing, OxDb::OpenMode mode);

    // The setter returns `eInvalidInput` for a number that isn't one of these units.
    OXDB_GUARDED_FIELD(std::uint32_t, linearUnit, setLinearUnit, isUnit(value) ? Quarn::eOk : Quarn::eInvalidInput, 2);
    // The setter returns `eInvalidInput` unless the scale is above 0.
    OXDB_GUARDED_FIELD(double, drawingScale, setDrawingScale, value > 0 ? Quarn::eOk : Quarn::eInvalidInput, 1.0);
    OXDB_FIELD(bool, scaleOnInsert, setScaleOnInsert, false);
    OXDB_FIELD(bool, independentLayer, setIndependentLayer, false);

public:
    static bool isUnit(std::uint32_t number);
    // Returns whether the object was created with this version or a later one.
    bool isAtLeast(std::int16_t major, std::int16_t minor, std::int16_t build, std::int16_t revision) const {
        return version_ >= KivAppVersion(major, minor, build, revision);
    }

    OXDB_FILED_FIELDS;
    KivAppVersion version_{8, 1, 0, 0};
};
