#include "SampleEntity.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbLine.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxTransactionManager.h"
#include "dbobject/VyreBaseProtocolsVyreDbEntity.h"
#include "dbobject/base/VyreProtocolExtensionManager.h"
#include "editor/KivDocument.h"
#include "editor/KivGrip.h"
#include "filers/DxfRecord.h"
#include "frame/base/VyreBaseServices.h"
#include "framework/KivDrawingState.h"
#include "framework/KivStreams.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "typeinfo/VyreAttributeTypeInfoUnimplemented.h"
#include "utilities/SubEntServicesStandIn.h"

namespace {

class EntityLifeTest : public EntityTest {
protected:
    // Opens and closes the pipe, and returns how often it was updated.
    int updatesAtClose(bool markModified) {
        const int before = PipeImp::updates;
        {
            const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
            if (markModified) pipe->markModified();
        }
        return PipeImp::updates - before;
    }
};

}  // namespace

TEST_F(EntityLifeTest, UpdatesAModifiedEntityOnceWhenItIsClosed) {
    EXPECT_EQ(updatesAtClose(false), 0);
    EXPECT_EQ(updatesAtClose(true), 1);
    EXPECT_EQ(updatesAtClose(false), 0);

    // While objects are being pasted or updates are switched off, an update is postponed until the entity is closed
    // again.
    KivDrawingState& state = *KivDrawingState::of(&drawing);
    {
        const KivSwitchScope cloning(&state, &KivDrawingState::cloning);
        const RunningCommandScope pasting(u"PASTECLIP");
        EXPECT_EQ(updatesAtClose(true), 0);
    }
    EXPECT_EQ(updatesAtClose(false), 1);
    {
        const KivSwitchScope off(&state, &KivDrawingState::updatesOff);
        EXPECT_EQ(updatesAtClose(true), 0);
    }
    EXPECT_EQ(updatesAtClose(false), 1);
}

// In each of the situations below, an update must be able to change the entity. Its changes belong to the same undo
// step as the change that requested the update.
TEST_F(EntityLifeTest, UpdatesAnEntityHoweverItWasOpen) {
    const auto lengthOf = [&] { return OpenedObject<Pipe>(id)->getInt(kLanes); };
    PipeImp::onUpdate = [](PipeImp& pipe) {
        VyreAttribute lanes(kLanes);
        lanes.setValue<std::int32_t>(pipe.name().isNull() ? 1 : 2);
        EXPECT_TRUE(pipe.setAttribute(lanes));
    };
    OxTransactionManager& transactions = drawing.transactions();
    const std::function<void()> changes[] = {
        [&] {  // the transaction ends without a call of `close`
            transactions.startTransaction();
            OxDbObject* object = nullptr;
            ASSERT_EQ(transactions.getObject(object, id, OxDb::kForWrite), Quarn::eOk);
            dynamic_cast<Pipe&>(*object).markModified();
            transactions.endTransaction();
        },
        [&] {  // the layer is locked before the transaction ends
            transactions.startTransaction();
            OxDbObject* object = nullptr;
            ASSERT_EQ(transactions.getObject(object, id, OxDb::kForWrite), Quarn::eOk);
            dynamic_cast<Pipe&>(*object).markModified();
            SmartObject<OxDbLayerTableRecord>(drawing.layerZero(), OxDb::kForWrite)->setIsLocked(true);
            transactions.endTransaction();
        },
        [&] {  // the entity is only open for read when it is closed
            const OpenedObject<Pipe> pipe(id);
            ASSERT_EQ(pipe->upgradeOpen(), Quarn::eOk);
            pipe->markModified();
            pipe->downgradeOpen();
        },
        [&] {  // the entity is also open for read
            const OpenedObject<Pipe> reader(id);
            const SmartObject<Pipe> writer(id, OxDb::kForWrite);
            writer->markModified();
        },
        [&] {  // a listener changes the entity when it is notified of another change
            struct Listener : OxDbDatabaseReactor {
                void objectModified(const OxDbDatabase*, const OxDbObject* object) override {
                    SmartObject<Pipe>(object->objectId(), OxDb::kForWrite)->markModified();
                }
            } listener;
            drawing.addReactor(&listener);
            SmartObject<Pipe>(id, OxDb::kForWrite)->assertWriteEnabled();
            drawing.removeReactor(&listener);
        }};
    for (const auto& change : changes) {
        undoMark(&drawing);
        EXPECT_EQ(lengthOf(), 0);
        change();
        EXPECT_EQ(lengthOf(), 1);
        undoMark(&drawing);
        lengthOf();
        EXPECT_TRUE(undo(&drawing));
    }

    // An entity that was created and erased in the same transaction isn't updated, not even when it is opened later.
    undoMark(&drawing);
    transactions.startTransaction();
    auto* const pipe = new Pipe;
    OxDbObjectId gone;
    ASSERT_EQ(drawing.addOxDbObject(gone, pipe), Quarn::eOk);
    transactions.addNewlyCreatedObject(pipe);
    pipe->markModified();
    pipe->erase();
    transactions.endTransaction();
    const std::size_t position = drawing.undoLog().position();
    { const OpenedObject<Pipe> looked(gone, OxDb::kForRead, true); }
    EXPECT_EQ(drawing.undoLog().position(), position);
    undoMark(&drawing);

    // Undo leaves no update behind if the entity was changed and then erased. Otherwise, looking at the entity would
    // delete the redo steps.
    {
        const OpenedObject<Pipe> changed(id, OxDb::kForWrite);
        changed->setInt(kLanes, 3);
        changed->markModified();
        changed->erase();
    }
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    lengthOf();
    EXPECT_TRUE(redo(&drawing));
    EXPECT_TRUE(undo(&drawing));

    // Neither does an aborted transaction.
    changes[0]();
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    transactions.startTransaction();
    OxDbObject* held = nullptr;
    ASSERT_EQ(transactions.getObject(held, id, OxDb::kForWrite), Quarn::eOk);
    dynamic_cast<Pipe&>(*held).setInt(kLanes, 3);
    dynamic_cast<Pipe&>(*held).markModified();
    transactions.abortTransaction();
    lengthOf();
    EXPECT_TRUE(redo(&drawing));

    // If an update throws, it is repeated when the entity is closed the next time.
    PipeImp::onUpdate = [](PipeImp&) { throw std::bad_alloc(); };
    EXPECT_THROW(
        {
            OxDbObject* object = nullptr;
            ASSERT_EQ(oxdbOpenObject(object, id, OxDb::kForWrite), Quarn::eOk);
            dynamic_cast<Pipe&>(*object).markModified();
            object->close();
        },
        std::bad_alloc);
    PipeImp::onUpdate = nullptr;
    EXPECT_EQ(updatesAtClose(false), 1);
}

