#include "attributes/ObjectByClassName.h"

#include "framework/KivFiling.h"

Quarn::ErrorStatus writeObjectByClassName(const VyreSerializableRxObject* object, OxDbDwgFiler* filer, int version) {
    const OxRxClass* const oxClass = object ? object->isA() : nullptr;
    const auto status = filer->writeText(oxClass ? oxClass->name() : u"");
    return oxClass && !status ? object->dwgOut(filer, version) : status;
}

Quarn::ErrorStatus readObjectByClassName(std::unique_ptr<VyreSerializableRxObject>& object, OxDbDwgFiler* filer,
                                         int version) {
    object.reset();
    CString name;
    if (const auto status = filer->readText(name)) return status;
    if (name.IsEmpty()) return Quarn::eOk;

    // The name comes from a file and may be that of any class. Only create an object if its class is meant to be filed
    // in this way.
    const OxRxClass* const oxClass = oxrxFindOxRxClass(name);
    std::unique_ptr<OxRxObject> made;
    if (oxClass && oxClass->isDerivedFrom(VyreSerializableRxObject::desc())) made.reset(oxClass->create());
    object.reset(dynamic_cast<VyreSerializableRxObject*>(made.get()));
    if (!object) {
        filer->setFilerStatus(Quarn::eMakeMeProxy);
        return Quarn::eMakeMeProxy;
    }
    made.release();
    return object->dwgIn(filer, version);
}
