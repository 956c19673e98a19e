/*
 * Shows references to objects of a drawing as names, and finds some objects by their names. The
 * general type accepts ids and cross references and writes the display name, or a configurable
 * text for a null reference. The more specific types replace that lookup: they take the name from
 * a symbol table, from a dictionary of the drawing, or from the plot settings. The list type at
 * the end holds no rules for its elements; it passes each element on to that element's own type
 * information and joins the resulting texts.
 */
#include "typeinfo/ObjectIdTypeInfos.h"

#include "atoms/VyreAtom.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbLayout.h"
#include "database/OxDbSymbolTable.h"
#include "framework/KivDict.h"
#include "framework/KivLookups.h"
#include "framework/KivObjectLists.h"
#include "framework/KivReferences.h"
#include "host/OxDbHostApplicationServices.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "typeinfo/DrawingEnumMaps.h"
#include "typeinfo/Refusal.h"

// --- any object ---

VyreAttributeTypeInfoObjectId::VyreAttributeTypeInfoObjectId(VyreHostCallbackIndex dialog) {
    setUp({.editor = kDialogEditor, .settingsGroup = kGeneralSettings, .callback = dialog});
}

bool VyreAttributeTypeInfoObjectId::validateValue(const VyreAttribute& value, OxDbObjectId, CString* message,
                                                  char16_t) const {
    // "The value is no reference to an object."
    return value.isObjectId() || value.isCrossReference() || refuse(message, 19536);
}

CString VyreAttributeTypeInfoObjectId::nullIdText() const {
    // "<none>", "<default>", "<not set>", "<by layer>"
    static constexpr std::uint32_t textIds[] = {21088, 21087, 21089, 21086};
    return nullIdTextCode_ >= 1 && nullIdTextCode_ <= std::size(textIds) ? vyreText(textIds[nullIdTextCode_ - 1])
                                                                         : CString();
}

CString VyreAttributeTypeInfoObjectId::formatValueForObject(const VyreAttribute& value, OxDbObjectId) const {
    // Stays null if the value holds neither an id nor a cross reference, so such a value gets the
    // same text as a null reference.
    OxDbObjectId id;
    if (value.isObjectId()) id = value.value<OxDbObjectId>();
    if (value.isCrossReference()) id = value.value<KivCrossReference>().objectId();
    if (id.isNull()) return nullIdText();
    // Null must be tested before this line, because a null reference has its own text, while an
    // invalid id or an erased object gives an empty one.
    if (!id.isValid() || id.isErased()) return {};

    CString text;
    const SmartObject<OxDbObject> object(id);
    // Without a display name, the id itself is shown as a decimal number.
    if (!vyreGetDisplayName(object.get(), text)) text.Format(u"%Iu", id.value());
    return text;
}

// --- records of the drawing's tables ---

CString VyreAttributeTypeInfoObjectId::nameOfRecord(OxDbObjectId id) {
    return kivObjectName(id);
}

// Returns the name of the table record to which the attribute refers. Returns an empty string if the attribute doesn't
// contain an object id.
static CString recordName(const VyreAttribute& value) {
    return value.isObjectId() ? kivObjectName(value.value<OxDbObjectId>()) : CString();
}

// The id stays null if the table can't be opened.
static OxDbObjectId findRecord(OxDbObjectId table, const CString& name) {
    OxDbObjectId id;
    if (const SmartObject<OxDbSymbolTable> records(table); records) records->getAt(name, id);
    return id;
}

VyreAttributeTypeInfoTextStyleId::VyreAttributeTypeInfoTextStyleId() : VyreAttributeTypeInfoObjectId(kChooseTextStyle) {
    setEnumMap(std::make_unique<VyreEnumMapTextStyle>());
}
CString VyreAttributeTypeInfoTextStyleId::formatValueForObject(const VyreAttribute& value, OxDbObjectId) const {
    return recordName(value);
}

