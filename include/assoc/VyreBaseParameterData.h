#pragma once

#include <vector>

#include "assoc/CopyableOptional.h"
#include "assoc/VyreRondalScriptParamEnumList.h"
#include "framework/KivReferences.h"
#include "geometry/OxGePoint3d.h"

class OxDbDwgFiler;

// An object that is identified by a logical name.
struct VyreLogicalNameMappedTarget {
    virtual ~VyreLogicalNameMappedTarget() = default;

    KivObjectReference object;
    std::int32_t number = 0;
    CString text;
};

// Data that other modules of the product keep for a parameter. These modules decide what each field means.
//
// The data is only filed for undo. All other filers read and write nothing.
struct VyreBaseParameterData {
    virtual ~VyreBaseParameterData() = default;
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, int version);
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer, int version) const;

    void getTargetReferences(std::vector<KivObjectReference>& references) const;

    CString text1, text2;
    std::uint16_t text2Code = 0;
    CString text3;
    std::uint16_t text3Code = 0;
    double realValue = 0;
    std::int32_t integerValue = 0;
    bool flagValue = false;
    CString text4;
    KivObjectReference object;
    OxGePoint3d point;
    std::vector<VyreLogicalNameMappedTarget> targets;
    std::int32_t number1 = 0, number2 = 0;
    bool flag1 = false, flag2 = false, flag3 = false;
    OxDbObjectId objectId1;
    CString text5;
    std::int32_t number3 = 0, number4 = 2, number5 = 0, number6 = 0, number7 = 1;
    CString text6, text7, text8;
    OxDbObjectId objectId2;
    CopyableOptional<VyreRondalScriptParamEnumList> enumList;
    std::int32_t number8 = 0;
    bool flag4 = true;
};
