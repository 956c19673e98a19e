#include "attributes/fields/PropertyFieldText.h"

#include <algorithm>
#include <limits>
#include <optional>
#include <ranges>

#include "attributes/AttributeFiling.h"
#include "attributes/PropertySetPaths.h"
#include "attributes/VyreAttributeBucket.h"
#include "attributes/fields/VyreAttributeFilter.h"
#include "filers/OxDbDwgFiler.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "text/Characters.h"
#include "text/Numbers.h"
#include "typeinfo/TypeInfoOfBin.h"

using Field = VyrePropertyField;
using Names = VyrePropertyFieldLocalRLMap;

namespace {

// Finds the first code after position `start`, and sets `start` and `end` to its position.
bool findCode(const CString& text, int& start, int& end) {
    const std::u16string_view all = text;
    const std::size_t first = all.find(u"<[", static_cast<std::size_t>(start));
    const std::size_t last = first == all.npos ? first : all.find(u"]>", first);
    if (last == all.npos) return false;
    start = static_cast<int>(all.rfind(u"<[", last));
    end = static_cast<int>(last) + 2;
    return true;
}

// Calls `replacementOf` for each code, from the last to the first, and replaces the code by the result. Codes without a
// result are left unchanged. So are all further codes once the results are longer than `longest` in total.
template <class Replacement>
void replaceFields(CString& text, VyrePropertyFieldVector fields, Replacement&& replacementOf,
                   int longest = std::numeric_limits<int>::max()) {
    int length = 0;
    std::vector<std::pair<const Field*, CString>> replacements;
    for (Field& field : fields | std::views::reverse) {
        if (length > longest) break;
        std::optional<CString> replacement = replacementOf(field);
        if (!replacement) continue;
        length += replacement->GetLength();
        replacements.emplace_back(&field, *std::move(replacement));
    }
    if (replacements.empty()) return;

    CString replaced;
    int at = 0;
    for (const auto& [field, replacement] : replacements | std::views::reverse) {
        replaced += text.View().substr(at, field->start() - at);
        replaced += replacement;
        at = field->start() + field->text().GetLength();
    }
    text = replaced += text.View().substr(at);
}

}  // namespace

VyrePropertyFieldVector parseFieldCodes(const CString& text, std::uint32_t flags, const Field::Context& context) {
    VyrePropertyFieldVector fields;
    for (int start = 0, end = 0; findCode(text, start, end); start = end)
        fields.emplace_back().parse(text.Mid(start, end - start), start, end, flags, context);
    return fields;
}

// --- replacing codes by values ---

CString& VyreAttributeBin::resolveFieldText(const IVyreAttributeBin& bin, CString& text,
                                            const VyreFieldTextOptions& options) {
    OxDbDatabase* const drawing = bin.database();
    const Field::Context context = {options.drawing ? options.drawing : drawing, options.settings};
    const std::uint32_t flags = Field::kNumbers | (options.isMText ? Field::kMText : Field::kNoFlags);
    const auto valueOf = [&](const Field& field) -> std::optional<CString> {
        const auto unresolved = [&](const CString& shown) {
            return options.replaceUnresolved ? std::optional(shown) : std::nullopt;
        };
        const CString name = u"<" + field.name() + u">";
        if (!field.isValid()) return unresolved(name);

        VyreAttribute value(field.isPropertySet() ? 0 : field.id());
        const bool hasValue =
            field.isPropertySet() ? bin.getPropertySetValue(field.name(), value) : bin.getAttribute(value, options.key);
        const auto info = typeInfoOfBin(&bin, value.id());
        if (!hasValue) return unresolved(info ? info->getPlaceholder() : name);
        if (!info) return name;
        VyreFormatInfo format(field.formatCodes());
        if (!format.getUnit()) {
            format = info->getFormatInfo(context.formatSettings());
            format.set(field.formatCodes(), false);
        }
        return options.isMText ? info->formatValueText(value, format, drawing)
                               : info->formatValue(value, format, drawing);
    };
    // Limits the length. Even a small drawing can contain a long value, and text that shows this value many times.
    constexpr int longest = 10'000'000;
    replaceFields(text, parseFieldCodes(text, flags, context), valueOf, longest);
    return text;
}

// --- conversion of codes ---

KivULongList collectFieldIds(const CString& text, std::uint32_t flags, const Names* names) {
    KivULongList ids;
    const auto fields = parseFieldCodes(text, flags, {.names = names});
    for (const Field& field : fields | std::views::reverse)
        if (field.isValid() && !ids.found(field.id())) ids.add_tail(field.id());
    return ids;
}

static constexpr std::uint32_t formFlags = Field::kNumbers | Field::kNames;

CString convertFieldCodes(const CString& text, std::uint32_t parseFlags, std::uint32_t writeFlags, Names* names) {
    CString converted = text;
    replaceFields(converted, parseFieldCodes(text, parseFlags, {.names = names}), [&](const Field& field) {
        return field.isValid() ? std::optional(field.makeFieldCode(formFlags, writeFlags, names)) : std::nullopt;
    });
    return converted;
}

