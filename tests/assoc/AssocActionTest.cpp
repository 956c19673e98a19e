/*
 * Checks how actions follow the objects they depend on. A test typically creates an object and a
 * `Feature` that reads it, changes the object, has the manager evaluate the network, and compares
 * the bodies that ran with those it expects. `Feature` records its runs and takes its behaviour
 * from static members, which all its instances share and the fixture resets before each test.
 * Other tests cover filing, dragging, erased inputs, deferred actions, errors, and the creation of
 * networks and bodies.
 */
#include "assoc/VyreDbAssocActionBody.h"
#include "assoc/VyreDbAssocDependency.h"
#include "database/OxDbXrecord.h"
#include "editor/CommandLine.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "filers/DxfRecord.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "frame/base/VyreDbChangeInformation.h"
#include "support/DrawingTest.h"
#include "utilities/VyreToggle.h"

using OxDb::kForWrite;
using Manager = VyreDbAssocManager;
using Ids = std::vector<OxDbObjectId>;

namespace {

class Feature : public VyreDbAssocActionBody {
    VYRE_DECLARE_CLASS(Feature);

    Quarn::ErrorStatus evaluateBody() override {
        // Recorded before the callback, so that a run counts even if `onEvaluate` throws.
        runs.push_back(objectId());
        if (onEvaluate) onEvaluate(*this);
        return VyreDbAssocActionBody::evaluateBody();
    }
    Quarn::ErrorStatus evaluateDependency(OxDbAssocDependency*) override { return dependencyResult; }
    Quarn::ErrorStatus onDependencyErased(OxDbAssocDependency*, bool erasing) override {
        // Counts the dependencies whose object is erased at the moment; restoring an object takes
        // one away again.
        lost += erasing ? 1 : -1;
        return Quarn::eOk;
    }
    bool evaluatesWhileDragging() const override { return whileDragging; }

    static inline Ids runs;
    static inline std::function<void(Feature&)> onEvaluate;
    static inline Quarn::ErrorStatus dependencyResult = Quarn::eOk;
    static inline bool whileDragging = false;
    static inline int lost = 0;
};
VYRE_DEFINE_CLASS(Feature, VyreDbAssocActionBody, .creator = oxrxCreate<Feature>, .dxfName = u"FEATURE")

// The host doesn't know that this class is an action body, so no action accepts it.
class Stray : public VyreDbAssocActionBody {
    VYRE_DECLARE_CLASS(Stray);
};
VYRE_DEFINE_CLASS(Stray, OxDbObject, .creator = oxrxCreate<Stray>, .dxfName = u"STRAY")

class AssocActionTest : public DrawingTest {
protected:
    // The static members keep their values from one test to the next, so all of them are reset
    // here.
    AssocActionTest() {
        Feature::rxInit();
        Stray::rxInit();
        Feature::runs.clear();
        Feature::onEvaluate = {};
        Feature::dependencyResult = Quarn::eOk;
        Feature::whileDragging = false;
        Feature::lost = 0;
    }
    // No test may leave an evaluation running, not even the one that throws in the middle of it.
    ~AssocActionTest() override { EXPECT_FALSE(Manager::isEvaluating()); }

