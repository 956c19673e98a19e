// Converts the values of script parameters to and from the text that users see and type. The parameter's display type
// selects the type info that does the conversion.

#include <algorithm>

#include "assoc/SubassemblySettings.h"
#include "assoc/VyreRondalScriptParam.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/VyreAttribute.h"
#include "typeinfo/BoolTypeInfos.h"
#include "typeinfo/IntegerTypeInfos.h"
#include "typeinfo/StationTypeInfos.h"
#include "typeinfo/UnitTypeInfoFactory.h"
#include "units/DecimalNumber.h"

using Param = VyreRondalScriptParam;

namespace {

// Type infos need an attribute with an id. Any id of the right kind will do.
constexpr std::uint32_t boolId = kGeneralIsLocked, intId = kGeneralInt, doubleId = kGeneralDouble;
// Display types of doubles that need special treatment. For a percentage of 5 %, the parameter stores 5, but the type
// info expects 0.05.
constexpr std::uint16_t station = 6, percent = 25;

std::unique_ptr<VyreAttributeTypeInfo> typeInfoOf(const Param& param) {
    switch (param.kind()) {
        case Param::kBool:
            return createBoolTypeInfo(param.displayType());
        case Param::kInt:
            return createIntTypeInfo(param.displayType());
        default:
            return createDoubleTypeInfo(param.displayType());
    }
}

// Display types that already restrict the range, such as "non-negative" or a latitude, ignore the parameter's range
// mode.
bool takesRangeMode(const Param& param) {
    constexpr std::uint16_t ownRules[] = {1, 2, 3, 4, 5, 12, 13, 15};
    return param.isKind(Param::kDouble) && param.rangeModeSet() && !std::ranges::count(ownRules, param.displayType());
}

VyreAttribute shownAttribute(const Param& param) {
    VyreAttribute attribute;
    if (bool truth = false; param.getValue(truth)) {
        attribute.changeAttrIdTo(boolId);
        attribute.setValue<std::int32_t>(truth);
    } else if (std::int32_t number = 0; param.getValue(number)) {
        attribute.changeAttrIdTo(intId);
        attribute.setValue<std::int32_t>(number);
    } else if (double real = 0; param.getValue(real)) {
        attribute.changeAttrIdTo(doubleId);
        attribute.setValue<double>(param.displayType() == percent ? real * 0.01 : real);
    }
    return attribute;
}

}  // namespace

CString& Param::formatValue(CString& text, const OxDbObjectId& context) const {
    text.Empty();
    const VyreAttribute value = shownAttribute(*this);
    if (!value.id()) return text;
    const OxDbObjectId object = context.isNull() ? subassemblySettingsId() : context;
    if (object.isNull()) return text;
    const auto info = typeInfoOf(*this);
    if (isKind(kDouble) && displayType() == station)
        return text = static_cast<const VyreAttributeTypeInfoStation&>(*info).formatStation(value, object, false);
    return text = info->formatValueForObject(value, object);
}

bool Param::setParamValueFromText(const CString& text, OxDbObjectId context, CString* message) {
    if (kind() < kBool || kind() > kDouble) return false;
    if (context.isNull()) context = subassemblySettingsId();
    if (context.isNull()) return false;

    VyreAttribute value(isKind(kBool) ? boolId : isKind(kInt) ? intId : doubleId);
    const auto info = typeInfoOf(*this);
    if (!info->parseValue(text, value, context, message)) return false;
    if (displayType() == percent && value.kind() == VyreAttribute::kDOUBLE)
        value.setValue<double>(decimalProduct(value.value<double>(), 100));

    if (takesRangeMode(*this)) static_cast<VyreAttributeTypeInfoDouble&>(*info).setRangeMode(rangeMode());
    if (!info->validateValue(value, context, message, VyreAttributeTypeInfo::noTyping)) return false;
    if (isKind(kBool))
        value_ = value.value<std::int32_t>() != 0;
    else if (isKind(kInt))
        value_ = value.value<std::int32_t>();
    else
        value_ = value.getNumber();
    return true;
}
