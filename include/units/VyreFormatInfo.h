#pragma once

#include "runtime/ErrorStatus.h"
#include "text/CString.h"
#include "units/FormatCodes.h"
#include "units/VyreUnitConverter.h"

class KivULongList;
class OxDbDwgFiler;
class OxDbObjectId;

// How a number is shown: unit, decimals, rounding, symbols, sign, and the options of angles and stations.
//
// The settings store each option as a code. A format record is made from the list of codes that apply to an object. The
// range that a code lies in tells which field it belongs to; a field is 0 if the list has no code for it. For symbols
// and the grouping pattern, the record also stores the text. The text of a symbol that the user has chosen isn't in the
// list: the caller must set it.
class VyreFormatInfo : public VyreUnitBase {
public:
    VyreFormatInfo() : VyreFormatInfo(usualTexts()) {}
    explicit VyreFormatInfo(const KivULongList& codes);
    VyreFormatInfo(int unit, int precision, CString decimalSymbol);

    // Applies the codes in order. If several codes set the same field, the last one is used.
    void set(const KivULongList& codes, bool reset);
    // Ignores a code that belongs to no field.
    void applyCode(int code);

    int getUnit() const { return unit_; }
    void setUnit(int unit) { unit_ = unit; }

    int getPrecisionCode() const { return precision_; }
    void setPrecisionCode(int code) { precision_ = code; }
    // Returns -1 if no precision is set.
    int getPrecision() const { return precisionCodeToDigits(precision_); }
    void setPrecision(int decimals) { precision_ = kNoDecimals + decimals; }

    int getRounding() const { return rounding_; }
    void setRounding(int code) { rounding_ = code; }
    int getCaseCode() const { return case_; }
    void setCaseCode(int code) { case_ = code; }
    int getFormatCode() const { return format_; }
    void setFormatCode(int code) { format_ = code; }
    int getDirectionFormat() const { return directionFormat_; }
    void setDirectionFormat(int code) { directionFormat_ = code; }
    int getSignFormat() const { return sign_; }
    void setSignFormat(int code) { sign_ = code; }
    int getOutputPart() const { return outputPart_; }
    void setOutputPart(int code) { outputPart_ = code; }
    // For angles and stations: `kDropZeroFraction` or `kKeepZeroFraction`.
    int getEOption() const { return eOption_; }
    void setEOption(int code) { eOption_ = code; }
    // For angles and stations: `kDropLeadingZeros` or `kKeepLeadingZeros`.
    int getDOption() const { return dOption_; }
    void setDOption(int code) { dOption_ = code; }
    int getZeroSuppression() const { return zeroSuppression_; }
    void setZeroSuppression(int code) { zeroSuppression_ = code; }
    int getStationFormat() const { return stationFormat_; }
    void setStationFormat(int code) { stationFormat_ = code; }
    int getStationFormatIndex() const { return stationFormatCodeToIndex(stationFormat_); }
    int getDirectionStyle() const { return directionStyle_; }
    void setDirectionStyle(int code) { directionStyle_ = code; }
    int getRawStationIndexCode() const { return stationIndex_; }
    void setStationIndexCode(int code) { stationIndex_ = code; }
    int getStationIndexCode() const { return stationIndexCodeToIndex(stationIndex_); }

    // Setting a symbol also sets its code, and setting a code also sets its symbol. `text` is used only with the code
    // for a symbol that the user has chosen.
    const CString& getDecimalSymbol() const { return decimalSymbol_; }
    int getDecimalSymbolCode() const { return decimalSymbolCode_; }
    void setDecimalSymbol(const CString& text);
    void setDecimalSymbolCode(int code, const char16_t* text = nullptr);

    const CString& getDigitGroupingSymbol() const { return groupingSymbol_; }
    int getDigitGroupingSymbolCode() const { return groupingSymbolCode_; }
    void setDigitGroupingSymbol(const CString& text);
    void setDigitGroupingSymbolCode(int code, const char16_t* text = nullptr);

    // The station symbol, such as the "+" in "1+23.45".
    const CString& getSymbol() const { return symbol_; }
    int getSymbolCode() const { return symbolCode_; }
    void setSymbol(const CString& text);
    void setSymbolCode(int code, const char16_t* text = nullptr);

