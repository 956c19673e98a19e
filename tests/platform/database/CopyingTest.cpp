/*
 * Copies objects within a drawing and between drawings by deep cloning, cloning with owners,
 * inserting, writing new drawings, exploding and binding. The fixture has two drawings and a
 * listener, which logs the notifications and can refuse the copy, throw or change the id map
 * during translation. Each test builds a small network of owners and pointers, copies part of it,
 * and follows the map from source to clone to see where the references lead. Failed copies must
 * leave the target as it was. A map belongs to one copy, so most tests create a new one for each
 * call.
 */
#include <gtest/gtest.h>

#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbLine.h"
#include "database/OxDbObjectOverrule.h"
#include "database/OxDbProxy.h"
#include "database/OxDbSymbolTable.h"
#include "filers/DwgIdCollector.h"
#include "framework/KivPropertySets.h"
#include "machine/TestMachine.h"
#include "runtime/HostRuntime.h"
#include "runtime/OxRxEvent.h"
#include "runtime/resbuf.h"

using namespace Quarn;
using OxDb::kForWrite;

namespace {

// An object with one reference of each kind.
class Linked : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(Linked);
    OXDB_FIELD(CString, name, setName);
    OXDB_FIELD(OxDbSoftPointerId, softPointer, setSoftPointer);
    OXDB_FIELD(OxDbHardPointerId, hardPointer, setHardPointer);
    OXDB_FIELD(OxDbSoftOwnershipId, softOwned, setSoftOwned);
    OXDB_FIELD(OxDbHardOwnershipId, hardOwned, setHardOwned);
    OXDB_FILED_FIELDS;
};
// The filed fields are how the collector in standsAlone() sees the references of this class. A
// reference that isn't listed below would escape that check.
OXRX_DEFINE_MEMBERS(Linked)
OXDB_DEFINE_FILING(Linked, OxDbObject, record(name_), record(softPointer_), record(hardPointer_), record(softOwned_),
                   record(hardOwned_))

// Throws an exception when it is transformed.
class Fixed : public OxDbLine {
public:
    OXRX_DECLARE_MEMBERS(Fixed);
    // The exception comes in the middle of an insertion, after the clones have been made, and
    // tests the cleanup at that point.
    ErrorStatus subTransformBy(const OxGeMatrix3d&) override { throw std::runtime_error("fixed"); }
};
OXRX_DEFINE_MEMBERS(Fixed)
// An entity that owns another object, and whose fields depend on the drawing.
class Fence : public OxDbLine {
public:
    OXRX_DECLARE_MEMBERS(Fence);
    OXDB_FIELD(OxDbHardOwnershipId, gate, setGate);
    OXDB_FILED_FIELDS;
};
// The check in the filing code below fails the test if a fence is written while it isn't in a
// database. Reading is exempt.
OXRX_DEFINE_MEMBERS(Fence)
OXDB_DEFINE_FILING(Fence, OxDbLine, EXPECT_TRUE(Record::reading || database()); record(gate_))
const HostClasses classes{{u"Linked", u"OxDbObject", oxrxCreate<Linked>, u"LINKED"},
                          {u"Fence", u"OxDbLine", oxrxCreate<Fence>, u"FENCE"},
                          {u"Fixed", u"OxDbLine", oxrxCreate<Fixed>, u"FIXED"}};

// Records the notifications about copies. `onTranslation` may change the id map, as modules do.
class Listener : public OxRxEventReactor {
public:
    // The listener registers itself for the events of all drawings and leaves again in its
    // destructor, so no notification can reach a destroyed listener.
    Listener() { oxrxEvent()->addReactor(this); }
    ~Listener() override { oxrxEvent()->removeReactor(this); }
    void beginInsert(OxDbDatabase*, const OxGeMatrix3d&, OxDbDatabase*) override { log += "insert "; }
    void beginInsert(OxDbDatabase*, const char16_t*, OxDbDatabase*) override { log += "insertBlock "; }
    void otherInsert(OxDbDatabase*, OxDbIdMapping& map, OxDbDatabase*) override { note("other", map); }
    void endInsert(OxDbDatabase*) override { log += "endInsert "; }
    void otherWblock(OxDbDatabase*, OxDbIdMapping& map, OxDbDatabase*) override { note("otherWblock", map); }
    void endWblock(OxDbDatabase*) override { log += "endWblock "; }
    void beginWblockObjects(OxDbDatabase*, OxDbIdMapping& map) override { note("objects", map); }
    void beginDeepCloneXlation(OxDbIdMapping& map, ErrorStatus* status) override {
        note("translate", map);
        // The callback runs before the refusal is reported, so a test can do both. If the callback
        // throws, the status isn't set and the exception reaches the code that sent the
        // notification.
        if (onTranslation) onTranslation(map);
        *status = refusal;
    }
    void abortDeepClone(OxDbIdMapping&) override { log += "abort "; }
    void endDeepClone(OxDbIdMapping&) override { log += "end "; }

    // The log is emptied when it is read, so each check sees only what happened since the previous
    // one.
    std::string take() { return std::exchange(log, {}); }

    std::function<void(OxDbIdMapping&)> onTranslation;
    ErrorStatus refusal = eOk;

private:
    // Adds the context of the map to the event, for example "translate8 ". The number shows which
    // operation sent it, as the same events occur for several kinds of copy.
    void note(const char* what, const OxDbIdMapping& map) {
        log += what + std::to_string(map.deepCloneContext()) + ' ';
    }
    std::string log;
};

class Copying : public testing::Test {
protected:
    // The destructor body runs while both drawings still exist. It finds objects that a copy left
    // open, including after failures and exceptions.
    ~Copying() override {
        EXPECT_EQ(openObjectCount(&drawing), 0);
        EXPECT_EQ(openObjectCount(&other), 0);
    }

