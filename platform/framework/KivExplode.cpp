#include "framework/KivExplode.h"

#include "framework/KivDbDispRep.h"
#include "framework/KivDbEntity.h"

KivExplodeContext* KivExplodeContext::of(const OxDbDatabase* drawing) {
    static KivExplodeContext context;
    return drawing && !isOff ? &context : nullptr;
}

Quarn::ErrorStatus KivExplodeRequest::run() {
    if (!source_) return Quarn::eNullEntityPointer;
    KivStreamObjExplode stream(source_, &entities_);
    stream.pushTransform(transform_);
    // An entity may also draw itself as the host's do, without any representation.
    return kivDrawEntity(*source_, stream) ? Quarn::eOk : stream.drawDrawable(const_cast<KivDbEntity&>(*source_));
}