    // A pattern such as "3;0": see VyreString::insertDigitGrouping.
    const CString& getDigitGrouping() const { return grouping_; }
    int getDigitGroupingCode() const { return groupingCode_; }
    void setDigitGroupingCode(int code);

    // Conversions between codes and what they stand for. Unknown arguments return 0, -1, an empty string,
    // `dimensionless` (2081) or the code for a symbol that the user has chosen.
    static int settingsUnitToBuiltinUnit(int settingsCode);
    static int builtinUnitToSettingsUnit(int unit);
    static int precisionToCode(int decimals);
    static int precisionCodeToDigits(int code);
    static CString decimalSymbolCodeToText(int code);
    static int decimalSymbolToCode(const CString& text);
    static CString digitGroupingSymbolCodeToText(int code);
    static int digitGroupingSymbolToCode(const CString& text);
    static CString digitGroupingCodeToText(int code);
    static CString symbolCodeToText(int code);
    static int symbolToCode(const CString& text);
    static int stationIndexToCode(int digits);
    static int stationIndexCodeToIndex(int code);
    static int stationFormatToCode(int width);
    static int stationFormatCodeToIndex(int code);
    static int eOptionToCode(bool dropZeroFraction) { return dropZeroFraction ? kDropZeroFraction : kKeepZeroFraction; }
    static bool isEOption(int code) { return code == kDropZeroFraction; }

    // Make the property-field code that shows an attribute's value within text. `makeFieldCode` formats the value with
    // the given codes, `makeFieldCodeForObject` as the object shows it now, and `makeFieldCodeForDrawing` by the
    // drawing's settings. The result is empty if there is no such object, drawing or attribute. These functions are
    // defined in Src/attributes/fields.
    static CString& makeFieldCode(CString& out, std::uint32_t attributeId, const KivULongList& formatCodes, bool flag);
    static CString& makeFieldCodeForObject(CString& out, std::uint32_t attributeId, const OxDbObjectId& object,
                                           bool flag);
    static CString& makeFieldCodeForDrawing(CString& out, std::uint32_t attributeId, OxDbDatabase* drawing, bool flag);

    // File only the unit, the precision code and the decimal symbol. Reading leaves the other fields unchanged.
    [[nodiscard]] Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const;
    [[nodiscard]] Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer);

private:
    template <class Fields>
    Quarn::ErrorStatus file(Fields record);

    // The default strings. All records share them, because a record is made for every number that is shown.
    struct UsualTexts {
        CString decimalSymbol = decimalSymbolCodeToText(0), groupingSymbol = digitGroupingSymbolCodeToText(0),
                symbol = symbolCodeToText(0);
    };
    static const UsualTexts& usualTexts();
    explicit VyreFormatInfo(const UsualTexts& texts)
        : decimalSymbol_(texts.decimalSymbol), groupingSymbol_(texts.groupingSymbol), symbol_(texts.symbol) {}

    int unit_ = kUnitNone;
    int precision_ = 0;
    int rounding_ = 0;
    int case_ = 0;
    int format_ = 0;
    int directionFormat_ = 0;
    int sign_ = 0;
    int outputPart_ = kWholeText;
    CString decimalSymbol_;
    int decimalSymbolCode_ = 0;
    CString groupingSymbol_;
    int groupingSymbolCode_ = 0;
    CString grouping_;
    int groupingCode_ = 0;
    int stationIndex_ = 0;
    CString symbol_;
    int symbolCode_ = 0;
    int eOption_ = 0;
    int dOption_ = 0;
    int zeroSuppression_ = 0;
    int stationFormat_ = 0;
    int directionStyle_ = 0;
};

// The number format of the machine's locale. `getLocaleNumberFormat` reads it at the first call and keeps it.
struct VyreLocaleNumberFormat {
    CString decimalSymbol;
    CString groupingSymbol;
    CString listSeparator;
    CString grouping;  // such as "3;0"

    static VyreLocaleNumberFormat ofMachine();
};
const VyreLocaleNumberFormat& getLocaleNumberFormat();
