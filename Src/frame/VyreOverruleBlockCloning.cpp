#include "frame/VyreOverruleBlockCloning.h"

#include "Utils/CommandState.h"
#include "Utils/ModuleText.h"
#include "frame/VyreWblockCleanup.h"
#include "runtime/OxRxDictionary.h"
#include "settings/base/VyreBaseProtocols.h"

VYRE_DEFINE_CLASS(VyreOverruleBlockCloning, OxDbObjectOverrule, .creator = oxrxCreate<VyreOverruleBlockCloning>,
                  .module = vyreResourceModule)

bool VyreOverruleBlockCloning::isApplicable(const OxRxObject* object) const {
    VyreBaseProtocols* const protocols = VyreBaseProtocols::of(object);
    return protocols && protocols->wantsClassNode();
}

Quarn::ErrorStatus VyreOverruleBlockCloning::wblockClone(OxDbObject* object, OxDbObjectId owner, OxDbObject*& clone,
                                                         OxDbIdMapping& map, bool isPrimary) {
    if (getCurrentCommandName() == u"NCOPY") return Quarn::eNotApplicable;
    return OxDbObjectOverrule::wblockClone(object, owner, clone, map, isPrimary);
}

void installBlockCloningOverrule(VyreWblockCleanup& reactor) {
    if (reactor.blockCloningOverrule) return;
    reactor.blockCloningOverrule = std::make_unique<VyreOverruleBlockCloning>();
    for (const auto& [name, entry] : oxrxClassDictionary()->newIterator()) {
        auto* const oxClass = dynamic_cast<OxRxClass*>(entry);
        auto* const protocols =
            oxClass ? static_cast<VyreBaseProtocols*>(oxClass->queryX(VyreBaseProtocols::desc())) : nullptr;
        if (protocols && protocols->wantsClassNode())
            OxRxOverrule::addOverrule(oxClass, reactor.blockCloningOverrule.get());
    }
}

void removeBlockCloningOverrule(VyreWblockCleanup& reactor) {
    if (!reactor.blockCloningOverrule) return;
    for (const auto& [name, entry] : oxrxClassDictionary()->newIterator())
        if (auto* const oxClass = dynamic_cast<OxRxClass*>(entry))
            OxRxOverrule::removeOverrule(oxClass, reactor.blockCloningOverrule.get());
    reactor.blockCloningOverrule.reset();
}
