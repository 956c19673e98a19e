#pragma once

#include "units/VyreStringAngular.h"

// A plain angle. With its normalize flag set, every number that it takes is brought within one turn.
class VyreAngle : public VyreStringAngular {
public:
    VyreAngle(double value, int precision, int unit, int angleFormat, bool normalize);
    VyreAngle(double value, const VyreFormatInfo& format, bool normalize);
    // 0 when the text can't be read.
    VyreAngle(const CString& text, int precision, int unit, int angleFormat, bool normalize);

    // Normalizes from then on.
    void setDefaultFormat(int unitSystem) override;
    void setValue(double value) override;

    // Converted into the angle's own unit. The value stays when the text can't be read.
    virtual int setValueFromText(const CString& text);
    // The angle at a vertex, clockwise from a to b, or from b to a when `bFirst` is clear.
    virtual void setFromThreePoints(const OxGePoint3d& vertex, const OxGePoint3d& a, const OxGePoint3d& b, bool bFirst);
    virtual bool getNormalizeFlag() const { return normalizes_; }
    virtual void setNormalizeFlag(bool normalize) { normalizes_ = normalize; }
    VYRE_UNIT_ASSIGNMENT(VyreAngle)
    VYRE_COMPOUND_UNIT_OPERATORS(VyreAngle)

    double numberOf(const VyreAngle& other) const;

private:
    bool normalizes_;
};