    // Sets the owner in the object only. The owner itself doesn't learn of it, so a test that
    // needs a complete ownership must also set one of the owner's ownership fields.
    static OxDbObjectId add(OxDbDatabase& to, const char16_t* name, OxDbObjectId owner = {}) {
        auto* object = new Linked;
        object->setName(name);
        object->setOwnerId(owner);
        OxDbObjectId id;
        EXPECT_EQ(to.addOxDbObject(id, object), eOk);
        object->close();
        return id;
    }
    // Takes a new object, enters it and closes it. An entry with the same name would be replaced
    // and its object erased, so tests that repeat a name rely on that or avoid it.
    template <class T>
    static OxDbObjectId enter(OxDbObjectId dictionary, const char16_t* name, T* object) {
        OxDbObjectId id;
        EXPECT_EQ(OpenedObject<OxDbDictionary>(dictionary, kForWrite)->setAt(name, object, id), eOk);
        object->close();
        return id;
    }
    // The x coordinate identifies the line later, when lines() lists the start points.
    static OxDbObjectId addLine(OxDbDatabase& to, double x) {
        auto* line = new OxDbLine(OxGePoint3d(x, 0, 0), OxGePoint3d(x, 1, 0));
        OxDbObjectId id;
        EXPECT_EQ(OpenedObject<OxDbBlockTableRecord>(to.modelSpaceId(), kForWrite)->appendEntity(id, line), eOk);
        line->close();
        return id;
    }
    // The color tells which drawing a layer's contents came from, even if its id stays the same
    // after a replacement.
    static OxDbObjectId addLayer(OxDbDatabase& to, const char16_t* name, std::uint16_t color) {
        auto* layer = new OxDbLayerTableRecord;
        layer->setName(name);
        OxCmColor value;
        value.setColorIndex(color);
        layer->setColor(value);
        OxDbObjectId id;
        EXPECT_EQ(OpenedObject<OxDbSymbolTable>(to.layerTableId(), kForWrite)->add(layer, id), eOk);
        layer->close();
        return id;
    }
    // Returns a null id if the source isn't in the map. A result that isn't null may still be an
    // erased clone, as the map keeps its pairs after a failed copy.
    static OxDbObjectId target(const OxDbIdMapping& map, OxDbObjectId source) {
        OxDbIdPair pair{source, {}};
        return map.compute(pair) ? pair.target : OxDbObjectId();
    }
    static OxArray<OxDbObjectId> list(std::initializer_list<OxDbObjectId> ids) {
        OxArray<OxDbObjectId> result;
        for (const OxDbObjectId id : ids) result.append(id);
        return result;
    }
    // Returns a null id if the name is missing. The status is ignored because tests use the null
    // id to check that something wasn't copied.
    static OxDbObjectId entry(OxDbObjectId dictionary, const char16_t* name) {
        OxDbObjectId id;
        OpenedObject<OxDbDictionary>(dictionary)->getAt(name, id);
        return id;
    }
    static std::vector<double> lines(const OxDbDatabase& of) {
        std::vector<double> places;
        for (const OxDbObjectId id : OpenedObject<OxDbBlockTableRecord>(of.modelSpaceId())->entities())
            places.push_back(OpenedObject<OxDbLine>(id)->startPoint().x);
        return places;
    }

    // Returns whether all ids in the drawing's objects belong to the drawing itself.
    static bool standsAlone(const OxDbDatabase& drawing) {
        for (std::size_t i = 0; i < drawing.objects().size(); ++i) {
            // Objects that can't be opened, such as erased ones, are skipped. After a failure or a
            // replacement, erased objects remain in the list of the drawing.
            const SmartObject<OxDbObject> object(drawing.objects().idAt(i));
            if (!object) continue;
            DwgIdCollector filed;
            // Filing the fields sorts the ids by kind of reference, so the check reaches the ids
            // of any class without knowing its fields.
            object->dwgOutFields(&filed);
            for (const auto* ids :
                 {&filed.softPointerIds, &filed.hardPointerIds, &filed.softOwnershipIds, &filed.hardOwnershipIds})
                for (const OxDbObjectId id : *ids)
                    if (id.database() != &drawing) return false;
        }
        return true;
    }

    // Members are destroyed in reverse order: the listener unregisters first, and then the
    // drawings are destroyed.
    OxDbDatabase drawing, other;
    Listener listener;
};

}  // namespace

TEST_F(Copying, WithinADrawingClonesOnlyHardOwnedObjects) {
    const OxDbObjectId owner = add(drawing, u"owner"), source = add(drawing, u"source", owner);
    const OxDbObjectId part = add(drawing, u"part", source), friendly = add(drawing, u"friend");
    {
        const OpenedObject<Linked> object(source, kForWrite);
        // The part is owned and also pointed to, while the friend is pointed to and softly owned.
        // This shows how the same target is treated differently depending on the kind of
        // reference.
        object->setHardOwned(part);
        object->setSoftOwned(friendly);
        object->setHardPointer(friendly);
        object->setSoftPointer(part);
        object->createExtensionDictionary();
    }
    undoMark(&drawing);
    const std::size_t before = drawing.objects().size();
    OxDbIdMapping map;
    ASSERT_EQ(drawing.deepCloneObjects(list({source}), owner, map), eOk);
    // The three new objects are the clones of the source, its part and its extension dictionary.
    // The friend isn't hard-owned, so it isn't cloned.
    EXPECT_EQ(drawing.objects().size(), before + 3);
    {
        const OpenedObject<Linked> clone(target(map, source));
        const OpenedObject<Linked> clonedPart(target(map, part));
        EXPECT_EQ(clone->name(), u"source");
        EXPECT_EQ(clone->ownerId(), owner);
        EXPECT_EQ(clone->hardOwned(), clonedPart->objectId());
        EXPECT_EQ(clone->softPointer(), clonedPart->objectId());
        // The friend has no clone, so the pointer to it stays valid within the same drawing. The
        // soft ownership is cleared instead, because the friend can't have two owners.
        EXPECT_EQ(clone->hardPointer(), friendly);
        EXPECT_TRUE(clone->softOwned().isNull());
        EXPECT_EQ(clonedPart->ownerId(), clone->objectId());
        EXPECT_EQ(OpenedObject<OxDbDictionary>(clone->extensionDictionary())->ownerId(), clone->objectId());
        EXPECT_NE(clone->extensionDictionary(), OpenedObject<Linked>(source)->extensionDictionary());
    }
    // Deep cloning doesn't send the notification about the list of objects that cloning between
    // drawings sends first.
    EXPECT_EQ(listener.take(), "translate8 end ");
    undo(&drawing);
    // Undo removes the clones themselves, so their ids report more than an ordinary erasure. Redo
    // must bring them back under the same ids, with the reference between them intact.
    EXPECT_EQ(OpenedObject<Linked>(target(map, source)).status(), ePermanentlyErased);
    redo(&drawing);
    EXPECT_EQ(OpenedObject<Linked>(target(map, source))->hardOwned(), target(map, part));
}

TEST_F(Copying, LeavesNoReferenceToOmittedObjects) {
    const OxDbObjectId dictionary = enter(drawing.namedObjectsDictionaryId(), u"Parts", new OxDbDictionary);
    // The three entries differ in whether they can be cloned: "kept" can, "no" is refused by the
    // overrule below, and the class of "proxy" doesn't have the flag that allows cloning.
    const OxDbObjectId kept = enter(dictionary, u"kept", new Linked), refused = enter(dictionary, u"no", new Linked);
    auto unloaded = std::make_shared<FiledClass>();
    const OxDbObjectId proxy = enter(dictionary, u"proxy", OxDbProxy::make(unloaded, false));
    struct Refusing : OxDbObjectOverrule {
        bool isApplicable(const OxRxObject* object) const override {
            return static_cast<const OxDbObject*>(object)->objectId() == id;
        }
        ErrorStatus deepClone(OxDbObject*, OxDbObjectId, OxDbObject*&, OxDbIdMapping&, bool) override {
            return eNotApplicable;
        }
        OxDbObjectId id;
    } refusing;
    refusing.id = refused;
    OxRxOverrule::addOverrule(Linked::desc(), &refusing);
    OxDbIdMapping map;
    const OxDbObjectId owner = add(drawing, u"owner");
    EXPECT_EQ(drawing.deepCloneObjects(list({dictionary}), owner, map), eOk);
    OxRxOverrule::removeOverrule(Linked::desc(), &refusing);

    const OpenedObject<OxDbDictionary> clone(target(map, dictionary));
    // An omitted entry must not leave a name that leads to nothing or back to the original, so the
    // cloned dictionary has one entry instead of three.
    EXPECT_EQ(clone->numEntries(), 1u);
    CString name;
    EXPECT_EQ(clone->nameAt(target(map, kept), name), eOk);
    EXPECT_TRUE(target(map, proxy).isNull());
    // The proxy shares this class description. Setting the flag is therefore enough to make the
    // existing proxy cloneable, and its clone keeps the same class.
    unloaded->proxyFlags = OxDb::kCloningAllowed;
    OxDbIdMapping again;
    EXPECT_EQ(drawing.deepCloneObjects(list({proxy}), owner, again), eOk);
    EXPECT_EQ(OxDbProxy::of(OpenedObject<OxDbObject>(target(again, proxy)).get())->originalClass(), unloaded);
}

