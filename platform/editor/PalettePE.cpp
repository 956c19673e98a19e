#include "editor/PalettePE.h"

#include "database/OxDbDatabase.h"
#include "database/OxDbEntity.h"
#include "host/OxDbHostApplicationServices.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OPMPerInstancePropertySources)
OXRX_DEFINE_MEMBERS(OPMPerInstancePropertyExtensionFactory)
OXRX_DEFINE_MEMBERS(OxDbPropertyFilterCustomizationPE)

static const HostClasses classes{
    {u"OPMPerInstancePropertySources", u"OxRxObject"},
    {u"OPMPerInstancePropertyExtensionFactory", u"OxRxObject"},
    {u"OxDbPropertyFilterCustomizationPE", u"OxRxObject"},
};

bool OPMPerInstancePropertySources::add(BSTR name, IPropertySource* source) {
    sources_[viewOfBstr(name)] = ComPointer<IPropertySource>(source);
    return true;
}
bool OPMPerInstancePropertySources::remove(BSTR name) {
    sources_.erase(viewOfBstr(name));
    return true;
}
IPropertySource* OPMPerInstancePropertySources::at(TextView name) const {
    const auto found = sources_.find(name);
    return found == sources_.end() ? nullptr : found->second.get();
}

bool OPMPerInstancePropertyExtension::addName(BSTR name) {
    removeName(name);
    names_.emplace_back(viewOfBstr(name));
    return true;
}
bool OPMPerInstancePropertyExtension::removeName(BSTR name) {
    std::erase(names_, CString(viewOfBstr(name)));
    return true;
}

OPMPerInstancePropertyExtension* OPMPerInstancePropertyExtensionFactory::create(const OxRxClass* objectClass) {
    return objectClass && !fails ? &extensions_[objectClass] : nullptr;
}

int kivPrepareSampleEntity(OxDbObject& entity, void*) {
    OxDbDatabase* const drawing = oxdbWorkingDatabase();
    auto* const sample = dynamic_cast<OxDbEntity*>(&entity);
    if (!drawing || !sample) return 0;
    sample->setDatabaseDefaults(drawing);
    return 1;
}

void attachPaletteExtensions() {
    OxRxClass& drawings = *OxDbDatabase::desc();
    delete drawings.addX(OPMPerInstancePropertySources::desc(), new OPMPerInstancePropertySources);
    delete drawings.addX(OPMPerInstancePropertyExtensionFactory::desc(), new OPMPerInstancePropertyExtensionFactory);
}

void removePaletteExtensions() {
    OxRxClass& drawings = *OxDbDatabase::desc();
    delete drawings.delX(OPMPerInstancePropertyExtensionFactory::desc());
    delete drawings.delX(OPMPerInstancePropertySources::desc());
}
