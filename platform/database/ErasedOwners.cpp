/*
 * Both functions climb from an id through the owner ids until they find an answer or run out of
 * owners. `isErased` also stores its answer for every place it passed, so a later climb can stop
 * at the first known one.
 */
#include "database/ErasedOwners.h"

#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"

bool isOwnedBy(OxDbObjectId owner, OxDbObjectId object) {
    std::size_t steps = object.database()->objects().size();  // stops if the owner ids form a ring
    for (; !owner.isNull() && owner != object && steps-- > 0;) {
        const OxDbObject* const next = ObjectStore::objectOf(owner);
        owner = next ? next->ownerId() : OxDbObjectId();
    }
    return owner == object;
}

bool ErasedOwners::isErased(OxDbObjectId id) {
    State answer = Alive;
    way_.clear();
    while (id.database() == &drawing_) {
        const std::size_t place = ObjectStore::placeOf(id);
        if (place >= states_.size()) states_.resize(drawing_.objects().size());
        if (states_[place]) {
            answer = states_[place];
            break;
        }
        states_[place] = Alive;  // stops if the owner ids form a ring
        way_.push_back(place);
        const OxDbObject* const object = ObjectStore::slotOf(id)->object;
        if (!object || object->isErased() || id == without_) {
            // An empty slot counts as erased only if no loader is at work. The object `without_`
            // takes the same path and counts as erased if its slot is filled.
            answer = object || !drawing_.objects().loader() ? Erased : Alive;
            break;
        }
        id = object->ownerId();
    }
    for (const std::size_t place : way_) states_[place] = answer;
    return answer == Erased;
}
