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
    // After a failure, `made` deletes the pieces and removes them from the list. Otherwise, the caller might replace
    // the entity by only some of its pieces.
    RemainingPieces made{entities_, entities_.length()};
    KivStreamObjExplode stream(source_, &entities_);
    // Pieces have the entity's layer and other properties, as on the screen, unless the entity sets others.
    const_cast<KivDbEntity&>(*source_).setAttributes(&stream.properties());
    stream.pushTransform(transform_);
    // If this has drawn nothing, use what the entity draws through the host's own functions.
    if (!kivDrawEntity(*source_, stream)) stream.drawDrawable(const_cast<KivDbEntity&>(*source_));
    if (!stream.status()) made.from = entities_.length();
    return stream.status();
}
