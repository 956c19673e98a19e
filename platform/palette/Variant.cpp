/*
 * Clears, copies and converts tagged values. A conversion first reads the source into a `Number`,
 * which is either an exact integer or a double, and then writes that into the field of the wanted
 * type with a range check; text as a result takes its own path. Copies and conversions are built
 * in a separate value and reach the target through `moveInto` as the last step. This keeps the
 * target unchanged after a failure and lets a conversion use the same variable as source and
 * target.
 */
#include "palette/Variant.h"

#include <charconv>
#include <cmath>
#include <limits>
#include <optional>
#include <string>

#include "machine/Locale.h"
#include "machine/Machine.h"
#include "text/CString.h"
#include "text/Characters.h"
#include "text/Numbers.h"

void VariantInit(VARIANT* variant) {
    *variant = VARIANT{};
}

// True for types whose value lies wholly in the `VARIANT`, so that copying the bits is enough and
// nothing must be freed. Strings, objects, arrays and `VT_DECIMAL` are excluded.
static bool isPlain(VARTYPE type) {
    return type <= VT_DATE || type == VT_ERROR || type == VT_BOOL || (type >= VT_I1 && type <= VT_UINT);
}

HRESULT VariantClear(VARIANT* variant) {
    if (variant->vt & VT_ARRAY) {
        // A locked array returns here, before the value is reset, so the variant still owns it and
        // can be cleared after `unaccess`.
        if (const HRESULT result = variant->parray ? variant->parray->destroy() : S_OK) return result;
    } else if (variant->vt == VT_BSTR)
        SysFreeString(variant->bstrVal);
    else if (variant->vt == VT_UNKNOWN) {
        if (variant->punkVal) variant->punkVal->Release();
    } else if (!isPlain(variant->vt))
        return DISP_E_BADVARTYPE;
    VariantInit(variant);
    return S_OK;
}

// Makes a copy that must be cleared separately from the source.
static HRESULT makeCopy(const VARIANT& source, VARIANT& copy) {
    // This also copies the pointer, which the branches below replace by a new string or array, or
    // back with a reference of its own. After a failure the copy owns nothing, and the caller just
    // drops it.
    copy = source;
    if (source.vt & VT_ARRAY) {
        if (source.parray && !(copy.parray = source.parray->copy())) return E_OUTOFMEMORY;
    } else if (source.vt == VT_BSTR) {
        // The length is taken in bytes, so embedded null characters and an odd number of bytes
        // survive. A null string stays null.
        const auto* const bytes = reinterpret_cast<const char*>(source.bstrVal);
        if (bytes && !(copy.bstrVal = SysAllocStringByteLen(bytes, SysStringByteLen(source.bstrVal))))
            return E_OUTOFMEMORY;
    } else if (source.vt == VT_UNKNOWN) {
        if (source.punkVal) source.punkVal->AddRef();
    } else if (!isPlain(source.vt))
        return DISP_E_BADVARTYPE;
    return S_OK;
}

// Moves the value to the target. If the target can't be cleared, the value is cleared instead.
static HRESULT moveInto(VARIANT* target, VARIANT& value) {
    // On success the bits are handed over, so the caller must not clear `value` afterwards. On
    // failure, for example with a locked array in the target, the value is freed here because
    // nobody else would do it.
    if (const HRESULT result = VariantClear(target)) {
        VariantClear(&value);
        return result;
    }
    *target = value;
    return S_OK;
}

HRESULT VariantCopy(VARIANT* target, const VARIANT* source) {
    if (target == source) return S_OK;
    VARIANT copy;
    const HRESULT result = makeCopy(*source, copy);
    return result ? result : moveInto(target, copy);
}

// --- conversions ---