CString convertToLegacyFieldCodes(const CString& text, std::uint32_t parseFlags, std::uint32_t writeFlags,
                                  Names* names) {
    CString converted = text;
    replaceFields(converted, parseFieldCodes(text, parseFlags, {.names = names}), [&](const Field& field) {
        return field.isValid() ? std::optional(field.makeLegacyFieldCode(formFlags, writeFlags, names)) : std::nullopt;
    });
    return converted;
}

// --- multiline text ---

VyrePropertyFieldVector parseMTextFieldCodes(CString& text, const Names* names) {
    VyrePropertyFieldVector fields;
    for (int start = 0, end = 0; findCode(text, start, end); start = end) {
        CString code = text.Mid(start, end - start);
        fields.emplace_back().parseMText(text, code, start, end, names);
    }
    return fields;
}

namespace {

struct CodePart {
    // An editor of multiline text may put formatting into a property-field code. `Code` is what the code consists of
    // without this formatting. `Loose` parts are braces and backslashes that have no meaning.
    enum Kind { Code, Loose, Formatting };
    std::size_t length = 1;
    Kind kind = Code;
};

CodePart firstPart(std::u16string_view code) {
    if (code[0] == u'{' || code[0] == u'}') return {1, CodePart::Loose};
    if (code[0] != u'\\') return {};
    const char16_t letter = code.size() > 1 ? code[1] : u' ';
    const auto isOneOf = [letter](std::u16string_view letters) { return letters.find(letter) != letters.npos; };
    if (letter == u'P') return {2};  // line feed
    if (isOneOf(u"Uu")) return {7};  // a character by its number, such as "\U+00B0"
    if (isOneOf(u"\\{}")) return {2, CodePart::Loose};
    if (isOneOf(u"LlOoKk")) return {2, CodePart::Formatting};  // underlined, overlined or struck through
    // Changes of the font, height, width, slant, spacing, alignment, colour or paragraph end with a semicolon.
    const std::size_t end = code.find(u';');
    if (isOneOf(u"FfHWQTACcp") && end != code.npos) return {end + 1, CodePart::Formatting};
    return {1, CodePart::Loose};
}

}  // namespace

bool normalizeMTextFieldCode(CString& text, CString& code, int& start, int& end, bool verify, const Names* names) {
    constexpr std::uint32_t flags = Field::kNames | Field::kMText;
    if (Field::getUseUSequenceEscapes() && Field::getDisplayMode() == Field::kLocalNames) {
        // The first formatting in the code applies to the value, so it is placed before the code. Later formatting is
        // placed after the code.
        CString before, core, after;
        bool isInside = false;
        for (std::u16string_view rest = code; !rest.empty();) {
            const auto [length, kind] = firstPart(rest);
            const std::u16string_view part = rest.substr(0, length);
            (kind == CodePart::Code ? core : isInside ? after : before) += part;
            isInside |= kind == CodePart::Formatting || part.find_first_of(u"()]>") == 0;
            rest.remove_prefix(part.size());
        }
        // Names that users have chosen may contain braces and backslashes. Such a code is only valid with them.
        const auto isValid = [&](const CString& read) {
            return Field().parse(read, start, end, flags,
                                 {.names = names, .completeFormats = false, .reportInvalid = false});
        };
        if (core != code && (isValid(core) || !isValid(code))) {
            text.Delete(start, code.GetLength());
            text.Insert(start, before + core + after);
            code = core;
            start += before.GetLength();
            end -= after.GetLength();
        }
    }
    return !verify || Field().parse(code, start, end, flags, names);
}

// --- codes in other drawings and in files ---

namespace {

// Returns the text of attribute `id` with its codes replaced by the results of `replacementOf`. Codes without a result
// are left unchanged, and so is the text of an attribute that can't contain codes.
template <class Replacement>
CString replaceCodes(std::uint32_t id, const CString& text, OxDbDatabase* drawing, Replacement&& replacementOf) {
    CString changed = text;
    if (!VyreAttributeTextWithPropertiesFilter().accept(id)) return changed;
    const std::uint32_t escapes =
        VyreAttribute::kindOf(id) == VyreAttribute::kMTEXTWITHPROPERTIES ? Field::kMText : Field::kNoFlags;
    const Field::Context context = {.drawing = drawing, .completeFormats = false};
    replaceFields(changed, parseFieldCodes(text, Field::kNumbers | escapes, context), replacementOf);
    return changed;
}

// If the code contains the number of a user-defined attribute, returns a code with the attribute's name. The number may
// come from this process or from the file in which the text was stored.
std::optional<CString> codeByName(const Field& field) {
    const bool isNumber = VyreAttribute::isUserDefined(field.id()) && field.needsRewrite() && field.isValid();
    return isNumber ? std::optional(field.makeFieldCode(formFlags, Field::kNumbers, nullptr)) : std::nullopt;
}

// Returns whether the code contains the number of a user-defined attribute whose name isn't known. Text from older
// versions may have such codes. In another drawing, that number may belong to another attribute, so the copy gets a 0
// instead.
bool isLostAttribute(const Field& field) {
    return !field.id() && isAllDigits(field.name()) &&
           VyreAttribute::isUserDefined(static_cast<std::uint32_t>(readInteger(field.name(), 10)));
}

std::optional<CString> codeOfPathIn(OxDbDatabase* drawing, const Field& field) {
    const bool isNumber = field.id() || isAllDigits(field.name());
    // Only a code that identifies a property by the number of its path has to change, because this number is different
    // in each drawing.
    if (!field.isPropertySet() || !isNumber) return std::nullopt;
    const std::uint32_t index = field.id() ? findOrAddPropertySetPath(drawing, field.name()) : 0;
    CString code;
    return field.setPropertySetIndex(index, code) ? std::optional(code) : std::nullopt;
}

}  // namespace

