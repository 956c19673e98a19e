/*
 * Creates, updates and queries the definitions of property sets in a drawing. A `Spec` describes a
 * definition in memory: `ensureDefinition` creates it if the name is new, and `updateDefinition`
 * writes it to an existing one, both through `apply`. The free functions for creating and updating
 * build a `Spec` from plain lists with `specOf` and pass it on. `add`, `idOf` and
 * `kivPropertySetIds` return a nonzero status on failure, so a condition that is true for them
 * means an error.
 */
#include "Utils/DiagnosticLog.h"
#include "database/OxDbDatabase.h"
#include "framework/KivPropertySets.h"
#include "palette/ComObject.h"
#include "properties/DefinitionDictionary.h"
#include "properties/VyrePropertySetDefSpec.h"

using Spec = VyrePropertySetDefSpec;

// A null class adds nothing, so callers needn't check for it.
void Spec::addAppliesTo(const OxRxClass* objectClass) {
    if (objectClass) addAppliesTo(CString(objectClass->name()));
}
void Spec::addProperty(const CString& name, std::int32_t dataType, Getter getter, Flags flags) {
    properties.push_back({name, dataType, std::move(getter), flags});
}

// This only writes to the log. The callers go on with the empty name.
static void reportEmptyName(const CString& name, const char16_t* message) {
    constexpr std::uint32_t error = 3;
    if (name.IsEmpty()) writeLogMessage(message, error);
}

// --- creating and updating definitions ---

static OwnedVariant defaultOf(std::int32_t dataType) {
    OwnedVariant owned;
    VARIANT& value = *owned.out();
    switch (dataType) {
        case Spec::Integer:
            value.vt = VT_I4;
            break;
        case Spec::Real:
            value.vt = VT_R8;
            break;
        case Spec::Text:
            putText(value, {});
            break;
        case Spec::TrueFalse:
            value.vt = VT_BOOL;
            value.boolVal = VARIANT_TRUE;
            break;
        // A property of another type is still created, but its default value gets no type here.
        default:
            break;
    }
    return owned;
}

static void apply(const Spec& spec, KivPropertySetDefinition& definition) {
    definition.setAppliesToObjects(spec.firstFlag);
    definition.setLocked(spec.secondFlag);
    definition.setAppliesTo(spec.appliesTo, false);
    // Positions count from 1 in the order of `spec.properties`. The loop only adds: no step here
    // removes properties that the spec doesn't name.
    for (std::int32_t position = 1; const Spec::Property& property : spec.properties) {
        auto made = std::make_unique<KivPropertyDefinition>();
        made->isVisible = property.flags.second;
        made->isLocked = property.flags.third;
        made->isAutomatic = property.flags.first;
        made->name = made->description = property.name;
        made->dataType = property.dataType;
        made->defaultValue = defaultOf(property.dataType);
        made->position = position++;
        definition.add(std::move(made));
    }
}

// An existing definition is returned as it is, even if it differs from the spec. `definition`
// stays null if the dictionary can't be used or the new record can't be added.
void Spec::ensureDefinition(OxDbObjectId& definition, OxDbDatabase* drawing) const {
    definition.setNull();
    reportEmptyName(name, u"ensureDefinition: property set name is empty!");
    KivDict definitions = propertySetDefinitionsOf(drawing);
    if (!definitions.isUsable()) return;
    if (definitions.has(name)) {
        definitions.idOf(name, definition);
        return;
    }
    NewObject record(std::unique_ptr<KivDbDictRecord>(definitions.newRecord()));
    // The id is read only once the record is in the dictionary. A failed `add` leaves before
    // `keep` and returns a null id.
    if (definitions.add(name, record.get())) return;
    if (auto* const made = dynamic_cast<KivPropertySetDefinition*>(record.get())) apply(*this, *made);
    definition = record->objectId();
    record.keep();
}

void Spec::updateDefinition(OxDbObjectId& definition, OxDbDatabase* drawing) const {
    definition.setNull();
    reportEmptyName(name, u"updateDefinition: property set name is empty!");
    const KivDict definitions = propertySetDefinitionsOf(drawing);
    // A missing definition isn't created here, and its id stays null.
    if (!definitions.isUsable() || !definitions.has(name) || definitions.idOf(name, definition)) return;
    // The id is already set at this point. If the definition can't be opened for writing, the
    // caller still gets the id, but the definition is unchanged.
    if (const SmartObject<KivPropertySetDefinition> found(definition, OxDb::kForWrite); found) apply(*this, *found);
}

// --- shortcuts ---

