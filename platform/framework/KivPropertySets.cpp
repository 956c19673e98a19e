/*
 * Keeps user-defined properties in definitions, and their values in sets that are attached to
 * objects. A value finds its property by id, whereas names, ignoring case, connect the properties
 * of two definitions that are merged. Attaching a set finds or makes a dictionary in the object's
 * extension dictionary, then fills a new set with the default values of its definition. After a
 * deep clone, a listener first merges replaced definitions and then adapts the copied sets to the
 * result. Reading must follow the order of writing exactly, because the filed data has no field
 * names.
 */
#include "framework/KivPropertySets.h"

#include <algorithm>

#include "database/CloneOperation.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbIdMapping.h"
#include "filers/FieldFiler.h"
#include "runtime/HostRuntime.h"
#include "runtime/OxRxEvent.h"

OXRX_DEFINE_MEMBERS(KivPropertySetDefinition)
OXRX_DEFINE_MEMBERS(KivPropertySet)

static const HostClasses classes{
    {u"KivPropertySetDefinition", u"KivDbDictRecord", oxrxCreate<KivPropertySetDefinition>, u"KIV_PROPERTY_SET_DEF"},
    {u"KivPropertySet", u"KivDbObject", oxrxCreate<KivPropertySet>, u"KIV_PROPERTY_SET"},
};

// --- filing of values: the type, followed by a string or by eight bytes ---

static bool isFiled(VARTYPE type) {
    // The content of these types is a string or fits into eight bytes. Arrays and objects hold
    // pointers, which mean nothing once they are filed, and a DECIMAL needs more than eight bytes.
    // Flags such as VT_ARRAY or VT_BYREF change the number, so types that have them don't match
    // either.
    constexpr VARTYPE plain[] = {VT_EMPTY, VT_NULL, VT_I2,  VT_I4,  VT_R4,  VT_R8, VT_CY,  VT_DATE, VT_BSTR, VT_ERROR,
                                 VT_BOOL,  VT_I1,   VT_UI1, VT_UI2, VT_UI4, VT_I8, VT_UI8, VT_INT,  VT_UINT};
    return std::ranges::count(plain, type);
}

// `ullVal` covers all eight bytes of the union, so numbers keep their exact bits. For example, the
// VT_R8 value 1.0 is filed as 0x3FF0000000000000.
static void write(OxDbDwgFiler* filer, const VARIANT& value) {
    filer->writeUInt16(value.vt);
    if (value.vt == VT_BSTR)
        filer->writeText(CString(viewOfBstr(value.bstrVal)));
    else
        filer->writeUInt64(value.ullVal);
}

// The type decides how the content is read, but is stored in the variant only at the end, and only
// if `isFiled` accepts it. An unknown type still consumes its eight bytes, so that the fields
// after it are read from the right place.
static void read(OxDbDwgFiler* filer, OwnedVariant& value) {
    VARIANT& to = *value.out();
    std::uint16_t type = VT_EMPTY;
    filer->readUInt16(type);
    if (type == VT_BSTR) {
        CString text;
        filer->readText(text);
        to.bstrVal = SysAllocStringLen(text.GetString(), static_cast<std::uint32_t>(text.GetLength()));
    } else {
        filer->readUInt64(to.ullVal);
    }
    if (isFiled(type)) to.vt = type;
}

// --- definitions ---

const KivPropertyDefinition* KivPropertySetDefinition::at(int index) const {
    return index < 0 || index >= count() ? nullptr : properties_[index].get();
}

// The predicate refers to `name` without copying it, so it must not outlive that string.
// `CompareNoCase` returns 0 for equal names.
static auto hasName(const CString& name) {
    return [&name](const auto& property) { return !property->name.CompareNoCase(name); };
}

const KivPropertyDefinition* KivPropertySetDefinition::find(const CString& name) const {
    const auto found = std::ranges::find_if(properties_, hasName(name));
    return found == properties_.end() ? nullptr : found->get();
}

