#include "settings/tree/SettingTypeInfos.h"

#include "atoms/VyreAtom.h"
#include "typeinfo/TypeInfoRegistry.h"

void SettingTypeInfos::registerSetting(const Row& row, const CString& name, TypeInfo info) {
    // Users see a translated name. Only one setting has none, because its name is the same in all languages.
    const CString text = row.text ? vyreText(row.text) : CString(u"Project ID");
    VyreAtom(row.id).registerName(name, text, row.flags & kFoundByName);
    if (row.flags & kHasFields) VyreAttribute::getPropertyTextAttrList()->add_tail(row.id);

    info->setCategory(row.category);
    info->setReadOnly(row.flags & kReadOnly);
    info->setHidden(row.flags & kHidden);
    if (row.description) {
        info->setResourceModule(vyreResourceModule);
        info->setDescriptionId(row.description);
    }
    registerAttributeTypeInfo(row.id, std::move(info));
}

void SettingTypeInfos::registerSetting(const Row& row) {
    registerSetting(row, row.name, row.make());
}
