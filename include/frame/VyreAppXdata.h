#pragma once

#include "framework/KivSystemTools.h"

// Base class for extended data of product modules.
class VyreAppXdata : public KivAppXdata {
public:
    VyreAppXdata(const CString& application, OxDbObject* object) : KivAppXdata(application, object, 1) {}
};