// An aborted transaction reverses neither earlier changes nor those without an undo record.
TEST_F(EntityLifeTest, UpdatesAnEntityThatKeepsAChangeAfterAnAbortedTransaction) {
    for (const bool isEarlier : {true, false}) {
        if (isEarlier) {
            const KivSwitchScope off(KivDrawingState::of(&drawing), &KivDrawingState::updatesOff);
            EXPECT_EQ(updatesAtClose(true), 0);
        }
        drawing.transactions().startTransaction();
        OxDbObject* held = nullptr;
        ASSERT_EQ(drawing.transactions().getObject(held, id, OxDb::kForWrite), Quarn::eOk);
        add(new Pipe);  // adds an undo record, which the abort removes
        drawing.undoLog().disable(!isEarlier);
        dynamic_cast<Pipe&>(*held).setInt(kLanes, 3);
        dynamic_cast<Pipe&>(*held).markModified();
        drawing.undoLog().disable(false);
        drawing.transactions().abortTransaction();
        EXPECT_EQ(updatesAtClose(false), 1);
    }
}

TEST_F(EntityLifeTest, UpdatesAnEntityThatChangesAgainAfterAnAbortedTransaction) {
    OxTransactionManager& transactions = drawing.transactions();
    const int before = PipeImp::updates;
    transactions.startTransaction();
    OxDbObject* held = nullptr;
    ASSERT_EQ(transactions.getObject(held, id, OxDb::kForWrite), Quarn::eOk);
    const auto change = [&](int lanes) {
        dynamic_cast<Pipe&>(*held).setInt(kLanes, lanes);
        dynamic_cast<Pipe&>(*held).markModified();
    };
    transactions.startTransaction();
    add(new Pipe);  // the first change has a later undo record than the second one
    change(3);
    transactions.abortTransaction();
    change(4);
    transactions.endTransaction();
    EXPECT_EQ(PipeImp::updates, before + 1);
}

TEST_F(EntityLifeTest, UpdatesAChangedEntityIfANewObjectIsGivenUp) {
    const int before = PipeImp::updates;
    {
        const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
        NewObject givenUp(std::make_unique<Pipe>());
        OxDbObjectId newId;
        ASSERT_EQ(drawing.addOxDbObject(newId, givenUp.get()), Quarn::eOk);
        pipe->setInt(kLanes, 3);
        pipe->markModified();
    }
    EXPECT_EQ(PipeImp::updates, before + 1);
}

