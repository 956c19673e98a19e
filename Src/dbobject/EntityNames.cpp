#include <optional>

#include "attributes/GeneralAttributes.h"
#include "attributes/fields/PropertyFieldText.h"
#include "dbobject/EntityNameIndex.h"
#include "dbobject/VyreDbEntity.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "settings/base/VyreBaseProtocols.h"

// Names of entities. If an entity has a parent in the settings tree, the parent decides whether a name is allowed.
// Otherwise, no two entities of the same class may have the same name in a drawing.

void VyreDbEntity::setName(VyreAtom name) {
    impForWrite()->setName(name);
}

void VyreDbEntity::setDescription(const CString& description) {
    impForWrite()->setDescription(description);
}

static OxDbObjectId findNamed(const OxRxClass* oxClass, const CString& name, OxDbDatabase* drawing,
                              OxDbObjectId except) {
    // Faces can't be found by name: a drawing may contain very many of them, and their names needn't be unique.
    if (!oxClass || CString(oxClass->name()) == u"VyreDbFace") return {};
    auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    return data ? data->parts.get<EntityNameIndex>().find(oxClass, name, except) : OxDbObjectId();
}

OxDbObjectId VyreDbEntity::findEntityByName(const OxRxClass* oxClass, const CString& name, OxDbDatabase* drawing) {
    return findNamed(oxClass, name, drawing, {});
}

// Returns whether no other entity of the same class has this name.
static bool isUnique(const CString& name, const VyreDbEntity& entity) {
    return findNamed(entity.isA(), name, entity.databaseOrWorking(), entity.objectId()).isNull();
}

bool VyreDbEntity::isValidName(const CString& name) const {
    return VyreAttributeBin::isValidName(name) && isUnique(name, *this);
}

// Returns whether the entity's parent in the settings tree agrees to a new name. Returns nothing if the entity has no
// parent, or if `question` throws an exception.
template <class Question>
static std::optional<bool> askParent(const VyreDbEntity& entity, Question&& question) try {
    const SmartObject<OxDbObject> parent(entity.getParentId());
    if (!parent) return std::nullopt;
    VyreBaseProtocols* const protocols = VyreBaseProtocols::of(parent.get());
    VyreITreeoidObject* const tree = protocols ? protocols->getTreeoidObject(parent.get()) : nullptr;
    return !tree || question(*tree);
} catch (...) {
    return std::nullopt;
}

static bool isAllowed(const VyreDbEntity& entity, VyreAtom name) {
    if (name == entity.impForRead()->name()) return true;
    const std::optional<bool> agreed =
        askParent(entity, [&](const VyreITreeoidObject& parent) { return !parent.hasChildWithKey(name, true); });
    return agreed ? *agreed : isUnique(name.name(true), entity);
}

int VyreDbEntity::setKey(VyreAtom name) {
    const VyreAtom formerName = impForRead()->name();
    if (name == formerName) return 1;
    if (!isAllowed(*this, name)) return 0;
    const VyreAtom formerKey = getAtom(kGeneralName);
    setName(name);
    const std::optional<bool> agreed = askParent(*this, [&](VyreITreeoidObject& parent) {
        // The parent doesn't list new entities, nor those in an inserted block. Their former name may be the key of
        // another child.
        OxDbObjectId listed;
        if (!parent.findChildByKey(formerKey, listed, true) || listed != objectId()) return true;
        const accessOxDbObjectForWrite writing(parent.asDbObject());  // the parent may be an entity on a locked layer
        return parent.rekeyChild(formerKey, name) != 0;
    });
    if (agreed.value_or(true)) return 1;
    setName(formerName);
    return 0;
}

VyreAtom VyreDbEntity::getAtomAttribute(OxDbObjectId id, std::uint32_t attribute, Quarn::ErrorStatus* status) {
    const SmartObject<VyreDbEntity> entity(id);
    const bool isOther =
        entity.status() == Quarn::eWrongObjectType || entity.status() == Quarn::eNotAllowedForThisProxy;
    if (status) *status = isOther ? Quarn::eNotThatKindOfClass : entity.status();
    return entity ? entity->getAtom(attribute) : VyreAtom();
}

void VyreDbEntity::applyNameTemplate(CString& text, const CString& nameTemplate, bool storeAsName) {
    const auto atomOf = [](const CString& name) { return VyreAtom::findOrCreate(name, VyreAttribute::kATOM); };
    text = resolveNameTemplate(*this, nameTemplate,
                               [&](const CString& name) { return storeAsName && !isAllowed(*this, atomOf(name)); });
    if (storeAsName) setAtom(kGeneralName, atomOf(text));
}
