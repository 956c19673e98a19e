#pragma once

#include "Utils/SystemVariables.h"
#include "utilities/VyreToggle.h"

// A switch that is on if a system variable has the value 1.
class VyreSysVarToggle : public VyreToggle {
public:
    explicit VyreSysVarToggle(const CString& sysVarName) : sysVarName_(sysVarName) {}

    bool isOn() const override {
        std::int16_t value = 0;
        return getSysVarInt16(sysVarName_, value) && value == 1;
    }

private:
    CString sysVarName_;
};
