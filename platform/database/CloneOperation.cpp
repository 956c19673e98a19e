#include "database/CloneOperation.h"

#include <algorithm>

#include "database/ErasedOwners.h"
#include "database/GuardedCall.h"
#include "database/ObjectAccess.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbObjectOverrule.h"
#include "database/OxDbProxy.h"
#include "filers/DwgIdCollector.h"
#include "filers/DwgPlayer.h"
#include "runtime/MakeRoom.h"

using Quarn::eOk;
using Quarn::ErrorStatus;

// --- functions of OxDbObject ---

ErrorStatus OxDbObject::subDeepClone(OxDbObjectId owner, OxDbObject*& clone, OxDbIdMapping& map, bool isPrimary) {
    clone = nullptr;
    return map.operation() ? map.operation()->cloneObject(*this, owner, isPrimary, clone) : Quarn::eInvalidContext;
}

ErrorStatus OxDbObject::subWblockClone(OxDbObjectId owner, OxDbObject*& clone, OxDbIdMapping& map, bool isPrimary) {
    return OxDbObject::subDeepClone(owner, clone, map, isPrimary);
}

// --- pairs and owners ---

bool CloneOperation::hasPair(OxDbObjectId source) const {
    OxDbIdPair pair{source, {}};
    return map_.compute(pair);
}

OxDbObjectId CloneOperation::targetOf(OxDbObjectId source) const {
    OxDbIdPair pair{source, {}};
    return map_.compute(pair) ? pair.target : OxDbObjectId();
}

OxDbObjectId CloneOperation::counterpartOf(OxDbObjectId source) const {
    using Known = OxDbObjectId (OxDbDatabase::*)() const;
    static constexpr Known everywhere[] = {&OxDbDatabase::namedObjectsDictionaryId,
                                           &OxDbDatabase::layerTableId,
                                           &OxDbDatabase::linetypeTableId,
                                           &OxDbDatabase::textStyleTableId,
                                           &OxDbDatabase::blockTableId,
                                           &OxDbDatabase::viewportTableId,
                                           &OxDbDatabase::regAppTableId,
                                           &OxDbDatabase::viewTableId,
                                           &OxDbDatabase::ucsTableId,
                                           &OxDbDatabase::modelSpaceId,
                                           &OxDbDatabase::paperSpaceId};
    for (const Known known : everywhere)
        if ((source_.*known)() == source) return (target_.*known)();
    return {};
}

// Returns an empty string if the object has no name.
static CString nameOf(const OxDbObject& object) {
    if (const SmartObject<OxDbSymbolTableRecord> record(object.objectId()); record) return record->getName();
    CString name;
    if (const SmartObject<OxDbDictionary> owner(object.ownerId()); owner) owner->nameAt(object.objectId(), name);
    return name;
}

// The drawing has numbered this block. In another drawing, the same number stands for a different block.
static bool isNumbered(const CString& name) {
    return name.Left(2) == u"*U";
}

OxDbObjectId CloneOperation::namesakeOf(const OxDbObject& source, OxDbObjectId container) const {
    OxDbObjectId id;
    const SmartObject<OxDbNamedEntries> entries(container);
    if (!entries) return id;
    const CString name = nameOf(source);
    // Only `wblockCloneObjects` within a drawing uses the present block. All other copies get a number of their own.
    const bool isSame = &source_ == &target_ && rules_.withPointers;
    if (name.IsEmpty() || (!isSame && oxrxCast<OxDbSymbolTable>(entries.get()) && isNumbered(name))) return id;
    if (const auto* table = oxrxCast<OxDbSymbolTable>(entries.get()))
        table->getAt(name, id);
    else if (const auto* dictionary = oxrxCast<OxDbDictionary>(entries.get()))
        dictionary->getAt(name, id);
    return id;
}

static bool isInFlux(OxDbObjectId id) {
    const OxDbObject* const object = ObjectStore::objectOf(id);
    return object && object->isObjectIdsInFlux();
}

// Attached drawings are never replaced, because other objects refer to objects in them.
static bool isAttachment(OxDbObjectId id) {
    const SmartObject<OxDbBlockTableRecord> block(id);
    return block && !block->xrefPath().IsEmpty();
}

