/*
 * Stores a sign's text and station, and exchanges them with the host's filers. Accessors first
 * assert that the object is open for reading or writing. The DWG reader and writer must handle the
 * same fields in the same order, because values are matched by position alone.
 */
#include "RoadSign.h"

#include "filers/FieldFiler.h"
#include "filers/OxDbDxfFiler.h"

VYRE_DEFINE_CLASS(RoadSign, VyreDbObject, .creator = oxrxCreate<RoadSign>, .dxfName = u"ROAD_SIGN",
                  .module = u"RoadSigns130")

const CString& RoadSign::text() const {
    assertReadEnabled();
    return text_;
}

double RoadSign::station() const {
    assertReadEnabled();
    return station_;
}

void RoadSign::setText(const CString& text) {
    assertWriteEnabled();
    text_ = text;
}

void RoadSign::setStation(double station) {
    assertWriteEnabled();
    station_ = station;
}

Quarn::ErrorStatus RoadSign::dwgInFieldsVersioned(OxDbDwgFiler* filer, int) {
    FieldReader record(filer);
    record.value(text_);
    record.value(station_);
    return record.status();
}

Quarn::ErrorStatus RoadSign::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const {
    FieldWriter record(filer);
    record.value(text_);
    record.value(station_);
    return record.status();
}

Quarn::ErrorStatus RoadSign::dxfOutFieldsVersioned(OxDbDxfFiler* filer, int) const {
    // DXF marks each value with a group code: 1 is for text and 40 for a floating-point number.
    filer->writeItem(1, text_);
    filer->writeItem(40, station_);
    return filer->filerStatus();
}
