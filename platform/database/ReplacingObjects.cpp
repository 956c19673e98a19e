// Replaces an object by another one, or swaps the places of two objects. A place is an id with its handle and its
// owner.
#include <algorithm>

#include "database/ErasedOwners.h"
#include "database/GuardedCall.h"
#include "database/ObjectUndo.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbProxy.h"
#include "database/OxTransactionManager.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"

namespace {

// Puts the object into the place of `former`. The object is then open and erased in the same way as `former` was.
void takePlace(OxDbObject& object, OxDbObject& former) {
    // Must be read first, because the id of `former` is cleared before the drawing's table is
    // updated.
    const OxDbObjectId id = former.objectId();
    ObjectOpening& opening = ObjectAccess::state(object);
    // Moves just the `ObjectOpening` part of the state and leaves `former` with a default one, so
    // that it no longer counts as open.
    opening = std::exchange(static_cast<ObjectOpening&>(ObjectAccess::state(former)), {});
    // Pieces are numbered from 1, so 0 matches no current piece, and the next change saves the new
    // object as a whole.
    opening.savedInPiece = 0;
    ObjectAccess::state(object).erased = std::exchange(ObjectAccess::state(former).erased, false);
    ObjectAccess::endUndoFiler(former);
    ObjectAccess::id(former).setNull();
    id.database()->objects().put(id, &object);
}

// Swaps the object that an id leads to with the one that was there before.
class HandOverRecord final : public ObjectUndoRecord {
public:
    explicit HandOverRecord(const OxDbObject& former)
        : ObjectUndoRecord(former.objectId()), class_(former.isA()), fields_(undoFieldsOf(former)) {
        if (const OxDbProxy* const proxy = OxDbProxy::of(&former)) {
            missingClass_ = proxy->originalClass();
            isDamaged_ = proxy->isDamaged();
        }
    }

    // The first call builds a substitute for the former object from the saved fields. Later calls
    // put back the object that the previous call took out. If the place is empty or no substitute
    // could be made, nothing changes, but the record still moves to the other list.
    bool exchange(OxDbDatabase& drawing) override {
        OxDbObject* present = object();
        if (present && !other_) recreateFormer(drawing);
        if (!present || !other_) return true;
        replaceObjects({id_}, [&] {
            OxDbObject* const leaving = object();
            takePlace(*other_, *leaving);
            // The place now holds this object, so the record gives it up and owns the one that
            // left.
            static_cast<void>(other_.release());
            other_.reset(leaving);
        });
        touch();
        return true;
    }

private:
    // Creates a new object with the fields of the former one, because the former object itself belongs to the caller of
    // `handOverTo`.
    void recreateFormer(OxDbDatabase& drawing) {
        std::unique_ptr<OxRxObject> made(missingClass_ ? OxDbProxy::make(missingClass_, isDamaged_) : class_->create());
        // A class that can't create objects yields null without any lack of memory. The exchange
        // then does nothing.
        if (!made && class_->canCreateObjects()) throw std::bad_alloc();
        auto* former = oxrxCast<OxDbObject>(made.get());
        if (!former) return;
        const ScopedMark beingRead(ObjectAccess::state(*former).beingRead);
        DwgPlayer filer(fields_, OxDbDwgFiler::kUndoFiler, &drawing);
        // Running out of memory throws, so that the log can try again. After any other failure,
        // `made` deletes the half-read object and `other_` remains null.
        if (const auto status = guardedCall([&] { return former->dwgInFields(&filer); }))
            return throwIfOutOfMemory(status);
        made.release();
        other_.reset(former);
        // Cleared only after a successful read, because a repeated attempt needs the fields again.
        fields_.clear();
    }

    OxRxClass* const class_;
    std::shared_ptr<const FiledClass> missingClass_;  // the original class if the former object is a proxy
    bool isDamaged_ = false;
    DwgRecord fields_;
    std::unique_ptr<OxDbObject> other_;
};

// Exchanges two places by looking up whatever is at `a` and `b` at that moment, so a second run
// reverses the first. If P is at 10 and Q at 20, one run puts P at 20 and Q at 10, and the next
// puts them back.
struct Swap {
    void run(OxDbDatabase& drawing) const {
        OxDbObject& first = *ObjectStore::objectOf(a);
        OxDbObject& second = *ObjectStore::objectOf(b);
        drawing.objects().put(a, &second);
        drawing.objects().put(b, &first);
        std::swap(ObjectAccess::owner(first), ObjectAccess::owner(second));
        if (xData) std::swap(ObjectAccess::xData(first), ObjectAccess::xData(second));
        if (extensionDictionary)
            std::swap(ObjectAccess::extensionDictionary(first), ObjectAccess::extensionDictionary(second));
        // A dictionary must name the id of the object that holds it. If the dictionaries stay with
        // their objects, the one of the object that moved from 10 to 20 must change its owner to
        // 20. If they were swapped too, this writes the same owner again.
        for (const OxDbObject* owner : {&first, &second})
            if (OxDbObject* dictionary = ObjectStore::objectOf(owner->extensionDictionary()))
                ObjectAccess::owner(*dictionary) = owner->objectId();
        drawing.transactions().idsSwapped(first, second);
    }
    void notifyReactors(OxDbDatabase& drawing) const {
        // After the swap, the object that was at `a` is found at `b`. The reactors thus get the
        // objects in the same order as `idsSwapped`.
        drawing.transactions().notifyIdsSwapped(*ObjectStore::objectOf(b), *ObjectStore::objectOf(a));
    }

