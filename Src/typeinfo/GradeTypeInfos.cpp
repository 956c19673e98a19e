/*
 * Shows and reads ratios as percentages, grades and slopes. `VyreRatioNotationTypeInfo` has the
 * common path: it checks that the needed settings are there, gets the format and calls `showRatio`
 * or `readRatio`. The percent and ratio classes replace these two functions to choose another
 * notation or to force a fixed format. The grade and slope classes differ in their settings and in
 * the forms that they offer.
 */
#include "typeinfo/GradeTypeInfos.h"

#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "typeinfo/Refusal.h"
#include "units/VyreGrade.h"
#include "units/VyrePercent.h"

VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoPercent, VyreAttributeTypeInfoDouble, 21106)
VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoGradeSlope, VyreAttributeTypeInfoDouble, 19789)

const VyreEnumMapStatic* VyreRatioNotationTypeInfo::getFormatComponentEnumMap() const {
    return cachedMap(kComponentList,
                     {kNumberFormComponent, kPrecisionComponent, kRoundingComponent, kSignComponent,
                      kDecimalSymbolComponent, kGroupingSymbolComponent, kGroupingComponent, kOutputComponent});
}

CString VyreRatioNotationTypeInfo::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                               OxDbDatabase* drawing) const {
    // Without a settings node there is no format to rely on, so the text stays empty instead of
    // showing a number in a default form.
    if (needsSettings() && !getAmbientSettingsNodeId(drawing).isValid()) return {};
    return showRatio(value.getNumber(), format);
}

CString VyreRatioNotationTypeInfo::formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const {
    // This checks the object, and `formatValue` then checks the settings of its drawing. If
    // settings are needed, both must be valid for any text to appear.
    if (needsSettings() && !object.isValid()) return {};
    return formatValue(value, getShownFormat(object), object.database());
}

bool VyreRatioNotationTypeInfo::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                           CString* message) const {
    // This refusal leaves `message` as it was.
    if (needsSettings() && !object.isValid()) return false;
    CString reason;
    const double ratio = readRatio(text, getObjectFormat(object), reason);
    // `readRatio` can signal a failure only through `reason`, since every number could be a valid
    // ratio. An override must therefore fill `reason` whenever it fails. The attribute is changed
    // only after this check.
    if (!reason.IsEmpty()) return refuse(message, reason);
    storeNumber(value, ratio);
    return true;
}

// Reads a ratio from text. If the text contains a symbol, such as "%", the symbol determines the notation. Otherwise,
// the notation comes from the format.
template <class Notation>
static double read(const Notation& notation, const CString& text, CString& reason) {
    return notation.parseText(text, notation.getTextFormat(text), &reason);
}

static VyreGrade gradeOf(double ratio, const VyreFormatInfo& format) {
    return VyreGrade(ratio, format, kStandardUnits, kStandardUnits);
}
CString VyreRatioNotationTypeInfo::showRatio(double ratio, const VyreFormatInfo& format) const {
    return gradeOf(ratio, format).toString();
}
double VyreRatioNotationTypeInfo::readRatio(const CString& text, const VyreFormatInfo& format, CString& reason) const {
    // The 0 only serves to create the object. What counts for reading is the format.
    return read(gradeOf(0, format), text, reason);
}

// --- percentages ---

VyreAttributeTypeInfoPercent::VyreAttributeTypeInfoPercent(std::uint32_t rangeMode)
    : VyreRatioNotationTypeInfo(rangeMode) {
    setUp({.editor = kPlainUnitEditor,
           .settingsGroup = kPercentSettings,
           .unitSettingId = kPercentSettings | VyreFormatPart::Unit});
    // The range applies to the stored ratio, which is the percentage times 0.01. The limits are
    // therefore -1e24 and 1e24.
    range_ = {-1e26 * 0.01, 1e26 * 0.01};  // users type these bounds as -1e26 and 1e26
}
const VyreEnumMap* VyreAttributeTypeInfoPercent::getUnitFormatEnumMap() const {
    return cachedMap(kNumberFormList, {kPercentForm, kDecimalForm});
}
CString VyreAttributeTypeInfoPercent::showRatio(double ratio, const VyreFormatInfo& format) const {
    return VyrePercent(ratio, format).toString();
}
double VyreAttributeTypeInfoPercent::readRatio(const CString& text, const VyreFormatInfo& format,
                                               CString& reason) const {
    return read(VyrePercent(0, format), text, reason);
}

// --- ratios ---