    OxDbObjectId object() { return add(new OxDbXrecord); }
    // Returns a body whose action is up to date. It reads the given object, or no object if the id is null.
    OxDbObjectId feature(OxDbObjectId read) {
        OxDbObjectId id;
        // Each call passes a new object, so it gets an action of its own and never finds an
        // earlier one.
        Manager::findOrCreateActionBody(id, object(), Feature::desc(), true);
        const OpenedObject<Feature> body(id, kForWrite);
        if (!read.isNull()) body->attachDependency(read, true, false, 0);
        // Must come last, because attaching a dependency marks the body as changed, and the first
        // evaluation would then run it.
        body->setStatus(0);
        return id;
    }
    static void change(OxDbObjectId id) { OpenedObject<OxDbXrecord>(id, kForWrite)->setBytes("x", 1); }
    // Returns the bodies that ran, in their order. A null action stands for the whole network of
    // the drawing.
    Ids evaluate(OxDbAssocEvaluationCallback* callback = nullptr, OxDbObjectId action = {}) {
        Feature::runs.clear();
        EXPECT_EQ(Manager::evaluateTopLevelNetwork(action, &drawing, callback, {.value = 7}), Quarn::eOk);
        // The value 7 is in force only during the evaluation and must be gone afterwards.
        EXPECT_EQ(Manager::getEvaluationInfo().value, 0u);
        return Feature::runs;
    }
    static int statusOf(OxDbObjectId body) { return SmartObject<Feature>(body)->status(); }
    static OxDbObjectId actionOf(OxDbObjectId body) { return SmartObject<Feature>(body)->parentAction(); }
};

// Plays the part of a drag in the given state and keeps the last error that was reported. The
// action in a report may be null, and its id is null then.
struct Drag : OxDbAssocEvaluationCallback {
    std::int32_t draggingState() override { return state; }
    void reportEvaluationError(OxDbAssocAction* action, Quarn::ErrorStatus status, OxDbObjectId, OxDbObject*) override {
        reported = status;
        reportedAction = action ? action->objectId() : OxDbObjectId();
    }
    std::int32_t state = 0;
    int reported = 0;
    OxDbObjectId reportedAction;
};

}  // namespace

TEST_F(AssocActionTest, FilesItsClassVersion) {
    const OpenedObject<VyreDbAssocAction> action(add(new VyreDbAssocAction), kForWrite);
    constexpr std::int16_t current = vyreCurrentObjectVersion();
    auto& data = *VyreDatabaseDataVyreBase::of(&drawing);
    DwgRecord record;
    DwgRecorder recorder(record);
    EXPECT_EQ(action->dwgOutFields(&recorder), Quarn::eOk);
    // 126 is too old and `current + 1` too new, and both are refused. 127 is old but still
    // readable. It comes last because `hasOlderObjects` must be false until such an object has
    // been read.
    for (const auto& [version, status] : {std::pair(126, 301), {current + 1, 301}, {current, 0}, {127, 0}}) {
        auto values = record.values();
        // The version is the last value that is filed, so replacing this one value is enough to
        // imitate another version.
        EXPECT_EQ(values.back(), DwgValue(current));
        values.back() = static_cast<std::int16_t>(version);
        const DwgRecord filed(values);
        DwgPlayer player(filed);
        EXPECT_EQ(action->dwgInFields(&player), status) << version;
        EXPECT_EQ(data.hasOlderObjects(), version == 127);
    }
    EXPECT_TRUE(data.hasNewerObjects());

    DxfRecord bag, file;
    DxfRecordFiler toBag(bag), toFile(file, OxDbDxfFiler::kFileFiler);
    EXPECT_EQ(action->dxfOutFields(&toBag), Quarn::eOk);
    // A filer that isn't for files gets only the class marker, while a filer for files is refused.
    EXPECT_EQ(bag.toText(), "100 \"VyreDbAssocAction\"\n");
    EXPECT_EQ(action->dxfOutFields(&toFile), Quarn::eNotImplementedYet);

    VyreDbAssocActionBody* body = nullptr;
    EXPECT_EQ(VyreDbAssocActionBody::open(body, action->objectId(), OxDb::kForRead), Quarn::eNotThatKindOfClass);
    EXPECT_EQ(VyreDbAssocActionBody::open(body, {}, OxDb::kForRead), Quarn::eNullObjectId);
    EXPECT_EQ(VyreDbAssocAction::cast(action.get()), action.get());
}