// --- making clones ---

ErrorStatus CloneOperation::clone(const OxArray<OxDbObjectId>& ids, OxDbObjectId owner) {
    // Open the owner once for all clones, so that it is modified only once.
    const SmartObject<OxDbObject> open(owner, OxDb::kForWrite);
    if (!open) return open.status();
    if (auto* const entries = oxrxCast<OxDbNamedEntries>(open.get())) entries->reserve(ids.length());
    if (made_.empty()) made_.reserve(ids.length());
    for (const OxDbObjectId id : ids)
        if (const ErrorStatus status = clone(id, owner)) return status;
    return eOk;
}

ErrorStatus CloneOperation::clone(OxDbObjectId source, OxDbObjectId owner) {
    // The source already has a target. If that target is erased, the map was used for a copy that failed.
    if (hasPair(source)) return targetOf(source).isErased() ? Quarn::eWasErased : eOk;
    if (source.isNull()) return Quarn::eNullObjectId;
    if (source.isErased()) return Quarn::eWasErased;
    OxDbObject* const object = ObjectStore::objectOf(source);
    if (!object || source.database() != &source_) return Quarn::eInvalidInput;

    if (const OxDbObjectId present = namesakeOf(*object, owner); !present.isNull()) {
        // A copy within a drawing needs a new name, and two sources can't have the same name.
        if (!rules_.withPointers || isInFlux(present) || isInFlux(owner)) return Quarn::eDuplicateKey;
        if (duplicates_ == OxDb::kKeepPresent || present == source || isAttachment(present)) {
            map_.assign({source, present, false, true});
            return eOk;
        }
    }
    // A block can only own entities. Clone other objects later, together with their owners if necessary.
    const bool isForBlock = oxrxCast<OxDbBlockTableRecord>(ObjectStore::objectOf(owner));
    if (isForBlock && rules_.withPointers && !object->asEntity()) {
        pointers_.push_back(source);
        return eOk;
    }
    const bool isContainer = oxrxCast<OxDbNamedEntries>(object);
    if (isContainer && &source_ == &target_ && isOwnedBy(owner, source)) return Quarn::eInvalidInput;
    if (const ErrorStatus status = make(*object, owner, true)) return status;
    return makeOwned();
}

// Clones the objects that the sources own. They are added after their owners, in the order of the owners' fields.
ErrorStatus CloneOperation::makeOwned() {
    for (std::size_t i = 0; i < owned_.size(); ++i) {
        OxDbObject* const object = ObjectStore::objectOf(owned_[i]);
        // This is a clone of the same operation: an object was copied into something that it owns itself.
        if (isInFlux(owned_[i])) continue;
        if (!object || object->isErased() || object->database() != &source_ || hasPair(owned_[i])) continue;
        if (const ErrorStatus status = make(*object, targetOf(object->ownerId()), false)) return status;
    }
    owned_.clear();
    return eOk;
}

ErrorStatus CloneOperation::make(OxDbObject& source, OxDbObjectId owner, bool isPrimary) {
    OxDbObject* clone = nullptr;
    auto* const overrule = nextOverrule<OxDbObjectOverrule>(source);
    const bool toOtherDrawing = rules_.withPointers;
    const ErrorStatus status = guardedCall([&] {
        if (toOtherDrawing)
            return overrule ? overrule->wblockClone(&source, owner, clone, map_, isPrimary)
                            : source.subWblockClone(owner, clone, map_, isPrimary);
        return overrule ? overrule->deepClone(&source, owner, clone, map_, isPrimary)
                        : source.subDeepClone(owner, clone, map_, isPrimary);
    });
    if (clone) guardedCall([&] { return clone->close(); });
    return status == Quarn::eNotApplicable ? eOk : status;
}

