#pragma once

#include "database/ObjectFields.h"
#include "framework/KivAppVersion.h"
#include "framework/KivDict.h"

// How a drawing is set up: its unit, its scale, and what happens to objects that are inserted. It is the entry
// "KIV_VARS" of the named objects.
//
// Units are numbers of the unit engine (KivUnit.h): metre 2, kilometre 20, decimetre 23, centimetre 24, millimetre 25,
// foot 30, inch 31, yard 33 and mile 44.
class KivSetupVars : public KivDbVars {
public:
    OXRX_DECLARE_MEMBERS(KivSetupVars);

    // The null id when the drawing has none, and for null.
    static OxDbObjectId idIn(OxDbDatabase* drawing);
    static SmartObject<KivSetupVars> find(OxDbDatabase* drawing);
    // Makes it when it is missing. That sets the drawing's own unit variables too, which callers may want to save.
    static SmartObject<KivSetupVars> get(OxDbDatabase* drawing, OxDb::OpenMode mode);

    // `eInvalidInput` for any other unit.
    OXDB_GUARDED_FIELD(std::uint32_t, linearUnit, setLinearUnit, isUnit(value) ? Quarn::eOk : Quarn::eInvalidInput, 2);
    // `eInvalidInput` unless it is above 0.
    OXDB_GUARDED_FIELD(double, drawingScale, setDrawingScale, value > 0 ? Quarn::eOk : Quarn::eInvalidInput, 1.0);
    OXDB_FIELD(bool, scaleOnInsert, setScaleOnInsert, false);
    OXDB_FIELD(bool, independentLayer, setIndependentLayer, false);

public:
    static bool isUnit(std::uint32_t number);
    // The version that the object was made with.
    bool isAtLeast(std::int16_t major, std::int16_t minor, std::int16_t build, std::int16_t revision) const {
        return version_ >= KivAppVersion(major, minor, build, revision);
    }

    OXDB_FILED_FIELDS;
    KivAppVersion version_{8, 1, 0, 0};
};