TEST_F(AssocActionTest, EvaluatesOnlyBodiesOfChangedActions) {
    const OxDbObjectId x = object(), a = feature(x);
    // The new body is up to date, so there is nothing to do.
    EXPECT_EQ(evaluate(), Ids());
    change(x);
    // Stays in place for the rest of the test, so these checks are made in each run below.
    Feature::onEvaluate = [&](Feature& body) {
        EXPECT_EQ(Manager::getCurrentBody(), body.objectId());
        EXPECT_EQ(body.getEvaluationInfo().value, 7u);
    };
    EXPECT_EQ(evaluate(nullptr, actionOf(feature({}))), Ids());  // this action hasn't changed
    // The evaluation of the other action has left this one pending, since it was limited to the
    // action it was given.
    EXPECT_EQ(evaluate(nullptr, actionOf(a)), Ids({a}));

    // Changes with code 0 are irrelevant to actions.
    for (const std::uint32_t code : {0, 4}) {
        VyreDbChangeInformation::recordChange(OpenedObject<OxDbXrecord>(x, kForWrite).get(), code, true, true);
        EXPECT_EQ(evaluate(), code ? Ids({a}) : Ids());
    }

    // A failed dependency is reported, but the evaluation continues.
    Feature::dependencyResult = Quarn::eInvalidInput;
    change(x);
    Drag callback;
    EXPECT_EQ(evaluate(&callback), Ids({a}));
    EXPECT_EQ(callback.reported, Quarn::eInvalidInput);
    EXPECT_EQ(callback.reportedAction, actionOf(a));
    OxDbObjectIdArray failed;
    // The failure is also kept as the status of the dependency, where it can be found after the
    // evaluation.
    OpenedObject<Feature>(a)->getDependenciesWithStatus(kAssocFailed, true, true, failed);
    EXPECT_EQ(failed.length(), 1);
}

TEST_F(AssocActionTest, SkipsIntermediateStepsOfADrag) {
    using Stage = VyreFeatureToggles::AFEvaluation;
    const OxDbObjectId x = object(), a = feature(x);
    // States 0 and 3 evaluate the body, while 1 and 2 skip it. A body that evaluates while
    // dragging runs in state 2 as well, unless the toggle is on.
    const struct {
        int state;
        bool whileDragging, toggle, runs;
    } cases[] = {{0, false, false, true}, {1, false, false, false}, {2, false, false, false},
                 {3, false, false, true}, {2, true, false, true},   {2, true, true, false}};
    for (const auto& [state, whileDragging, toggle, runs] : cases) {
        Drag callback;
        callback.state = state;
        Feature::whileDragging = whileDragging;
        VyreFeatureToggles::set(Stage::DragSamples, toggle);
        change(x);
        EXPECT_EQ(evaluate(&callback), runs ? Ids({a}) : Ids()) << state;
        // A skipped body counts as up to date too, so a skipped step isn't made up for in the next
        // case.
        EXPECT_EQ(statusOf(a), kAssocUpToDate);
    }
    // The last case has turned the toggle on, and it would stay on for later tests.
    VyreFeatureToggles::set(Stage::DragSamples, false);
}

TEST_F(AssocActionTest, RemovesDependenciesOnErasedObjects) {
    const OxDbObjectId x = object(), y = object(), a = feature(x);
    EXPECT_EQ(OpenedObject<Feature>(a, kForWrite)->attachDependency(y, true, false, 0), Quarn::eOk);
    // Clears the change caused by attaching `y`, so that the run after the erasure can only be due
    // to the erasure.
    evaluate();
    OxDbObjectIdArray ids;
    OpenedObject<Feature>(a)->getDependenciesOnObject(x, true, true, ids);
    ASSERT_EQ(ids.length(), 1);
    OxDbObjectId on;
    bool erased = false;
    EXPECT_EQ(Feature::getDependentOnObject(ids[0], on, erased), Quarn::eOk);
    EXPECT_EQ(on, x);
    OpenedObject<OxDbXrecord>(x, kForWrite)->erase();
    EXPECT_EQ(Feature::lost, 1);
    // The dependency outlives its object until the next evaluation, and reports that the object is
    // gone.
    EXPECT_EQ(Feature::getDependentOnObject(ids[0], on, erased), Quarn::eWasErased);
    EXPECT_TRUE(erased);
    EXPECT_EQ(evaluate(), Ids({a}));
    // The evaluation erases the dependency on the lost object and leaves the one on `y` alone.
    EXPECT_TRUE(ids[0].isErased());
    EXPECT_FALSE(OpenedObject<Feature>(a)->hasDependencyOnObject(x));
    EXPECT_TRUE(OpenedObject<Feature>(a)->hasDependencyOnObject(y));
}