// Replaces an object that is open for write. The new object is then open for write instead. If `keepsExtensions` is
// set, the extended data and the extension dictionary remain with the id. Otherwise, each object keeps its own.
static ErrorStatus replace(OxDbObject& present, std::unique_ptr<OxDbObject>& by, std::unique_ptr<OxDbObject>& replaced,
                           bool keepsExtensions) {
    const OxDbObjectId dictionary = by->extensionDictionary();
    const ErrorStatus status = guardedCall([&] { return present.handOverTo(by.get(), keepsExtensions, true); });
    if (status != Quarn::eObjectToBeDeleted) return status ? status : Quarn::eInvalidInput;
    if (!keepsExtensions) {
        ObjectAccess::extensionDictionary(present) = by->extensionDictionary();
        ObjectAccess::extensionDictionary(*by) = dictionary;
    }
    static_cast<void>(by.release());
    replaced.reset(&present);
    return eOk;
}

static ErrorStatus replace(OxDbObjectId id, std::unique_ptr<OxDbObject>& by, std::unique_ptr<OxDbObject>& replaced,
                           bool keepsExtensions) {
    const OpenedObject<OxDbObject> present(id, OxDb::kForWrite);
    return present ? replace(*present, by, replaced, keepsExtensions) : present.status();
}

std::unique_ptr<OxDbObject> CloneOperation::create(const OxRxClass& oxClass) {
    std::unique_ptr<OxRxObject> made(oxClass.create());
    if (!made || (&oxClass != tested_ && !dynamic_cast<OxDbObject*>(made.get()))) return nullptr;
    tested_ = &oxClass;
    return std::unique_ptr<OxDbObject>(static_cast<OxDbObject*>(made.release()));
}

ErrorStatus CloneOperation::cloneObject(const OxDbObject& source, OxDbObjectId owner, bool isPrimary,
                                        OxDbObject*& clone, OxDbObjectId present) {
    const OxDbProxy* const proxy = OxDbProxy::of(&source);
    if (proxy && !proxy->allows(OxDb::kCloningAllowed)) return Quarn::eNotApplicable;

    std::unique_ptr<OxDbObject> made = create(*source.isA());
    if (!made) return Quarn::eCreateFailed;
    if (const ErrorStatus status = fillIn(*made, source)) return status;
    return enter(made, source, owner, isPrimary, clone, present);
}

ErrorStatus CloneOperation::enter(std::unique_ptr<OxDbObject>& made, const OxDbObject& source, OxDbObjectId owner,
                                  bool isPrimary, OxDbObject*& clone, OxDbObjectId present) {
    // Reserve memory first: an object that is in the drawing must also be in this list, so that it can be removed
    // again.
    makeRoomFor(made_);
    OxDbObject* const object = made.get();
    std::unique_ptr<OxDbObject> replaced;
    if (!present.isNull()) {
        if (const ErrorStatus status = replace(present, made, replaced, true)) return status;
    } else if (isPrimary) {
        if (const ErrorStatus status = place(made, source, owner, replaced)) return status;
    } else {
        OxDbObjectId id;
        if (const ErrorStatus status = target_.addOxDbObject(id, object)) return status;
        static_cast<void>(made.release());
    }
    clone = object;
    made_.push_back({source.objectId(), object->objectId(), std::move(replaced), !present.isNull()});
    map_.assign({source.objectId(), object->objectId(), true, isPrimary || !present.isNull()});
    if (!present.isNull() && !source.extensionDictionary().isNull())
        map_.assign({source.extensionDictionary(), object->extensionDictionary(), false, true});
    return eOk;
}

