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
// What names stand for in the texts that are written and read with one map. Two ids of the same name W are written as W
// and W_1.
using VyrePropertyFieldLocalRLMap = std::map<CString, std::uint32_t, VyreCaseInsensitiveStringCompare>;

// A code in a text that stands for the value of an attribute, and how that is shown:
//
//     <[33558785]>              the attribute of that id, as the drawing's settings say
//     <[33558785(2098|2387)]>   in this unit and precision: codes of VyreFormatInfo
//     <[PS:3]>                  a property of a property set, by its path's number in the drawing
//
// Texts are kept with numbers; only ids that differ from process to process are written by name. Editors show names
// instead: `<[Length(Um|P2)]>`.
//
// A code that can't be read is invalid. Some can be repaired, such as one with a name where a number is due; these and
// codes without a unit, which get the one of the settings, ask to be written anew.
class VyrePropertyField {
public:
    enum DisplayMode : std::uint32_t { kLocalNames, kGlobalNames, kHexadecimal, kDecimal };
    enum Flag : std::uint32_t {
        kNoFlags = 0,
        kDisplayModes = 0xF,  // counts only with kOwnDisplayMode
        kNumbers = 0x10,      // the form that is kept, and the one without kNames
        kNames = 0x20,        // as the display mode says
        kMText = 0x40,        // "\P" stands for a line feed, "\U+00B0" for a character
        kUnverified = 0x80,   // ids count without being known
        kOwnDisplayMode = 0x100
    };
    using Names = VyrePropertyFieldLocalRLMap;

    // What a code is read for. The working drawing counts when there is none, and the drawing's own settings when no
    // object has others.
    struct Context {
        OxDbDatabase* drawing = nullptr;
        OxDbObjectId settings = {};
        const Names* names = nullptr;
        // Whether codes without a unit get the one of the settings.
        bool completeFormats = true;

        // Where a code without a unit finds it.
        OxDbObjectId formatSettings() const;
    };

    virtual ~VyrePropertyField() = default;
    // `start` and `end`: where the code is in its text. False for an invalid one.
    virtual bool parse(const CString& code, int start, int end, std::uint32_t flags, const Names* names);
    // First frees the code from what an editor of multiline text put into it; that changes the text around it.
    virtual bool parseMText(CString& text, CString& code, int& start, int& end, const Names* names);
    // With its own flags, but for those in `mask`: they are taken from `flags`.
    virtual CString makeFieldCode(std::uint32_t mask, std::uint32_t flags, Names* names) const;

    bool parse(const CString& code, int start, int end, std::uint32_t flags, const Context& context);

    const CString& text() const { return text_; }
    int start() const { return start_; }
    int end() const { return end_; }
    // An attribute, or the number of a property's path.
    std::uint32_t id() const { return id_; }
    const KivULongList& formatCodes() const { return formatCodes_; }
    const CString& name() const { return name_; }
    bool isPropertySet() const { return isPropertySet_; }
    bool needsRewrite() const { return needsRewrite_; }
    bool isValid() const;

    static CString makeFieldCode(std::uint32_t id, const KivULongList& formatCodes, std::uint32_t flags,
                                 Names* names = nullptr, bool isPropertySet = false);
    // For older versions, which knew a single format.
    CString makeLegacyFieldCode(std::uint32_t mask, std::uint32_t flags, Names* names) const;
    // The same code for another path. False unless it is one of a property set, read as numbers.
    bool setPropertySetIndex(std::uint32_t index, CString& code) const;

    static CString getAttrNameText(std::uint32_t id, std::uint32_t displayMode);
    static CString decodeFieldText(const CString& text);

    // The user's own, unless the flags say otherwise; read once.
    static std::uint32_t getDisplayMode(std::uint32_t flags = 0);
    static bool getUseUSequenceEscapes();
    static bool getDisplayIncorrectFormatWarning();

    // Brings the codes of a text that was read from an older drawing up to date. `object` has the attribute; it is
    // noted in the drawing's data when the text changed. `numbers`: whether that version kept numbers, not names.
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

// Names of attributes in old codes that are called otherwise today.
const VyrePropertyFieldLocalRLMap& getLocalRLMap();