TEST_F(Copying, RespectsNamesAndOwnersInTheTarget) {
    const OxDbObjectId named = drawing.namedObjectsDictionaryId(), source = enter(named, u"A", new Linked);
    const OxDbObjectId others = enter(named, u"Others", new OxDbDictionary);
    enter(others, u"A", new Linked);
    for (const OxDbObjectId owner : {named, others}) {
        OxDbIdMapping map;
        // Deep cloning neither renames nor replaces. Both dictionaries already have an "A", in the
        // first case the source itself, so both copies fail.
        EXPECT_EQ(drawing.deepCloneObjects(list({source}), owner, map), eDuplicateKey);
    }
    // A new drawing can also be written from objects that aren't entities.
    OxDbDatabase* made = nullptr;
    // The caller becomes the owner of the new drawing, so the result is put into a unique_ptr at
    // once.
    ASSERT_EQ(drawing.wblock(made, list({source, addLine(drawing, 1)}), OxGePoint3d()), eOk);
    const std::unique_ptr<OxDbDatabase> written(made);
    EXPECT_FALSE(entry(written->namedObjectsDictionaryId(), u"A").isNull());
    EXPECT_EQ(lines(*written), std::vector<double>{1});
}

TEST_F(Copying, RemovesAllClonesAfterAFailure) {
    // The names differ only in case, so the copy would replace the layer with color 1 by the one
    // with color 2. The refusal comes later, which means that this replacement has to be undone
    // too.
    const OxDbObjectId present = addLayer(other, u"Road", 1), used = addLayer(drawing, u"ROAD", 2);
    const OxDbObjectId source = add(drawing, u"source");
    OpenedObject<Linked>(source, kForWrite)->setHardPointer(used);
    listener.refusal = eInvalidInput;
    OxDbIdMapping map;
    EXPECT_EQ(drawing.wblockCloneObjects(list({source}), other.namedObjectsDictionaryId(), map, OxDb::kReplacePresent),
              eInvalidInput);
    EXPECT_EQ(listener.take(), "objects11 translate11 abort ");
    // The map still leads to the clone, but the clone is erased and has no entry in the
    // dictionary.
    EXPECT_TRUE(target(map, source).isErased());
    EXPECT_EQ(OpenedObject<OxDbLayerTableRecord>(present)->color().colorIndex(), 1);
    CString name;
    EXPECT_EQ(OpenedObject<OxDbDictionary>(other.namedObjectsDictionaryId())->nameAt(target(map, source), name),
              eKeyNotFound);
    // The map of the failed copy can't be used again, because its clones are erased. The call
    // stops with eWasErased before the listener's refusal can take effect.
    EXPECT_EQ(drawing.wblockCloneObjects(list({source}), other.namedObjectsDictionaryId(), map, OxDb::kKeepPresent),
              eWasErased);
    listener.onTranslation = [](OxDbIdMapping&) { throw std::runtime_error("listener"); };
    OxDbIdMapping again;
    // An exception from a listener isn't turned into a status. It reaches the caller, but the
    // clones must be erased on the way just as after a refusal.
    EXPECT_THROW(drawing.deepCloneObjects(list({source}), drawing.namedObjectsDictionaryId(), again),
                 std::runtime_error);
    EXPECT_TRUE(target(again, source).isErased());
}

TEST_F(Copying, ErasesFailedClonesWhileTheirIdsAreInFlux) {
    struct : OxDbObjectOverrule {
        bool isApplicable(const OxRxObject*) const override { return true; }
        ErrorStatus erase(OxDbObject* object, bool erasing) override {
            // An object may react to its erasure by following its ids. During a failed copy these
            // still lead to the originals, so the object must be able to see that they haven't
            // been translated yet.
            isInFlux = object->isObjectIdsInFlux();
            return OxDbObjectOverrule::erase(object, erasing);
        }
        bool isInFlux = false;
    } watching;
    OxRxOverrule::addOverrule(Linked::desc(), &watching);
    listener.refusal = eInvalidInput;
    OxDbIdMapping map;
    EXPECT_EQ(drawing.deepCloneObjects(list({add(drawing, u"source")}), drawing.namedObjectsDictionaryId(), map),
              eInvalidInput);
    EXPECT_TRUE(watching.isInFlux);
    OxRxOverrule::removeOverrule(Linked::desc(), &watching);
}

TEST_F(Copying, KeepsOrReplacesRecordsOfTheSameName) {
    for (const auto mode : {OxDb::kKeepPresent, OxDb::kReplacePresent}) {
        OxDbDatabase to;
        const bool replaces = mode == OxDb::kReplacePresent;
        // The names match the present "Road" regardless of case. They also differ between the
        // rounds, but for the symbol table they are one name, which is why the layer is renamed at
        // the end of each round.
        const OxDbObjectId present = addLayer(to, u"Road", 1),
                           used = addLayer(drawing, replaces ? u"road" : u"ROAD", 2);
        const OxDbObjectId line = addLine(drawing, 0);
        OpenedObject<OxDbLine>(line, kForWrite)->setLayer(used);
        OxDbIdMapping map;
        ASSERT_EQ(drawing.wblockCloneObjects(list({line}), to.modelSpaceId(), map, mode), eOk);
        // In both modes the line uses the layer with the present id. Replacing changes the
        // contents under that id, so the color is 2 after a replacement and otherwise 1, and
        // existing references in the target stay valid.
        EXPECT_EQ(OpenedObject<OxDbLine>(target(map, line))->layerId(), present);
        EXPECT_EQ(OpenedObject<OxDbLayerTableRecord>(present)->color().colorIndex(), replaces ? 2 : 1);
        EXPECT_EQ(openObjectCount(&to), 0);
        OpenedObject<OxDbLayerTableRecord>(used, kForWrite)->setName(u"other");
    }
}