ErrorStatus CloneOperation::explode(const OxDbBlockReference& reference) {
    const SmartObject<OxDbBlockTableRecord> block(reference.blockTableRecord());
    if (!block) return block.status();
    if (!block->xrefPath().IsEmpty()) return Quarn::eCannotExplodeEntity;
    const SmartObject<OxDbObject> space(reference.ownerId(), OxDb::kForWrite);
    if (!space) return space.status();
    const OxGeMatrix3d transform = reference.blockTransform();
    std::vector<OxDbObjectId> entities;  // collected first, because the block may be the owner that gets the copies
    for (const OxDbObjectId id : block->entities()) entities.push_back(id);
    for (const OxDbObjectId id : entities) {
        const SmartObject<OxDbEntity> source(id);
        if (!source) return source.status();
        OxDbObject* clone = nullptr;
        const ErrorStatus status = guardedCall([&] {
            OxDbEntity* copy = nullptr;
            if (const ErrorStatus failure = source->getTransformedCopy(transform, copy)) return failure;
            std::unique_ptr<OxDbObject> made(copy);
            copy->setObjectIdsInFlux(true);
            // The copy has no extension dictionary, and its fields still contain the ids of the objects that the source
            // owns. So clone all of these.
            ObjectAccess::extensionDictionary(*copy) = source->extensionDictionary();
            if (const ErrorStatus failure = enter(made, *source, reference.ownerId(), true, clone, {})) return failure;
            DwgIdCollector filed(rules_.filer, &source_);  // used only now, because fields may depend on the drawing
            if (const ErrorStatus failure = clone->dwgOutFields(&filed)) return failure;
            owned_.insert(owned_.end(), filed.hardOwnershipIds.begin(), filed.hardOwnershipIds.end());
            return eOk;
        });
        if (clone) guardedCall([&] { return clone->close(); });
        if (status) return status;
    }
    return makeOwned();
}

// Copies the fields. Soft ownership ids become null unless soft-owned objects are cloned too. There is an exception: if
// the class of the source is missing, no module could add its parts again later. Such an object is therefore cloned
// with everything below it.
ErrorStatus CloneOperation::fillIn(OxDbObject& clone, const OxDbObject& source) {
    fields_.clear();
    {
        const ScopedReadAccess access(source);
        DwgRecorder out(fields_, rules_.filer, source.database());
        if (const ErrorStatus status = source.dwgOutFields(&out)) return status;
    }
    const bool comesWhole =
        !rules_.withSoftOwned && rules_.withPointers && (OxDbProxy::of(&source) || whole_.contains(source.ownerId()));
    if (comesWhole) whole_.insert(source.objectId());
    const bool withSoftOwned = rules_.withSoftOwned || comesWhole;
    fields_.changeIds([&](DwgKind kind, OxDbObjectId id) {
        if (kind == DwgKind::SoftOwnershipId && !withSoftOwned) return OxDbObjectId();
        if (id.isNull()) return id;
        if (kind == DwgKind::HardOwnershipId || kind == DwgKind::SoftOwnershipId) owned_.push_back(id);
        if (kind == DwgKind::HardPointerId && rules_.withPointers) pointers_.push_back(id);
        return id;
    });
    OxDbProxy::copyClass(clone, source);
    ObjectState& state = ObjectAccess::state(clone);
    const ScopedMark beingRead(state.beingRead);
    state.idsInFlux = true;
    DwgPlayer in(fields_, rules_.filer, &target_);
    return clone.dwgInFields(&in);
}

// Returns a name for an object that has none. This is usually the handle that the clone is about to get.
static CString freeName(const OxDbDictionary& dictionary) {
    CString name;
    OxDbObjectId taken;
    std::uint64_t number = dictionary.database()->objects().nextHandle();
    do {
        char16_t handle[17];
        OxDbHandle(number++).getIntoAsciiBuffer(handle);
        name.Empty();
        name.GetBuffer(std::size(handle));
        (name += u'*') += handle;
    } while (dictionary.getAt(name, taken) == eOk);
    return name;
}

// Adds the data that other modules have stored with `present` to the clone that is about to replace it. If both have
// data of the same name, the clone keeps its own. Nothing is added to a block, because such data belongs to the former
// entities of the block. Copies within a drawing aren't changed either, because they don't follow the pointers that are
// noted here.
ErrorStatus CloneOperation::keepData(OxDbObject& clone, OxDbObject& present) {
    if (oxrxCast<OxDbBlockTableRecord>(&clone) || &source_ == &target_) return eOk;
    const auto added = std::move(ObjectAccess::xData(clone));
    ObjectAccess::xData(clone).reset(ResbufChain::copyOf(ObjectAccess::xData(present).get()).release());
    if (added)
        if (const ErrorStatus status = clone.setXData(added.get())) return status;

    const OxDbObjectId dictionary = present.extensionDictionary();
    if (dictionary.isNull() || dictionary.isErased()) return eOk;
    const OxDbObjectId own = std::exchange(ObjectAccess::extensionDictionary(clone), dictionary);
    const SmartObject<OxDbDictionary> entries(own);
    if (!entries) return eOk;
    map_.assign({own, dictionary, false, true});
    for (const auto& entry : entries->entries()) pointers_.push_back(entry.id);  // `follow` adds them to `dictionary`
    return eOk;
}