template <class Property>
static Spec specOf(const CString& name, const std::vector<Property>& properties, const std::vector<CString>& classNames,
                   int trailingCount, bool secondFlag, auto&& flagsOf) {
    Spec spec{.name = name, .firstFlag = true, .secondFlag = secondFlag};
    for (const CString& className : classNames) spec.addAppliesTo(className);
    // The flag `first` is set for the properties before this index. If `trailingCount` is negative or too large, the
    // subtraction wraps around, and the flag is set for all properties.
    const std::size_t end = properties.size() - static_cast<std::size_t>(trailingCount);
    // With 5 properties and a `trailingCount` of 2, `end` is 3. Properties 0, 1 and 2 get the
    // flag, which `apply` stores as `isAutomatic`, and 3 and 4 don't. A count of 7 wraps to a huge
    // `end`, so all five get it.
    for (std::size_t i = 0; const Property& property : properties) {
        Spec::Flags flags = flagsOf(property);
        flags.first = i++ < end;
        // Specs made here have no getter, and `apply` doesn't need one.
        spec.addProperty(property.name, property.dataType, {}, flags);
    }
    return spec;
}

static Spec specOf(const CString& name, const std::vector<VyrePropertyWithFlag>& properties,
                   const std::vector<CString>& classNames, int trailingCount, bool flag) {
    // `flag` acts twice: as `secondFlag` it locks the definition, and as `third` it locks each
    // property. Visibility comes from the property's own flag.
    return specOf(name, properties, classNames, trailingCount, flag, [&](const VyrePropertyWithFlag& property) {
        return Spec::Flags{.second = property.flag, .third = flag};
    });
}

void EnsurePropertySetDefinition(OxDbDatabase* drawing, OxDbObjectId& definition, const CString& name,
                                 const std::vector<VyrePropertyWithFlag>& properties,
                                 const std::vector<CString>& classNames, int trailingCount, bool flag) {
    specOf(name, properties, classNames, trailingCount, flag).ensureDefinition(definition, drawing);
}
void EnsurePropertySetDefinition(OxDbDatabase* drawing, OxDbObjectId& definition, const CString& name,
                                 const std::vector<VyrePlainProperty>& properties,
                                 const std::vector<CString>& classNames, int trailingCount, bool flag1, bool flag2) {
    // `flag1` sets the visibility of all properties alike, and `flag2` locks both the definition
    // and its properties.
    specOf(name, properties, classNames, trailingCount, flag2, [&](const VyrePlainProperty&) {
        return Spec::Flags{.second = flag1, .third = flag2};
    }).ensureDefinition(definition, drawing);
}
void UpdatePropertySetDefinition(OxDbDatabase* drawing, OxDbObjectId& definition, const CString& name,
                                 const std::vector<VyrePropertyWithFlag>& properties,
                                 const std::vector<CString>& classNames, int trailingCount, bool flag) {
    specOf(name, properties, classNames, trailingCount, flag).updateDefinition(definition, drawing);
}

// --- queries ---

bool PropertySetDefExists(OxDbDatabase* drawing, const CString& displayName) {
    reportEmptyName(displayName, u"PropertySetDefExists displayName.IsEmpty");
    const KivDict definitions = propertySetDefinitionsOf(drawing);
    // The answer is also false if the dictionary can't be used, so false doesn't prove that the
    // name is free.
    return definitions.isUsable() && definitions.has(displayName);
}

std::vector<CString> GetPropertyNames(OxDbObjectId object, const CString& setName) {
    std::vector<CString> names;
    std::vector<OxDbObjectId> sets;
    const SmartObject<OxDbObject> opened(object);
    if (!opened || kivPropertySetIds(*opened, sets)) return names;
    for (const OxDbObjectId id : sets) {
        const SmartObject<KivPropertySet> set(id);
        // If the set can't be opened, the null id leaves `definition` empty too, and the next line
        // skips it.
        const SmartObject<KivPropertySetDefinition> definition(set ? set->definitionId() : OxDbObjectId());
        // `CompareNoCase` returns 0 for equal names, so "ROADS" matches "Roads". Only the first
        // matching set supplies names.
        if (!definition || definition->name().CompareNoCase(setName)) continue;
        for (int i = 0; i < definition->count(); ++i) names.push_back(definition->at(i)->name);
        break;
    }
    return names;
}

// Case doesn't matter: "roads:width" finds "Roads:Width". Without a match, `dataType` keeps its
// old value.
bool getPropertyType(OxDbDatabase* drawing, const CString& path, std::int32_t& dataType) {
    return forEachPropertyPath(drawing, [&](const CString& found, const KivPropertyDefinition& property) {
        if (found.CompareNoCase(path)) return false;
        dataType = property.dataType;
        return true;
    });
}