TEST_F(Copying, InsertingOnlyReplacesNamedObjectsThatAreUsed) {
    const auto addBook = [](OxDbDatabase& to, const char16_t* text) {
        const OxDbObjectId book = enter(to.namedObjectsDictionaryId(), u"Book", new OxDbDictionary);
        for (const char16_t* name : {u"Used", u"Unused"}) {
            auto* const page = new Linked;
            page->setName(text);
            enter(book, name, page);
        }
        return book;
    };
    const OxDbObjectId book = addBook(drawing, u"new"), present = addBook(other, u"old");
    auto* const index = new Linked;
    // The index exists only in the source, so it is copied. It needs the used page through a hard
    // pointer, but refers to the other page only through a soft one.
    index->setHardPointer(entry(book, u"Used"));
    index->setSoftPointer(entry(book, u"Unused"));
    enter(book, u"Index", index);
    // The used page is replaced because a copied object depends on it. The other page keeps its
    // old text, and the soft pointer of the index is led to the page that the target already has.
    ASSERT_EQ(other.insert(OxGeMatrix3d::kIdentity, &drawing, true, OxDb::kReplacePresent), eOk);
    const OxDbObjectId used = entry(present, u"Used"), unused = entry(present, u"Unused");
    EXPECT_EQ(OpenedObject<Linked>(used)->name(), u"new");
    EXPECT_EQ(OpenedObject<Linked>(unused)->name(), u"old");
    const OpenedObject<Linked> copied(entry(present, u"Index"));
    EXPECT_EQ(copied->hardPointer(), used);
    EXPECT_EQ(copied->softPointer(), unused);
}

TEST_F(Copying, ReplacesLayerZeroOnlyIfItIsCopiedItself) {
    // The line weight of 50 marks the target's layer, so that a replacement can be recognized.
    OpenedObject<OxDbLayerTableRecord>(other.layerZero(), kForWrite)->setLineWeight(50);
    const OxDbObjectId line = addLine(drawing, 0);
    OpenedObject<OxDbLine>(line, kForWrite)->setLayer(drawing.layerZero());
    OxDbIdMapping map;
    ASSERT_EQ(drawing.wblockCloneObjects(list({line}), other.modelSpaceId(), map, OxDb::kReplacePresent), eOk);
    EXPECT_EQ(OpenedObject<OxDbLine>(target(map, line))->layerId(), other.layerZero());
    // The layer was needed only because the line refers to it. Then the target's own layer "0" is
    // used unchanged, even in the replacing mode. Naming the layer in the list of objects is what
    // replaces it.
    EXPECT_EQ(OpenedObject<OxDbLayerTableRecord>(other.layerZero())->lineWeight(), 50);
    OxDbIdMapping again;
    const OxArray<OxDbObjectId> zero = list({drawing.layerZero()});
    ASSERT_EQ(drawing.wblockCloneObjects(zero, other.layerTableId(), again, OxDb::kReplacePresent), eOk);
    EXPECT_NE(OpenedObject<OxDbLayerTableRecord>(other.layerZero())->lineWeight(), 50);
}

TEST_F(Copying, CanReplaceARecordAfterAListenerPreventedIt) {
    struct : OxDbDatabaseReactor {
        // The exception comes when an object of the target is first changed, so the replacement is
        // interrupted inside the database code and not at the translation.
        void objectOpenedForModify(const OxDbDatabase*, const OxDbObject*) override { throw std::runtime_error(""); }
    } failing;
    const OxDbObjectId present = addLayer(other, u"Road", 1), source = addLayer(drawing, u"Road", 2);
    const auto copy = [&] {
        // The map is created within the lambda, since the map of the interrupted copy would still
        // contain its erased clones.
        OxDbIdMapping map;
        return drawing.wblockCloneObjects(list({source}), other.layerTableId(), map, OxDb::kReplacePresent);
    };
    other.addReactor(&failing);
    EXPECT_THROW(copy(), std::runtime_error);
    other.removeReactor(&failing);
    EXPECT_EQ(OpenedObject<OxDbLayerTableRecord>(present)->color().colorIndex(), 1);
    // The second attempt must find the record as it was before the first one. Anything left half
    // replaced would show here or in the color above.
    EXPECT_EQ(copy(), eOk);
    EXPECT_EQ(OpenedObject<OxDbLayerTableRecord>(present)->color().colorIndex(), 2);
}

TEST_F(Copying, KeepsWhatOtherModulesStoredWithAReplacedLayer) {
    const auto addData = [](OxDbObjectId layer, const char16_t* application) {
        const OpenedObject<OxDbObject> object(layer, kForWrite);
        object->createExtensionDictionary();
        // Each module stores two kinds of data with the layer: an entry in the extension
        // dictionary and extended data under its application name. Both must be merged when the
        // layer is replaced.
        enter(object->extensionDictionary(), application, new Linked);
        EXPECT_EQ(object->setXData(ResbufChain(resbufNew(1001, application)).get()), eOk);
    };
    const OxDbObjectId present = addLayer(other, u"Road", 1), source = addLayer(drawing, u"Road", 2);
    addData(present, u"Theirs");
    addData(source, u"Ours");
    const OxDbObjectId dictionary = OpenedObject<OxDbObject>(present)->extensionDictionary();
    const OxDbObjectId theirs = entry(dictionary, u"Theirs");
    // The refused copy comes first and must leave no trace, because the second round works on the
    // same layers. After it the color is 1 and "Ours" is missing. After the successful copy the
    // color is 2 and "Ours" stands beside "Theirs".
    for (const ErrorStatus result : {eInvalidInput, eOk}) {
        listener.refusal = result;
        OxDbIdMapping map;
        ASSERT_EQ(drawing.wblockCloneObjects(list({source}), other.layerTableId(), map, OxDb::kReplacePresent), result);
        const OpenedObject<OxDbLayerTableRecord> layer(present);
        EXPECT_EQ(layer->color().colorIndex(), result ? 1 : 2);
        // The dictionary keeps its id, so modules that remember it or one of its entries still
        // find their data.
        EXPECT_EQ(layer->extensionDictionary(), dictionary);
        EXPECT_EQ(entry(dictionary, u"Theirs"), theirs);
        EXPECT_EQ(entry(dictionary, u"Ours").isNull(), bool(result));
        EXPECT_TRUE(ResbufChain(layer->xData(u"Theirs")));
        EXPECT_EQ(!ResbufChain(layer->xData(u"Ours")), bool(result));
    }
    EXPECT_FALSE(theirs.isEffectivelyErased());
    EXPECT_TRUE(standsAlone(other));
}

TEST_F(Copying, WithinADrawingKeepsReferencedObjects) {
    const OxDbObjectId layer = addLayer(drawing, u"Road", 1), line = addLine(drawing, 0);
    OpenedObject<OxDbLine>(line, kForWrite)->setLayer(layer);
    // The address is kept only for comparison. If the layer were replaced by a copy of itself,
    // another object would be open under the same id below.
    const OxDbObject* const record = OpenedObject<OxDbObject>(layer).get();
    OxDbIdMapping map;
    ASSERT_EQ(drawing.wblockCloneObjects(list({line}), drawing.modelSpaceId(), map, OxDb::kReplacePresent), eOk);
    // The line is the one object in the map. The layer belongs to the same drawing and needs no
    // counterpart, so the replacing mode doesn't apply to it.
    EXPECT_EQ(map.size(), 1u);
    EXPECT_EQ(OpenedObject<OxDbObject>(layer).get(), record);
    EXPECT_EQ(OpenedObject<OxDbLine>(target(map, line))->layerId(), layer);
}

