#include "settings/classes/UserAttributeRecord.h"

#include "attributes/Categories.h"
#include "attributes/fields/VyreAttributeFilter.h"
#include "dbobject/base/RecordFields.h"
#include "expressions/ExpressionTypeInfo.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "typeinfo/TypeInfoClasses.h"
#include "typeinfo/VyreAttributeTypeInfoDouble.h"

using Quarn::ErrorStatus;

namespace {

// Versions in which the stored definition of a user's attribute changed.
constexpr int withValueNames = 320;
constexpr int withAtoms = 357;
constexpr int withSubCategory = 444;
constexpr int withPresentSubCategories = 459;
constexpr int withDefinition = 461;
constexpr int withDisplayName = 543;
constexpr int withResultClass = 561;

template <class T>
std::unique_ptr<T> make(const CString& className) {
    const OxRxClass* const oxClass = oxrxFindOxRxClass(className);
    return std::unique_ptr<T>(oxClass && oxClass->isDerivedFrom(T::desc()) ? oxrxCast<T>(oxClass->create()) : nullptr);
}

// Creates a type info of the class `className`. If the default type info for the attribute's kind reports this class
// name, copies the default one. Some classes report the name of their base class, so a type info that is created by
// name could have the wrong class.
std::unique_ptr<VyreAttributeTypeInfo> makeInfo(const CString& className, VyreAtom id) {
    const VyreAttributeTypeInfo* const ofKind = VyreAttribute::getTypeInfo(VyreAttribute::kindOf(id.id()), nullptr);
    if (ofKind && className == ofKind->isA()->name()) return ofKind->duplicate();
    return make<VyreAttributeTypeInfo>(className);
}

// Returns whether `typeInfoClass` is the name of a class for expressions, that is, for attributes whose value is
// calculated. If the class isn't loaded, the attribute's kind decides.
bool isOfExpressions(const CString& typeInfoClass, VyreAttribute::Kind kind) {
    const OxRxClass* const oxClass = oxrxFindOxRxClass(typeInfoClass);
    return oxClass ? oxClass->isDerivedFrom(VyreAttributeTypeInfoExpression::desc())
                   : kind == VyreAttribute::kEXPRESSION;
}

}  // namespace

ErrorStatus UserAttributeBound::dwgIn(OxDbDwgFiler* filer, int version) {
    bool hasValue = false;
    return value.dwgIn(filer, version, isIncluded, hasValue);
}

template <class Fields>
ErrorStatus UserAttributeRecord::file(Fields record) {
    const int version = record.version;
    std::uint32_t filed = id.id();
    if (version >= withAtoms) {
        if constexpr (Fields::reading)
            id.dwgIn(record.filer, version, &filed);
        else
            record.value(id);
    } else {
        record.value(filed);
        if constexpr (Fields::reading) id = VyreDatabaseDataVyreBase::findIdRead(record.filer, filed);
    }
    const auto kind = VyreAttribute::kindOf(filed);
    if (record.value(typeInfoClass) || typeInfoClass.IsEmpty()) return record.status();
    if (version >= withResultClass && isOfExpressions(typeInfoClass, kind)) record.value(resultClass);
    record.value(hasClassValue);
    record.value(range);
    if (version >= withValueNames && kind == VyreAttribute::kENUM) record.value(valueNames);
    if (version >= withDefinition) record.value(definition);
    if (version >= withDisplayName) {
        record.value(isReadOnly);
        record.value(displayName);
    }
    record.value(description);
    record.value(category);
    if (version >= withSubCategory) record.value(subCategory);
    return record.status();
}

ErrorStatus UserAttributeRecord::dwgIn(OxDbDwgFiler* filer, int version) {
    *this = {};
    const auto status = file(VyreRecordFields<FieldReader>(filer, version));
    if (version < withPresentSubCategories)
        subCategory = VyreAttributeEntityFilter::entityKindOfSubCategory(subCategory);
    return status;
}

ErrorStatus UserAttributeRecord::dwgOut(OxDbDwgFiler* filer, int version) const {
    return UserAttributeRecord(*this).file(VyreRecordFields<FieldWriter>(filer, version));
}