TEST_F(AssocActionTest, CanReplaceAnErasedInputObject) {
    const OxDbObjectId x = object(), y = object(), a = feature(x);
    OxDbObjectIdArray ids;
    OpenedObject<Feature>(a)->dependencies(true, true, ids);
    OpenedObject<OxDbXrecord>(x, kForWrite)->erase();
    OxDbObjectId dependency = ids[0];
    // With an id that isn't null, the existing dependency is pointed at `y`, even though its own
    // object is erased.
    EXPECT_EQ(OpenedObject<Feature>(a, kForWrite)->attachDependency(dependency, y, true, false, 0), Quarn::eOk);
    // The first round runs because of the replacement. The second shows that a change of `y` now
    // reaches the action.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(evaluate(), Ids({a}));
        EXPECT_TRUE(OpenedObject<Feature>(a)->hasDependencyOnObject(y));
        change(y);
    }
}

TEST_F(AssocActionTest, PutsDependenciesThatWriteBeforeThoseThatRead) {
    const OxDbObjectId x = object(), a = feature(x), b = feature(x);
    const OpenedObject<Feature> body(feature({}), kForWrite);
    OxDbObjectId writer;
    EXPECT_EQ(body->attachDependency(writer, x, false, true, 3), Quarn::eOk);
    EXPECT_EQ(body->status(), kAssocChanged);
    OxDbObjectIdArray bodies;
    EXPECT_EQ(Manager::getActionBodiesOnObject(x, Feature::desc(), bodies, false), Quarn::eOk);
    // The writer was attached last but comes first; the readers follow in the order in which they
    // were attached.
    EXPECT_EQ(Ids(bodies.begin(), bodies.end()), Ids({body->objectId(), a, b}));
    // With false, only bodies of exactly the given class count, and the array is emptied of its
    // earlier results. With true, derived classes count as well and all three are found.
    EXPECT_EQ(Manager::getActionBodiesOnObject(x, VyreDbAssocActionBody::desc(), bodies, false), Quarn::eOk);
    EXPECT_TRUE(bodies.isEmpty());
    Manager::getActionBodiesOnObject(x, VyreDbAssocActionBody::desc(), bodies, true);
    EXPECT_EQ(bodies.length(), 3);

    body->setStatus(0);
    EXPECT_EQ(body->attachDependency(writer, x, false, true, 3), Quarn::eOk);  // already attached
    EXPECT_EQ(body->status(), kAssocUpToDate);
    // A null object is an error, but an empty list of objects is not.
    EXPECT_EQ(body->attachDependency({}, true, false, 0), Quarn::eInvalidInput);
    EXPECT_EQ(body->attachDependencies({}, true, false, 0), Quarn::eOk);

    OxDbObjectIdArray objects;
    // Lists what the actions depending on `x` write. Only one of the three writes at all, and it
    // writes `x` itself.
    VyreDbAssocAction::getObjectsDependentOnObject(x, true, true, objects);
    EXPECT_EQ(Ids(objects.begin(), objects.end()), Ids({x}));
}

TEST_F(AssocActionTest, RunsDeferredActionsUntilNothingChanges) {
    const OxDbObjectId x = object(), y = object(), a = feature(x), b = feature(y);
    // Each of the two actions changes the object that the other one reads, and asks to be evaluated again. If this
    // never ends, the actions wait for the next call.
    for (auto [changes, settles] : {std::pair{10, true}, {1'000'000, false}}) {
        // Each run asks for another one, even after the changes are used up. With 10 changes the
        // evaluation must still settle, so a request alone may not keep it going. With a million
        // it has to give up while actions are still changed.
        Feature::onEvaluate = [&](Feature& body) {
            body.requestReevaluation();
            if (changes-- > 0) change(body.objectId() == a ? y : x);
        };
        change(x);
        evaluate();
        EXPECT_EQ(!isAssocChanged(statusOf(a)) && !isAssocChanged(statusOf(b)), settles);
    }

    // After an exception, nothing is left of the evaluation's state.
    Feature::onEvaluate = [&](Feature& body) {
        // Asks before it throws, so that there is a deferred action which could be left behind.
        body.requestReevaluation();
        throw std::runtime_error("no");
    };
    change(x);
    EXPECT_THROW(evaluate(), std::runtime_error);
    EXPECT_FALSE(Manager::isEvaluating());
    EXPECT_EQ(Manager::getEvaluationInfo().value, 0u);
    Feature::onEvaluate = {};

    // The product calls `resetFailedNetwork` when a drawing in this state is opened.
    OxDbObjectId network;
    Manager::getModelSpaceNetwork(network, &drawing, false);
    EXPECT_EQ(SmartObject<OxDbAssocNetwork>(network)->status(), kAssocInError);
    Manager::resetFailedNetwork(&drawing);
    // Neither action runs after the reset, although `x` was changed before the exception.
    EXPECT_EQ(evaluate(), Ids());
}

