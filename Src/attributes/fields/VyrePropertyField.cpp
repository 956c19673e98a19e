#include "attributes/fields/VyrePropertyField.h"

#include <algorithm>
#include <array>
#include <limits>

#include "Utils/ModuleText.h"
#include "atoms/VyreAtom.h"
#include "attributes/PropertySetPaths.h"
#include "attributes/fields/PropertyFieldText.h"
#include "editor/CommandLine.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivAppMox.h"
#include "framework/KivSettings.h"
#include "host/OxDbHostApplicationServices.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/VyreBaseProtocols.h"
#include "text/Numbers.h"
#include "typeinfo/VyreAttributeTypeInfoDouble.h"

using Names = VyrePropertyFieldLocalRLMap;

namespace {

constexpr std::u16string_view attributePrefix = u"<[", propertySetPrefix = u"<[PS:", suffix = u"]>";

struct UserSettings {
    std::uint32_t displayMode = VyrePropertyField::kLocalNames;
    bool useEscapes = true, warn = false;
};
const UserSettings& userSettings() {
    static const UserSettings read = [] {
        UserSettings user;
        const KivAppMox* const application = KivAppMox::find(vyreResourceModule);
        if (!application) return user;
        const KivSettings& settings = application->settings();
        constexpr const char16_t* section = u"VyrePropertyField";
        const auto mode = static_cast<std::uint32_t>(settings.readInt(section, u"PropertyFieldDisplayMode", 0));
        if (mode <= VyrePropertyField::kDecimal) user.displayMode = mode;
        user.useEscapes = settings.readBool(section, u"UseUSequenceEscapes", user.useEscapes);
        user.warn = settings.readBool(section, u"DisplayIncorrectFormatWarning", user.warn);
        return user;
    }();
    return read;
}

template <class... T>
void warn(std::uint32_t messageId, const T&... arguments) {
    if (userSettings().warn) oxutPrintf(u"%s\n", vyreFormattedText(messageId, arguments...));
}

// Returns the number if the whole text is a number, otherwise 0.
std::uint32_t numberOf(std::u16string_view text, int base = 10) {
    std::u16string_view rest;
    const std::int64_t number = readInteger(text, base, &rest);
    const bool isNumber = rest.empty() && number >= 0 && number <= std::numeric_limits<std::uint32_t>::max();
    return isNumber ? static_cast<std::uint32_t>(number) : 0;
}

std::uint32_t atomOf(const CString& name) {
    VyreAtom atom;
    VyreAtom::lookup(name, atom);
    return atom.id();
}
bool hasName(std::uint32_t id) {
    return *VyreAtom(id).name(false);
}
// Returns whether the number is valid in a code. It isn't if its name belongs to another id. Some built-in attributes
// can't be found by their name at all, but their numbers are valid.
bool hasOwnName(std::uint32_t id) {
    const std::uint32_t found = atomOf(VyreAtom(id).name(false));
    return hasName(id) && (!found || found == id);
}
// Returns whether stored codes contain the attribute's name instead of its id, which may be different in the next
// process.
bool isWrittenByName(std::uint32_t id) {
    return id & (VyreAttribute::kUserDefined | VyreAttribute::kGuidInName);
}

CString uniqueName(const CString& name, std::uint32_t id, Names& names) {
    CString unique = name;
    for (int n = 1; names.try_emplace(unique, id).first->second != id; ++n) unique.Format(u"%s_%d", name, n);
    return unique;
}

CString codeOf(std::uint32_t id, const KivULongList& formatCodes, std::uint32_t flags, Names* names, bool isPropertySet,
               std::u16string_view prefix) {
    const bool isNamed = flags & VyrePropertyField::kNames;
    const std::uint32_t mode = isNamed ? VyrePropertyField::getDisplayMode(flags) : VyrePropertyField::kDecimal;
    const auto shown = [&](const CString& text, std::uint32_t shownId) {
        return isNamed && names ? uniqueName(text, shownId, *names) : text;
    };

    CString code = prefix;
    if (isNamed && isPropertySet)
        code += shown(getPropertySetPath(oxdbHostApplicationServices()->workingDatabase(), id), id);
    else if (!isNamed && isWrittenByName(id) && hasName(id))
        code += VyreAtom(id).name(false);
    else
        code += shown(VyrePropertyField::getAttrNameText(id, mode), id);
    char16_t separator = u'(';
    for (const std::uint32_t formatCode : formatCodes) {
        code += separator;
        code += shown(VyrePropertyField::getAttrNameText(formatCode, mode), formatCode);
        separator = u'|';
    }
    if (!formatCodes.empty()) code += u')';
    code += suffix;
    return code;
}

// Returns the id for a name or a number in a code. The flags say in which form the code is written. Returns 0 if the id
// isn't known.
std::uint32_t readCode(const CString& decoded, std::uint32_t flags, const Names* names) {
    if (!(flags & VyrePropertyField::kNames)) return numberOf(decoded);
    if (names)
        if (const auto found = names->find(decoded); found != names->end()) return found->second;
    const std::uint32_t mode = VyrePropertyField::getDisplayMode(flags);
    if (mode != VyrePropertyField::kHexadecimal && mode != VyrePropertyField::kDecimal) return atomOf(decoded);
    const std::uint32_t number = numberOf(decoded, mode == VyrePropertyField::kDecimal ? 10 : 16);
    return hasOwnName(number) ? number : 0;
}
// Returns whether a code may be repaired if it is in the wrong form. A code with localized names is never repaired,
// because it was typed by a user, who may have meant something else.
bool mayBeRepaired(std::uint32_t flags) {
    return !(flags & VyrePropertyField::kNames) ||
           VyrePropertyField::getDisplayMode(flags) != VyrePropertyField::kLocalNames;
}

CString decodeIfMText(std::u16string_view text, std::uint32_t flags) {
    return flags & VyrePropertyField::kMText ? VyrePropertyField::decodeFieldText(text) : CString(text);
}

}  // namespace

