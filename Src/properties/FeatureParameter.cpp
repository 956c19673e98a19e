/*
 * Copies, compares, formats and files a feature parameter, which is a set of descriptive fields
 * plus a value of variable type. The descriptive fields go through one function for both
 * directions, and the value follows them as a type number and its data. Some types are widened on
 * the way, so a value can come back with another type than it had when it was written. Lists are
 * filed as a count followed by the parameters.
 */
#include "filers/FieldFiler.h"
#include "properties/VyreFeatureParameter.h"
#include "units/KivUnit.h"

using Parameter = VyreFeatureParameter;

// `VariantCopy` also duplicates a string or an array, so the copy stays valid after the original
// is cleared.
OwnedVariant Parameter::copyOf(const VARIANT& value) {
    OwnedVariant copy;
    checkResult(VariantCopy(copy.out(), &value));
    return copy;
}

// The value and the enum source are duplicated, not shared, because each parameter owns its own.
// The enum source may be null.
Parameter::VyreFeatureParameter(const Parameter& other)
    : name(other.name),
      displayName(other.displayName),
      extraText1(other.extraText1),
      extraText2(other.extraText2),
      extraText3(other.extraText3),
      unitType(other.unitType),
      tag(other.tag),
      enabled(other.enabled),
      extraFlag(other.extraFlag),
      value_(other.getValue()),
      enumSource_(other.enumSource_ ? other.enumSource_->clone() : nullptr) {}

// The argument is passed by value, so the copying is finished before this body runs. If it throws,
// this parameter keeps its old state. The old value and enum source end up in `other` and are
// released with it.
Parameter& Parameter::operator=(Parameter other) noexcept {
    std::swap(name, other.name);
    std::swap(displayName, other.displayName);
    std::swap(extraText1, other.extraText1);
    std::swap(extraText2, other.extraText2);
    std::swap(extraText3, other.extraText3);
    unitType = other.unitType;
    tag = other.tag;
    enabled = other.enabled;
    extraFlag = other.extraFlag;
    std::swap(value_, other.value_);
    std::swap(enumSource_, other.enumSource_);
    return *this;
}

// Compares the texts and the tag. Two parameters that differ only in value, unit type or flags are
// equal.
bool Parameter::operator==(const Parameter& other) const {
    return name == other.name && displayName == other.displayName && extraText1 == other.extraText1 &&
           extraText2 == other.extraText2 && extraText3 == other.extraText3 && tag == other.tag;
}

OwnedVariant Parameter::displayValue() const {
    // Only a floating-point value with a unit type becomes text; anything else is returned as it
    // is.
    if (!unitType || (value_->vt != VT_R4 && value_->vt != VT_R8)) return getValue();
    const double number = value_->vt == VT_R4 ? value_->fltVal : value_->dblVal;
    CString text;
    // The number isn't converted, only followed by the text of the unit. Example: 2.5 with the
    // unit text "m" gives "2.500000 m".
    text.Format(u"%lf %s", number, KivUnit(static_cast<std::uint32_t>(unitType)).displayText());
    OwnedVariant shown;
    putText(*shown.out(), text);
    return shown;
}

// --- filing ---

Quarn::ErrorStatus Parameter::writeValue(const VARIANT& value, OxDbDwgFiler* filer) {
    // The type goes first, because `readValue` needs it to know what follows. For a type not
    // listed below, the type number is the only thing written.
    filer->writeInt32(value.vt);
    switch (value.vt) {
        case VT_I2:
            return filer->writeInt16(value.iVal);
        case VT_I4:
        case VT_INT:
            return filer->writeInt32(value.lVal);
        case VT_R4:
            return filer->writeDouble(value.fltVal);
        case VT_R8:
            return filer->writeDouble(value.dblVal);
        case VT_BSTR:
            return filer->writeText(viewOfBstr(value.bstrVal));
        case VT_BOOL:
            return filer->writeBool(value.boolVal);
        case VT_I8:
            return filer->writeInt64(value.llVal);
        default:
            return filer->filerStatus();
    }
}

Quarn::ErrorStatus Parameter::readValue(OwnedVariant& value, OxDbDwgFiler* filer, std::int16_t) {
    std::int32_t type = VT_EMPTY;
    if (const auto status = filer->readInt32(type)) return status;
    VARIANT read;
    VariantInit(&read);
    read.vt = static_cast<VARTYPE>(type);
    CString text;
    bool truth = false;
    switch (type) {
        case VT_I2:
            filer->readInt16(read.iVal);
            break;
        case VT_I4:
        case VT_INT:
            // VT_I4 and VT_INT both come back as VT_INT, and below, VT_R4 and VT_R8 both as VT_R8.
            // Example: a VT_R4 value of 1.5 is written as type 4 and the double 1.5, and is read
            // as a VT_R8 value of 1.5.
            read.vt = VT_INT;
            filer->readInt32(read.lVal);
            break;
        case VT_R4:
        case VT_R8:
            read.vt = VT_R8;
            filer->readDouble(read.dblVal);
            break;
        case VT_BSTR:
            filer->readText(text);
            break;
        case VT_BOOL:
            filer->readBool(truth);
            read.boolVal = truth ? VARIANT_TRUE : VARIANT_FALSE;
            break;
        case VT_I8:
            filer->readInt64(read.llVal);
            break;
        default:
            // `writeValue` puts no data after such a type, so there is nothing more to read.
            return Quarn::eOk;
    }
    // `value` is changed only after the data has been read without error.
    if (const auto status = filer->filerStatus()) return status;
    if (type == VT_BSTR)
        putText(*value.out(), text);
    else
        *value.out() = read;
    return Quarn::eOk;
}

// Reads or writes all fields except the value.
static Quarn::ErrorStatus fileFields(auto record, auto& parameter) {
    // The order of these calls is the file layout. Writing and reading share it, so a field added
    // or moved here changes both, and files written before no longer match.
    record.value(parameter.name);
    record.value(parameter.displayName);
    record.value(parameter.extraText1);
    record.value(parameter.extraText2);
    record.value(parameter.extraText3);
    record.value(parameter.enabled);
    record.value(parameter.extraFlag);
    record.value(parameter.tag);
    return record.value(parameter.unitType);
}

Quarn::ErrorStatus Parameter::dwgOutFields(OxDbDwgFiler* filer) const {
    fileFields(FieldWriter(filer), *this);
    return writeValue(*value_, filer);
}

Quarn::ErrorStatus Parameter::dwgInFields(OxDbDwgFiler* filer, std::int16_t version) {
    const auto status = fileFields(FieldReader(filer), *this);
    // The value comes after the other fields, so it can't be found if reading them has failed.
    return status ? status : readValue(value_, filer, version);
}

Quarn::ErrorStatus Parameter::writeList(const std::vector<Parameter>& list, OxDbDwgFiler* filer) {
    filer->writeInt64(static_cast<std::int64_t>(list.size()));
    for (const Parameter& parameter : list) parameter.dwgOutFields(filer);
    return filer->filerStatus();
}

// Replaces the list. A count of 0 or less gives an empty list, and after an error the list holds
// the parameters read up to then.
Quarn::ErrorStatus Parameter::readList(std::vector<Parameter>& list, OxDbDwgFiler* filer, std::int16_t version) {
    list.clear();
    std::int64_t count = 0;
    if (const auto status = filer->readInt64(count)) return status;
    for (; count > 0; --count) {
        Parameter read;
        if (const auto status = read.dwgInFields(filer, version)) return status;
        list.push_back(std::move(read));
    }
    return Quarn::eOk;
}
