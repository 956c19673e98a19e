#include <optional>

#include "attributes/GeneralAttributes.h"
#include "attributes/fields/PropertyFieldText.h"
#include "dbobject/EntityNameIndex.h"
#include "dbobject/VyreDbEntity.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "settings/base/VyreBaseProtocols.h"

// What entities are called. A name is good for one entity of a class in a drawing; a parent in the tree watches over
// its children's names by itself.

void VyreDbEntity::setName(VyreAtom name) {
    impForWrite()->setName(name);
}

void VyreDbEntity::setDescription(const CString& description) {
    impForWrite()->setDescription(description);
}

static OxDbObjectId findNamed(const OxRxClass* oxClass, const CString& name, OxDbDatabase* drawing,
                              OxDbObjectId except) {
    // Faces are many, and their names needn't differ.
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

// What the parent in the tree says to a new name; nothing where it has no say.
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
