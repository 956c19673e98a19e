#include "attributes/GeneralAttributes.h"
#include "attributes/VyreAttribute.h"
#include "dbobject/VyreDbEntity.h"
#include "framework/KivPropertySets.h"
#include "palette/ComObject.h"
#include "properties/VyrePropertySetDefSpec.h"
#include "settings/base/VyreBaseProtocols.h"
#include "text/Numbers.h"
#include "typeinfo/DistanceTypeInfos.h"
#include "typeinfo/StationTypeInfos.h"

using Spec = VyrePropertySetDefSpec;

// --- how values are determined ---

static bool formatNumber(VARIANT& value, const VyreAttributeTypeInfo& info, double number, OxDbObjectId object) {
    VyreAttribute attribute(kGeneralDouble);
    attribute.setValue<double>(number);
    const OxDbObjectId settings = VyreBaseProtocols::formatSettingsOf(object);
    putText(value, std::isfinite(number) ? info.formatValueForObject(attribute, settings) : CString());
    return true;
}

void Spec::addDistanceProperty(const CString& name, double distance, Flags flags) {
    addProperty(
        name, Text,
        [distance](const Spec& spec, VARIANT& value) {
            return formatNumber(value, VyreAttributeTypeInfoDistance(), distance, spec.formatObject);
        },
        flags);
}

void Spec::addStationProperty(const CString& name, OxDbObjectId alignment, double station, Flags flags) {
    addProperty(
        name, Text,
        [alignment, station](const Spec& spec, VARIANT& value) {
            VyreAttributeTypeInfoDerivedStation info;
            info.setEquationSource(alignment);
            return formatNumber(value, info, station, spec.formatObject);
        },
        flags);
}

void Spec::addNameProperty(const CString& name, OxDbObjectId object, Flags flags) {
    addProperty(
        name, Text,
        [object](const Spec& spec, VARIANT& value) {
            const SmartObject<VyreDbEntity> entity(object);
            VyreAttribute own(kGeneralName);
            CString text;
            if (entity && entity->getAttribute(own)) own.formatValue(text, spec.formatObject);
            putText(value, text);
            return true;
        },
        flags);
}

void Spec::addTextProperty(const CString& name, const CString& text, Flags flags) {
    addProperty(
        name, Text,
        [text](const Spec&, VARIANT& value) {
            putText(value, text);
            return true;
        },
        flags);
}

void Spec::writePropertySet(OxDbObjectId object) const {
    if (!object.isValid()) return;
    OxDbObjectId definition;
    ensureDefinition(definition, object.database());
    if (!definition.isValid()) return;
    std::vector<VyrePropertyValue> values;
    for (const Property& property : properties) {
        VyrePropertyValue value{.name = property.name, .value = {}};
        if (property.getter && property.getter(*this, *value.value.out())) values.push_back(std::move(value));
    }
    AttachPropertySetValues(object, definition, values);
}

// --- writing ---

namespace {

// Converts a value to a type that the platform's other programs can read. Returns false if there is no such type, so
// that the value can't be written.
bool convert(const VARIANT& value, OwnedVariant& owned) {
    VARIANT& stored = *owned.out();
    const auto real = [&](double number) {
        stored.vt = VT_R8;
        stored.dblVal = number;
        return true;
    };
    const auto integer = [&](auto number) {
        if (!std::in_range<std::int32_t>(number)) return real(static_cast<double>(number));
        stored.vt = VT_I4;
        stored.lVal = static_cast<std::int32_t>(number);
        return true;
    };
    switch (value.vt) {
        case VT_I2:
            return real(value.iVal);
        case VT_I1:
            return real(value.cVal);
        case VT_R4:
            return real(value.fltVal);
        case VT_R8:
            return real(value.dblVal);
        case VT_I4:
        case VT_INT:
            return integer(value.lVal);
        case VT_I8:
            return integer(value.llVal);
        case VT_UI1:
            return integer(std::uint32_t{value.bVal});
        case VT_UI2:
            return integer(std::uint32_t{value.uiVal});
        case VT_UI4:
        case VT_UINT:
            return integer(value.ulVal);
        case VT_UI8:
            return integer(value.ullVal);
        case VT_BOOL:
            stored.vt = VT_BOOL;
            stored.boolVal = value.boolVal ? VARIANT_TRUE : VARIANT_FALSE;
            return true;
        case VT_BSTR:
            putText(stored, viewOfBstr(value.bstrVal));
            return true;
        default:
            return false;
    }
}

const KivValueContext valueContext(nullptr, 1);

}  // namespace

