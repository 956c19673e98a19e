#pragma once

#include <vector>

#include "geometry/OxGePoint3d.h"
#include "text/CString.h"

// Receives the properties that an entity lists, each with a label and a value. Width and precision format the value. If
// they are -1, the writer decides.
class KivPropertyWriter {
public:
    virtual ~KivPropertyWriter() = default;
    virtual void writePoint(const CString& label, const OxGePoint3d& value, int width = -1, int precision = -1) = 0;
    virtual void writeReal(const CString& label, double value, int width = -1, int precision = -1) = 0;
    virtual void writeVector(const CString& label, const OxGeVector3d& value, int width = -1, int precision = -1) = 0;
    virtual void writeText(const CString& label, const CString& value, int width = -1, int precision = -1) = 0;
};