std::uint32_t VyrePropertyField::getDisplayMode(std::uint32_t flags) {
    return flags & kOwnDisplayMode ? flags & kDisplayModes : userSettings().displayMode;
}
bool VyrePropertyField::getUseUSequenceEscapes() {
    return userSettings().useEscapes;
}
bool VyrePropertyField::getDisplayIncorrectFormatWarning() {
    return userSettings().warn;
}

const Names& getLocalRLMap() {
    static const Names names = {{u"Entity Length", 0x0200D100},
                                {u"Long Tangent Length", 0x0200D21B},
                                {u"Short Tangent Length", 0x0200D21A},
                                {u"Chord Bearing", 0x0200D18D}};
    return names;
}

// --- writing codes ---

CString VyrePropertyField::getAttrNameText(std::uint32_t id, std::uint32_t displayMode) {
    CString text;
    switch (displayMode) {
        case kGlobalNames:
            return VyreAtom(id).name(false);
        case kHexadecimal:
            text.Format(u"%08x", id);
            return text;
        case kDecimal:
            text.Format(u"%u", id);
            return text;
        default:
            return VyreAttribute::getAttrNameText(id, true);
    }
}

CString VyrePropertyField::makeFieldCode(std::uint32_t id, const KivULongList& formatCodes, std::uint32_t flags,
                                         Names* names, bool isPropertySet) {
    CString code =
        codeOf(id, formatCodes, flags, names, isPropertySet, isPropertySet ? propertySetPrefix : attributePrefix);
    if (flags & kMText) code.Replace(u"\n", u"\\P");
    return code;
}

CString VyrePropertyField::makeFieldCode(std::uint32_t mask, std::uint32_t flags, Names* names) const {
    return makeFieldCode(id_, formatCodes_, (flags_ & ~mask) | (flags & mask), names, isPropertySet_);
}

CString VyrePropertyField::makeLegacyFieldCode(std::uint32_t mask, std::uint32_t flags, Names* names) const {
    static const KivULongList none, onlyFormat = {2449};
    return codeOf(id_, formatCodes_ == onlyFormat ? onlyFormat : none, (flags_ & ~mask) | (flags & mask), names,
                  isPropertySet_, attributePrefix);
}

bool VyrePropertyField::setPropertySetIndex(std::uint32_t index, CString& code) const {
    const int open = text_.Find(u'('), close = text_.ReverseFind(u')');
    if (!isPropertySet_ || (flags_ & kNames) || close < open) return false;
    code.Format(u"%s%u%s", propertySetPrefix, index, text_.Mid(open < 0 ? text_.Find(suffix) : open));
    return true;
}

// --- reading codes ---

CString VyrePropertyField::decodeFieldText(const CString& text) {
    constexpr std::u16string_view escape = u"\\U+";
    CString decoded = text;
    decoded.Replace(u"\\P", u"\n");
    if (!userSettings().useEscapes) return decoded;
    for (int at = 0; (at = decoded.Find(escape, at)) >= 0; ++at) {
        const CString digits = decoded.Mid(at + 3, 4);
        const std::uint32_t character = numberOf(digits, 16);
        if (digits.GetLength() < 4 || !character) continue;
        decoded.Delete(at, 7);
        decoded.Insert(at, static_cast<char16_t>(character));
    }
    return decoded;
}