CString fieldTextForDrawing(std::uint32_t id, const CString& text, OxDbDatabase* from, OxDbDatabase* to) {
    if (!from || from == to) return text;
    return replaceCodes(id, text, from, [to](const Field& field) {
        if (field.isPropertySet()) return codeOfPathIn(to, field);
        return isLostAttribute(field) ? std::optional(Field::makeFieldCode(0, {}, Field::kNumbers)) : codeByName(field);
    });
}

CString fieldTextOfMissingModule(const CString& text, OxDbDatabase* from, OxDbDatabase* to) {
    return replaceCodes(VyreAttribute::kMTEXTWITHPROPERTIES, text, from,
                        [to](const Field& field) { return codeOfPathIn(to, field); });
}

CString fieldTextForFiler(std::uint32_t id, const CString& text, const OxDbDwgFiler* filer) {
    OxDbDatabase* const drawing = VyreDatabaseDataVyreBase::findDrawingOf(filer);
    if (filer->filerType() == OxDbDwgFiler::kFileFiler) return replaceCodes(id, text, drawing, codeByName);
    return fieldTextForDrawing(id, text, VyreDatabaseDataVyreBase::findSourceOfClones(drawing), drawing);
}

// Returns the current id for a number in old text, or 0 if it isn't known.
static std::uint32_t upgradedId(std::uint32_t id, int version, OxDbDatabase* drawing) {
    if (VyreAttribute::isUserDefined(id)) {  // such ids are different in each process
        auto* const data = VyreDatabaseDataVyreBase::of(drawing);
        const std::uint32_t known = data ? data->fileIdMap().idOf(id) : 0;
        if (data && !known) data->fileIdMap().addUnknownNumberInText(id);
        return known;
    }
    const std::uint32_t place = id & 0xFFFFF;
    const bool lacksMark = version >= 300 && version <= 353 && place >= 0x80000 && place <= 0x8FFFF;
    return lacksMark ? id | VyreAttribute::kGuidInName : id;
}

bool Field::upgradeFieldCodes(int version, OxDbDatabase* drawing, OxDbObjectId object, std::uint32_t attributeId,
                              CString& text, bool numbers, bool isMText) {
    const std::uint32_t escapes = isMText ? kMText : kNoFlags;
    const std::uint32_t flags = (numbers ? kNumbers | kUnverified : kOwnDisplayMode | kNames) | escapes;
    const CString before = text;
    // Don't complete formats yet: the settings of a drawing may be read later than the text.
    replaceFields(
        text, parseFieldCodes(text, flags, {.completeFormats = false}), [&](Field& field) -> std::optional<CString> {
            if (field.validity_ == Validity::Invalid) return std::nullopt;
            const bool isNumber = field.validity_ == Validity::Undecided;
            const std::uint32_t id =
                isNumber ? upgradedId(field.id(), version, drawing ? drawing : object.database()) : field.id();
            if (!id || (id == field.id() && !field.needsRewrite())) return std::nullopt;
            field.id_ = id;
            return field.makeFieldCode(formFlags, kNumbers, nullptr);
        });
    if (text == before) return false;
    VyreDatabaseDataVyreBase::addToObjectIdListFor(object, attributeId);
    return true;
}

void upgradeFieldCodes(VyreAttributeBucket& bucket, const OxDbDwgFiler* filer, int version, OxDbObjectId object) {
    if (filer->filerType() != OxDbDwgFiler::kFileFiler || !object.database()) return;
    VyreDatabaseDataVyreBase::initDatabaseDataFor(object.database());
    for (const std::uint32_t id : bucket.idsBy(VyreAttributeTextWithPropertiesFilter())) {
        VyreAttribute attribute(id);
        CString text;
        if (!bucket.getAttribute(attribute) || attribute.getString(text)) continue;
        const bool isMText = attribute.kind() == VyreAttribute::kMTEXTWITHPROPERTIES;
        if (!Field::upgradeFieldCodes(version, object.database(), object, id, text, version >= 117, isMText)) continue;
        attribute.setString(text);
        bucket.setAttribute(attribute);
    }
}
