#include "frame/base/ClassRegistration.h"

#include "frame/base/ResourceClassInfoRegistry.h"
#include "runtime/HostAbort.h"

// The host shows this to users who open a drawing without the module. The format is given by the host.
static constexpr char16_t productDescription[] =
    u"|Product Desc: Geoforma|Company: Vantoro|WEB Address: vantoro.example";

VyreRuntimeClass::VyreRuntimeClass(const char16_t* name, const char16_t* parentName, std::type_index type,
                                   std::type_index parent, OxRxClass* (*rxInit)(), OxRxClass* (*desc)(),
                                   const VyreClassTraits& traits, void* const* moduleHandle)
    : name_(name),
      parentName_(traits.parent ? traits.parent : parentName),
      traits_(traits),
      record_(type, parent, rxInit, desc, moduleHandle, traits.displayNameId) {
    if (traits.module) fileResourceClassInfo(traits.module, &record_);
}

VyreRuntimeClass::~VyreRuntimeClass() {
    if (traits_.module) std::erase(getResourceClassInfoRegistry().records[traits_.module], &record_);
}

OxRxClass* VyreRuntimeClass::make(OxRxNameChange nameChange) {
    if (class_) {
        if (OxRxClass* present = oxrxFindOxRxClass(name_)) {
            if (present != class_) oxrx_abort(u"Class mismatch");
            return class_;
        }
    }
    if (traits_.dxfName) {
        const CString application =
            traits_.application ? CString(traits_.application) : CString(traits_.module) + productDescription;
        class_ = newOxRxClass(name_, parentName_, traits_.dwgVersion, 0, traits_.proxyFlags, traits_.creator,
                              traits_.dxfName, application, nameChange);
    } else {
        const int number = traits_.number >= 0 ? traits_.number : traits_.creator ? vyreCurrentObjectVersion() : 0;
        class_ = newOxRxClass(name_, parentName_, number, traits_.creator);
    }
    return class_;
}