TEST_F(AssocActionTest, RunsLongChainsOfDeferredActions) {
    Ids objects, bodies;
    for (int i = 0; i < 150; ++i) {
        objects.push_back(object());
        bodies.push_back(feature(objects.back()));
    }
    // Each action changes the object that the previous one reads, and defers that action.
    Feature::onEvaluate = [&](Feature& body) {
        const auto place = std::ranges::find(bodies, body.objectId()) - bodies.begin();
        if (!place) return;
        change(objects[place - 1]);
        Manager::deferAction(actionOf(bodies[place - 1]));
    };
    change(objects.back());
    EXPECT_EQ(evaluate(), Ids(bodies.rbegin(), bodies.rend()));
}

TEST_F(AssocActionTest, CreatesOneNetworkForModelSpace) {
    OxDbObjectId network, again;
    // Merely looking for the network must not create it, nor the extension dictionary of model
    // space.
    EXPECT_TRUE(Manager::getModelSpaceNetwork(network, &drawing, false).isNull());
    EXPECT_TRUE(SmartObject<OxDbObject>(drawing.modelSpaceId())->extensionDictionary().isNull());
    const OxDbObjectId x = object();
    EXPECT_TRUE(Manager::findOrCreateActionBody(again, x, Feature::desc(), false).isNull());
    Manager::getModelSpaceNetwork(network, &drawing, true);
    EXPECT_EQ(Manager::getModelSpaceNetwork(again, &drawing, false), network);
    EXPECT_EQ(VyreDatabaseDataVyreBase::of(&drawing)->getAssocNetworkId(), network);
    OpenedObject<OxDbObject>(network, kForWrite)->erase();
    // An erased network counts as missing, so the next call that may create one makes a new one.
    EXPECT_TRUE(Manager::getModelSpaceNetwork(again, &drawing, false).isNull());
    EXPECT_NE(Manager::getModelSpaceNetwork(again, &drawing, true), network);

    // Counted after the network exists, so that any further object would have to come from the
    // refused call. An Xrecord is no action body, and nothing may be created for it.
    const std::size_t objects = drawing.objects().size();
    EXPECT_TRUE(Manager::findOrCreateActionBody(network, x, OxDbXrecord::desc(), true).isNull());
    EXPECT_EQ(drawing.objects().size(), objects);
    const OxDbObjectId body = Manager::findOrCreateActionBody(network, x, Feature::desc(), true);
    // The body is attached to `x` before the second call, which must find it there and not create
    // another.
    OpenedObject<Feature>(body, kForWrite)->attachDependency(x, true, false, 0);
    EXPECT_EQ(Manager::findOrCreateActionBody(network, x, Feature::desc(), true), body);
}

TEST_F(AssocActionTest, KeepsNoActionWhoseCreationFailed) {
    OxDbObjectId id;
    EXPECT_TRUE(Manager::findOrCreateActionBody(id, object(), Stray::desc(), true).isNull());
    Manager::getModelSpaceNetwork(id, &drawing, false);
    // The network was created on the way and remains, but the action whose body was refused must
    // not stay in it.
    EXPECT_TRUE(SmartObject<OxDbAssocNetwork>(id)->actions().isEmpty());
    EXPECT_EQ(evaluate(), Ids());
}
