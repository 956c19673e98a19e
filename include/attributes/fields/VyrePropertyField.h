#pragma once

#include <map>
#include <vector>

#include "Utils/KivULongList.h"
#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

class OxDbDatabase;

struct VyreCaseInsensitiveStringCompare {
    bool operator()(const CString& a, const CString& b) const { return a.CompareNoCase(b) < 0; }
};
// Maps the names in codes to ids. Text must be written and read with the same map. If two ids have the same name W,
// they are written as W and W_1.
using VyrePropertyFieldLocalRLMap = std::map<CString, std::uint32_t, VyreCaseInsensitiveStringCompare>;

// A property-field code: a part of text that stands for the value of an attribute and says how to show it.
//
//     <[33558785]>              the attribute with this id, in the format of the drawing's settings
//     <[33558785(2098|2387)]>   in this unit and precision: codes of VyreFormatInfo
//     <[PS:3]>                  a property of a property set, by the number that its path has in the drawing
//
// Stored text contains numbers. Only ids that differ from process to process are written by name. Editors show names
// instead of all numbers: `<[Length(Um|P2)]>`. So before you store text that a user has typed, convert it with
// `convertFieldCodes` (PropertyFieldText.h): localized names are only found in their own language.
//
// A code that can't be read is invalid. Some codes can be repaired, for example if they contain a name instead of a
// number. Codes without a unit get the unit from the settings. In both cases, `needsRewrite` returns true, and the
// caller should replace the code in the text.
class VyrePropertyField {
public:
    enum DisplayMode : std::uint32_t { kLocalNames, kGlobalNames, kHexadecimal, kDecimal };
    enum Flag : std::uint32_t {
        kNoFlags = 0,
        kDisplayModes = 0xF,     // only used with kOwnDisplayMode
        kNumbers = 0x10,         // ids are numbers, as in stored text; this is also the default
        kNames = 0x20,           // ids are written as the display mode says
        kMText = 0x40,           // "\P" is a line feed, "\U+00B0" a character by its number
        kUnverified = 0x80,      // accepts ids that aren't known
        kOwnDisplayMode = 0x100  // use the display mode in the flags, not the one in the user's settings
    };
    using Names = VyrePropertyFieldLocalRLMap;

    // The context in which a code is read. If `drawing` is null, the working drawing is used. If `settings` is null,
    // the settings of the drawing are used.
    struct Context {
        OxDbDatabase* drawing = nullptr;
        OxDbObjectId settings = {};
        const Names* names = nullptr;
        // Whether codes without a unit get the unit from the settings.
        bool completeFormats = true;
        // Whether the user is notified of an invalid code.
        bool reportInvalid = true;

        // Returns the settings node that provides this unit.
        OxDbObjectId formatSettings() const;
    };

    virtual ~VyrePropertyField() = default;
    // `start` and `end` are the position of the code in its text. Returns false if the code is invalid.
    virtual bool parse(const CString& code, int start, int end, std::uint32_t flags, const Names* names);
    // Like `parse`, but first moves formatting that an editor of multiline text has put into the code to the text
    // around it.
    virtual bool parseMText(CString& text, CString& code, int& start, int& end, const Names* names);
    // Returns the code in text form. It is written with the flags with which it was read, but those in `mask` are
    // replaced by the ones in `flags`.
    virtual CString makeFieldCode(std::uint32_t mask, std::uint32_t flags, Names* names) const;

    bool parse(const CString& code, int start, int end, std::uint32_t flags, const Context& context);

    const CString& text() const { return text_; }
    int start() const { return start_; }
    int end() const { return end_; }
    // Returns the id of the attribute or, for a property set, the number of the property's path.
    std::uint32_t id() const { return id_; }
    const KivULongList& formatCodes() const { return formatCodes_; }
    const CString& name() const { return name_; }
    bool isPropertySet() const { return isPropertySet_; }
    bool needsRewrite() const { return needsRewrite_; }
    bool isValid() const;

    static CString makeFieldCode(std::uint32_t id, const KivULongList& formatCodes, std::uint32_t flags,
                                 Names* names = nullptr, bool isPropertySet = false);
    // Returns the code in the form for older versions, which support only a single format.
    CString makeLegacyFieldCode(std::uint32_t mask, std::uint32_t flags, Names* names) const;
    // Gets the same code with another path. Returns false unless this is a code of a property set that was read as
    // numbers.
    bool setPropertySetIndex(std::uint32_t index, CString& code) const;

    static CString getAttrNameText(std::uint32_t id, std::uint32_t displayMode);
    static CString decodeFieldText(const CString& text);

    // Return the user's settings, which are only read once. `flags` can override the display mode.
    static std::uint32_t getDisplayMode(std::uint32_t flags = 0);
    static bool getUseUSequenceEscapes();
    static bool getDisplayIncorrectFormatWarning();

    // Updates the codes in text that was read from an older drawing. `object` is the owner of the attribute. `numbers`
    // says whether the older version stored numbers instead of names. If the text changes, returns true and registers
    // the attribute in the drawing's data, so that the object is marked as modified later.
    static bool upgradeFieldCodes(int version, OxDbDatabase* drawing, OxDbObjectId object, std::uint32_t attributeId,
                                  CString& text, bool numbers, bool isMText);

private:
    enum class Validity { Undecided = -1, Invalid, Valid };

    void readName(const CString& decoded, const Context& context);
    bool readFormatCodes(std::u16string_view codes, const Names* names, bool& repaired);
    void completeFormat(const Context& context);

    CString text_, name_;
    int start_ = 0, end_ = 0;
    std::uint32_t flags_ = 0, id_ = 0;
    KivULongList formatCodes_;
    Validity validity_ = Validity::Undecided;
    bool needsRewrite_ = false, isPropertySet_ = false;
};

using VyrePropertyFieldVector = std::vector<VyrePropertyField>;

// Returns the ids of attributes that have been renamed, by the old names that may occur in codes.
const VyrePropertyFieldLocalRLMap& getLocalRLMap();
