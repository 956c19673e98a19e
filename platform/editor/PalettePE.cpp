/*
 * Keeps the registry from which the palette learns what to list: sources by name, and for a
 * runtime class the names that apply to it. Both hang on the class `OxDbDatabase` as extensions,
 * from `attachPaletteExtensions` until `removePaletteExtensions`. When a module unloads, its
 * sources are dropped, but names stay in the class extensions; the palette skips a name without a
 * source.
 */
#include "editor/PalettePE.h"

#include "database/OxDbDatabase.h"
#include "database/OxDbEntity.h"
#include "host/OxDbHostApplicationServices.h"
#include "runtime/HostRuntime.h"
#include "runtime/UnloadingModule.h"

OXRX_DEFINE_MEMBERS(OPMPerInstancePropertySources)
OXRX_DEFINE_MEMBERS(OPMPerInstancePropertyExtensionFactory)
OXRX_DEFINE_MEMBERS(OxDbPropertyFilterCustomizationPE)

static const HostClasses classes{
    {u"OPMPerInstancePropertySources", u"OxRxObject"},
    {u"OPMPerInstancePropertyExtensionFactory", u"OxRxObject"},
    {u"OxDbPropertyFilterCustomizationPE", u"OxRxObject"},
};

bool OPMPerInstancePropertySources::add(BSTR name, IPropertySource* source, const void* registeredBy) {
    auto& entered = sources_[viewOfBstr(name)];
    // Get memory for the entry first, because that may fail. Then store the new source before removing the former one:
    // both may be the same object, which must not lose its last reference.
    entered.emplace_back();
    entered.back().source = ComPointer(source);
    // The new entry's `by` is still null here, which spares it as long as `registeredBy` isn't
    // null. If modules A and B have entries and A adds again, the list becomes B, A, so A's source
    // is the one in use.
    std::erase_if(entered, [&](const Entered& former) { return former.by == registeredBy; });
    entered.back().by = registeredBy;
    return true;
}
bool OPMPerInstancePropertySources::remove(BSTR name, const void* registeredBy) {
    const auto found = sources_.find(viewOfBstr(name));
    if (found == sources_.end()) return true;
    std::erase_if(found->second, [&](const Entered& each) { return each.by == registeredBy; });
    // A name must not keep an empty list, because `at` calls `back` on whatever list it finds.
    if (found->second.empty()) sources_.erase(found);
    return true;
}
// Drops an entry if the module holds its key or has the source itself. The references must go
// while the module is loaded, since releasing them runs the source's code.
void OPMPerInstancePropertySources::removeAllOf(const UnloadingModule& module) {
    for (auto& [name, entered] : sources_)
        std::erase_if(entered,
                      [&](const Entered& each) { return module.holds(each.by) || module.has(each.source.get()); });
    std::erase_if(sources_, [](const auto& entry) { return entry.second.empty(); });
}
// The pointer carries no reference of its own; it is good only while the entry stays registered.
IPropertySource* OPMPerInstancePropertySources::at(TextView name) const {
    const auto found = sources_.find(name);
    return found == sources_.end() ? nullptr : found->second.back().source.get();
}

bool OPMPerInstancePropertyExtension::addName(BSTR name) {
    // Prevents duplicates and moves a known name to the end: adding A to A, B gives B, A.
    removeName(name);
    names_.emplace_back(viewOfBstr(name));
    return true;
}
bool OPMPerInstancePropertyExtension::removeName(BSTR name) {
    std::erase(names_, CString(viewOfBstr(name)));
    return true;
}

OPMPerInstancePropertyExtension* OPMPerInstancePropertyExtensionFactory::create(const OxRxClass* objectClass) {
    // Map nodes don't move, so pointers returned earlier stay valid when further classes are
    // added.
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

static const OnModuleUnload forget([](const UnloadingModule& module) {
    // The extension is looked up at each unload, because it may have been removed already.
    if (auto* const sources = dynamic_cast<OPMPerInstancePropertySources*>(
            OxDbDatabase::desc()->queryX(OPMPerInstancePropertySources::desc())))
        sources->removeAllOf(module);
});

void removePaletteExtensions() {
    OxRxClass& drawings = *OxDbDatabase::desc();
    delete drawings.delX(OPMPerInstancePropertyExtensionFactory::desc());
    delete drawings.delX(OPMPerInstancePropertySources::desc());
}
