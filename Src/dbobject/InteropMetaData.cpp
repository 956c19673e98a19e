#include "dbobject/InteropMetaData.h"

#include <set>

#include "Utils/KivULongList.h"
#include "Utils/ModuleText.h"
#include "attributes/AttributeExpr.h"
#include "attributes/Categories.h"
#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbEntity.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/VyreBaseProtocols.h"
#include "typeinfo/TypeInfoClasses.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// Stores the value in the record. Returns false if other programs don't support this kind of value, or if a formula has
// no result.
static bool setValue(VyreInteropMetaData& record, const VyreAttribute& value) {
    switch (value.kind()) {
        case VyreAttribute::kINT:
            record.valueType = record.kInteger;
            record.integerValue = value.value<std::int32_t>();
            return true;
        case VyreAttribute::kDOUBLE:
            record.valueType = record.kDouble;
            record.doubleValue = value.value<double>();
            return true;
        case VyreAttribute::kEXPRESSION: {
            const VyreAttribute::Expr* const expression = VyreAttribute::Expr::of(value);
            record.valueType = record.kDouble;
            return expression && expression->getResult(record.doubleValue);
        }
        case VyreAttribute::kBOOL:
            record.valueType = record.kBoolean;
            record.booleanValue = value.value<std::int32_t>() != 0;
            return true;
        case VyreAttribute::kSTRING:
            value.getString(record.textValue);
            break;
        case VyreAttribute::kATOM:
            record.textValue = value.value<VyreAtom>().name(true);
            break;
        case VyreAttribute::k3DPOINT:
            record.textValue = record.formattedValue;
            break;
        default:
            return false;
    }
    record.valueType = record.kText;
    return true;
}

static CString categoryOf(std::uint32_t id, const VyreAttributeTypeInfo& info) {
    const CString category = info.getCategoryName();
    if (!category.IsEmpty() || !VyreAttribute::isUserDefined(id)) return category;
    if (VyreAttribute::kindOf(id) == VyreAttribute::kEXPRESSION) return vyreText(21100);  // "Expression"
    return VyreAtom(VyreCategory::Unclassified).name(true);
}

// Appends the record of an attribute, unless other programs don't support its value.
static void appendRecord(OxArray<VyreInteropMetaData>& records, const IVyreAttributeBin& attributes, std::uint32_t id,
                         const VyreAttributeTableKey& key, OxDbObjectId settings) {
    VyreAttribute value(id);
    if (!attributes.getAttribute(value, key)) return;
    const std::unique_ptr<VyreAttributeTypeInfo> info(attributes.getTypeInfoCopy(id));
    if (!info) return;
    VyreInteropMetaData record;
    record.name = info->getDisplayName();
    if (record.name.IsEmpty()) value.getAttrName(record.name, true);
    record.categoryName = categoryOf(id, *info);
    record.formattedValue = info->formatValueForObject(value, settings);
    if (!setValue(record, value)) return;
    record.unitCategory = static_cast<std::int32_t>(getTypeInfoCategory(info.get()));
    record.attributeId = id;
    records.append(record);
}

extern "C" bool vyreInterop_getMetaData(const OxDbObjectId* id, OxArray<VyreInteropMetaData>& records) {
    const SmartObject<OxDbEntity> entity(id ? *id : OxDbObjectId());
    if (!entity) return false;
    const IVyreAttributeBin* const attributes = vyreGetAttributeBin(entity.get());
    VyreBaseProtocols* const protocols = VyreBaseProtocols::of(entity.get());
    if (!attributes || !protocols) return records.length() > 0;

    KivULongList ids;
    std::vector<VyreAttributeTableKey> keys;
    protocols->collectAttributeValues(entity.get(), ids, keys);
    OxDbObjectId settings = protocols->getDisplayContextId(entity.get());
    if (settings.isNull()) settings = getRootSettingsNodeId(entity->database());
    std::set<std::uint32_t> listed;
    auto key = keys.begin();
    for (auto attribute = ids.begin(); attribute != ids.end() && key != keys.end(); ++attribute, ++key) {
        // A class may append an attribute that its base class has already appended.
        if (!key->isTableKey() && !listed.insert(*attribute).second) continue;
        appendRecord(records, *attributes, *attribute, *key, settings);
    }
    return records.length() > 0;
}