TEST_F(EntityLifeTest, UpdatesAnEntityThatKeepsAChangeAfterUndoOfErasingIt) {
    {
        const KivSwitchScope off(KivDrawingState::of(&drawing), &KivDrawingState::updatesOff);
        EXPECT_EQ(updatesAtClose(true), 0);
    }
    undoMark(&drawing);
    OpenedObject<Pipe>(id, OxDb::kForWrite)->erase();
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(updatesAtClose(false), 1);
}

TEST_F(EntityLifeTest, CountsUsedAttributesOnlyInDrawings) {
    constexpr std::uint32_t user = VyreAttribute::kUserDefined | VyreAttribute::kINT | 1;
    registerAttributeTypeInfo(user, std::make_unique<VyreAttributeTypeInfoUnimplemented>(), &drawing);
    auto* const pipe = new Pipe;
    pipe->setInt(user, 1);
    const auto uses = [&] { return VyreAttribute::lookupTypeInfo(user, &drawing)->getUseCount(); };
    EXPECT_EQ(uses(), 0);
    const OxDbObjectId added = add(pipe);
    EXPECT_EQ(uses(), 1);
    EXPECT_TRUE(SmartObject<Pipe>(added, OxDb::kForWrite)->removeAttribute(user));
    EXPECT_EQ(uses(), 0);
}

TEST_F(EntityLifeTest, GivesDerivedClassesTheValuesOfTheirBaseClass) {
    struct Valve : VyreDbBridgeImpl<VyreDbEntity, PipeImp> {
        explicit Valve(double width = 2.5) {
            setDouble(kWidth, width);
            impForWrite()->setLength(3);
        }
    };
    struct GateImp : PipeImp {};
    const VyreDbBridgeImpl<Valve, GateImp> gate;
    EXPECT_EQ(gate.getDouble(kWidth), 2.5);
    EXPECT_EQ(gate.impForRead()->length(), 3);
}

TEST_F(EntityLifeTest, OpensOnlyObjectsOfTheRequestedClass) {
    const struct {
        OxDbObjectId id;
        Quarn::ErrorStatus status;
    } cases[] = {{id, Quarn::eOk}, {{}, Quarn::eNullObjectId}, {drawing.layerZero(), Quarn::eNotThatKindOfClass}};
    for (const auto& c : cases) {
        VyreDbEntity* entity = nullptr;
        EXPECT_EQ(VyreDbEntity::openObject(entity, c.id, OxDb::kForRead), c.status);
        EXPECT_EQ(entity != nullptr, !c.status);
        if (entity) entity->close();
        drawing.transactions().startTransaction();
        EXPECT_EQ(VyreDbEntity::openObjectInTransaction(entity, c.id, OxDb::kForRead), c.status);
        drawing.transactions().endTransaction();
    }
}

// An entity is open for notify while it is notified of a change of another object.
TEST_F(EntityLifeTest, CanEraseAnEntityOnALockedLayer) {
    for (const auto mode : {OxDb::kForRead, OxDb::kForNotify}) {
        const OpenedObject<Pipe> pipe(add(new Pipe), mode);
        EXPECT_EQ(pipe->eraseOnLockedLayer(), Quarn::eOk);
        EXPECT_TRUE(pipe->isErased());
        EXPECT_TRUE(SmartObject<OxDbLayerTableRecord>(drawing.layerZero())->isLocked());
        EXPECT_FALSE(pipe->isWriteEnabled());
    }
}

TEST_F(EntityLifeTest, CopiesProjectDataFromAnotherDrawing) {
    OxDbDatabase other(true, true);
    const OpenedObject<Pipe> pipe(id, OxDb::kForWrite), source(addTo(other, new Pipe), OxDb::kForWrite);
    pipe->setLayerByName(u"Roads", u"", false);
    EXPECT_EQ(pipe->copyProjectDataFrom(source.get()), Quarn::eOk);
    EXPECT_EQ(source->layerId(), other.layerZero()) << "the other drawing has no such layer";
    Pipe made;
    EXPECT_EQ(made.copyProjectDataFrom(pipe.get()), Quarn::eOk);
    EXPECT_EQ(pipe->layer(), u"Roads") << "an entity in no drawing has no layer";
}

TEST_F(EntityLifeTest, DoesNotSupportReadingDxf) {
    const SmartObject<Pipe> pipe(id);
    DxfRecord record;
    DxfRecordFiler filer(record, OxDbDxfFiler::kOtherFiler);
    EXPECT_EQ(pipe->dxfOutFields(&filer), Quarn::eOk);
    EXPECT_EQ(SmartObject<Pipe>(id, OxDb::kForWrite)->dxfInFields(&filer), Quarn::eNotImplementedYet);
    EXPECT_EQ(pipe->impForRead()->dxfOutFields(&filer), Quarn::eNotImplementedYet);
}

