// Registers a type info for each kind of value, such as integers and strings. Attributes that have no type info of
// their own use the one for their kind.

#include <initializer_list>

#include "Utils/ModuleText.h"
#include "atoms/VyreAtom.h"
#include "expressions/ExpressionTypeInfo.h"  // the table below contains type infos for expressions
#include "typeinfo/BoolTypeInfos.h"
#include "typeinfo/ColorAndLineWeightTypeInfos.h"
#include "typeinfo/IntegerTypeInfos.h"
#include "typeinfo/ObjectIdTypeInfos.h"
#include "typeinfo/PointAndListTypeInfos.h"
#include "typeinfo/TextTypeInfos.h"
#include "typeinfo/TypeInfoMaker.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "typeinfo/VyreAttributeTypeInfoDouble.h"
#include "typeinfo/VyreAttributeTypeInfoUnimplemented.h"

namespace {

using A = VyreAttribute;

// Defines the name of a kind of value. The name belongs to an atom, but a search for this name doesn't find the atom,
// because users may give the same name to something else.
constexpr VyreAtomDefinition kindAtom(std::uint32_t kind, const char16_t* name,
                                      std::uint32_t textId = VyreAtomDefinition::noText) {
    return {kind, name, textId, false};
}
constexpr VyreAtomDefinition kindAtoms[] = {
    kindAtom(A::kINT, u"INT", 20460),
    kindAtom(A::kDOUBLE, u"DOUBLE", 20459),
    kindAtom(A::kBOOL, u"BOOL", 20458),
    kindAtom(A::kSTRING, u"STRING", 20461),
    kindAtom(A::kTRANSIENTID, u"TRANSIENTID"),
    kindAtom(A::k2DPOINT, u"2DPOINT"),
    kindAtom(A::k2DVECTOR, u"2DVECTOR"),
    kindAtom(A::k3DPOINT, u"3DPOINT"),
    kindAtom(A::k3DVECTOR, u"3DVECTOR"),
    kindAtom(A::kATOM, u"ATOM"),
    kindAtom(A::kULONGLIST, u"ULONGLIST"),
    kindAtom(A::kDOUBLEARRAY, u"DOUBLEARRAY"),
    kindAtom(A::kENUM, u"ENUM"),
    kindAtom(A::kCOLOR, u"COLOR"),
    kindAtom(A::kSOFTPOINTER, u"SOFTPOINTER"),
    kindAtom(A::kHARDPOINTER, u"HARDPOINTER"),
    kindAtom(A::kSOFTOWNER, u"SOFTOWNER"),
    kindAtom(A::kHARDOWNER, u"HARDOWNER"),
    kindAtom(A::kINT64, u"INT64"),
    kindAtom(A::kDECIMAL, u"DECIMAL"),
    kindAtom(A::kGUID, u"GUID"),
    kindAtom(A::kFILETIME, u"FILETIME"),
    kindAtom(A::kCURRENCY, u"CURRENCY"),
    kindAtom(A::kMTEXTWITHPROPERTIES, u"MTEXTWITHPROPERTIES"),
    kindAtom(A::kATTRIBUTEVECTOR, u"ATTRIBUTEVECTOR"),
    kindAtom(A::kEXPRESSION, u"EXPRESSION"),
    kindAtom(A::kEXPRESSIONDEF, u"EXPRESSIONDEF"),
    kindAtom(A::kSOFTPOINTERXREF, u"SOFTPOINTERXREF"),
    kindAtom(A::kHARDPOINTERXREF, u"HARDPOINTERXREF"),
    kindAtom(A::kSOFTOWNERXREF, u"SOFTOWNERXREF"),
    kindAtom(A::kHARDOWNERXREF, u"HARDOWNERXREF"),
    kindAtom(A::kVOIDPOINTER, u"VOIDPOINTER"),
};

// The class of the type info for each kind of value.
constexpr struct {
    TypeInfoMaker make;
    std::initializer_list<std::uint32_t> kinds;
} kindInfos[] = {
    {makeTypeInfo<VyreAttributeTypeInfoInt>, {A::kINT}},
    {makeTypeInfo<VyreAttributeTypeInfoDouble>, {A::kDOUBLE}},
    {makeTypeInfo<VyreAttributeTypeInfoBool>, {A::kBOOL}},
    {makeTypeInfo<VyreAttributeTypeInfoString>, {A::kSTRING, A::kMTEXTWITHPROPERTIES, A::kATOM}},
    {makeTypeInfo<VyreAttributeTypeInfoObjectId>,
     {A::kTRANSIENTID, A::kSOFTPOINTER, A::kHARDPOINTER, A::kSOFTOWNER, A::kHARDOWNER, A::kSOFTPOINTERXREF,
      A::kHARDPOINTERXREF, A::kSOFTOWNERXREF, A::kHARDOWNERXREF}},
    {makeTypeInfo<VyreAttributeTypeInfoPoint>, {A::k2DPOINT, A::k3DPOINT}},
    {makeTypeInfo<VyreAttributeTypeInfoVector>, {A::k2DVECTOR, A::k3DVECTOR}},
    {makeTypeInfo<VyreAttributeTypeInfoArray>, {A::kULONGPTRLIST, A::kULONGLIST, A::kDOUBLEARRAY}},
    {makeTypeInfo<VyreAttributeTypeInfoUnimplemented>, {A::kENUM}},
    {makeTypeInfo<VyreAttributeTypeInfoColor>, {A::kCOLOR}},
    {makeTypeInfo<VyreAttributeTypeInfoFileTime>, {A::kFILETIME}},
    {makeTypeInfo<VyreAttributeTypeInfoUnimplemented>,
     {A::kDECIMAL, A::kGUID, A::kCURRENCY, A::kATTRIBUTEVECTOR, A::kPOINT3DLIST}},
    {makeTypeInfo<VyreAttributeTypeInfoExpression>, {A::kEXPRESSION}},
    {makeTypeInfo<VyreAttributeTypeInfoExpressionDefString>, {A::kEXPRESSIONDEF}},
    {makeTypeInfo<VyreAttributeTypeInfoInt64>, {A::kINT64}},
    {makeTypeInfo<VyreAttributeTypeInfoInt64>, {A::kVOIDPOINTER}},
};

}  // namespace

void registerDataTypeInfos() {
    VyreAtom::registerAtomDefinitions(vyreResourceModule, kindAtoms, std::size(kindAtoms));
    for (const auto& row : kindInfos) {
        const std::unique_ptr<VyreAttributeTypeInfo> info = row.make();
        info->setHidden(true);
        info->setReadOnly(true);
        for (const std::uint32_t kind : row.kinds) registerAttributeTypeInfo(kind, info->duplicate());
    }
}