ErrorStatus CloneOperation::place(std::unique_ptr<OxDbObject>& clone, const OxDbObject& source, OxDbObjectId owner,
                                  std::unique_ptr<OxDbObject>& replaced) {
    if (const OxDbObjectId present = namesakeOf(source, owner); !present.isNull()) {
        if (const ErrorStatus status = keepData(*clone, *ObjectStore::objectOf(present))) return status;
        return replace(present, clone, replaced, false);
    }

    const SmartObject<OxDbObject> container(owner, OxDb::kForWrite);
    if (!owner.isNull() && !container) return container.status();
    OxDbObjectId id;
    ErrorStatus status;
    auto* const table = oxrxCast<OxDbSymbolTable>(container.get());
    auto* const record = oxrxCast<OxDbSymbolTableRecord>(clone.get());
    auto* const block = oxrxCast<OxDbBlockTableRecord>(container.get());
    auto* const entity = clone->asEntity();
    if (table && record) {
        if (isNumbered(record->getName())) {
            record->setOwnerId({});  // it still refers to the owner of the source
            record->setName(u"*U");
        }
        status = table->add(record, id);
    } else if (auto* dictionary = oxrxCast<OxDbDictionary>(container.get())) {
        CString name = nameOf(source);
        if (name.IsEmpty()) name = freeName(*dictionary);
        status = dictionary->setAt(name, clone.get(), id);
    } else if (block && entity) {
        status = block->appendEntity(id, entity);
    } else {
        clone->setOwnerId(owner);
        status = target_.addOxDbObject(id, clone.get());
    }
    if (!status) static_cast<void>(clone.release());
    return status;
}

ErrorStatus CloneOperation::cloneNamedObjects() {
    const OxDbObjectId to = target_.namedObjectsDictionaryId();
    const SmartObject<OxDbDictionary> named(source_.namedObjectsDictionaryId());
    if (!named) return named.status();
    for (const auto& entry : named->entries()) {
        if (entry.id == source_.layoutDictionaryId()) continue;  // left out, like the paper spaces
        const OxDbObject& object = *ObjectStore::objectOf(entry.id);
        const OxDbObjectId present = namesakeOf(object, to);
        const SmartObject<OxDbDictionary> part(entry.id), presentPart(present);
        if (present.isNull()) {
            if (const ErrorStatus status = clone(entry.id, to)) return status;
            continue;
        }
        map_.assign({entry.id, present, false, true});
        if (!part || !presentPart) continue;
        for (const auto& inner : part->entries()) {
            // Replace an entry of the target only if clones refer to its source: `follow` does that later.
            OxDbObjectId own;
            if (duplicates_ == OxDb::kReplacePresent && !presentPart->getAt(inner.name, own))
                kept_.push_back({inner.id, own, false, true});
            else if (const ErrorStatus status = clone(inner.id, present))
                return status;
        }
    }
    return eOk;
}

ErrorStatus CloneOperation::cloneNamedObjectsForLater() {
    return cloneEntriesUnplaced(source_.namedObjectsDictionaryId(), target_.namedObjectsDictionaryId());
}

// Merges dictionaries that exist in both drawings.
ErrorStatus CloneOperation::cloneEntriesUnplaced(OxDbObjectId from, OxDbObjectId to) {
    map_.assign({from, to, false, true});
    const SmartObject<OxDbDictionary> named(from);
    if (!named) return named.status();
    for (const auto& entry : named->entries()) {
        if (entry.id == source_.layoutDictionaryId() || hasPair(entry.id)) continue;
        OxDbObject& object = *ObjectStore::objectOf(entry.id);
        const OxDbObjectId present = namesakeOf(object, to);
        const bool areDictionaries =
            oxrxCast<OxDbDictionary>(&object) && oxrxCast<OxDbDictionary>(ObjectStore::objectOf(present));
        if (areDictionaries) {
            if (const ErrorStatus status = cloneEntriesUnplaced(entry.id, present)) return status;
            continue;
        }
        if (const ErrorStatus status = make(object, {}, false)) return status;
        if (const ErrorStatus status = makeOwned()) return status;
        if (const OxDbObjectId clone = targetOf(entry.id); !clone.isNull())
            unplaced_.push_back({entry.id, clone, to, entry.name});
    }
    return eOk;
}