Quarn::ErrorStatus KivPropertySetDefinition::add(std::unique_ptr<KivPropertyDefinition> property) {
    if (!property) return Quarn::eNullObjectPointer;
    assertWriteEnabled();
    const auto present = std::ranges::find_if(properties_, hasName(property->name));
    // If `lastId_` is 3, a property with a new name gets id 4. If "Width" with id 2 is present, a
    // new "WIDTH" gets id 2 and the same place in the list, so the values that objects have stored
    // for id 2 still belong to it. The former property is deleted then, and pointers to it from
    // `at` or `find` become invalid.
    property->id_ = present == properties_.end() ? ++lastId_ : (*present)->id_;
    if (present == properties_.end())
        properties_.push_back(std::move(property));
    else
        *present = std::move(property);
    return Quarn::eOk;
}

void KivPropertySetDefinition::takeOver(const KivPropertySetDefinition& replaced) {
    assertWriteEnabled();
    // The own properties are set aside and added again after the former ones. Example: the
    // replaced definition has Width (1) and Height (2), and this one has Height (1) and Depth (2).
    // The result is Width (1), this definition's Height with id 2, and Depth (3). `lastId_` must
    // be taken over before the calls of `add`, or new ids could collide with former ones.
    auto own = std::exchange(properties_, {});
    for (const auto& property : replaced.properties_)
        properties_.push_back(std::make_unique<KivPropertyDefinition>(*property));
    lastId_ = replaced.lastId_;
    for (auto& property : own) add(std::move(property));
}

Quarn::ErrorStatus KivPropertySetDefinition::setPosition(const KivPropertyDefinition& property, std::int32_t position) {
    // Compares addresses, not names, so the property must come from `at` or `find` of this
    // definition. A copy of it yields `eKeyNotFound`.
    const auto found = std::ranges::find_if(properties_, [&](const auto& p) { return p.get() == &property; });
    if (found == properties_.end()) return Quarn::eKeyNotFound;
    assertWriteEnabled();
    (*found)->position = position;
    return Quarn::eOk;
}

void KivPropertySetDefinition::setAppliesTo(const KivRmStringList& classNames, bool) {
    assertWriteEnabled();
    appliesTo_.clear();
    for (int i = 0; i < classNames.count(); ++i) appliesTo_.push_back(classNames.at(i));
}

// Files everything about a property except its default value.
template <class Fields>
static void fileProperty(Fields& record, KivPropertyDefinition& property, std::int32_t& id) {
    // Used for both writing and reading, which keeps the order of the fields the same. That is why
    // `property` isn't const. The id is passed separately because only the definition class may
    // access it.
    record.value(id);
    record.value(property.name);
    record.value(property.description);
    record.value(property.dataType);
    record.value(property.isVisible);
    record.value(property.isLocked);
    record.value(property.isAutomatic);
    record.value(property.position);
}

Quarn::ErrorStatus KivPropertySetDefinition::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const auto status = KivDbDictRecord::dwgOutFields(filer)) return status;
    filer->writeBool(appliesToObjects_);
    filer->writeBool(isLocked_);
    // Filed so that the numbering continues after loading, and ids in stored sets don't get a
    // second meaning.
    filer->writeInt32(lastId_);
    filer->writeUInt32(static_cast<std::uint32_t>(appliesTo_.size()));
    for (const CString& name : appliesTo_) filer->writeText(name);
    filer->writeUInt32(static_cast<std::uint32_t>(properties_.size()));
    FieldWriter record(filer);
    for (const auto& property : properties_) {
        fileProperty(record, *property, property->id_);
        write(filer, *property->defaultValue);
    }
    return filer->filerStatus();
}

Quarn::ErrorStatus KivPropertySetDefinition::dwgInFields(OxDbDwgFiler* filer) {
    if (const auto status = KivDbDictRecord::dwgInFields(filer)) return status;
    filer->readBool(appliesToObjects_);
    filer->readBool(isLocked_);
    filer->readInt32(lastId_);
    appliesTo_.clear();
    std::uint32_t count = 0;
    filer->readUInt32(count);
    // Ends at the first read that fails, so a count that exceeds the data doesn't add empty names.
    for (CString name; count && !filer->readText(name); --count) appliesTo_.push_back(name);
    properties_.clear();
    // May still hold the rest of the former count if reading the names failed.
    count = 0;
    filer->readUInt32(count);
    FieldReader record(filer);
    for (; count && !filer->filerStatus(); --count) {
        auto property = std::make_unique<KivPropertyDefinition>();
        fileProperty(record, *property, property->id_);
        read(filer, property->defaultValue);
        // A property that was read only in part is dropped.
        if (!filer->filerStatus()) properties_.push_back(std::move(property));
    }
    return filer->filerStatus();
}