namespace {

// An entity that draws a block reference.
class Placed : public VyreDbEntity {
public:
    bool drawTo(KivStreamQuarn& stream) const override {
        return stream.drawEntity(OxDbBlockReference({1, 0, 0}, {})) == Quarn::eOk;
    }
    OxGeMatrix3d explodeTransform() const override { return OxGeMatrix3d().setToTranslation({10, 0, 0}); }
    OxGeMatrix3d blockTransform() const override { return OxGeMatrix3d().setToTranslation({0, 5, 0}); }
};

}  // namespace

TEST_F(EntityLifeTest, ExplodesAnEntityIntoWhatItDraws) {
    const SmartObject<VyreDbEntity> entity(add(new Placed));
    OxDbBlockReference former({7, 7, 7}, {});
    VyreBaseServices& services = *getVyreBaseServices();
    const struct {
        bool withRepresentations;
        OxGePoint3d position;
    } cases[] = {{true, {1, 0, 0}}, {false, {11, 5, 0}}};
    for (const auto& c : cases) {
        services.setDrawingSwitch(&drawing, c.withRepresentations);
        OxArray<void*> pieces;
        pieces.append(static_cast<OxDbEntity*>(&former));
        EXPECT_EQ(entity->explode(pieces), Quarn::eOk);
        ASSERT_EQ(pieces.length(), 2);
        const std::unique_ptr<OxDbEntity> piece(static_cast<OxDbEntity*>(pieces[1]));
        EXPECT_EQ(dynamic_cast<const OxDbBlockReference&>(*piece).position(), c.position);
        EXPECT_EQ(former.position(), OxGePoint3d(7, 7, 7));
    }
}

// --- subentities and grips ---

TEST_F(EntityLifeTest, FindsEdgesAndVerticesByTheirMarkers) {
    const SmartObject<Pipe> pipe(id);
    const OxDbFullSubentPath former(id, {OxDb::kEdgeSubentType, 1});
    const struct {
        OxDb::SubentType type;
        Quarn::ErrorStatus status;
        int count;
    } cases[] = {{OxDb::kEdgeSubentType, Quarn::eOk, 1},
                 {OxDb::kVertexSubentType, Quarn::eOk, 1},
                 {OxDb::kClassSubentType, Quarn::eNotImplementedYet, 0},
                 {static_cast<OxDb::SubentType>(4), Quarn::eOk, 2}};
    for (const auto& c : cases) {
        OxArray<OxDbFullSubentPath> paths;
        paths.append(former), paths.append(former);
        EXPECT_EQ(pipe->getSubentPathsAtGsMarker(c.type, 7, {}, {}, paths), c.status);
        ASSERT_EQ(paths.length(), c.count) << c.type;
        if (c.count == 1) {
            EXPECT_EQ(paths[0], OxDbFullSubentPath(id, {c.type, 7}));
        }
    }
    OxArray<std::int64_t> markers;
    EXPECT_EQ(pipe->getGsMarkersAtSubentPath(former, markers), Quarn::eOk);
    EXPECT_EQ(markers[0], 1);
}

namespace {

class Gripped : public VyreDbEntity {
public:
    Quarn::ErrorStatus collectGripRecords(VyreEntityGrips& grips, double, int, const OxGeVector3d&,
                                          int) const override {
        if (!count) return Quarn::eNotImplementedYet;
        for (int i = 0; i < count; ++i) grips.emplace_back(std::make_unique<KivGrip>(OxGePoint3d(i, 0, 0), *this));
        return Quarn::eOk;
    }
    int count = 2;
};

}  // namespace

