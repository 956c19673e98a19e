#pragma once

#include "units/VyreStringAngular.h"

// An angle. If its normalize flag is set, every number assigned to it is brought into the range of one turn.
class VyreAngle : public VyreStringAngular {
public:
    VyreAngle(double value, int precision, int unit, int angleFormat, bool normalize);
    VyreAngle(double value, const VyreFormatInfo& format, bool normalize);
    // The value is 0 if the text can't be read.
    VyreAngle(const CString& text, int precision, int unit, int angleFormat, bool normalize);

    // Also sets the normalize flag to true.
    void setDefaultFormat(int unitSystem) override;
    void setValue(double value) override;

    // Converts the number into the angle's own unit. Keeps the old value if the text can't be read.
    virtual int setValueFromText(const CString& text);
    // Sets the angle at a vertex, measured clockwise from a to b, or from b to a if `bFirst` is false.
    virtual void setFromThreePoints(const OxGePoint3d& vertex, const OxGePoint3d& a, const OxGePoint3d& b, bool bFirst);
    virtual bool getNormalizeFlag() const { return normalizes_; }
    virtual void setNormalizeFlag(bool normalize) { normalizes_ = normalize; }
    VYRE_UNIT_ASSIGNMENT(VyreAngle)
    VYRE_COMPOUND_UNIT_OPERATORS(VyreAngle)

    double numberOf(const VyreAngle& other) const;

private:
    bool normalizes_;
};
