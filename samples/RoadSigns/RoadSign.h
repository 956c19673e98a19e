#pragma once

#include "dbobject/base/VyreDbObject.h"

// A sign beside a road: what it says, and how far along the road it stands.
class RoadSign : public VyreDbObject {
    VYRE_DECLARE_CLASS(RoadSign);

    RoadSign() = default;
    RoadSign(const CString& text, double station) : text_(text), station_(station) {}

    const CString& text() const;
    double station() const;
    void setText(const CString& text);
    void setStation(double station);

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    // The host shows objects by their groups.
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler* filer, int version) const override;

private:
    CString text_;
    double station_ = 0;
};
