#include "database/OxDbChangeInformation.h"
#include "database/OxDbLine.h"
#include "database/OxDbSymbolTable.h"
#include "frame/VyreDbDatabaseReactor_Dispatcher.h"
#include "frame/base/VyreBaseServices.h"
#include "support/DrawingTest.h"

namespace {

using Notices = std::vector<std::string>;

struct Recorder : OxDbDatabaseReactor {
    void objectAppended(const OxDbDatabase*, const OxDbObject*) override { notices.push_back("appended"); }
    void objectModified(const OxDbDatabase*, const OxDbObject*) override {
        notices.push_back("modified");
        if (onModified) onModified();
    }
    void objectErased(const OxDbDatabase*, const OxDbObject*, bool erased) override {
        notices.push_back(erased ? "erased" : "unerased");
    }
    void headerSysVarChanged(const OxDbDatabase*, const char16_t*, bool) override { notices.push_back("variable"); }
    void goodbye(const OxDbDatabase*) override { notices.push_back("goodbye"); }

    Notices take() { return std::exchange(notices, {}); }
    Notices notices;
    std::function<void()> onModified;
};

class DispatcherTest : public DrawingTest {
protected:
    void modify(OxDbObjectId id) { OpenedObject<OxDbObject>(id, OxDb::kForWrite)->assertWriteEnabled(); }

    VyreBaseServices& services = *getVyreBaseServices();
    OxDbDatabase& side = *new OxDbDatabase;  // deleted by each test
    const OxDbObjectId line = addTo(side, new OxDbLine);
    Recorder recorder;
};

}  // namespace

TEST_F(DispatcherTest, NotifiesEachReactorOnceOfRelevantChanges) {
    EXPECT_EQ(getDatabaseReactorDispatcher(&side, false), nullptr);
    // Register the reactor twice for a class, and also for its base class.
    for (OxRxClass* const oxClass : {OxDbLine::desc(), OxDbLine::desc(), OxDbEntity::desc()})
        EXPECT_TRUE(services.addClassReactor(&recorder, &side, oxClass));
    EXPECT_TRUE(services.addClassReactor(&recorder, &side, nullptr));
    modify(line);
    modify(side.layerZero());
    side.setLunits(4);
    EXPECT_EQ(recorder.take(), Notices{"modified"});

    EXPECT_TRUE(services.addClassReactorAll(&recorder, &side));
    EXPECT_TRUE(services.removeClassReactor(&recorder, &side, OxDbEntity::desc()));
    modify(line);
    side.setLunits(3);
    OpenedObject<OxDbLine>(line, OxDb::kForWrite)->erase();
    EXPECT_EQ(recorder.take(), (Notices{"modified", "variable", "erased"}));

    EXPECT_TRUE(services.removeClassReactor(&recorder, &side, nullptr));
    addTo(side, new OxDbLine);
    side.setLunits(2);
    EXPECT_EQ(recorder.take(), Notices{"variable"});
    delete &side;
    EXPECT_EQ(recorder.take(), Notices{"goodbye"});
}

TEST_F(DispatcherTest, AllowsChangedRegistrationsDuringANotification) {
    Recorder others[2];
    Recorder &first = others[0], &second = others[1];  // in the order of their notifications
    services.addClassReactor(&first, &side, OxDbLine::desc());
    services.addClassReactor(&second, &side, OxDbLine::desc());
    first.onModified = [&] {
        services.removeClassReactor(&second, &side, nullptr);
        services.addClassReactor(&recorder, &side, OxDbLine::desc());
    };
    modify(line);
    EXPECT_EQ(second.take(), Notices{"modified"}) << "the notification had already begun";
    EXPECT_EQ(recorder.take(), Notices());
    modify(line);
    EXPECT_EQ(second.take(), Notices());
    EXPECT_EQ(recorder.take(), Notices{"modified"});
    delete &side;
}

TEST_F(DispatcherTest, FailsWithoutAReactorOrDrawingData) {
    EXPECT_FALSE(services.addClassReactor(nullptr, &side, OxDbLine::desc()));
    EXPECT_FALSE(services.addClassReactorAll(&recorder, nullptr));
    EXPECT_EQ(getDatabaseReactorDispatcher(&side, false), nullptr);
    EXPECT_TRUE(services.removeClassReactorAll(&recorder, &side));
    EXPECT_NE(getDatabaseReactorDispatcher(&side, false), nullptr);
    delete &side;
}