// --- conversion from and to type infos ---

UserAttributeRecord::UserAttributeRecord(VyreAtom id, const VyreAttributeTypeInfo& info, OxDbDatabase* drawing)
    : id(id),
      typeInfoClass(info.isA()->name()),
      hasClassValue(info.isUserAttribute()),
      definition(info.getDefinitionNodeId()),
      isReadOnly(info.isReadOnly(id.id(), {})),
      displayName(info.getDisplayName()),
      description(info.getDescription()),
      category(info.getCategory()) {
    if (const auto* const expression = dynamic_cast<const VyreAttributeTypeInfoExpression*>(&info)) {
        resultClass = expression->getResultTypeInfo().isA()->name();
        subCategory = info.getSubCategory();
    }
    UserAttributeRange bounds{{VyreAttribute(id.id())}, {VyreAttribute(id.id())}};
    if (info.getRangeAsAttributes(bounds.minimum.value, bounds.maximum.value, &bounds.minimum.isIncluded,
                                  &bounds.maximum.isIncluded))
        range = bounds;
    // A yes/no attribute has no range of values. Its record uses the fields for the range to store the two words that
    // users see for "no" and "yes".
    if (const auto* const words = dynamic_cast<const VyreEnumMapBool*>(info.getEnumMap())) {
        range = {{VyreAttribute(VyreAttribute::kATOM)}, {VyreAttribute(VyreAttribute::kATOM)}};
        range->minimum.value.setValue<VyreAtom>(words->falseAtom());
        range->maximum.value.setValue<VyreAtom>(words->trueAtom());
    }
    if (const VyreEnumMap* const map =
            VyreAttribute::kindOf(id.id()) == VyreAttribute::kENUM ? info.getEnumMap() : nullptr)
        for (const std::uint64_t value : map->getValues(drawing)) valueNames.push_back(map->getString(value));
    // A category is stored as an atom: a number that stands for a name. If users have renamed the category, store the
    // atom for the new name. Otherwise keep the atom: a search by name could find another atom with the same name.
    if (const CString name = info.getCategoryName(); name != VyreAtom(category).name(true))
        category = VyreAtom::findOrCreate(name, {});
}

UserAttributeRecord UserAttributeRecord::plainOf(VyreAtom id) {
    const auto kind = VyreAttribute::kindOf(id.id());
    const bool isFormula = kind == VyreAttribute::kEXPRESSION;
    UserAttributeRecord plain;
    plain.id = id;
    plain.typeInfoClass = isFormula ? CString(u"VyreAttributeTypeInfoExpression") : getTypeInfoClassName(kind);
    plain.hasClassValue = !isFormula;
    if (kind == VyreAttribute::kENUM) plain.valueNames = {u"0"};
    plain.category = VyreCategory::Unclassified;
    return plain;
}

std::unique_ptr<VyreAttributeTypeInfo> UserAttributeRecord::makeTypeInfo() const {
    auto info = makeInfo(typeInfoClass, id);
    if (!info) return nullptr;
    info->setHidden(true);
    if (auto* const expression = dynamic_cast<VyreAttributeTypeInfoExpression*>(info.get())) {
        if (VyreAttributeTypeInfo* const result = make<VyreAttributeTypeInfoDouble>(resultClass).release()) {
            result->setUserAttribute(false);
            expression->setResultTypeInfo(*result);
        }
        info->setSubCategory(subCategory);
    }
    info->setUserAttribute(hasClassValue);
    if (range)
        info->setRangeFromAttributes(range->minimum.value, range->maximum.value, &range->minimum.isIncluded,
                                     &range->maximum.isIncluded);
    if (!valueNames.empty()) info->setEnumMap(std::make_unique<VyreEnumMapUserDefined>(valueNames));
    info->setDefinitionNodeId(definition);
    info->setReadOnly(isReadOnly);
    info->setDisplayName(displayName);
    info->setDescription(description);
    info->setCategory(category.id());
    return info;
}