// --- the values of an object ---

Quarn::ErrorStatus KivPropertyData::set(const VARIANT& value, const KivValueContext&) {
    // Checked before the set is told about a change, so a rejected value doesn't mark it as
    // modified.
    if (!isFiled(value.vt)) return Quarn::eInvalidInput;
    // The value isn't a database object itself. The set that owns it must be open for write, and
    // must be told before the change so that undo can restore the former value.
    set_.assertWriteEnabled();
    value_ = OwnedVariant(value);
    return Quarn::eOk;
}

Quarn::ErrorStatus KivPropertyData::get(VARIANT& value, const KivValueContext&) const {
    // `VariantCopy` clears its target first, so the caller must pass an initialized VARIANT. The
    // caller then owns the copy, including its string.
    return VariantCopy(&value, &*value_) == S_OK ? Quarn::eOk : Quarn::eOutOfMemory;
}

void KivPropertySet::setDefinitionId(OxDbObjectId definition) {
    // Values that are already present keep the property ids of the former definition until
    // `adaptValuesFrom` assigns them anew.
    assertWriteEnabled();
    definition_ = definition;
}

int KivPropertySet::indexOf(std::int32_t propertyId) const {
    const auto found = std::ranges::find(data_, propertyId, [](const auto& data) { return data->propertyId(); });
    return found == data_.end() ? -1 : static_cast<int>(found - data_.begin());
}

KivPropertyData* KivPropertySet::at(int index) const {
    return index < 0 || index >= count() ? nullptr : data_[index].get();
}

Quarn::ErrorStatus KivPropertySet::addMissingData() {
    // With three values and a definition of five properties, the loop adds the defaults for
    // indexes 3 and 4. If nothing is missing, it doesn't run, and the set isn't marked as
    // modified.
    const SmartObject<KivPropertySetDefinition> definition(definition_);
    if (!definition) return definition.status();
    // Properties are only ever added at the end, so the new ones are those after the existing values.
    for (int i = count(); i < definition->count(); ++i) {
        if (i == count()) assertWriteEnabled();
        const KivPropertyDefinition& property = *definition->at(i);
        data_.push_back(
            std::make_unique<KivPropertyData>(*this, property.id(), property.dataType, property.defaultValue));
    }
    return Quarn::eOk;
}

Quarn::ErrorStatus KivPropertySet::adaptValuesFrom(const KivPropertySetDefinition& former) {
    const SmartObject<KivPropertySetDefinition> definition(definition_);
    if (!definition) return definition.status();
    assertWriteEnabled();
    // Built separately because `own` points into `data_`. It follows the order of the present
    // definition, which `addMissingData` relies on.
    std::vector<std::unique_ptr<KivPropertyData>> data;
    for (int i = 0; i < definition->count(); ++i) {
        const KivPropertyDefinition& property = *definition->at(i);
        const KivPropertyDefinition* const namesake = former.find(property.name);
        // Example: the former definition has "width" with id 2, and the present one has "Width"
        // with id 5. The value stored for id 2 is copied and gets id 5. Without a namesake, or if
        // the set has no value for it (`indexOf` returns -1 and `at` then null), the default is
        // used. Values whose names the present definition lacks are lost.
        const KivPropertyData* const own = namesake ? at(indexOf(namesake->id())) : nullptr;
        data.push_back(std::make_unique<KivPropertyData>(*this, property.id(), own ? own->kind_ : property.dataType,
                                                         own ? own->value_ : property.defaultValue));
    }
    data_ = std::move(data);
    return Quarn::eOk;
}

Quarn::ErrorStatus KivPropertySet::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const auto status = KivDbObject::dwgOutFields(filer)) return status;
    filer->writeHardPointerId(definition_);
    filer->writeUInt32(static_cast<std::uint32_t>(data_.size()));
    for (const auto& data : data_) {
        filer->writeInt32(data->propertyId_);
        filer->writeInt32(data->kind_);
        write(filer, *data->value_);
    }
    return filer->filerStatus();
}