TEST_F(Copying, ErasesTheEntitiesOfAReplacedBlock) {
    const auto block = [](OxDbDatabase& in, double x) {
        auto* record = new OxDbBlockTableRecord;
        record->setName(u"Tree");
        OxDbObjectId id, line;
        EXPECT_EQ(OpenedObject<OxDbSymbolTable>(in.blockTableId(), kForWrite)->add(record, id), eOk);
        auto* entity = new OxDbLine(OxGePoint3d(x, 0, 0), OxGePoint3d());
        EXPECT_EQ(record->appendEntity(line, entity), eOk);
        entity->close();
        record->close();
        return std::pair(id, line);
    };
    const auto [present, former] = block(other, 1);
    const auto [source, line] = block(drawing, 2);
    OxDbIdMapping map;
    ASSERT_EQ(drawing.wblockCloneObjects(list({source}), other.blockTableId(), map, OxDb::kReplacePresent), eOk);
    // The block keeps its id, but not its entities. The former line is erased, and the list holds
    // the clone of the other line, so the contents of the two blocks aren't mixed.
    EXPECT_EQ(target(map, source), present);
    EXPECT_TRUE(former.isErased());
    const OpenedObject<OxDbBlockTableRecord> replaced(present);
    ASSERT_FALSE(replaced->entities().begin() == replaced->entities().end());
    EXPECT_EQ(*replaced->entities().begin(), target(map, line));
}

TEST_F(Copying, GivesANumberedBlockTheNextFreeNumber) {
    OxDbObjectId present, source;
    ASSERT_EQ(addNewRecord<OxDbBlockTableRecord>(other.blockTableId(), u"*U", present), eOk);
    ASSERT_EQ(addNewRecord<OxDbBlockTableRecord>(drawing.blockTableId(), u"*U", source), eOk);
    // Both drawings have a "*U1", but equal numbers don't mean equal blocks. So neither mode
    // matches them by name: the first copy becomes "*U2" and the second "*U3", and the source
    // keeps its name.
    for (const auto& [mode, name] : {std::pair{OxDb::kKeepPresent, u"*U2"}, {OxDb::kReplacePresent, u"*U3"}}) {
        OxDbIdMapping map;
        ASSERT_EQ(drawing.wblockCloneObjects(list({source}), other.blockTableId(), map, mode), eOk);
        EXPECT_EQ(OpenedObject<OxDbBlockTableRecord>(target(map, source))->getName(), name);
        EXPECT_TRUE(OpenedObject<OxDbSymbolTable>(drawing.blockTableId())->has(u"*U1"));
    }
    OxDbIdMapping map;
    // The block is already in the table to which it is to be copied, so this call creates nothing.
    // deepCloneObjects() does make a copy, which takes the next number, 4.
    ASSERT_EQ(other.wblockCloneObjects(list({present}), other.blockTableId(), map, OxDb::kKeepPresent), eOk);
    EXPECT_FALSE(OpenedObject<OxDbSymbolTable>(other.blockTableId())->has(u"*U4")) << "copied within its drawing";
    OxDbIdMapping deep;
    EXPECT_EQ(other.deepCloneObjects(list({present}), other.blockTableId(), deep), eOk);
    EXPECT_EQ(OpenedObject<OxDbBlockTableRecord>(target(deep, present))->getName(), u"*U4");
}

TEST_F(Copying, ClonesTheOwnersOfAReferencedObject) {
    for (const bool isFree : {true, false}) {
        OxDbDatabase to;
        // In the second round the name of the root is already taken in the target by an object
        // that has none of the descendants.
        if (!isFree) enter(to.namedObjectsDictionaryId(), u"Root", new Linked);
        const OxDbObjectId present = entry(drawing.namedObjectsDictionaryId(), u"Root");
        // The root of the first round is used again. Entering another one under the same name
        // would erase it.
        const OxDbObjectId root =
            present.isNull() ? enter(drawing.namedObjectsDictionaryId(), u"Root", new Linked) : present;
        OxDbObjectId way[] = {root, add(drawing, u"1", root), {}, {}};
        way[2] = add(drawing, u"2", way[1]);
        way[3] = add(drawing, u"3", way[2]);
        const OxDbObjectId source = add(drawing, u"source");
        OpenedObject<Linked>(source, kForWrite)->setHardPointer(way[3]);

        OxDbIdMapping map;
        const OxDbObjectId owner = enter(to.namedObjectsDictionaryId(), u"Owner", new OxDbDictionary);
        ASSERT_EQ(drawing.wblockCloneObjects(list({source}), owner, map, OxDb::kReplacePresent), eOk);
        const OxDbObjectId pointer = OpenedObject<Linked>(target(map, source))->hardPointer();
        // If the root can be copied, the pointer leads to the clone of object 3. If its name is
        // taken, there is no place for the chain below it, and the pointer is cleared rather than
        // left pointing into the other drawing.
        EXPECT_EQ(pointer.isNull(), !isFree);
        OxDbObjectId up = pointer;
        // Goes up from the clone of object 3 through 2 and 1 to the root. The last step reaches
        // the named objects dictionary, so the whole chain has been cloned with matching owners.
        for (int level = 3; isFree && level >= 0; --level) {
            EXPECT_EQ(up, target(map, way[level])) << level;
            up = OpenedObject<Linked>(up)->ownerId();
        }
        EXPECT_EQ(up, isFree ? to.namedObjectsDictionaryId() : OxDbObjectId());
    }
}

// The pointer leads into a dictionary that is itself cloned with all its entries.
TEST_F(Copying, RedirectsPointersIntoAClonedDictionary) {
    for (const auto mode : {OxDb::kKeepPresent, OxDb::kReplacePresent}) {
        OxDbDatabase from, to;
        const OxDbObjectId dictionary = enter(from.namedObjectsDictionaryId(), u"Parts", new OxDbDictionary);
        const OxDbObjectId inner = enter(dictionary, u"Small", new OxDbDictionary);
        const OxDbObjectId used = enter(inner, u"used", new Linked), source = add(from, u"source");
        // The pointer leads two dictionaries down. To give it a target, the copy has to create
        // "Parts" and "Small" and also their entry, without cloning the entry twice.
        OpenedObject<Linked>(source, kForWrite)->setHardPointer(used);
        OxDbIdMapping map;
        ASSERT_EQ(from.wblockCloneObjects(list({source}), to.namedObjectsDictionaryId(), map, mode), eOk);
        const OxDbObjectId copied = entry(entry(to.namedObjectsDictionaryId(), u"Parts"), u"Small");
        EXPECT_EQ(OpenedObject<Linked>(target(map, source))->hardPointer(), entry(copied, u"used"));
        EXPECT_EQ(entry(copied, u"used").database(), &to);
        // The source must keep its own entry, as only the clones may be moved into new
        // dictionaries.
        EXPECT_EQ(entry(inner, u"used"), used);
        EXPECT_TRUE(standsAlone(from) && standsAlone(to));
    }
}

