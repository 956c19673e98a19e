#include "frame/base/ServiceKey.h"

#include "runtime/HostAbort.h"

namespace {

OxRxDictionary& dictionaryOr(OxRxObject* object, const char16_t* complaint) {
    auto* dictionary = oxrxCast<OxRxDictionary>(object);
    if (!dictionary) oxrx_abort(complaint);
    return *dictionary;
}

OxRxDictionary& systemRegistry() {
    static OxRxDictionary& found = dictionaryOr(oxrxSysRegistry(), u"Failed to oxrxSysRegistry() pointer!");
    return found;
}

OxRxDictionary& serviceDictionary() {
    static OxRxDictionary& found =
        dictionaryOr(systemRegistry().at(u"ServiceDictionary"), u"Failed to oxrxServiceDictionary pointer!");
    return found;
}

}  // namespace

OxRxObject* ServiceKey::findObject() {
    OxRxDictionary& services = place_ == Place::SystemRegistry ? systemRegistry() : serviceDictionary();
    if (!id_) id_ = services.idFor(text_);
    return services.at(id_);
}