Quarn::ErrorStatus KivPropertySet::dwgInFields(OxDbDwgFiler* filer) {
    if (const auto status = KivDbObject::dwgInFields(filer)) return status;
    filer->readHardPointerId(definition_);
    // Undo also reads into a set that already has values. Pointers from `at` are invalid
    // afterwards.
    data_.clear();
    std::uint32_t count = 0;
    filer->readUInt32(count);
    for (; count && !filer->filerStatus(); --count) {
        std::int32_t propertyId = 0, kind = 0;
        filer->readInt32(propertyId);
        filer->readInt32(kind);
        OwnedVariant value;
        read(filer, value);
        if (!filer->filerStatus())
            data_.push_back(std::make_unique<KivPropertyData>(*this, propertyId, kind, std::move(value)));
    }
    return filer->filerStatus();
}

// --- copies ---

namespace {

// Compares position by position, so the same properties in another order count as different. If
// this returns true, copied values fit the other definition as they are.
bool haveSameIds(const KivPropertySetDefinition& a, const KivPropertySetDefinition& b) {
    if (a.count() != b.count()) return false;
    for (int i = 0; i < a.count(); ++i)
        if (a.at(i)->id() != b.at(i)->id() || a.at(i)->name.CompareNoCase(b.at(i)->name)) return false;
    return true;
}

// Adapts property sets and their definitions after a copy, so that no values are lost. There are two cases: a copied
// definition has replaced the definition of the drawing's own sets, or a set was copied into a drawing that already had
// a definition of that name.
class CopyListener final : public OxRxEventReactor {
public:
    // Definitions must come first, because `takeOver` can change the ids of their properties. If
    // Depth had id 1 in the source and gets id 3 in the merged definition, a copied set still
    // holds its value under id 1, and the second loop moves it to 3.
    void endDeepClone(OxDbIdMapping& map) override {
        for (std::size_t i = 0; i < map.size(); ++i)
            if (map[i].isCloned && map[i].source.isKindOf(KivPropertySetDefinition::desc()))
                keepReplacedProperties(map, map[i].target);
        for (std::size_t i = 0; i < map.size(); ++i)
            if (map[i].isCloned && map[i].source.isKindOf(KivPropertySet::desc())) adaptCopiedSet(map, map[i]);
    }

private:
    static void keepReplacedProperties(const OxDbIdMapping& map, OxDbObjectId definition) {
        const auto* const replaced =
            dynamic_cast<const KivPropertySetDefinition*>(map.operation()->replacedBy(definition));
        // If nothing was replaced, the null id is used, so `present` is empty and nothing is
        // changed.
        const SmartObject<KivPropertySetDefinition> present(replaced ? definition : OxDbObjectId(), OxDb::kForWrite);
        if (present) present->takeOver(*replaced);
    }

    static void adaptCopiedSet(const OxDbIdMapping& map, const OxDbIdPair& set) {
        const SmartObject<KivPropertySet> source(set.source);
        OxDbIdPair definition{source ? source->definitionId() : OxDbObjectId(), {}};
        // Fills in the target that belongs to the source's definition. Without one, there is
        // nothing to adapt to.
        if (!map.compute(definition)) return;
        const SmartObject<KivPropertySetDefinition> former(definition.source), present(definition.target);
        if (!former || !present || haveSameIds(*former, *present)) return;
        // Must run before `adaptValuesFrom`, which keeps only values whose names the present
        // definition has. If several sets of one definition are copied, the first adds the
        // properties and the others find them there.
        addPropertiesOf(*former, *present);
        if (const SmartObject<KivPropertySet> copied(set.target, OxDb::kForWrite); copied)
            copied->adaptValuesFrom(*former);
    }

    // Adds the properties that only the set's former definition has. Without them, the set would lose values.
    static void addPropertiesOf(const KivPropertySetDefinition& former, KivPropertySetDefinition& present) {
        for (int i = 0; i < former.count(); ++i) {
            if (present.find(former.at(i)->name)) continue;
            // The copy has the former id, but `add` replaces it with the next free one of the
            // present definition.
            auto added = std::make_unique<KivPropertyDefinition>(*former.at(i));
            added->compute = nullptr;  // belongs to the module that has set it for the former definition
            // Write access is requested only when a property is really missing.
            const accessOxDbObjectForWrite writing(&present);
            present.add(std::move(added));
        }
    }
};

}  // namespace

