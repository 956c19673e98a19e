#pragma once

#include "filers/FieldFiler.h"

// The variables of a drawing: type, getter, setter, name in notifications, and initial value.
//
// LUNITS and AUNITS select the format of lengths and angles (AUNITS: 0 degrees, 1 degrees-minutes-seconds, 2 grads, 3
// radians). INSUNITS is the drawing unit: 0 none, 1 in, 2 ft, 3 mile, 4 mm, 5 cm, 6 m, 7 km, 8 microinch, 10 yard, 14
// dm, 21 US survey foot. The product uses a separate setting for its unit: see KivSetupVars.h. MEASUREMENT is 0 for
// imperial and 1 for metric units. ANGDIR is 1 if angles are measured clockwise. TILEMODE is true if model space is
// active.
// clang-format off
#define OXDB_DRAWING_VARIABLES(entry)                                        \
    entry(std::int16_t, lunits, setLunits, u"LUNITS", 4)                      \
    entry(std::int16_t, luprec, setLuprec, u"LUPREC", 2)                      \
    entry(std::int16_t, aunits, setAunits, u"AUNITS", 0)                      \
    entry(std::int16_t, auprec, setAuprec, u"AUPREC", 2)                      \
    entry(std::int16_t, insunits, setInsunits, u"INSUNITS", 6)                \
    entry(std::int16_t, measurement, setMeasurement, u"MEASUREMENT", 1)       \
    entry(std::int16_t, angdir, setAngdir, u"ANGDIR", 0)                      \
    entry(double, angbase, setAngbase, u"ANGBASE", 0)                         \
    entry(std::int16_t, angularUnits2, setAngularUnits2, u"ANGULARUNITS2", 0) \
    entry(bool, tilemode, setTilemode, u"TILEMODE", true)                     \
    entry(bool, lineWeightDisplay, setLineWeightDisplay, u"LINEWEIGHTDISPLAY", false)

// Objects of a drawing whose ids are stored in its header, so that no search is needed: dictionaries, tables and
// default records.
#define OXDB_KNOWN_OBJECTS(entry)                                                          \
    entry(namedObjectsDictionaryId)                                                        \
    entry(layoutDictionaryId) entry(materialDictionaryId) entry(plotStyleNameDictionaryId) \
    entry(visualStyleDictionaryId)                                                         \
    entry(layerTableId) entry(linetypeTableId) entry(textStyleTableId) entry(blockTableId) \
    entry(viewportTableId) entry(regAppTableId) entry(viewTableId) entry(ucsTableId)       \
    entry(layerZero) entry(textstyle) entry(byBlockMaterial) entry(byLayerMaterial)        \
    entry(byBlockLinetype) entry(byLayerLinetype) entry(continuousLinetype)                \
    entry(modelSpaceId) entry(paperSpaceId) entry(currentViewportId) entry(geoDataId)
// clang-format on

// The data of a drawing that isn't stored in objects. Undo copies the whole structure; drawing files contain its
// fields.
struct DrawingHeader {
#define OXDB_VARIABLE_MEMBER(Type, name, setter, text, start) Type name = start;
    OXDB_DRAWING_VARIABLES(OXDB_VARIABLE_MEMBER)
#undef OXDB_VARIABLE_MEMBER
#define OXDB_KNOWN_OBJECT_MEMBER(name) OxDbHardPointerId name;
    OXDB_KNOWN_OBJECTS(OXDB_KNOWN_OBJECT_MEMBER)
#undef OXDB_KNOWN_OBJECT_MEMBER
    // The code of the drawing's coordinate system, or an empty string.
    CString mapCoordinateSystem;

    // Copies the variables, but not the ids. A new drawing that receives objects of another drawing needs that
    // drawing's units.
    void copyVariables(const DrawingHeader& other) {
#define OXDB_TAKE_VARIABLE(Type, name, setter, text, start) name = other.name;
        OXDB_DRAWING_VARIABLES(OXDB_TAKE_VARIABLE)
#undef OXDB_TAKE_VARIABLE
        mapCoordinateSystem = other.mapCoordinateSystem;
    }

    template <class Fields>
    Quarn::ErrorStatus fields(Fields& record) {
#define OXDB_FILE_VARIABLE(Type, name, setter, text, start) record.value(name);
        OXDB_DRAWING_VARIABLES(OXDB_FILE_VARIABLE)
#undef OXDB_FILE_VARIABLE
#define OXDB_FILE_KNOWN_OBJECT(name) record.value(name);
        OXDB_KNOWN_OBJECTS(OXDB_FILE_KNOWN_OBJECT)
#undef OXDB_FILE_KNOWN_OBJECT
        record.value(mapCoordinateSystem);
        return record.status();
    }
};

// Declares the getters and setters of both tables as members of `OxDbDatabase`.
// clang-format off
#define OXDB_DECLARE_VARIABLE(Type, name, setter, text, start) \
    Type name() const { return header_.name; }                 \
    Quarn::ErrorStatus setter(Type value);
#define OXDB_DECLARE_KNOWN_OBJECT(name) \
    OxDbObjectId name() const { return header_.name; }
#define OXDB_DECLARE_HEADER_ACCESS                \
    OXDB_DRAWING_VARIABLES(OXDB_DECLARE_VARIABLE) \
    OXDB_KNOWN_OBJECTS(OXDB_DECLARE_KNOWN_OBJECT) \
    static_assert(true)
// clang-format on

// Fills a new drawing: creates the tables with their default records, model space and a paper space with their layouts,
// and the named dictionaries.
void buildDefaultContents(OxDbDatabase& database);