// If a name is already in use, the present object becomes the target of the source. The clone is then not needed, and
// neither is anything that it owns.
ErrorStatus CloneOperation::addWaitingClones() {
    std::unordered_set<OxDbObjectId> left;
    for (const Unplaced& waiting : unplaced_) {
        OxDbIdPair pair{waiting.source, {}};
        if (!map_.compute(pair) || pair.target != waiting.target || pair.isOwnerTranslated) continue;
        const SmartObject<OxDbDictionary> dictionary(waiting.dictionary, OxDb::kForWrite);
        if (!dictionary) return dictionary.status();
        if (OxDbObjectId present; dictionary->getAt(waiting.name, present) == eOk) {
            map_.assign({waiting.source, present, false, true});
            left.insert(waiting.source);
            continue;
        }
        const SmartObject<OxDbObject> clone(waiting.target, OxDb::kForWrite);
        if (!clone) return clone.status();
        clone->setOwnerId({});  // it still refers to the owner of the source
        OxDbObjectId id;
        if (const ErrorStatus status = dictionary->setAt(waiting.name, clone.get(), id)) return status;
        map_.assign({waiting.source, waiting.target, true, true});
    }
    unplaced_.clear();
    if (left.empty()) return eOk;
    for (const Made& made : made_) {  // owners come before the objects that they own
        OxDbIdPair pair{made.source, {}};
        const OxDbObject* const source = ObjectStore::objectOf(made.source);
        if (!source || !left.contains(source->ownerId()) || !map_.compute(pair)) continue;
        if (pair.target != made.target || pair.isOwnerTranslated) continue;
        map_.assign({made.source, {}, false, true});
        left.insert(made.source);
    }
    return eOk;
}

ErrorStatus CloneOperation::cloneDrawing() {
    ErasedOwners erased(source_);
    const ObjectStore& objects = source_.objects();
    for (std::size_t i = 0; i < objects.size(); ++i) {
        const OxDbObjectId id = objects.idAt(i);
        OxDbObject* const object = ObjectStore::objectOf(id);
        if (!object || erased.isErased(id) || hasPair(id)) continue;
        if (const ErrorStatus status = make(*object, {}, false)) return status;
    }
    owned_.clear();
    pointers_.clear();
    DrawingHeader& header = target_.header() = source_.header();
#define OXDB_TRANSLATE_KNOWN_OBJECT(name) header.name = targetOf(header.name);
    OXDB_KNOWN_OBJECTS(OXDB_TRANSLATE_KNOWN_OBJECT)
#undef OXDB_TRANSLATE_KNOWN_OBJECT
    return eOk;
}

// --- objects that clones refer to ---

ErrorStatus CloneOperation::followPointers() {
    if (&source_ == &target_) pointers_.clear();  // all referenced objects are already in the drawing
    // Following a pointer may add more pointers to the list.
    for (std::size_t i = 0; i < pointers_.size(); ++i) {
        const OxDbObjectId pointer = pointers_[i];
        if (pointer.database() != &source_ || hasPair(pointer) || !followed_.insert(pointer).second) continue;
        if (const ErrorStatus status = follow(pointer)) return status;
    }
    pointers_.clear();
    return eOk;
}

