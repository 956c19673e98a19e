#pragma once

#include <set>

#include "atoms/VyreAttributeTableKey.h"
#include "attributes/VyreAttributeBin.h"
#include "attributes/fields/VyrePropertyField.h"

class OxDbDwgFiler;
class VyreAttributeBucket;

// Texts that hold property-field codes among other words: see VyrePropertyField.h for the codes and the flags.
//
//     CString label = u"Length: <[33558785(2098|2387)]>";
//     VyreAttributeBin::resolveFieldText(road, label, {});  // "Length: 12.50"
//
// Codes hold numbers that other drawings and sessions may use for something else. They are translated in attributes of
// the kind kMTEXTWITHPROPERTIES, and in those whose ids are in `VyreAttribute::getPropertyTextAttrList`.

// The codes from left to right, also invalid ones. Of several openings the last one before the end begins the code.
VyrePropertyFieldVector parseFieldCodes(const CString& text, std::uint32_t flags,
                                        const VyrePropertyField::Context& context = {});

// How VyreAttributeBin::resolveFieldText puts values in place of codes.
struct VyreFieldTextOptions {
    VyreAttributeTableKey key = vyreDefaultAttributeKey;
    bool isMText = false;
    // What can't be shown: a code in "<…>", or what the type info has for a missing value. Otherwise the code stays.
    bool replaceUnresolved = false;
    // Where codes without a unit get theirs: the bin's drawing and its settings, unless others are given.
    OxDbDatabase* drawing = nullptr;
    OxDbObjectId settings = {};
};

// A text for a new name. While it is taken its codes are resolved anew, as long as that gives another one: a counter
// goes on each time, and may come round again.
template <class IsTaken>
CString resolveNameTemplate(const IVyreAttributeBin& bin, const CString& nameTemplate, IsTaken&& isTaken) {
    for (std::set<CString> tried;;) {
        CString text = nameTemplate;
        VyreAttributeBin::resolveFieldText(bin, text, {});
        if (!tried.insert(text).second || !isTaken(text)) return text;
    }
}

// Each id once, the last of the text first.
KivULongList collectFieldIds(const CString& text, std::uint32_t flags, const VyrePropertyFieldLocalRLMap* names);

// The text with its valid codes written anew: between numbers and names, as the flags kNumbers and kNames of
// `writeFlags` say. The same map of names serves for reading and writing.
CString convertFieldCodes(const CString& text, std::uint32_t parseFlags, std::uint32_t writeFlags,
                          VyrePropertyFieldLocalRLMap* names);
CString convertToLegacyFieldCodes(const CString& text, std::uint32_t parseFlags, std::uint32_t writeFlags,
                                  VyrePropertyFieldLocalRLMap* names);

// --- multiline text, as its editor leaves it ---

// Changes of font and the like that stand inside of codes move out of them.
VyrePropertyFieldVector parseMTextFieldCodes(CString& text, const VyrePropertyFieldLocalRLMap* names);
// `code` stands in the text from `start` to `end`; all four are brought up to date. With `verify` it answers whether
// the code can be read.
bool normalizeMTextFieldCode(CString& text, CString& code, int& start, int& end, bool verify = false,
                             const VyrePropertyFieldLocalRLMap* names = nullptr);

// --- reading drawings ---

// For all texts of a bucket that was just read for that object. Only files need it.
void upgradeFieldCodes(VyreAttributeBucket& bucket, const OxDbDwgFiler* filer, int version, OxDbObjectId object);
