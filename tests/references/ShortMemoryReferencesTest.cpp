// References with each allocation failing in turn: what couldn't be brought up to date is so at the next try.

#include "ReferenceTest.h"
#include "Utils/FreshProcess.h"
#include "support/Allocations.h"

namespace {

long callsUntilFailure = 0;

void countDown(std::size_t) {
    if (callsUntilFailure && !--callsUntilFailure) throw std::bad_alloc();
}

}  // namespace

TEST_F(ReferenceTest, AreUpToDateAsSoonAsThereIsMemory) {
    inFreshProcess([this] {  // it reads more files than are listed
        onAllocation = countDown;
        drawing = host().newDocument();
        reference = addReference(Form::Flag, *drawing);
        int call = 0;
        for (bool hasFailed = true; hasFailed && !HasFailure();) {
            SCOPED_TRACE(++call);
            {
                const SmartObject<VyreDbRoadSign> sign(reference, OxDb::kForWrite);
                sign->setString(kSignText, u"old");
                sign->impForRead()->referenceKey()->isSynchronized = false;  // as if just read
            }
            VyreDwgCacheReader::getInstance().releaseDatabase(sourceFile);
            callsUntilFailure = call;
            try {
                VyreDataShortcuts::synchronizeReferences(drawing);
            } catch (const std::bad_alloc&) {
            }
            hasFailed = !std::exchange(callsUntilFailure, 0);
            EXPECT_EQ(openObjectCount(drawing), 0);
            VyreDataShortcuts::synchronizeReferences(drawing);
            EXPECT_EQ(state(), State(1, false, u"Stop"));
        }
        EXPECT_GT(call, 100);
        onAllocation = nullptr;
    });
}