const VyreEnumMap* VyreAttributeTypeInfoRatio::getUnitFormatEnumMap() const {
    return cachedMap(kNumberFormList, {kRatioOneToN, kRatioNToOne, kPercentForm, kDecimalForm, kPerMilleForm});
}

VyreFormatInfo VyreAttributeTypeInfoRatio::getObjectFormat(OxDbObjectId object) const {
    // A fixed format makes the object's settings irrelevant, so they aren't read. `gradeOf` puts
    // the fixed code into this default format later.
    return fixedFormat_ ? VyreFormatInfo() : getFormatInfo(object);
}

// `format` is a copy, so setting the code doesn't affect the caller. A `fixedFormat` of 0 means
// that the form in the format is kept.
static VyreGrade gradeOf(double ratio, VyreFormatInfo format, std::uint32_t fixedFormat) {
    if (fixedFormat) format.setFormatCode(static_cast<int>(fixedFormat));
    VyreGrade grade = gradeOf(ratio, format);
    // With one of these two fixed forms, the attribute contains n itself, for example 4 for "1:4",
    // and not the slope 0.25. Showing and reading must both use this flag, or a value would change
    // when it is shown and typed again.
    grade.setKeepRatioUninverted(fixedFormat == kRatioOneToN || fixedFormat == kRatioNToOne);
    return grade;
}
CString VyreAttributeTypeInfoRatio::showRatio(double ratio, const VyreFormatInfo& format) const {
    return gradeOf(ratio, format, fixedFormat_).toString();
}
double VyreAttributeTypeInfoRatio::readRatio(const CString& text, const VyreFormatInfo& format, CString& reason) const {
    VyreGrade grade = gradeOf(0, format, fixedFormat_);
    const double ratio = read(grade, text, reason);
    // `read` returns only the number, so the notation of the text must be determined again.
    const int form = grade.getTextFormat(text);
    // No conversion is needed if the attribute holds a slope, or if the text was a ratio and
    // already gave n.
    if (!grade.getKeepRatioUninverted() || form == VyreGrade::OneToN || form == VyreGrade::NToOne) return ratio;
    // The text was a percentage or another slope, but the attribute contains the n of "1:n".
    grade.setKeepRatioUninverted(false);
    // For "25%", `ratio` is 0.25, and the same slope as "1:n" has n = 4, which is what the
    // attribute must contain. After a failed read the result has no meaning, but `parseValue` then
    // ignores it because `reason` is filled.
    return grade.convertGrade(VyreGrade::Slope, VyreGrade::OneToN, ratio);
}

// --- grades and slopes ---

VyreAttributeTypeInfoGradeSlope::VyreAttributeTypeInfoGradeSlope(std::uint32_t rangeMode)
    : VyreRatioNotationTypeInfo(rangeMode) {
    setUp({.editor = kUnitEditor,
           .settingsGroup = kGradeSlopeSettings,
           .unitSettingId = kGradeSlopeSettings | VyreFormatPart::Unit,
           .callback = kPickGrade});
}
const VyreEnumMap* VyreAttributeTypeInfoGradeSlope::getUnitFormatEnumMap() const {
    return cachedMap(kNumberFormList, {kRatioOneToN, kRatioNToOne, kPercentForm, kDecimalForm, kPerMilleForm});
}

VyreAttributeTypeInfoGrade::VyreAttributeTypeInfoGrade(std::uint32_t rangeMode)
    : VyreAttributeTypeInfoGradeSlope(rangeMode) {
    // The base constructor has already called `setUp` with the settings for both grades and
    // slopes. This call must come later so that the editor and settings of a grade replace them.
    setUp({.editor = kTextEditor,
           .settingsGroup = kGradeSettings,
           .unitSettingId = kGradeSettings | VyreFormatPart::Unit});
}
const VyreEnumMap* VyreAttributeTypeInfoGrade::getUnitFormatEnumMap() const {
    // The two ratio forms are left out here, and `VyreAttributeTypeInfoSlope` offers just those
    // two.
    return cachedMap(kNumberFormList, {kPercentForm, kDecimalForm, kPerMilleForm});
}

VyreAttributeTypeInfoSlope::VyreAttributeTypeInfoSlope(std::uint32_t rangeMode)
    : VyreAttributeTypeInfoGradeSlope(rangeMode) {
    setUp({.editor = kTextEditor,
           .settingsGroup = kSlopeSettings,
           .unitSettingId = kSlopeSettings | VyreFormatPart::Unit});
}
const VyreEnumMap* VyreAttributeTypeInfoSlope::getUnitFormatEnumMap() const {
    return cachedMap(kNumberFormList, {kRatioOneToN, kRatioNToOne});
}
