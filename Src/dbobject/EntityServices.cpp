#include "Utils/KivULongList.h"
#include "Utils/ReferencedEntities.h"
#include "Utils/SystemVariables.h"
#include "attributes/VyreAttributeBucket.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbSymbolTable.h"
#include "datasources/VyreDbMappingClass.h"
#include "dbobject/VyreDbEntity.h"
#include "framework/KivPropertySets.h"
#include "host/OxDbHostApplicationServices.h"

// What entities copy from other objects: extended data, property sets, and values from data sources.

// Registers the applications to which the extended data in `groups` belong. A drawing accepts no extended data of other
// applications.
static bool registerApplications(OxDbDatabase& drawing, const resbuf* groups) {
    const SmartObject<OxDbSymbolTable> table(drawing.regAppTableId(), OxDb::kForWrite);
    if (!table) return false;
    for (const resbuf* group = groups; group; group = group->rbnext) {
        if (group->restype != 1001 || table->has(group->resval.rstring)) continue;
        OxDbObjectId id;
        addNewRecord<OxDbRegAppTableRecord>(*table, group->resval.rstring, id);
    }
    return true;
}

bool VyreImpEnt::copyDataFromSource(const OxDbObject& source) {
    const ResbufChain groups(source.xData());
    if (!groups) return true;
    OxDbDatabase* const drawing = databaseOrWorking();
    if (!dbObject() || !drawing || !registerApplications(*drawing, groups.get())) return false;
    const SmartObject<OxDbObject> target(dbObject(), OxDb::kForWrite);
    return target && !target->setXData(groups.get());
}

// --- property sets ---

// Replaces the contents of the entity's extension dictionary by copies of those of the source. If the system variable
// SYNCDREFPSETTOSOURCE is 0, the entity keeps its own property sets.
//
// If one of the source's objects refers to a layer, for example, its copy must use this drawing's own layer of that
// name (`kKeepPresent`). But the entity's former objects must be replaced although they have the same names as the
// copies. So the copies get their names only after all of them have been made. This also means that nothing is lost if
// copying fails.
bool VyreImpEnt::copyPropertySetsFrom(const OxDbObject& source) {
    const SmartObject<OxDbDictionary> from(source.extensionDictionary());
    if (!from) return source.extensionDictionary().isNull();
    if (!dbObject()) return false;
    const SmartObject<OxDbObject> target(dbObject(), OxDb::kForWrite);
    if (!target) return false;
    const auto created = target->createExtensionDictionary();
    if (created == Quarn::eNoDatabase) return true;
    const SmartObject<OxDbDictionary> present(target->extensionDictionary(), OxDb::kForWrite);
    if (!present) return false;

    constexpr char16_t propertySets[] = u"KIV_PROPERTY_SETS";
    std::int16_t fromSource = 1;
    getSysVarInt16(u"SYNCDREFPSETTOSOURCE", fromSource);
    OxDbObjectId own;
    present->getAt(propertySets, own);
    const auto isKept = [&](const CString& name) { return !fromSource && !own.isNull() && name == propertySets; };

    OxArray<OxDbObjectId> ids;
    for (const auto& entry : from->entries())
        if (!isKept(entry.name)) ids.append(entry.id);
    OxDbIdMapping map;
    if (ids.length()) {
        // Don't copy other entities to which the source's objects refer, such as the pole of a sign.
        const PresentBlocksUnchanged unchanged(*source.database());
        if (source.database() != target->database()) leaveOutModelAndPaperSpace(*source.database(), map);
        map.assign({source.objectId(), target->objectId(), false, true});
        map.assign({from->objectId(), present->objectId(), false, true});
        if (source.database()->wblockCloneObjects(ids, target->objectId(), map, OxDb::kKeepPresent)) return false;
    }
    for (const auto& entry : from->entries()) {
        OxDbIdPair pair{entry.id, {}};
        if (isKept(entry.name) || !map.compute(pair)) continue;
        const SmartObject<OxDbObject> copy(pair.target, OxDb::kForWrite);
        if (!copy || !present->setAt(entry.name, copy.get(), pair.target)) continue;
        // The former object can't be erased, because its module isn't loaded. So only remove its entry.
        if (present->remove(entry.name) || present->setAt(entry.name, copy.get(), pair.target)) return false;
    }
    for (const auto& entry : present->entries()) {
        OxDbObjectId there;
        if (isKept(entry.name) || !from->getAt(entry.name, there)) continue;
        if (const SmartObject<OxDbObject> former(entry.id, OxDb::kForWrite); former) former->erase();
    }
    return true;
}