    OxDbObjectId a, b;
    bool xData, extensionDictionary;
};

class SwapRecord final : public UndoRecord {
public:
    explicit SwapRecord(const Swap& swap) : swap_(swap) {}
    bool exchange(OxDbDatabase& drawing) override {
        // The same run serves undo and redo, so the record needs no saved state besides the two
        // ids and flags.
        replaceObjects({swap_.a, swap_.b}, [&] { swap_.run(drawing); });
        drawing.undoLog().notify([&] { swap_.notifyReactors(drawing); });
        drawing.undoLog().touch(swap_.a);
        drawing.undoLog().touch(swap_.b);
        return true;
    }

private:
    const Swap swap_;
};

}  // namespace

Quarn::ErrorStatus OxDbObject::handOverTo(OxDbObject* newObject, bool keepXData, bool keepExtensionDictionary) {
    // This object must be in a drawing and open for write, and the new one must not belong to a
    // drawing yet.
    if (id_.isNull() || !state_.writer || !newObject || newObject->database()) return Quarn::eInvalidInput;
    if (const auto status = subHandOverTo(newObject)) return status;

    beginChange(true);
    UndoLog* const log = undoRecording();
    // Made while this object still has all its data, and together with the reserved place, so that
    // no allocation for the record can fail once the objects have changed places.
    auto record = log ? std::make_unique<HandOverRecord>(*this) : nullptr;
    UndoLog::ReservedRecord place(log);
    if (!keepExtensionDictionary)
        if (const SmartObject<OxDbObject> unused(extensionDictionary_, OxDb::kForWrite); unused) unused->erase();
    OxDbObject* other = newObject;
    // The id is copied because `takePlace` clears `id_`. Each run leaves the replaced object in
    // `other`, so running it again would reverse the exchange.
    replaceObjects({id_}, [&, id = id_] {
        OxDbObject* const leaving = ObjectStore::objectOf(id);
        std::swap(leaving->owner_, other->owner_);
        if (keepXData) std::swap(leaving->xData_, other->xData_);
        if (keepExtensionDictionary) std::swap(leaving->extensionDictionary_, other->extensionDictionary_);
        takePlace(*other, *leaving);
        other = leaving;
    });
    place.add(std::move(record));
    // After the swaps, this object holds what the new one had before. It is cleared so that the
    // object outside the drawing claims no owner or dictionary.
    owner_.setNull();
    extensionDictionary_.setNull();
    if (keepXData) xData_.reset();
    // This is the result on success: the object has left the drawing, and the caller is
    // responsible for it.
    return Quarn::eObjectToBeDeleted;
}

Quarn::ErrorStatus OxDbObject::swapIdWith(OxDbObjectId other, bool swapXData, bool swapExtensionDictionary) {
    const SmartObject<OxDbObject> second(other, OxDb::kForWrite);
    if (!second) return second.status();
    if (id_.isNull() || !state_.writer || other == id_ || other.database() != database()) return Quarn::eInvalidInput;
    for (const OxDbObject* object : {this, second.get()})
        if (dynamic_cast<const OxDbBlockTableRecord*>(object)) return Quarn::eInvalidInput;
    // Owners are swapped as well. If 10 owned 20, the container would get id 20 and owner 10, and
    // so belong to its own content.
    if (isOwnedBy(id_, other) || isOwnedBy(other, id_)) return Quarn::eInvalidInput;

    beginChange(true);
    second->beginChange(true);
    const Swap swap{id_, other, swapXData, swapExtensionDictionary};
    // Maps both ways, so that references to either id can be translated in one pass.
    OxDbIdMapping places;
    places.assign({swap.a, swap.b, false, true});
    places.assign({swap.b, swap.a, false, true});
    Quarn::ErrorStatus status = Quarn::eOk;
    database()->undoLog().together([&] {
        UndoLog* const log = undoRecording();
        auto record = log ? std::make_unique<SwapRecord>(swap) : nullptr;
        UndoLog::ReservedRecord place(log);
        status = replaceObjects(
            {swap.a, swap.b}, [&] { swap.run(*database()); },
            [&] { return subSwapIdWith(swap.a, swapXData, swapExtensionDictionary); });
        if (status) return;
        // Added before the references change, so that undo, which runs backwards, restores the
        // references before it swaps the places. A refused swap returns earlier and adds no
        // record.
        place.add(std::move(record));
        // Both objects are asked even if the first refuses, and the first error is kept. Such an
        // error doesn't reverse the swap.
        for (OxDbObject* const object : {this, second.get()})
            if (const auto refusal = object->swapReferences(places); !status) status = refusal;
    });
    // This object has id `b` only if the swap took effect. Reactors are then notified even if an
    // error is returned because of the references.
    if (id_ == swap.b) swap.notifyReactors(*database());
    return status;
}
