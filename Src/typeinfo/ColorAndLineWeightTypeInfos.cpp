/*
 * Translates colours and line weights between stored values and the text that users see. Colour
 * text goes through readColor, which accepts a name, three colour parts or an index, and
 * parseValue then decides whether the attribute can hold the result. Line weights are only checked
 * and formatted here, in the unit that a host callback reports.
 */
#include "typeinfo/ColorAndLineWeightTypeInfos.h"

#include <algorithm>
#include <optional>

#include "graphics/OxCmColor.h"
#include "text/Numbers.h"
#include "typeinfo/IntValue.h"
#include "typeinfo/Refusal.h"

namespace {

constexpr std::uint32_t byBlockText = 20439, byLayerText = 20440, defaultText = 20491;

struct NamedColor {
    std::uint16_t index;
    std::uint32_t textId;
};
// Index 0 stands for ByBlock and 256 for ByLayer. Index 0 also has a second name, so an index
// doesn't identify a single row.
constexpr NamedColor namedColors[] = {{0, 20445}, {1, 20446}, {2, 20448}, {3, 20443},       {4, 20442},
                                      {5, 20438}, {6, 20444}, {7, 20447}, {0, byBlockText}, {256, byLayerText}};

const NamedColor* findNamedColor(const CString& text) {
    const auto* const row =
        std::ranges::find_if(namedColors, [&](const NamedColor& color) { return text == vyreText(color.textId); });
    return row == std::end(namedColors) ? nullptr : row;
}

// Tries names first, then three parts, then an index. The %c at the end of each pattern catches
// trailing text: "10,20,30" fills three fields and is accepted, but "10,20,30x" fills four, fails
// the index patterns as well and gives no colour.
std::optional<OxCmColor> readColor(const CString& text) {
    OxCmColor color;
    int index = 0, green = 0, blue = 0;
    char16_t more = 0;
    if (const NamedColor* const named = findNamedColor(text)) {
        color.setColorIndex(named->index);
    } else if (scan(text, u"%d,%d,%d%c", &index, &green, &blue, &more) == 3) {
        for (const int part : {index, green, blue})
            if (part < 0 || part > 255) return {};
        color.setRGB(static_cast<std::uint8_t>(index), static_cast<std::uint8_t>(green),
                     static_cast<std::uint8_t>(blue));
    } else {
        // Accepts both "30" and "Color 30". Exactly one filled field means that nothing follows
        // the number.
        const bool isNumber = scan(text, u"%d%c", &index, &more) == 1 || scan(text, u"Color %d%c", &index, &more) == 1;
        if (!isNumber || index < 0 || index > 256) return {};
        color.setColorIndex(static_cast<std::uint16_t>(index));
    }
    return color;
}

}  // namespace

// --- colours ---

VyreAttributeTypeInfoColor::VyreAttributeTypeInfoColor() {
    setUp({.editor = kColorEditor, .callback = kChooseColor});
    setMessageId(19503);
}

std::int32_t VyreAttributeTypeInfoColor::findNamedValue(const CString& text) const {
    const NamedColor* const named = findNamedColor(text);
    // Without a space, Find returns -1 and Mid(0) keeps the whole text. In "Color 30" the space is
    // at 5, so Mid(6) leaves "30".
    return named ? named->index : toInt(text.Mid(text.Find(u' ') + 1));
}

bool VyreAttributeTypeInfoColor::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId,
                                            CString* message) const {
    const std::optional<OxCmColor> color = readColor(text);
    // An integer attribute has room for an index only, so "10,20,30" is refused there although a
    // colour attribute takes it.
    const bool isIndex = color && color->colorMethod() != OxCmEntityColor::kByColor;
    // "'%1!s!' is not a valid number."
    if (!color || (VyreAttribute::isInt(value.id()) && !isIndex)) return refuse(message, 19525, text);
    // Writes into the colour object that the attribute already points to, so the attribute must
    // have one before parsing.
    if (value.kind() == VyreAttribute::kCOLOR) *value.value<OxCmColor*>() = *color;
    storeInt(value, color->colorIndex());
    return true;
}

CString VyreAttributeTypeInfoColor::formatValue(const VyreAttribute& value, const VyreFormatInfo&,
                                                OxDbDatabase*) const {
    return formatValueForObject(value, OxDbObjectId());
}

CString VyreAttributeTypeInfoColor::formatValueForObject(const VyreAttribute& value, OxDbObjectId) const {
    OxCmColor color;
    if (value.kind() == VyreAttribute::kCOLOR)
        color = *value.value<OxCmColor*>();
    else if (VyreAttribute::isInt(value.id()))
        color.setColorIndex(static_cast<std::uint16_t>(value.value<std::int32_t>()));
    else
        return {};
    // A colour without a method is shown as ByLayer. This changes the local copy, not the
    // attribute.
    if (color.colorMethod() == OxCmEntityColor::kNone) color.setByLayer();
    return color.colorNameForDisplay();
}

// --- line weights ---

VyreAttributeTypeInfoLineWeight::VyreAttributeTypeInfoLineWeight()
    : displayUnitCallback_(hostCallback(kEditLineWeight)) {
    setUp({.editor = kLineWeightEditor, .callback = kChooseLineWeight});
}

// Checks the kind only. The number isn't compared with a list of weights.
bool VyreAttributeTypeInfoLineWeight::validateValue(const VyreAttribute& value, OxDbObjectId, CString* message,
                                                    char16_t) const {
    return value.kind() == VyreAttribute::kINT || refuseKind(message, u"kINT", value);
}

CString VyreAttributeTypeInfoLineWeight::formatValueForObject(const VyreAttribute& value, OxDbObjectId) const {
    VyreLineWeightDisplay display;
    // The unit is asked for before anything else, so without an answer from the host even ByLayer,
    // ByBlock and the default give empty text.
    if (!displayUnitCallback_ || !displayUnitCallback_(&display)) return {};
    const auto weight = value.value<std::int32_t>();
    switch (weight) {
        case OxDb::kLineWeightByLayer:
            return vyreText(byLayerText);
        case OxDb::kLineWeightByBlock:
            return vyreText(byBlockText);
        case OxDb::kLineWeightDefault:
            return vyreText(defaultText);
    }
    CString text;
    // Weights are in hundredths of a millimetre, and 2540 of them make an inch. A weight of 25 is
    // shown as 0.25 in millimetres or as 0.010 in inches. A negative weight that the switch
    // doesn't know leaves the text empty.
    if (weight >= 0 && display.unit)
        text.Format(u"%3.2f %s", weight * 0.01, vyreText(20751));  // "mm"
    else if (weight >= 0)
        text.Format(u" %.3f%s", weight / 2540.0, vyreText(20722));  // " in"
    return text;
}
