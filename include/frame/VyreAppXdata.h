#pragma once

#include "framework/KivSystemTools.h"

// Extended data of the product's modules; a base for their own.
class VyreAppXdata : public KivAppXdata {
public:
    VyreAppXdata(const CString& application, OxDbObject* object) : KivAppXdata(application, object, 1) {}
};