bool VyrePropertyField::parse(const CString& code, int start, int end, std::uint32_t flags, const Names* names) {
    return parse(code, start, end, flags, Context{.names = names});
}

bool VyrePropertyField::parseMText(CString& text, CString& code, int& start, int& end, const Names* names) {
    normalizeMTextFieldCode(text, code, start, end, false, names);
    return parse(code, start, end, kNames | kMText, names);
}

bool VyrePropertyField::parse(const CString& code, int start, int end, std::uint32_t flags, const Context& given) {
    text_ = code;
    start_ = start;
    end_ = end;
    flags_ = flags;
    validity_ = Validity::Undecided;
    id_ = 0;
    formatCodes_.rem_all();
    name_.Empty();
    needsRewrite_ = false;
    isPropertySet_ = code.View().starts_with(propertySetPrefix);

    Context context = given;
    if (!context.drawing) context.drawing = oxdbHostApplicationServices()->workingDatabase();

    // If there is no name, or the parentheses don't match, the code is left undecided. `isValid` then returns false.
    const std::size_t around = (isPropertySet_ ? propertySetPrefix : attributePrefix).size() + suffix.size();
    if (code.View().size() <= around) return true;
    const std::u16string_view body = code.View().substr(around - suffix.size(), code.View().size() - around);
    const std::size_t first = body.find(u'('), close = body.rfind(u')');
    if (first != body.npos && (close == body.npos || close < first)) return true;

    CString decoded;
    const auto readNameTo = [&](std::size_t end) {
        name_ = body.substr(0, end);
        decoded = decodeIfMText(name_, flags_);
        readName(decoded, context);
        // What looks like an escape may belong to the name, as in "Pipe\Pump".
        if (!id_ && decoded != name_) readName(CString(name_), context);
        return id_ != 0;
    };
    // Names that users have chosen may contain parentheses. So the name may end at the first "(", at the last one, or
    // at the end of the code. Use the first of these names that is known. Names without a GUID are tried in the
    // opposite order, because there may be both a "Width" and a "Width(m)".
    std::array ends{first, body.rfind(u'('), body.npos};
    if (flags_ & kNames) std::ranges::reverse(ends);
    std::size_t open = first;
    for (const std::size_t end : ends)
        if (readNameTo(open = end)) break;
    if (!id_) readNameTo(open = first);
    const bool hasFormat = open != body.npos;
    bool repaired = false;
    if (validity_ == Validity::Invalid && !isPropertySet_ && mayBeRepaired(flags_)) {
        id_ = atomOf(decoded);
        const auto legacy = getLocalRLMap().find(decoded);
        if (!id_ && legacy != getLocalRLMap().end()) id_ = legacy->second;
        if (id_) validity_ = Validity::Valid;
        repaired = true;
    }
    if (!id_ || (hasFormat && !readFormatCodes(body.substr(open + 1, close - open - 1), context.names, repaired)))
        validity_ = Validity::Invalid;
    if (repaired) needsRewrite_ = true;
    if (validity_ == Validity::Invalid) {
        if (context.reportInvalid) warn(21012, text_);
        return false;
    }
    if (context.completeFormats) completeFormat(context);
    if (repaired) warn(21013, text_, makeFieldCode(0, 0, nullptr));
    return true;
}

void VyrePropertyField::readName(const CString& decoded, const Context& context) {
    if (isPropertySet_ && (flags_ & kNames)) {
        const bool isKnown = context.names && context.names->contains(decoded);
        id_ = isKnown ? context.names->at(decoded) : getPropertySetPathIndex(context.drawing, decoded);
    } else if (isPropertySet_) {
        const std::uint32_t index = numberOf(decoded);
        if (const CString path = getPropertySetPath(context.drawing, index); !path.IsEmpty()) {
            id_ = index;
            name_ = path;
        }
    } else if (flags_ & kNames) {
        id_ = readCode(decoded, flags_, context.names);
    } else if ((id_ = atomOf(decoded))) {
        needsRewrite_ = !isWrittenByName(id_);
    } else {
        id_ = numberOf(decoded);
        // With `kUnverified`, keep the number from the file. The caller translates it.
        const bool isUsers = VyreAttribute::isUserDefined(id_) && !(flags_ & kUnverified);
        if (auto* const data = isUsers ? VyreDatabaseDataVyreBase::of(context.drawing) : nullptr)
            id_ = data->fileIdMap().idInText(id_);
        needsRewrite_ = isWrittenByName(id_);
        if (id_ && ((flags_ & kUnverified) || !hasName(id_))) return;  // undecided: `isValid` checks the name later
        if (!hasOwnName(id_)) id_ = 0;
    }
    validity_ = id_ ? Validity::Valid : Validity::Invalid;
}