TEST_F(Copying, KeepsTheDefinitionOfAPropertySet) {
    KivDict definitions(u"KIV_PROPERTY_SET_DEFS", KivPropertySetDefinition::desc(), 0, false, &drawing);
    auto* const definition = static_cast<KivPropertySetDefinition*>(definitions.newRecord());
    ASSERT_EQ(definitions.add(u"Pipes", definition), eOk);
    definition->close();
    const OxDbObjectId line = addLine(drawing, 1);
    // The line owns the property set through its extension dictionary, and the set refers to a
    // definition elsewhere in the drawing. The copy has to follow both steps.
    ASSERT_EQ(kivAttachPropertySet(*OpenedObject<OxDbLine>(line, kForWrite), definition->objectId()), eOk);
    OxDbIdMapping map;
    ASSERT_EQ(drawing.wblockCloneObjects(list({line}), other.modelSpaceId(), map, OxDb::kKeepPresent), eOk);
    std::vector<OxDbObjectId> sets;
    ASSERT_EQ(kivPropertySetIds(*OpenedObject<OxDbLine>(target(map, line)), sets), eOk);
    const OxDbObjectId copied = OpenedObject<KivPropertySet>(sets[0])->definitionId();
    // The definition is copied into a dictionary of the same name, which the target didn't have
    // before. It can then be found by name as well as by the id in the set.
    EXPECT_EQ(copied, entry(entry(other.namedObjectsDictionaryId(), u"KIV_PROPERTY_SET_DEFS"), u"Pipes"));
    EXPECT_EQ(copied.database(), &other);
    EXPECT_TRUE(standsAlone(drawing) && standsAlone(other));
}

TEST_F(Copying, GivesEachCopyAUniqueName) {
    // These objects have no names. They also have the same handles, like objects in drawings that were created from the
    // same template.
    const OxDbObjectId to = enter(drawing.namedObjectsDictionaryId(), u"To", new OxDbDictionary);
    OxDbDatabase first, second;
    for (OxDbDatabase* const from : {&first, &second, &first}) {
        OxDbIdMapping map;
        const OxDbObjectId one = add(*from, u"one"), two = add(*from, u"two");
        ASSERT_EQ(from->wblockCloneObjects(list({one, two}), to, map, OxDb::kReplacePresent), eOk);
    }
    // Three rounds with two objects each give six entries. If names were made from the handles
    // alone, later copies would replace earlier ones, since the mode is to replace.
    EXPECT_EQ(OpenedObject<OxDbDictionary>(to)->numEntries(), 6u);

    // Two sources in the same call have the same name.
    for (const auto mode : {OxDb::kKeepPresent, OxDb::kReplacePresent}) {
        const OxDbObjectId named = first.namedObjectsDictionaryId();
        const OxDbObjectId one = enter(enter(named, u"A", new OxDbDictionary), u"Same", new Linked);
        const OxDbObjectId two = enter(enter(named, u"B", new OxDbDictionary), u"Same", new Linked);
        OxDbIdMapping map;
        // These names were given by the drawing, so they aren't changed to make them unique.
        // Replacing the first clone with the second would lose an object, so even that mode fails,
        // and the six entries remain.
        EXPECT_EQ(first.wblockCloneObjects(list({one, two}), to, map, mode), eDuplicateKey);
        EXPECT_EQ(OpenedObject<OxDbDictionary>(to)->numEntries(), 6u);
    }
}

TEST_F(Copying, FailsIfADictionaryWouldContainItself) {
    const OxDbObjectId outer = enter(drawing.namedObjectsDictionaryId(), u"Outer", new OxDbDictionary);
    const OxDbObjectId inner = enter(outer, u"Inner", new OxDbDictionary);
    // The copy would be placed inside the dictionary that is being copied, either directly or one
    // level further down. Both levels must be checked.
    for (const OxDbObjectId owner : {outer, inner}) {
        OxDbIdMapping map;
        EXPECT_EQ(drawing.deepCloneObjects(list({outer}), owner, map), eInvalidInput);
    }
    // Objects that aren't dictionaries may contain a copy of themselves.
    const OxDbObjectId line = addLine(drawing, 1);
    OpenedObject<OxDbLine>(line, kForWrite)->createExtensionDictionary();
    const OxDbObjectId own = OpenedObject<OxDbLine>(line)->extensionDictionary();
    OxDbIdMapping map;
    ASSERT_EQ(drawing.deepCloneObjects(list({line}), own, map), eOk);
    // The copy of the line becomes an entry in the line's own extension dictionary.
    EXPECT_EQ(OpenedObject<OxDbDictionary>(own)->defaultId(), target(map, line));
    // The cloned dictionary is empty: it holds what the original had when the copy began, not the
    // copy that was added to it. Otherwise the cloning wouldn't end.
    EXPECT_EQ(OpenedObject<OxDbDictionary>(target(map, own))->numEntries(), 0u);
}

TEST_F(Copying, GivesEachCloneOnlyOneOwner) {
    // The shelf is cloned because its book refers to it. But the cloned shelf doesn't list the cloned book, which is in
    // another dictionary.
    const OxDbObjectId shelf = enter(drawing.namedObjectsDictionaryId(), u"Shelf", new OxDbDictionary);
    const OxDbObjectId book = enter(shelf, u"Book", new Linked);
    OpenedObject<Linked>(book, kForWrite)->setHardPointer(shelf);
    const OxDbObjectId to = enter(other.namedObjectsDictionaryId(), u"To", new OxDbDictionary);
    OxDbIdMapping map;
    ASSERT_EQ(drawing.wblockCloneObjects(list({book}), to, map, OxDb::kKeepPresent), eOk);
    // The book goes into the requested dictionary, although its original owner is cloned too. If
    // the cloned shelf also listed it, the two would disagree about the owner.
    EXPECT_EQ(OpenedObject<Linked>(target(map, book))->ownerId(), to);
    EXPECT_EQ(OpenedObject<OxDbDictionary>(target(map, shelf))->numEntries(), 0u);

    // If a reference is in the block that it shows, it is exploded only once.
    addLine(drawing, 1);
    auto* reference = new OxDbBlockReference;
    reference->setBlockTableRecord(drawing.modelSpaceId());
    OxDbObjectId id;
    ASSERT_EQ(OpenedObject<OxDbBlockTableRecord>(drawing.modelSpaceId(), kForWrite)->appendEntity(id, reference), eOk);
    reference->close();
    EXPECT_EQ(OpenedObject<OxDbBlockReference>(id)->explodeToOwnerSpace(), eOk);
    std::size_t count = 0;
    for (auto at = OpenedObject<OxDbBlockTableRecord>(drawing.modelSpaceId())->entities().begin();
         at != std::default_sentinel; ++at)
        ++count;
    // The model space holds a line and the reference, and exploding adds one copy of each: 2 + 2 =
    // 4. Entities added during the explosion aren't copied again.
    EXPECT_EQ(count, 4u);
}