CString VyreAttributeTypeInfoLayerId::formatValueForObject(const VyreAttribute& value, OxDbObjectId) const {
    // Only an id that is really null gets the text for null references. A value that contains no
    // id goes on to recordName, which returns an empty string for it.
    const bool isNull = value.isObjectId() && value.value<OxDbObjectId>().isNull();
    return isNull ? nullIdText() : recordName(value);
}
OxDbObjectId VyreAttributeTypeInfoLayerId::getObjectIdFromName(const CString& name, OxDbDatabase* drawing) const {
    return drawing ? findRecord(drawing->layerTableId(), name) : OxDbObjectId();
}

CString VyreAttributeTypeInfoLineTypeId::formatValueForObject(const VyreAttribute& value, OxDbObjectId) const {
    return recordName(value);
}
OxDbObjectId VyreAttributeTypeInfoLineTypeId::getObjectIdFromName(const CString& name, OxDbDatabase* drawing) const {
    // Without a drawing, line types are looked up in the working drawing. The lookup of layers
    // returns a null id in that case.
    if (!drawing) drawing = oxdbHostApplicationServices()->workingDatabase();
    return drawing ? findRecord(drawing->linetypeTableId(), name) : OxDbObjectId();
}

// --- entries in the drawing's dictionaries ---

// Shown if the drawing lacks a dictionary or an object that every drawing should have.
static constexpr char16_t errorText[] = u"ERROR";

// Returns the object's name in a dictionary of its drawing, or an empty string if the object isn't in the dictionary.
// If the object belongs to no drawing, uses the dictionary of the working drawing.
static CString entryName(OxDbObjectId (OxDbDatabase::*dictionary)() const, const VyreAttribute& value) {
    const auto id = value.value<OxDbObjectId>();
    const OxDbDatabase* drawing = id.database();
    if (!drawing) drawing = oxdbHostApplicationServices()->workingDatabase();
    // The pointer to a member function lets plot styles and materials share this code. If there is
    // no drawing at all, the id is null, no dictionary opens and errorText is returned.
    const SmartObject<OxDbDictionary> entries(drawing ? (drawing->*dictionary)() : OxDbObjectId());
    if (!entries) return errorText;
    CString name;
    entries->nameAt(id, name);
    return name;
}

CString VyreAttributeTypeInfoPlotStyleId::formatValueForObject(const VyreAttribute& value, OxDbObjectId) const {
    return entryName(&OxDbDatabase::plotStyleNameDictionaryId, value);
}

CString VyreAttributeTypeInfoMaterialStyleId::formatValueForObject(const VyreAttribute& value, OxDbObjectId) const {
    const CString name = entryName(&OxDbDatabase::materialDictionaryId, value);
    if (name.IsEmpty()) return vyreText(20750);  // "<unknown material>"
    const auto id = value.value<OxDbObjectId>();
    const OxDbDatabase* const drawing = id.database();
    // These two materials are shown with fixed texts instead of the names of their entries. The
    // comparison needs the drawing that owns the id; an id without one keeps the name found
    // through the working drawing.
    if (drawing && id == drawing->byBlockMaterial()) return kivByBlockText;
    if (drawing && id == drawing->byLayerMaterial()) return kivByLayerText;
    return name;
}

CString VyreAttributeTypeInfoDisplayRepresentationId::formatValueForObject(const VyreAttribute& value,
                                                                           OxDbObjectId) const {
    const SmartObject<KivDbDictRecord> representation(value.value<OxDbObjectId>());
    // The error text appears if the id can't be opened as a dictionary record of this class.
    return representation ? representation->name() : CString(errorText);
}

// Goes through the layout dictionary and returns the first layout that says it is the model
// layout. Returns a null id if there is no drawing, no dictionary or no such layout. Entries that
// can't be opened as layouts are passed over.
static OxDbObjectId findModelLayout(const OxDbDatabase* drawing) {
    const SmartObject<OxDbDictionary> layouts(drawing ? drawing->layoutDictionaryId() : OxDbObjectId());
    if (layouts)
        for (const auto& entry : layouts->entries())
            if (const SmartObject<OxDbLayout> layout(entry.id); layout && layout->modelType()) return entry.id;
    return {};
}

