#include "frame/base/VyreCommandEndedCallbackMgr.h"

#include "runtime/OxRxDictionary.h"

VyreCommandEndedCallbackMgr* getCommandEndedCallbackMgr() {
    const OxRxDictionary* const registry = oxrxSysRegistry();
    OxRxObject* const entry = registry ? registry->at(u"VyreCommandEndedCallbackMgr") : nullptr;
    return dynamic_cast<VyreCommandEndedCallbackMgr*>(entry);
}