TEST_F(Copying, ExplodesABlockWithEverythingThatItsEntitiesOwn) {
    auto* const made = new Fence;
    OxDbObjectId fence;
    ASSERT_EQ(OpenedObject<OxDbBlockTableRecord>(other.modelSpaceId(), kForWrite)->appendEntity(fence, made), eOk);
    made->createExtensionDictionary();
    made->close();
    enter(OpenedObject<Fence>(fence)->extensionDictionary(), u"Note", new Linked);
    // The gate belongs to the fence in both directions: its owner is set here and the fence's own
    // field in the next statement. The note above hangs on the extension dictionary instead, so
    // both ways of owning are covered.
    const OxDbObjectId gate = add(other, u"Gate", fence);
    OpenedObject<Fence>(fence, kForWrite)->setGate(gate);
    OxDbObjectId block, shown, last;
    // The fence is copied twice: into the block definition here, and from there into the model
    // space by the explosion. What it owns must survive both steps.
    ASSERT_EQ(drawing.insert(block, u"Block", &other), eOk);
    auto* const reference = new OxDbBlockReference({}, block);
    ASSERT_EQ(OpenedObject<OxDbBlockTableRecord>(drawing.modelSpaceId(), kForWrite)->appendEntity(shown, reference),
              eOk);
    reference->close();
    ASSERT_EQ(OpenedObject<OxDbBlockReference>(shown)->explodeToOwnerSpace(), eOk);
    // New entities are appended at the end, so the last id is the exploded fence. The reference
    // itself comes before it.
    for (const OxDbObjectId id : OpenedObject<OxDbBlockTableRecord>(drawing.modelSpaceId())->entities()) last = id;
    const OxDbObjectId dictionary = OpenedObject<OxDbLine>(last)->extensionDictionary();
    EXPECT_FALSE(entry(dictionary, u"Note").isNull());
    EXPECT_EQ(OpenedObject<OxDbObject>(dictionary)->ownerId(), last);
    const SmartObject<Linked> part(OpenedObject<Fence>(last)->gate());
    ASSERT_TRUE(part);
    EXPECT_EQ(part->name(), u"Gate");
    // The owners must be the new fence, not the one in the block, or erasing the block would take
    // the parts with it.
    EXPECT_EQ(part->ownerId(), last);
}

TEST_F(Copying, ErasesWhatAReplacedObjectOwned) {
    // Builds the same structure in both drawings: an owner with one softly and one hard-owned
    // object, registered in both directions.
    const auto make = [](OxDbDatabase& in) {
        const OxDbObjectId root = enter(in.namedObjectsDictionaryId(), u"Parts", new OxDbDictionary);
        const OxDbObjectId owner = enter(root, u"Owner", new Linked);
        const OxDbObjectId soft = add(in, u"soft", owner), hard = add(in, u"hard", owner);
        const OpenedObject<Linked> object(owner, kForWrite);
        object->setSoftOwned(soft);
        object->setHardOwned(hard);
        return std::array{owner, soft, hard};
    };
    const auto former = make(other), source = make(drawing);
    OxDbIdMapping map;
    const OxDbObjectId to = entry(other.namedObjectsDictionaryId(), u"Parts");
    ASSERT_EQ(drawing.wblockCloneObjects(list({source[0]}), to, map, OxDb::kReplacePresent), eOk);
    // The owner keeps its id in the target, but its contents come from the source. The two objects
    // that the former one owned would then have no owner, so they are erased whatever the kind of
    // ownership.
    EXPECT_EQ(target(map, source[0]), former[0]);
    EXPECT_TRUE(former[1].isErased() && former[2].isErased());
    EXPECT_FALSE(target(map, source[2]).isErased());
}

// Styles are copied in this way: the first call is deferred, then the map changes, and the second call continues the
// copy.
TEST_F(Copying, CanBeDeferredAndControlledByTheIdMap) {
    const OxDbObjectId better = add(other, u"better"), source = add(drawing, u"source"), used = add(drawing, u"used");
    OpenedObject<Linked>(source, kForWrite)->setHardPointer(used);
    const OxDbObjectId to = other.namedObjectsDictionaryId();
    OxDbIdMapping map;
    // The last argument defers the second half of the copy. The clones exist afterwards, but their
    // ids aren't translated yet, and the listener has heard only of the first step.
    ASSERT_EQ(drawing.wblockCloneObjects(list({source}), to, map, OxDb::kReplacePresent, true), eOk);
    EXPECT_EQ(listener.take(), "objects11 ");
    const OxDbObjectId clone = target(map, source), spare = target(map, used);
    EXPECT_EQ(OpenedObject<Linked>(clone)->hardPointer(), used) << "in flux";
    // Just before the ids are translated, the used object is mapped to an existing object of the
    // target instead of its clone.
    listener.onTranslation = [&](OxDbIdMapping& pairs) { pairs.assign({used, better, false, true}); };
    ASSERT_EQ(drawing.wblockCloneObjects(list({source}), to, map, OxDb::kReplacePresent), eOk);
    EXPECT_EQ(listener.take(), "translate11 end ");
    // The second call recognizes the clones by the map and doesn't make new ones. The pointer
    // follows the changed pair, and the clone that lost its place in the map is erased so that it
    // isn't left without a use.
    EXPECT_EQ(target(map, source), clone);
    EXPECT_EQ(OpenedObject<Linked>(clone)->hardPointer(), better);
    EXPECT_TRUE(spare.isErased());
}

TEST_F(Copying, InsertsModelSpaceAndNamedObjects) {
    addLine(drawing, 1);
    const OxDbObjectId line = addLine(other, 2);
    OpenedObject<OxDbLine>(line, kForWrite)->setLayer(addLayer(other, u"New", 3));
    OpenedObject<OxDbLayerTableRecord>(drawing.layerZero(), kForWrite)->setIsLocked(true);
    const OxDbObjectId named = drawing.namedObjectsDictionaryId();
    const OxDbObjectId root = enter(named, u"Root", new Linked);
    enter(other.namedObjectsDictionaryId(), u"Root", new Linked);
    enter(other.namedObjectsDictionaryId(), u"Free", new Linked);
    enter(other.materialDictionaryId(), u"Brick", new Linked);

    ASSERT_EQ(drawing.insert(OxGeMatrix3d().setTranslation(OxGeVector3d(10, 0, 0)), &other), eOk);
    EXPECT_EQ(listener.take(), "insert other20 translate20 end endInsert ");
    // The present line stays at 1, and the inserted one moves by the transformation from 2 to 12.
    // The source keeps its line at 2.
    EXPECT_EQ(lines(drawing), (std::vector<double>{1, 12}));
    EXPECT_EQ(lines(other), std::vector<double>{2});
    // The name "Root" is taken, so the present object stays. "Free" and the material "Brick" have
    // no counterpart and are added, which shows that nested dictionaries are merged and not
    // skipped because they exist.
    EXPECT_EQ(entry(named, u"Root"), root);
    EXPECT_FALSE(entry(named, u"Free").isNull());
    EXPECT_FALSE(entry(drawing.materialDictionaryId(), u"Brick").isNull());
    EXPECT_TRUE(OpenedObject<OxDbSymbolTable>(drawing.layerTableId())->has(u"New"));

    OxDbObjectId block, none;
    ASSERT_EQ(drawing.insert(block, u"Site", &other), eOk);
    // Block names ignore case, so "site" is a duplicate. The call fails before anything is cloned,
    // but the listener still gets a start and an end.
    EXPECT_EQ(drawing.insert(none, u"site", &other), eDuplicateKey);
    EXPECT_EQ(listener.take(), "insertBlock other20 translate20 end endInsert insertBlock endInsert ");
    EXPECT_FALSE(OpenedObject<OxDbBlockTableRecord>(block)->entities().begin() == std::default_sentinel);
}