void AttachPropertySetValues(OxDbObjectId object, OxDbObjectId definition,
                             const std::vector<VyrePropertyValue>& values) {
    const SmartObject<OxDbObject> opened(object, OxDb::kForWrite);
    AttachPropertySetValues(opened.get(), definition, values);
}

void AttachPropertySetValues(OxDbObject* object, OxDbObjectId definitionId,
                             const std::vector<VyrePropertyValue>& values) {
    if (!object || !object->isWriteEnabled()) return;
    const SmartObject<KivPropertySetDefinition> definition(definitionId);
    OxDbObjectId setId;
    if (!definition || kivAttachPropertySet(*object, definitionId) || kivPropertySetOf(*object, definitionId, setId))
        return;
    const SmartObject<KivPropertySet> set(setId, OxDb::kForWrite);
    for (int i = 0; set && i < definition->count(); ++i) {
        const CString& name = definition->at(i)->name;
        KivPropertyData* const data = set->at(i);
        if (!data || name == u"Geometry") continue;
        for (const VyrePropertyValue& value : values) {
            if (value.name != name) continue;
            data->prepare(valueContext);
            OwnedVariant stored;
            if (convert(*value.value, stored)) data->set(*stored, valueContext);
        }
    }
}

// --- reading ---

static void readSet(OxDbObjectId id, std::vector<VyrePropertySetValues>& sets, std::set<CString>* automatic) {
    constexpr std::int32_t firstComputed = 6, lastComputed = 7;
    const SmartObject<KivPropertySet> set(id);
    const SmartObject<KivPropertySetDefinition> definition(set ? set->definitionId() : OxDbObjectId());
    if (!definition) return;
    VyrePropertySetValues& read = sets.emplace_back(VyrePropertySetValues{definition->name(), {}});
    for (int i = 0; i < definition->count(); ++i) {
        const KivPropertyDefinition& property = *definition->at(i);
        if (automatic && property.isAutomatic) automatic->insert(property.name);
        const KivPropertyData* const data = set->at(set->indexOf(property.id()));
        OwnedVariant value;
        if (data && (data->kind() < firstComputed || data->kind() > lastComputed) &&
            !data->get(*value.out(), valueContext))
            read.values.emplace_back(property.name, std::move(value));
    }
}

void getPropertySetValues(const OxDbObject* object, std::vector<VyrePropertySetValues>& sets) {
    std::vector<OxDbObjectId> ids;
    if (!object || kivPropertySetIds(*object, ids)) return;
    for (const OxDbObjectId id : ids) readSet(id, sets, nullptr);
}

void getPropertySetValues(const OxDbObject* object, OxDbObjectId definition, std::vector<VyrePropertySetValues>& sets,
                          std::set<CString>& automatic) {
    OxDbObjectId id;
    if (object && !kivPropertySetOf(*object, definition, id)) readSet(id, sets, &automatic);
}

// --- conversion to numbers and strings ---

double getDouble(const VyreAttribute& attribute) {
    CString text;
    switch (attribute.kind()) {
        case VyreAttribute::kDOUBLE:
            return attribute.value<double>();
        case VyreAttribute::kINT:
            return attribute.value<std::int32_t>();
        case VyreAttribute::kINT64:
            return static_cast<double>(attribute.value<std::int64_t>());
        case VyreAttribute::kSTRING:
            attribute.getString(text);
            return readDouble(text);
        default:
            return 0;
    }
}

double getDouble(const VARIANT& value) {
    OwnedVariant number;
    return VariantChangeType(number.out(), &value, 0, VT_R8) < 0 ? 0 : number->dblVal;
}

CString getString(const VyreAttribute& attribute) {
    CString text;
    switch (attribute.kind()) {
        case VyreAttribute::kDOUBLE:
            text.Format(u"%f", attribute.value<double>());
            break;
        case VyreAttribute::kINT:
            text.Format(u"%d", attribute.value<std::int32_t>());
            break;
        case VyreAttribute::kINT64:
            text = CString(std::to_string(attribute.value<std::int64_t>()).c_str());
            break;
        case VyreAttribute::kGUID:
            VyreAttribute::guidToString(attribute.value<GUID>(), text);
            break;
        case VyreAttribute::kSTRING:
            attribute.getString(text);
            break;
        default:
            break;
    }
    return text;
}

CString getString(const VARIANT& value) {
    OwnedVariant text;
    checkResult(VariantChangeType(text.out(), &value, 0, VT_BSTR));
    return viewOfBstr(text->bstrVal);
}