// Calls `read` for the property "set:property" of the object. Returns false if the object has no such property.
static bool readProperty(const OxDbObject* object, const CString& name, auto&& read) {
    std::vector<OxDbObjectId> ids;
    if (object) kivPropertySetIds(*object, ids);
    for (const OxDbObjectId id : ids) {
        const SmartObject<KivPropertySet> set(id);
        const SmartObject<KivPropertySetDefinition> definition(set ? set->definitionId() : OxDbObjectId());
        const CString beginning = definition ? definition->name() + u":" : CString();
        if (!definition || name.Left(beginning.GetLength()).CompareNoCase(beginning) != 0) continue;
        const CString propertyName = name.Mid(beginning.GetLength());  // may contain colons too, as in "Scale 1:500"
        if (const KivPropertyDefinition* const property = definition->find(propertyName)) return read(*set, *property);
    }
    return false;
}

// If no value is stored, the property's definition computes it.
bool VyreImpEnt::getPropertySetValue(const CString& name, VyreAttribute& value) const {
    return readProperty(dbObject(), name, [&](const KivPropertySet& set, const KivPropertyDefinition& property) {
        OwnedVariant found;
        const KivPropertyData* const data = set.at(set.indexOf(property.id()));
        if ((!data || data->get(*found.out(), {nullptr, 0})) && property.computeValue(*dbObject(), *found.out()))
            return false;
        return VyreAttribute::fromVariant(*found, value);
    });
}

bool VyreDbEntity::getPropertySetValue(const CString& name, VyreAttribute& value) const {
    if (impForRead()->getPropertySetValue(name, value)) return true;
    // The definition may have got this property after the set was attached to the entity. Text then shows the default
    // value. `applyDataSourceMapping` doesn't use it, because it would replace what users have typed.
    return readProperty(this, name, [&](const KivPropertySet& set, const KivPropertyDefinition& property) {
        return set.indexOf(property.id()) < 0 && VyreAttribute::fromVariant(*property.defaultValue, value);
    });
}

// --- data sources ---

// Converts the value of `source` to the kind of value that the attribute `id` has. Returns the default value if this
// isn't possible.
static VyreAttribute convertedTo(std::uint32_t id, const VyreAttribute& source) {
    VyreAttribute target(id);
    const std::uint32_t kind = VyreAttribute::kindOf(id);
    if (source.kind() == VyreAttribute::kINT && kind == VyreAttribute::kATOM) {
        CString name;
        name.Format(u"%d", source.value<std::int32_t>());
        target.setValue<VyreAtom>(VyreAtom::findOrCreate(name, VyreAttribute::kATOM));
    } else if (source.kind() == VyreAttribute::kINT && VyreAttribute::isInt(id))
        target.setValue<std::int32_t>(source.value<std::int32_t>());
    else if (source.kind() == VyreAttribute::kDOUBLE && kind == VyreAttribute::kDOUBLE)
        target.setValue<double>(source.value<double>());
    else if (source.kind() == VyreAttribute::kINT && kind == VyreAttribute::kDOUBLE)
        target.setValue<double>(source.value<std::int32_t>());
    else if (source.kind() == VyreAttribute::kBOOL && kind == VyreAttribute::kBOOL)
        target.setValue<std::int32_t>(source.value<std::int32_t>() != 0);
    else if (source.isText() && (VyreAttribute::isText(id) || kind == VyreAttribute::kATOM)) {
        CString text;
        source.getString(text);
        if (kind == VyreAttribute::kATOM)
            target.setValue<VyreAtom>(VyreAtom::findOrCreate(text, VyreAttribute::kATOM));
        else
            target.setString(text);
    }
    return target;
}

Quarn::ErrorStatus VyreImpEnt::applyDataSourceMapping(OxDbObjectId mappingId) {
    const SmartObject<VyreDbMappingClass> mapping(mappingId);
    auto* const entity = dynamic_cast<VyreDbEntity*>(dbObject());
    if (!mapping || !entity) return Quarn::eInvalidInput;
    CString setName;
    std::vector<VyreDbMappingClass::Entry> entries;
    mapping->propertySetName(setName);
    mapping->entriesOf(entries, entity->isA());

    Quarn::ErrorStatus status = Quarn::eOk;
    for (const auto& [sourceField, targetProperty] : entries) {
        VyreAttribute source;
        if (sourceField.IsEmpty() || !getPropertySetValue(setName + u":" + sourceField, source)) continue;
        KivULongList ids;
        entity->getAttrIds(ids);
        for (const std::uint32_t id : ids)
            if (VyreAtom(id).name(false) == targetProperty)
                status = entity->setAttribute(convertedTo(id, source)) ? Quarn::eOk : Quarn::eInvalidInput;
    }
    return status;
}
