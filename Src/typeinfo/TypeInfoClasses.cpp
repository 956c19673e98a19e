/*
 * Connects kinds of attribute values and type info objects with their runtime classes. One part
 * keeps a map from value kind to class name, which starts with five kinds and can be extended.
 * Another part turns a type info into a numeric category by its class name. The rest searches the
 * class dictionary for derived classes and finds a name to display for a class.
 */
#include "typeinfo/TypeInfoClasses.h"

#include "framework/KivClassRecord.h"
#include "runtime/OxRxDictionary.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// The map is created on first use, so code that runs during static initialization in another
// source file can already register names.
static std::map<std::uint32_t, CString>& classNames() {
    static std::map<std::uint32_t, CString> names = {
        {VyreAttribute::kINT, u"VyreAttributeTypeInfoInt"},
        {VyreAttribute::kDOUBLE, u"VyreAttributeTypeInfoDouble"},
        {VyreAttribute::kBOOL, u"VyreAttributeTypeInfoBool"},
        {VyreAttribute::kSTRING, u"VyreAttributeTypeInfoString"},
        {VyreAttribute::kENUM, u"VyreAttributeTypeInfoUserDefinedEnum"},
    };
    return names;
}

const std::map<std::uint32_t, CString>& getTypeInfoClassNames() {
    return classNames();
}
void registerTypeInfoClassName(std::uint32_t kind, const CString& className) {
    // emplace keeps an existing entry, so the first name registered for a kind stays and the
    // initial five can't be replaced.
    classNames().emplace(kind, className);
}
CString getTypeInfoClassName(std::uint32_t kind) {
    const auto found = classNames().find(kind);
    return found == classNames().end() ? CString() : found->second;
}

std::uint32_t getTypeInfoCategory(const VyreAttributeTypeInfo* info) {
    // This table only contains the codes of classes. Other codes stand for single attributes, and this function never
    // returns them.
    static constexpr struct {
        std::uint32_t code;
        std::u16string_view name;  // the class name without "VyreAttributeTypeInfo"
    } codes[] = {
        {1, u"Double"},     {7, u"Station"},    {8, u"GradeSlope"}, {10, u"Direction"}, {12, u"Latitude"},
        {13, u"Longitude"}, {14, u"Angle"},     {16, u"Distance"},  {17, u"Dimension"}, {18, u"Coordinate"},
        {19, u"Area"},      {20, u"Elevation"}, {23, u"Volume"},    {24, u"Percent"},   {25, u"Azimuth"},
        {30, u"Int"},       {39, u"Bool"},      {51, u"String"},
    };
    if (!info) return 0;
    std::u16string_view name = info->isA()->name();
    // The prefix is removed by length alone, and std::min is needed because removing more
    // characters than the name has is undefined. "VyreAttributeTypeInfoArea" becomes "Area", which
    // gives 19.
    name.remove_prefix(std::min(name.size(), std::u16string_view(u"VyreAttributeTypeInfo").size()));
    const auto* const found = std::ranges::find(codes, name, [](const auto& row) { return row.name; });
    // The rest of the name must match a row completely, so a class with a longer name gets 0, the
    // same result as a null pointer.
    return found == std::end(codes) ? 0 : found->code;
}

// Adds to `classes` without clearing it. Dictionary entries that aren't classes fail the cast and
// are skipped.
void getDerivedClasses(const OxRxClass* base, std::vector<OxRxClass*>& classes) {
    if (!base) return;
    for (const auto& [name, entry] : oxrxClassDictionary()->newIterator())
        if (auto* const oxClass = dynamic_cast<OxRxClass*>(entry); oxClass && oxClass->isDerivedFrom(base))
            classes.push_back(oxClass);
}

bool getClassDisplayName(const OxRxClass* oxClass, CString& name) {
    if (!kivClassDisplayName(oxClass, name)) return false;
    // A class can have an empty display name. The class name is used instead, so that there is
    // something to show.
    if (name.IsEmpty()) name = oxClass->name();
    return true;
}
