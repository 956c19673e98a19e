// Updates references, and creates objects that drawings get on demand, while each memory allocation fails in turn. What
// has failed must succeed at the next attempt.

#include <functional>

#include "ReferenceTest.h"
#include "Utils/FreshProcess.h"
#include "database/OxDbGeoData.h"
#include "datasources/base/VyreCoordSysService.h"
#include "references/VyreDbReferencedItemHost.h"
#include "support/FailingAllocations.h"

namespace {

// Skips ids without an object class, so that the difference between two counts is the number of
// objects that were created.
int objectCount(const OxDbDatabase& drawing) {
    int count = 0;
    for (std::size_t i = 0; i < drawing.objects().size(); ++i)
        if (drawing.objects().idAt(i).objectClass()) ++count;
    return count;
}

}  // namespace

TEST_F(ReferenceTest, UpdatesReferencesWhenMemoryIsAvailableAgain) {
    inFreshProcess([this] {  // other tests count the files in the cache's list, which this one fills
        drawing = host().newDocument();
        reference = addReference(Form::Flag, *drawing);
        const int calls = failEachAllocation([this](auto&& fail) {
            {
                // Makes the reference out of date again in each round, since the previous round
                // ended with the text "Stop". The block closes the sign before the references are
                // synchronized.
                const SmartObject<VyreDbRoadSign> sign(reference, OxDb::kForWrite);
                sign->setString(kSignText, u"old");
                sign->impForRead()->referenceKey()->isSynchronized = false;  // as after reading the drawing
            }
            // Drops the cached source drawing, so that the source must be read again and the
            // allocations for this fail in turn as well.
            VyreDwgCacheReader::getInstance().releaseDatabase(sourceFile);
            fail([this] { VyreDataShortcuts::synchronizeReferences(drawing); });
            EXPECT_EQ(openObjectCount(drawing), 0);
            VyreDataShortcuts::synchronizeReferences(drawing);
            EXPECT_EQ(state(), State(1, false, u"Stop"));
        });
        // A low count would mean that the synchronization had hardly any work to interrupt, and
        // the test would prove little.
        EXPECT_GT(calls, 100);
    });
}

TEST_F(ReferenceTest, CreatesAllObjectsOrNoneIfMemoryRunsOut) {
    // Each case has the number of objects that one request creates. For templates it is 8: the
    // main host and its seven item hosts.
    const std::tuple<const char*, int, bool (*)(OxDbDatabase&)> cases[] = {
        {"hosts of templates", 8,
         [](OxDbDatabase& in) { return VyreDbReferencedItemHost::addReferencedItem(in.modelSpaceId(), {}, 3); }},
        {"geographic data", 1,
         [](OxDbDatabase& in) {
             OxDbObjectId id;
             getCoordSysService()->ensureGeoData(id, &in, true);
             return bool(OpenedObject<OxDbGeoData>(id));
         }},
    };
    for (const auto& [name, count, ask] : cases) {
        SCOPED_TRACE(name);
        const int calls = failEachAllocation([&](auto&& fail) {
            // Each round needs a new drawing, because objects from an earlier round would leave
            // nothing to create.
            OxDbDatabase fresh;
            const int before = objectCount(fresh);
            fail([&] { ask(fresh); });
            EXPECT_EQ(openObjectCount(&fresh), 0);
            // A count in between, such as three more objects for the templates, would mean that a
            // partial set was left behind.
            EXPECT_TRUE(objectCount(fresh) == before || objectCount(fresh) == before + count);
            // Saves before the second attempt, so that the drawing is written in the state in
            // which the failure left it.
            EXPECT_EQ(fresh.saveAs(u"C:\\Job\\plan.dwg"), Quarn::eOk);
            EXPECT_TRUE(ask(fresh));
        });
        EXPECT_GT(calls, 3);
    }
}

TEST_F(ReferenceTest, CanUndoAStepThatFailedHalfway) {
    savePlan(Form::Attribute);
    openPlan();
    const OxDbObjectId other = addReference(Form::Flag, *drawing);
    const std::pair<const char*, std::function<void(VyreDbRoadSign&)>> cases[] = {
        {"retarget", [](VyreDbRoadSign& sign) { sign.retargetDataReferenceSource(u"C:\\Moved\\source.dwg"); }},
        {"clear", [](VyreDbRoadSign& sign) { sign.clearDataReference(); }},
        {"erase", [](VyreDbRoadSign& sign) { sign.erase(); }},
        {"swap ids", [&](VyreDbRoadSign& sign) { sign.swapIdWith(other); }},
    };
    const auto& listed = DrawingReferences::of(drawing)->project.references();
    for (const auto& [name, work] : cases) {
        SCOPED_TRACE(name);
        failEachAllocation([&](auto&& fail) {
            undoMark(drawing);
            // Taken after the mark, so that undoing back to this position removes what the failed
            // step recorded and nothing earlier.
            const auto position = drawing->undoLog().position();
            // The temporary pointer closes the sign when the statement ends, also if the work is
            // interrupted.
            fail([&] { work(*SmartObject<VyreDbRoadSign>(reference, OxDb::kForWrite)); });
            EXPECT_EQ(openObjectCount(drawing), 0);
            undoMark(drawing);
            while (drawing->undoLog().position() > position) EXPECT_TRUE(undo(drawing));
            // Undo must restore both the sign and its entry in the project's list. The next round
            // relies on this, as it uses the same reference again.
            EXPECT_EQ(state(), State(1, false, u"Stop"));
            EXPECT_TRUE(listed.contains(reference));
        });
    }
}