namespace {

// Holds the full range of both signed and unsigned 64-bit integers, so one type serves for all
// integer sources.
__extension__ typedef __int128 Whole;

// Whole numbers are stored exactly, because ids use all 64 bits.
struct Number {
    // `real` is only an approximation for integers beyond 2^53, so exact results must come from
    // `whole`.
    Number(Whole value) : isWhole(true), whole(value), real(static_cast<double>(value)) {}
    Number(double value) : real(value) {}
    bool isWhole = false;
    Whole whole = 0;
    double real = 0;
};

std::u16string_view trimmed(std::u16string_view text) {
    while (!text.empty() && isWhiteSpace(text.front())) text.remove_prefix(1);
    while (!text.empty() && isWhiteSpace(text.back())) text.remove_suffix(1);
    return text;
}

std::optional<Number> readNumber(std::u16string_view text) {
    const bool hasSign = !text.empty() && (text[0] == u'-' || text[0] == u'+');
    const std::u16string_view digits = text.substr(hasSign);
    // Up to 37 digits fit into 128 bits, whose signed limit is about 1.7e38. Longer digit strings
    // are read as a double, like text with a fraction or an exponent.
    if (!digits.empty() && digits.size() < 38 && isAllDigits(digits)) {
        Whole whole = 0;
        for (const char16_t digit : digits) whole = whole * 10 + (digit - u'0');
        return Number(text[0] == u'-' ? -whole : whole);
    }
    std::u16string_view rest;
    bool isTooLarge = false;
    const double real = readDouble(text, &rest, &isTooLarge);
    // The whole text must be a number: "12 mm" leaves a rest and fails, and "0x10" fails because
    // of its x. Empty text fails too, although an empty variant counts as 0.
    if (text.empty() || !rest.empty() || text.find_first_of(u"xX") != text.npos) return {};
    // Infinity makes `put` report an overflow instead of a type mismatch. The sign is lost, which
    // doesn't matter for that check.
    return Number(isTooLarge ? std::numeric_limits<double>::infinity() : real);
}

std::optional<Number> numberOf(const VARIANT& source, VARTYPE wanted) {
    switch (source.vt) {
        case VT_EMPTY:
            return Number(Whole{0});
        case VT_I1:
            return Number(Whole{source.cVal});
        case VT_UI1:
            return Number(Whole{source.bVal});
        case VT_I2:
        case VT_BOOL:
            // A true Boolean is read as -1, so it becomes -1 in a signed type and an overflow in
            // an unsigned one.
            return Number(Whole{source.iVal});
        case VT_UI2:
            return Number(Whole{source.uiVal});
        case VT_I4:
        case VT_INT:
            return Number(Whole{source.lVal});
        case VT_UI4:
        case VT_UINT:
            return Number(Whole{source.ulVal});
        case VT_I8:
            return Number(Whole{source.llVal});
        case VT_UI8:
            return Number(Whole{source.ullVal});
        case VT_R4:
            return Number(double{source.fltVal});
        case VT_R8:
        case VT_DATE:
            return Number(source.dblVal);
        case VT_CY:
            // The field counts ten-thousandths: 20000 becomes the exact integer 2, and 15000
            // becomes the double 1.5.
            return source.llVal % 10000 ? Number(source.llVal / 1e4) : Number(Whole{source.llVal / 10000});
        case VT_BSTR:
            break;
        default:
            return {};
    }
    const std::u16string_view text = trimmed(viewOfBstr(source.bstrVal));
    // Text for a date is read only by the rules of the locale. A plain number gets no second try
    // in `readNumber`.
    if (wanted == VT_DATE) {
        const auto date = Machine::current().locale.readDate(text);
        return date ? std::optional<Number>(*date) : std::nullopt;
    }
    // Other text falls through to `readNumber`, so "2" also gives true.
    if (wanted == VT_BOOL)
        for (const auto word : {u"false", u"true"})
            if (compareTextNoCase(text, viewOf(word)) == 0) return Number(Whole{word[0] == u't'});
    return readNumber(text);
}

template <class T>
HRESULT put(const Number& number, T& field) {
    using Limits = std::numeric_limits<T>;
    if constexpr (std::is_floating_point_v<T>) {
        if (std::abs(number.real) > Limits::max()) return DISP_E_OVERFLOW;
        field = static_cast<T>(number.real);
    } else {
        // Numbers halfway between two integers are rounded to the even one.
        const double rounded = std::nearbyint(number.real);
        // The negated comparison also catches NaN, and the limit keeps the cast to `Whole`
        // defined. The limits of the field are checked after rounding: for an unsigned byte, 254.5
        // becomes 254, but 255.5 becomes 256 and overflows.
        if (!number.isWhole && !(std::abs(rounded) < 0x1p64)) return DISP_E_OVERFLOW;
        const Whole whole = number.isWhole ? number.whole : static_cast<Whole>(rounded);
        if (whole < Limits::min() || whole > Limits::max()) return DISP_E_OVERFLOW;
        field = static_cast<T>(whole);
    }
    return S_OK;
}

template <class T>
std::string digitsOf(T value) {
    char text[400];
    // Writes the shortest digits that give the same value when read back. Values outside this
    // range get an exponent: 1e14 is written as 100000000000000, but 1e15 as 1e+15.
    const bool isEveryday = value == 0 || (std::abs(value) >= T(1e-4) && std::abs(value) < T(1e15));
    const auto format = isEveryday ? std::chars_format::fixed : std::chars_format::scientific;
    return {text, std::to_chars(text, std::end(text), value, format).ptr};
}

std::optional<CString> dateText(double date) {
    const Locale& locale = Machine::current().locale;
    const auto moment = toSystemTime(date);
    if (!moment) return {};
    const CString day =
        locale.dateText(*moment, locale.item(LocaleItem::ShortDate).value_or(u"yyyy-MM-dd")).value_or(u"");
    // A date without a fraction is shown without a time: 2.0 gives only the day 1900-01-01, and
    // 2.5 adds the time for noon.
    return date == std::floor(date) ? day : day + u" " + locale.timeText(*moment).value_or(u"");
}

// Floats skip `numberOf`, because widening to double would turn 0.1 into 0.10000000149011612. An
// empty source gives empty text. A string never arrives here, because `VariantChangeType` copies
// values of equal type.
HRESULT putText(const VARIANT& source, VARIANT& target) {
    CString text;
    if (source.vt == VT_DATE) {
        const auto date = dateText(source.dblVal);
        if (!date) return DISP_E_OVERFLOW;
        text = *date;
    } else if (source.vt == VT_R4)
        text = digitsOf(source.fltVal).c_str();
    else if (source.vt != VT_EMPTY) {
        const auto number = numberOf(source, VT_BSTR);
        if (!number) return DISP_E_TYPEMISMATCH;
        // Integers here come from fields of at most 64 bits, so the cast keeps all their bits. Two
        // formats are needed because ids above 2^63 would look negative as signed numbers.
        if (number->isWhole)
            text.Format(number->whole < 0 ? u"%lld" : u"%llu", static_cast<std::uint64_t>(number->whole));
        else
            text = digitsOf(number->real).c_str();
    }
    target.bstrVal = SysAllocStringLen(text, text.GetLength());
    return target.bstrVal ? S_OK : E_OUTOFMEMORY;
}

// The caller has already set `target.vt`, which selects the field to write.
HRESULT putNumber(const Number& number, VARIANT& target) {
    switch (target.vt) {
        case VT_I1:
            return put(number, target.cVal);
        case VT_UI1:
            return put(number, target.bVal);
        case VT_I2:
            return put(number, target.iVal);
        case VT_UI2:
            return put(number, target.uiVal);
        case VT_I4:
        case VT_INT:
            return put(number, target.lVal);
        case VT_UI4:
        case VT_UINT:
            return put(number, target.ulVal);
        case VT_I8:
            return put(number, target.llVal);
        case VT_UI8:
            return put(number, target.ullVal);
        case VT_R4:
            return put(number, target.fltVal);
        case VT_R8:
        case VT_DATE:
            return put(number, target.dblVal);
        case VT_CY:
            // Scales to ten-thousandths, and `put` rounds the rest: 1.23456 becomes 12345.6 and is
            // stored as 12346.
            return put(number.isWhole ? Number(number.whole * 10000) : Number(number.real * 1e4), target.llVal);
        case VT_BOOL:
            target.boolVal = number.real != 0 ? VARIANT_TRUE : VARIANT_FALSE;
            return S_OK;
        // `VT_EMPTY`, `VT_NULL` and `VT_ERROR` pass the check in `VariantChangeType` but end here,
        // as no number can become one of them.
        default:
            return DISP_E_TYPEMISMATCH;
    }
}

}  // namespace

HRESULT VariantChangeType(VARIANT* target, const VARIANT* source, std::uint16_t, VARTYPE type) {
    // Values of equal type are only copied, which is also the one way that arrays and objects get
    // through.
    if (source->vt == type) return VariantCopy(target, source);
    if (!isPlain(type) && type != VT_BSTR) return DISP_E_TYPEMISMATCH;

    VARIANT result{};
    result.vt = type;
    HRESULT status = DISP_E_TYPEMISMATCH;
    if (type == VT_BSTR)
        status = putText(*source, result);
    else if (const auto number = numberOf(*source, type))
        status = putNumber(*number, result);
    // The source has been fully read by now, so clearing the target is harmless even if both are
    // the same. A failed conversion leaves nothing in `result` to free.
    return status ? status : moveInto(target, result);
}