ErrorStatus CloneOperation::searchClones() {
    if (!rules_.withPointers || &source_ == &target_) return eOk;
    // Listeners may have added clones, and fields that refer to other objects.
    if (const ErrorStatus status = makeOwned()) return status;
    followed_.clear();
    if (const ErrorStatus status = followPointers()) return status;
    DwgIdCollector filed(rules_.filer, &target_);
    for (std::size_t i = 0; i < map_.size(); ++i) {
        const OxDbObject* const clone = cloneOf(map_[i]);
        if (!clone) continue;
        filed.clear();
        {
            const ScopedReadAccess access(*clone);
            if (const ErrorStatus status = guardedCall([&] { return clone->dwgOutFields(&filed); })) return status;
        }
        pointers_ = filed.hardPointerIds;
        if (const ErrorStatus status = followPointers()) return status;
    }
    return eOk;
}

// Clones an object. Its new owner is the counterpart of its owner in the target drawing. An owner without a counterpart
// is cloned too, and so on up to the first owner that has one.
ErrorStatus CloneOperation::follow(OxDbObjectId pointer) {
    std::vector<OxDbObjectId> way;
    OxDbObjectId place;
    for (OxDbObjectId id = pointer; !id.isNull(); id = ObjectStore::objectOf(id)->ownerId()) {
        place = hasPair(id) ? targetOf(id) : counterpartOf(id);
        if (!place.isNull()) break;
        const bool isRing = way.size() > source_.objects().size();
        if (hasPair(id) || id.isErased() || !ObjectStore::objectOf(id) || isRing) return eOk;
        way.push_back(id);
    }
    for (; !way.empty(); way.pop_back()) {
        const OxDbObjectId id = way.back();
        // This object was already cloned along with its owner.
        if (hasPair(id)) {
            place = targetOf(id);
            if (place.isNull()) return eOk;
            continue;
        }
        OxDbObject& object = *ObjectStore::objectOf(id);
        // The list of a cloned container still contains the objects of its source.
        const bool isOwnerCloned = isInFlux(place);
        const OxDbObjectId present = isOwnerCloned ? OxDbObjectId() : namesakeOf(object, place);
        if (isInFlux(present) || (present == filled_ && !present.isNull())) return Quarn::eDuplicateKey;
        // Keep the present object if it is only an owner of the object that has to be cloned. Also keep layer "0" and
        // all entries of the dictionary of named objects, because many other objects may depend on them.
        const bool isKept = duplicates_ == OxDb::kKeepPresent || id != pointer || present == target_.layerZero() ||
                            place == target_.namedObjectsDictionaryId();
        if (!present.isNull() && (isKept || isAttachment(present))) {
            map_.assign({id, present, false, true});
            place = present;
            continue;
        }
        const OxDbObject* const owner = ObjectStore::objectOf(place);
        const bool isContainer = oxrxCast<OxDbNamedEntries>(owner) || oxrxCast<OxDbBlockTableRecord>(owner);
        // The owner is neither a dictionary, a table nor a block. Only its class would know how to add a part to it.
        if (owner && !isOwnerCloned && !isContainer) return eOk;
        if (const ErrorStatus status = make(object, place, !isOwnerCloned)) return status;
        if (const ErrorStatus status = makeOwned()) return status;
        place = targetOf(id);
        if (place.isNull()) return eOk;
    }
    return eOk;
}

// --- translation ---

OxDbObject* CloneOperation::cloneOf(const OxDbIdPair& pair) const {
    OxDbObject* const object = pair.isCloned ? ObjectStore::objectOf(pair.target) : nullptr;
    return object && object->isObjectIdsInFlux() ? object : nullptr;
}

ErrorStatus CloneOperation::translate() {
    if (broken_) return broken_;
    if (const ErrorStatus status = addWaitingClones()) return status;
    for (const OxDbIdPair& pair : kept_)
        if (!hasPair(pair.source)) map_.assign(pair);
    for (std::size_t i = 0; i < map_.size(); ++i) {
        const OxDbIdPair pair = map_[i];
        OxDbObject* const clone = cloneOf(pair);
        if (!clone) continue;
        const auto status = guardedCall([&] { return translate(*clone, pair.isOwnerTranslated); });
        if (status) return status;
        clone->setObjectIdsInFlux(false);
    }
    // If a listener has chosen another target for a source, delete the clone that was made for it.
    for (const Made& made : made_)
        if (targetOf(made.source) != made.target) eraseClone(made.target);
    return eOk;
}