void kivAdaptCopiedPropertySets() {
    // Created on the first call and never deleted, so the pointer that the event source gets stays
    // valid.
    static CopyListener& listener = *new CopyListener;
    oxrxEvent()->addReactor(&listener);
}

// --- the property sets of an object ---

static constexpr const char16_t* setsName = u"KIV_PROPERTY_SETS";

// Returns the dictionary of the object's property sets, or the null id if it has none.
static OxDbObjectId setsOf(const OxDbObject& object) {
    // Stays null if there is no extension dictionary or no entry of that name.
    OxDbObjectId sets;
    if (const SmartObject<OxDbDictionary> extension(object.extensionDictionary()); extension)
        extension->getAt(setsName, sets);
    return sets;
}

Quarn::ErrorStatus kivPropertySetIds(const OxDbObject& object, std::vector<OxDbObjectId>& ids) {
    ids.clear();
    if (const SmartObject<OxDbDictionary> sets(setsOf(object)); sets)
        for (const auto& entry : sets->entries()) ids.push_back(entry.id);
    // An empty dictionary is reported like a missing one.
    return ids.empty() ? Quarn::eKeyNotFound : Quarn::eOk;
}

Quarn::ErrorStatus kivPropertySetOf(const OxDbObject& object, OxDbObjectId definition, OxDbObjectId& id) {
    id.setNull();
    std::vector<OxDbObjectId> ids;
    // The status can be ignored, because `ids` is empty if there are no sets.
    kivPropertySetIds(object, ids);
    for (const OxDbObjectId candidate : ids)
        if (const SmartObject<KivPropertySet> set(candidate); set && set->definitionId() == definition) {
            id = candidate;
            return Quarn::eOk;
        }
    return Quarn::eKeyNotFound;
}

// Finds the dictionary of the object's property sets, and creates it if it is missing.
static Quarn::ErrorStatus makeSets(OxDbObject& object, OxDbObjectId& sets) {
    sets = setsOf(object);
    if (!sets.isNull()) return Quarn::eOk;
    // `eAlreadyInDb` means that the object has an extension dictionary, which is then used.
    if (const auto status = object.createExtensionDictionary(); status && status != Quarn::eAlreadyInDb) return status;
    return findOrMakeEntry<OxDbDictionary>(object.extensionDictionary(), setsName, sets);
}

Quarn::ErrorStatus kivAttachPropertySet(OxDbObject& object, OxDbObjectId definition) {
    // Checked first, so that an unusable definition doesn't leave an empty dictionary on the
    // object.
    if (const SmartObject<KivPropertySetDefinition> known(definition); !known) return known.status();
    OxDbObjectId id;
    // Zero means found. An object thus gets no second set for the same definition.
    if (!kivPropertySetOf(object, definition, id)) {
        const SmartObject<KivPropertySet> present(id, OxDb::kForWrite);
        return present ? present->addMissingData() : present.status();
    }
    OxDbObjectId setsId;
    if (const auto status = makeSets(object, setsId)) return status;
    const SmartObject<OxDbDictionary> sets(setsId, OxDb::kForWrite);
    if (!sets) return sets.status();

    // The set gets an arbitrary number as its key. The definition's name or handle wouldn't do: definitions can be
    // renamed, and have other handles in other drawings.
    std::size_t number = sets->numEntries() + 1;
    CString key;
    // Counts up until `getAt` fails, which means that the key is free. With the keys 1 and 3, the
    // count is 2, so 3 is tried first, and 4 is taken.
    do key.Format(u"%d", static_cast<int>(number++));
    while (!sets->getAt(key, id));
    NewObject set(std::make_unique<KivPropertySet>());
    // Must precede `addMissingData`, which opens the definition through this id.
    set->setDefinitionId(definition);
    set->addMissingData();
    if (const auto status = sets->setAt(key, set.get(), id)) return status;
    return set.keep();
}