bool VyrePropertyField::readFormatCodes(std::u16string_view codes, const Names* names, bool& repaired) {
    for (bool isLast = false; !isLast;) {
        const std::size_t bar = codes.find(u'|');
        const CString decoded = decodeIfMText(codes.substr(0, bar), flags_);
        std::uint32_t code = readCode(decoded, flags_, names);
        if (!code && mayBeRepaired(flags_)) {
            code = atomOf(decoded);
            repaired = true;
        }
        if (!code) return false;
        formatCodes_.add_tail(code);
        isLast = bar == codes.npos;
        if (!isLast) codes.remove_prefix(bar + 1);
    }
    return true;
}

OxDbObjectId VyrePropertyField::Context::formatSettings() const {
    return settings.isNull() ? getAmbientSettingsNodeId(drawing) : settings;
}

// Adds a unit from the settings if the code has none. Otherwise the value would be shown differently after a change of
// the settings.
void VyrePropertyField::completeFormat(const Context& context) {
    if (isPropertySet_ || VyreAttribute::isUserDefined(id_) || VyreFormatInfo(formatCodes_).getUnit()) return;
    const auto* const info =
        dynamic_cast<const VyreAttributeTypeInfoDouble*>(VyreAttribute::getTypeInfo(id_, context.drawing));
    if (!info || !info->isUnitAware()) return;
    const OxDbObjectId settings = context.formatSettings();
    if (settings.isNull()) return;
    KivULongList complete = info->getFormatSettings(settings);
    if (!VyreFormatInfo(complete).getUnit()) return;
    // The codes of the text override those of the settings, because the last code for an option is used.
    for (const std::uint32_t code : formatCodes_)
        if (code >= kNoDecimals) complete.add_tail(code);  // lower codes are units; none of them is valid here
    // Of the units of angles, only degrees have minutes and seconds.
    const int format = VyreFormatInfo(formatCodes_).getFormatCode(), unit = VyreFormatInfo(complete).getUnit();
    if (format >= kDmsSymbols && format <= kDmsDashes && (unit == kRadian || unit == kGrad))
        complete.add_tail(VyreFormatInfo::builtinUnitToSettingsUnit(kDegree));

    needsRewrite_ = true;
    const auto named = [this](DisplayMode mode) {
        return makeFieldCode(id_, formatCodes_, kNames | kOwnDisplayMode | mode);
    };
    warn(21011, getAttrNameText(id_, kDecimal), named(kLocalNames), named(kGlobalNames));
    formatCodes_ = complete;
}

bool VyrePropertyField::isValid() const {
    if (validity_ != Validity::Undecided) return validity_ == Validity::Valid;
    return id_ && hasName(id_) && std::ranges::all_of(formatCodes_, hasOwnName);
}

// --- functions of VyreFormatInfo that write codes ---

CString& VyreFormatInfo::makeFieldCode(CString& out, std::uint32_t attributeId, const KivULongList& formatCodes,
                                       bool isMText) {
    return out = VyrePropertyField::makeFieldCode(
               attributeId, formatCodes,
               VyrePropertyField::kNumbers | (isMText ? VyrePropertyField::kMText : VyrePropertyField::kNoFlags));
}

CString& VyreFormatInfo::makeFieldCodeForObject(CString& out, std::uint32_t attributeId, const OxDbObjectId& object,
                                                bool isMText) {
    out.Empty();
    const auto* const info = object.isNull() ? nullptr : VyreAttribute::getTypeInfo(attributeId, object.database());
    if (!info) return out;
    const OxDbObjectId settings = VyreBaseProtocols::formatSettingsOf(object);
    return makeFieldCode(out, attributeId, info->getFormatSettings(settings), isMText);
}

CString& VyreFormatInfo::makeFieldCodeForDrawing(CString& out, std::uint32_t attributeId, OxDbDatabase* drawing,
                                                 bool isMText) {
    return makeFieldCodeForObject(out, attributeId, getRootSettingsNodeId(drawing), isMText);
}