ErrorStatus CloneOperation::translate(OxDbObject& object, bool keepsOwner) {
    fields_.clear();
    {
        const ScopedReadAccess access(object);
        DwgRecorder out(fields_, OxDbDwgFiler::kIdXlateFiler, &target_);
        if (const ErrorStatus status = object.dwgOutFields(&out)) return status;
    }
    bool isOwner = true;  // the owner is the first id of every record
    fields_.changeIds([&](DwgKind kind, OxDbObjectId id) {
        if (std::exchange(isOwner, false) && keepsOwner) return id;
        OxDbIdPair pair{id, id, false, true};
        if (!map_.compute(pair) && id.database() != &target_) return OxDbObjectId();
        const OxDbObject* const referred = ObjectStore::objectOf(pair.target);
        // An object that the source owns, but that wasn't cloned, still belongs to the source. And a clone that was
        // made for another owner belongs to that owner.
        const bool isOthers = kind == DwgKind::HardOwnershipId && pair.isOwnerTranslated && referred &&
                              referred->ownerId() != object.objectId();
        return referred && !isOthers ? pair.target : OxDbObjectId();
    });
    const ScopedMark beingRead(ObjectAccess::state(object).beingRead);
    DwgPlayer in(fields_, OxDbDwgFiler::kIdXlateFiler, &target_);
    return object.dwgInFields(&in);
}

// --- end of the operation ---

// Erases a clone even if the clone refuses that or a listener throws.
void CloneOperation::eraseClone(OxDbObjectId clone) noexcept {
    OxDbObject* const object = ObjectStore::objectOf(clone);
    if (!object || object->isErased()) return;
    const accessOxDbObjectForWrite writing(object);
    // The ids remain in flux, because they still refer to objects of the source. Undo may restore the clone for a
    // moment.
    quietly([&] { object->erase(); });
    ObjectAccess::state(*object).erased = true;
}

// Erases what belonged to the replaced object, unless the clone has taken it over.
void CloneOperation::erasePartsOfReplaced(const OxDbObject& replaced, OxDbObjectId clone) {
    DwgIdCollector former, kept;
    replaced.dwgOutFields(&former);
    if (const SmartObject<OxDbObject> object(clone); object) object->dwgOutFields(&kept);
    std::unordered_set<OxDbObjectId> stays(kept.hardOwnershipIds.begin(), kept.hardOwnershipIds.end());
    stays.insert(kept.softOwnershipIds.begin(), kept.softOwnershipIds.end());
    for (const auto* const parts : {&former.hardOwnershipIds, &former.softOwnershipIds})
        for (const OxDbObjectId part : *parts)
            if (OxDbObject* const owned = ObjectStore::objectOf(part);
                owned && owned->ownerId() == clone && !stays.contains(part)) {
                const accessOxDbObjectForWrite writing(owned);
                owned->erase();
            }
}

const OxDbObject* CloneOperation::replacedBy(OxDbObjectId clone) const {
    const auto made = std::ranges::find(made_, clone, &Made::target);
    return made == made_.end() ? nullptr : made->replaced.get();
}

void CloneOperation::finish(bool succeeded) noexcept {
    for (; !made_.empty(); made_.pop_back()) {
        Made& made = made_.back();
        if (!succeeded && !made.replaced) {
            eraseClone(made.target);
            continue;
        }
        quietly([&] {
            if (!made.replaced) return;
            // If memory runs out here, unused parts of the replaced object stay in the drawing. That is harmless.
            if (succeeded) return erasePartsOfReplaced(*made.replaced, made.target);
            std::unique_ptr<OxDbObject> dropped;
            OxDbObject* const clone = ObjectStore::objectOf(made.target);
            const accessOxDbObjectForWrite writing(clone);
            // This must not fail. No listeners are notified, because the clone is already marked as modified. No memory
            // is needed, because undo recording is off: the former object is simply put back.
            ObjectAccess::state(*clone).modified = true;
            clone->disableUndoRecording(true);
            if (!replace(*clone, made.replaced, dropped, made.keepsExtensions))
                ObjectStore::objectOf(made.target)->close();
        });
    }
}