TEST_F(Copying, NotifiesListenersOfTheEndIfAnObjectThrows) {
    OxDbObjectId id;
    auto* const fixed = new Fixed;
    ASSERT_EQ(OpenedObject<OxDbBlockTableRecord>(other.modelSpaceId(), kForWrite)->appendEntity(id, fixed), eOk);
    fixed->close();
    EXPECT_THROW(drawing.insert(OxGeMatrix3d().setTranslation(OxGeVector3d(1, 0, 0)), &other), std::runtime_error);
    // The translation had already succeeded when the transformation threw. Listeners must still
    // hear of the abort and then of the end, so that they can drop what they remembered about this
    // insertion.
    EXPECT_EQ(listener.take(), "insert other20 translate20 abort endInsert ");
    EXPECT_EQ(lines(drawing), std::vector<double>{});
}

TEST_F(Copying, CanCreateAnIndependentDrawing) {
    drawing.setInsunits(2);
    const OxDbObjectId first = addLine(drawing, 5);
    addLine(drawing, 7);
    const OxDbObjectId root = enter(drawing.namedObjectsDictionaryId(), u"Root", new Linked);
    const OxDbObjectId child = add(drawing, u"child", root);
    // The child is softly owned. Copying within a drawing would clear such a reference, but a
    // complete new drawing has to contain the child.
    OpenedObject<Linked>(root, kForWrite)->setSoftOwned(child);

    OxDbDatabase* made = nullptr;
    ASSERT_EQ(drawing.wblock(made, list({first}), OxGePoint3d(5, 0, 0)), eOk);
    std::unique_ptr<OxDbDatabase> chosen(made);
    // The base point becomes the origin of the new drawing, so the line at 5 moves to 0. The line
    // at 7 wasn't chosen and is missing.
    EXPECT_EQ(lines(*chosen), std::vector<double>{0});
    EXPECT_EQ(chosen->insunits(), 2);
    EXPECT_EQ(listener.take(), "otherWblock21 translate21 end endWblock ");

    ASSERT_EQ(drawing.wblock(made), eOk);
    std::unique_ptr<OxDbDatabase> whole(made);
    // Without a list and a base point everything is copied and nothing moves.
    EXPECT_EQ(lines(*whole), (std::vector<double>{5, 7}));
    const OxDbObjectId clonedRoot = entry(whole->namedObjectsDictionaryId(), u"Root");
    const OxDbObjectId clonedChild = OpenedObject<Linked>(clonedRoot)->softOwned();
    EXPECT_EQ(clonedChild.database(), whole.get());
    EXPECT_EQ(OpenedObject<Linked>(clonedChild)->ownerId(), clonedRoot);
    EXPECT_EQ(OpenedObject<OxDbLayerTableRecord>(whole->layerZero())->getName(), u"0");
    // Neither count can be negative, so a sum of 0 means that no object is open in either drawing.
    EXPECT_EQ(openObjectCount(whole.get()) + openObjectCount(chosen.get()), 0);
}

TEST_F(Copying, MakesABoundDrawingPartOfItsHost) {
    const TestMachine machine;
    addLine(other, 2);
    const OxDbObjectId theirs = other.namedObjectsDictionaryId(), ours = drawing.namedObjectsDictionaryId();
    for (const char16_t* const name : {u"Taken", u"Free", u"Mapped"}) {
        const OxDbObjectId root = enter(theirs, name, new Linked);
        // Each root softly owns a part with the same name. The part shows whether objects below a
        // root are copied along with it.
        OpenedObject<Linked>(root, kForWrite)->setSoftOwned(add(other, name, root));
    }
    enter(other.materialDictionaryId(), u"Brick", new Linked);
    const OxDbObjectId taken = enter(ours, u"Taken", new Linked), better = enter(ours, u"Better", new Linked);
    // The drawing is attached from a file, so it has to be saved after all its objects have been
    // added.
    ASSERT_EQ(other.saveAs(u"C:\\site.dwg"), eOk);

    for (const auto& [asInsert, events] :
         {std::pair{false, "translate3 abort translate3 end "}, {true, "translate9 abort translate9 end "}}) {
        OxDbObjectId block;
        ASSERT_EQ(drawing.attachXref(u"C:\\site.dwg", asInsert ? u"Second" : u"First", block), eOk);
        OxDbDatabase* const site = OpenedObject<OxDbBlockTableRecord>(block)->xrefDatabase();
        const auto linked = [&] {
            int count = 0;
            // Counts the objects of this class that are in the drawing and not erased, directly or
            // through an owner. Clones that a failed bind has erased therefore don't count.
            for (std::size_t i = 0; i < drawing.objects().size(); ++i)
                count += drawing.objects().idAt(i).objectClass() == Linked::desc() &&
                         !drawing.objects().idAt(i).isEffectivelyErased();
            return count;
        };
        const int before = linked();

        // The refused bind comes first. The block must still be attached to the same database
        // afterwards, because the second attempt copies from it.
        listener.refusal = eInvalidInput;
        EXPECT_EQ(drawing.bindXref(block, asInsert), eInvalidInput);
        EXPECT_EQ(OpenedObject<OxDbBlockTableRecord>(block)->xrefDatabase(), site);
        EXPECT_EQ(linked(), before);

        // A module may keep its own root and move the objects below the other root to it.
        listener.refusal = eOk;
        OxDbObjectId moved;
        listener.onTranslation = [&](OxDbIdMapping& map) {
            const OxDbObjectId root = entry(site->namedObjectsDictionaryId(), u"Mapped");
            // The part's clone is looked up before the pair of its root is changed. The part keeps
            // its clone, which only gets another owner.
            moved = target(map, OpenedObject<Linked>(root)->softOwned());
            map.assign({root, better, false, true});
        };
        EXPECT_EQ(drawing.bindXref(block, asInsert), eOk);
        // The callback refers to variables of this round, so it is removed before they go out of
        // scope.
        listener.onTranslation = {};
        EXPECT_EQ(listener.take(), events);
        EXPECT_EQ(OpenedObject<Linked>(moved)->ownerId(), better);
        EXPECT_EQ(entry(ours, u"Taken"), taken);
        // The one clone that both binds add is the part below "Mapped". Its root isn't kept, since
        // it was mapped to "Better". Nothing is added for "Taken", because the host keeps its own
        // object of that name.
        EXPECT_EQ(linked() - before, asInsert ? 1 : 4);  // at the first bind, also "Free", its part and "Brick"
        const OxDbObjectId free = entry(ours, u"Free");
        EXPECT_EQ(OpenedObject<Linked>(OpenedObject<Linked>(free)->softOwned())->ownerId(), free);
        EXPECT_FALSE(entry(drawing.materialDictionaryId(), u"Brick").isNull());
        const OpenedObject<OxDbBlockTableRecord> record(block);
        // After the bind, the block is an ordinary one: it has entities, but no database and no
        // path of an external file.
        EXPECT_EQ(record->xrefDatabase(), nullptr);
        EXPECT_TRUE(record->xrefPath().IsEmpty());
        EXPECT_FALSE(record->entities().begin() == std::default_sentinel);
    }
    // The model space isn't attached from another drawing, so there is nothing to bind.
    EXPECT_EQ(drawing.bindXref(drawing.modelSpaceId()), eInvalidInput);
    EXPECT_TRUE(standsAlone(drawing));
}