TEST_F(EntityLifeTest, KeepsGripsUntilTheHostHasFinishedGripping) {
    SubEntServicesStandIn services;
    auto* const made = new Gripped;
    const OxDbObjectId gripped = add(made);
    const OpenedObject<VyreDbEntity> entity(gripped, OxDb::kForWrite);
    const std::size_t before = OxDbGripData::alive().size();
    OxDbGripDataPtrArray grips;
    const OxDbFullSubentPath part(gripped, {OxDb::kEdgeSubentType, 3});
    EXPECT_EQ(entity->subGetGripPointsAtSubentPath(part, grips, 1, 1, {}, 0), Quarn::eOk);
    EXPECT_EQ(grips.length(), 2);
    EXPECT_EQ(OxDbGripData::alive().size(), before + 2);
    EXPECT_TRUE(services.records.empty()) << "the record exists only during the call";
    // The host asks for the grips of another part while it still uses those of the first one.
    EXPECT_EQ(entity->subGetGripPointsAtSubentPath(part, grips, 1, 1, {}, 0), Quarn::eOk);
    EXPECT_EQ(OxDbGripData::alive().size(), before + 4);
    entity->gripStatus(OxDb::kGripsDone);
    EXPECT_EQ(OxDbGripData::alive().size(), before);

    made->count = 0;
    EXPECT_EQ(entity->getGripPoints(grips, 1, 1, {}, 0), Quarn::eNotImplementedYet);

    // `markSubentRecord` creates the record of the parts that are being edited. It fails if this record already exists.
    const VyreImpEnt& data = *entity->impForRead();
    EXPECT_TRUE(data.markSubentRecord());
    EXPECT_TRUE(data.isSubentRecordMarked());
    EXPECT_FALSE(data.markSubentRecord());
}

// --- visitors and protocol extensions ---

TEST_F(EntityLifeTest, AcceptsOnlyVisitorsForEntities) {
    struct ForEntities : VyreVisitors::VyreBaseVisitor, VyreVisitors::VyreVisitor<VyreDbEntity, bool> {
        bool visit(VyreDbEntity& visited) override {
            entity = &visited;
            return true;
        }
        VyreDbEntity* entity = nullptr;
    } visitor;
    VyreVisitors::VyreBaseVisitor other;
    Pipe pipe;
    EXPECT_TRUE(pipe.accept(visitor));
    EXPECT_EQ(visitor.entity, &pipe);
    EXPECT_FALSE(pipe.accept(other));
}

TEST_F(EntityLifeTest, LetsModulesAttachProtocolExtensions) {
    class PipeProtocols : public VyreBaseProtocolsVyreDbEntity {
        bool isPropertyReadOnly(OxRxObject*, std::uint32_t, const Key&) override { return true; }
    };
    const auto isReadOnly = [&] {
        const SmartObject<Pipe> pipe(id);
        return VyreBaseProtocols::of(pipe.get())->isPropertyReadOnly(pipe.get(), kWidth, {});
    };
    {
        VyreProtocolExtensionManagerT<VyreBaseProtocols, PipeProtocols, Pipe> extension(u"Pipes130");
        EXPECT_FALSE(isReadOnly());
        VyreProtocolExtensionManager::addExtensions(u"Pipes130");
        VyreProtocolExtensionManager::addExtensions(u"Pipes130");
        EXPECT_TRUE(isReadOnly());
        VyreProtocolExtensionManager::removeExtensions(u"Pipes130");
        EXPECT_FALSE(isReadOnly());
    }
    VyreProtocolExtensionManager::addExtensions(u"Pipes130");
    EXPECT_FALSE(isReadOnly()) << "the manager has been destroyed";
}

template <std::uint32_t number>
class AnswersOfModule : public VyreBaseProtocolsVyreDbEntity {
    bool getPropertyWeight(OxRxObject*, std::uint32_t, std::uint32_t& weight) override {
        weight = number;
        return true;
    }
};

TEST_F(EntityLifeTest, UsesTheLastProtocolExtensionThatIsStillAttached) {
    const auto answer = [&] {
        const SmartObject<Pipe> pipe(id);
        std::uint32_t weight = 0;
        VyreBaseProtocols::of(pipe.get())->getPropertyWeight(pipe.get(), kWidth, weight);
        return weight;
    };
    const std::uint32_t own = answer();
    std::u16string leaving = u"123";
    do {
        const VyreProtocolExtensionManagerT<VyreBaseProtocols, AnswersOfModule<1>, Pipe> first(u"1");
        const VyreProtocolExtensionManagerT<VyreBaseProtocols, AnswersOfModule<2>, Pipe> second(u"2");
        const VyreProtocolExtensionManagerT<VyreBaseProtocols, AnswersOfModule<3>, Pipe> third(u"3");
        std::u16string present = u"123";
        for (const char16_t module : present) VyreProtocolExtensionManager::addExtensions(CString(module));
        for (const char16_t module : leaving) {
            VyreProtocolExtensionManager::removeExtensions(CString(module));
            std::erase(present, module);
            EXPECT_EQ(answer(), present.empty() ? own : present.back() - u'0') << utf8Of(leaving);
        }
    } while (std::ranges::next_permutation(leaving).found);
    VyreProtocolExtensionManagerT<VyreBaseProtocols, AnswersOfModule<1>, Pipe>(u"1").attach();
    EXPECT_EQ(answer(), own) << "the destructor detaches the extension";
}
