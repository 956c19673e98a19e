#include "framework/KivExplode.h"

#include "framework/KivDbDispRep.h"
#include "framework/KivDbEntity.h"

bool KivExplodeContext::isOff = false;

KivExplodeContext* KivExplodeContext::of(const OxDbDatabase* drawing) {
    static KivExplodeContext context;
    return drawing && !isOff ? &context : nullptr;
}

Quarn::ErrorStatus KivExplodeRequest::run() {
    if (!source_) return Quarn::eNullEntityPointer;
    // Whoever got only some pieces would lose the others with the entity.
    UntakenPieces made{entities_, entities_.length()};
    KivStreamObjExplode stream(source_, &entities_);
    stream.pushTransform(transform_);
    // An entity may also draw itself as the host's do, without any representation.
    if (!kivDrawEntity(*source_, stream)) stream.drawDrawable(const_cast<KivDbEntity&>(*source_));
    if (!stream.status()) made.from = entities_.length();
    return stream.status();
}
