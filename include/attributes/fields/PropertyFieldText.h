#pragma once

#include <set>

#include "atoms/VyreAttributeTableKey.h"
#include "attributes/VyreAttributeBin.h"
#include "attributes/fields/VyrePropertyField.h"

class OxDbDwgFiler;
class VyreAttributeBucket;

// Functions for text that contains property-field codes. VyrePropertyField.h explains the codes and the flags.
//
//     CString label = u"Length: <[33558785(2098|2387)]>";
//     VyreAttributeBin::resolveFieldText(road, label, {});  // "Length: 12.50"
//
// Codes contain numbers that may mean something else in another drawing or session. When an attribute is filed or
// copied, these numbers are translated if the attribute is of kind kMTEXTWITHPROPERTIES or its id is in the list
// `VyreAttribute::getPropertyTextAttrList`.

// Returns the codes from left to right, including invalid ones. If "<[" occurs several times before "]>", the code
// begins with the last one.
VyrePropertyFieldVector parseFieldCodes(const CString& text, std::uint32_t flags,
                                        const VyrePropertyField::Context& context = {});

// Options of `VyreAttributeBin::resolveFieldText`, which replaces codes by values.
struct VyreFieldTextOptions {
    VyreAttributeTableKey key = vyreDefaultAttributeKey;
    bool isMText = false;
    // If true, a code without a value is replaced too: by the type info's placeholder for missing values or, if there
    // is no type info, by the attribute's name in angle brackets. If false, the code is left unchanged.
    bool replaceUnresolved = false;
    // Codes without a unit use the unit from these settings. By default, these are the settings of the bin's drawing.
    OxDbDatabase* drawing = nullptr;
    OxDbObjectId settings = {};
};

// Returns a new name from a template with codes. If the name is already taken, the codes are resolved again, because a
// counter returns another number each time. A counter may start again at its first number, so this ends as soon as a
// name occurs for the second time.
template <class IsTaken>
CString resolveNameTemplate(const IVyreAttributeBin& bin, const CString& nameTemplate, IsTaken&& isTaken) {
    for (std::set<CString> tried;;) {
        CString text = nameTemplate;
        VyreAttributeBin::resolveFieldText(bin, text, {});
        if (!tried.insert(text).second || !isTaken(text)) return text;
    }
}

// Returns the ids of all valid codes, beginning with the last code. Each id is listed once.
KivULongList collectFieldIds(const CString& text, std::uint32_t flags, const VyrePropertyFieldLocalRLMap* names);

// Return the text with its valid codes converted from numbers to names or back, as the flags kNumbers and kNames of
// `writeFlags` specify. Reading and writing use the same map of names. `convertToLegacyFieldCodes` writes codes that
// older versions can read.
//
// The names of user-defined attributes are only found in the map. So before you convert text that a user has typed, add
// the names of all attributes that the object offers:
//
//     VyrePropertyFieldLocalRLMap names;
//     KivULongList ids;
//     road->getAttrIds(ids, vyreDefaultAttributeKey, true);
//     for (const std::uint32_t id : ids) VyrePropertyField::makeFieldCode(id, {}, VyrePropertyField::kNames, &names);
//     text = convertFieldCodes(text, VyrePropertyField::kNames, VyrePropertyField::kNumbers, &names);
//
// Codes of property sets, such as `<[PS:Roads:Owner]>`, get the numbers that their paths have in the working drawing.
// If a path may have no number there yet, first call `findOrAddPropertySetPath` (PropertySetPaths.h).
CString convertFieldCodes(const CString& text, std::uint32_t parseFlags, std::uint32_t writeFlags,
                          VyrePropertyFieldLocalRLMap* names);
CString convertToLegacyFieldCodes(const CString& text, std::uint32_t parseFlags, std::uint32_t writeFlags,
                                  VyrePropertyFieldLocalRLMap* names);

// --- multiline text that a user has edited ---

// Returns the codes from left to right. Formatting within a code, such as a change of the font, is first moved out of
// the code.
VyrePropertyFieldVector parseMTextFieldCodes(CString& text, const VyrePropertyFieldLocalRLMap* names);
// Moves formatting out of a single code, which is at the positions `start` to `end` of `text`. Updates all four
// variables. If `verify` is true, returns whether the code is valid.
bool normalizeMTextFieldCode(CString& text, CString& code, int& start, int& end, bool verify = false,
                             const VyrePropertyFieldLocalRLMap* names = nullptr);

// --- reading drawings ---

// Updates the codes in all text of a bucket that has just been read for `object`. Does nothing unless it was read from
// a file.
void upgradeFieldCodes(VyreAttributeBucket& bucket, const OxDbDwgFiler* filer, int version, OxDbObjectId object);
