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

static bool isFree(const CString& name, const VyreDbEntity& entity) {
    return findNamed(entity.isA(), name, entity.databaseOrWorking(), entity.objectId()).isNull();
}

bool VyreDbEntity::isValidName(const CString& name) const {
    return VyreAttributeBin::isValidName(name) && isFree(name, *this);
}

// Asks the entity's parent in the settings tree whether a new name is allowed. Returns nothing if the entity has no
// parent.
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

int VyreDbEntity::setKey(VyreAtom name) {
    if (name == impForRead()->name()) return 1;
    const std::optional<bool> agreed = askParent(*this, [&](VyreITreeoidObject& parent) {
        return parent.rekeyEntryOf(objectId(), getAtom(kGeneralName), name);
    });
    const bool isGood = agreed ? *agreed : isFree(name.name(true), *this);
    if (isGood) setName(name);
    return isGood;
}

VyreAtom VyreDbEntity::getAtomAttribute(OxDbObjectId id, std::uint32_t attribute, Quarn::ErrorStatus* status) {
    const SmartObject<VyreDbEntity> entity(id);
    const bool isOther =
        entity.status() == Quarn::eWrongObjectType || entity.status() == Quarn::eNotAllowedForThisProxy;
    if (status) *status = isOther ? Quarn::eNotThatKindOfClass : entity.status();
    return entity ? entity->getAtom(attribute) : VyreAtom();
}

static bool isTaken(const VyreDbEntity& entity, const CString& text) {
    const VyreAtom name = VyreAtom::findOrCreate(text, VyreAttribute::kATOM);
    if (name == entity.impForRead()->name()) return false;
    const std::optional<bool> agreed =
        askParent(entity, [&](const VyreITreeoidObject& parent) { return !parent.hasChildWithKey(name, true); });
    return !(agreed ? *agreed : isFree(text, entity));
}

void VyreDbEntity::applyNameTemplate(CString& text, const CString& nameTemplate, bool storeAsName) {
    text = resolveNameTemplate(*this, nameTemplate,
                               [&](const CString& name) { return storeAsName && isTaken(*this, name); });
    if (storeAsName) setAtom(kGeneralName, VyreAtom::findOrCreate(text, VyreAttribute::kATOM));
}