CString VyreAttributeTypeInfoPageLayOutId::formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const {
    if (!value.isObjectId()) return {};
    auto id = value.value<OxDbObjectId>();
    // If the id doesn't lead to plot settings, the model layout of the object's drawing takes its
    // place. The opening below can still fail if that drawing has no model layout, and the text is
    // then empty.
    if (!SmartObject<OxDbPlotSettings>(id)) id = findModelLayout(object.database());
    const SmartObject<OxDbPlotSettings> layout(id);
    if (!layout) return {};
    // The text is the name followed by the kind of space. A paper layout named "A1" gives "A1
    // (paper)", and a model layout without a name gives "Default (model)".
    const CString name = layout->getPlotSettingsName();
    // "Default", " (model)", " (paper)"
    return (name.IsEmpty() ? vyreText(20491) : name) + vyreText(layout->modelType() ? 20752 : 20736);
}

// --- styles of the product ---

OxDbObjectId VyreAttributeTypeInfoEntityStyleId::getObjectIdFromName(const CString& name, OxDbDatabase* drawing) const {
    VyreAtom key;
    // If the lookup finds no atom for the name, no style is searched for and the id is null.
    return VyreAtom::lookup(name, key) ? findStyleNode(drawing, key) : OxDbObjectId();
}

namespace {

using Attributes = std::vector<VyreAttribute>;

// Returns the elements of a list of attributes, or an empty vector if the value isn't such a list.
const Attributes& elementsOf(const VyreAttribute& value) {
    // Static because the function returns a reference; a local vector would be gone before the
    // caller could read it. A real list isn't copied either: the result refers to the vector to
    // which the attribute points.
    static const Attributes none;
    return value.kind() == VyreAttribute::kATTRIBUTEVECTOR ? *value.value<Attributes*>() : none;
}

// Joins the texts of the elements with commas. `format` gets an empty string as a buffer and
// returns the text to append. Elements "A", "B" and "C" give "A, B, C", or "A, ..." when
// abbreviated. A single element stays "A" in both cases, because the dots are added only when
// another element follows.
template <class Format>
CString joinElements(const VyreAttribute& value, bool abbreviate, Format format) {
    CString texts;
    for (const VyreAttribute& element : elementsOf(value)) {
        CString text;
        if (!texts.IsEmpty() && abbreviate) return texts + u", ...";
        if (!texts.IsEmpty()) texts += u", ";
        texts += format(element, text);
    }
    return texts;
}

}  // namespace

bool VyreAttributeTypeInfoEntityStyleIdVector::validateValue(const VyreAttribute& value, OxDbObjectId object,
                                                             CString* message, char16_t typed) const {
    const Attributes& elements = elementsOf(value);
    // An empty list is refused, and so is a value that isn't a list, because elementsOf returns an
    // empty vector for it. Checking stops at the first element that is refused or whose id has no
    // type information, so a message comes from that element's type at most.
    return !elements.empty() && std::ranges::all_of(elements, [&](const VyreAttribute& element) {
        const auto* const info = VyreAttribute::getTypeInfo(element.id(), object.database());
        return info && info->validateValue(element, object, message, typed);
    });
}

CString VyreAttributeTypeInfoEntityStyleIdVector::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                                              OxDbDatabase* drawing, bool abbreviate) const {
    return joinElements(value, abbreviate, [&](const VyreAttribute& element, CString& text) {
        return element.formatValue(text, &format, drawing);
    });
}

CString VyreAttributeTypeInfoEntityStyleIdVector::formatValueForObject(const VyreAttribute& value, OxDbObjectId object,
                                                                       bool abbreviate) const {
    // Each element is given the object here, whereas formatValue hands the same format to each of
    // them.
    return joinElements(value, abbreviate,
                        [&](const VyreAttribute& element, CString& text) { return element.formatValue(text, object); });
}
