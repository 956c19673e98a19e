// Two users work with the same document server: Ann publishes a sign, and Ben's plan shows it. The server may become
// unavailable at any moment.

#include "docmanagement/DocumentServerTest.h"
#include "docmanagement/StovraNames.h"
#include "projects/VyreProjectStoreCol.h"
#include "projects/VyrePseShareObjectBase.h"
#include "references/ReferenceTest.h"

namespace {

// Share object that the project stores create for road signs. The ended counter rises with each
// destroyed instance, so a test can tell whether a look-up threw away a loaded project's objects.
struct PublishedSigns : VyrePseShareObjectBase {
    MFC_DECLARE_CREATABLE_MEMBERS(PublishedSigns, VyrePseShareObjectBase);
    ~PublishedSigns() override { ++ended; }
    static inline int ended = 0;
    CString GetTypeName() const override { return u"VyreDbRoadSign"; }
    CString GetLocalFolder() const override { return GetStore()->GetProjectPath() + u"\\Signs"; }
};

class SharedPlansTest : public DocumentServerTest {
protected:
    static void SetUpTestSuite() { loadRoadSigns(); }
    SharedPlansTest() {
        // The collection is a singleton, so one left over from earlier would not know the
        // extension class registered next.
        VyreProjectStoreCol::Destroy();
        VyreProjectStoreExtension::RegisterExtensionClass(&PublishedSigns::runtimeClass);
        std::int64_t alder = -1;
        const VyreFilename folder(u"C:\\Work\\Alder");
        EXPECT_TRUE(createFolderTree(folder));
        EXPECT_EQ(manager.createProjectOnServer(u"Alder", u"", folder, alder, false, true), Quarn::eOk);
        // Applications that work with projects set the hook in the same way.
        DatabaseHooks::setDatabaseResolverHook([](const VyreDataShortcutKey& key, const CString&) {
            VyreDataShortcutValue* value = nullptr;
            VyreDataShortcuts::findValueInProjects(key, value);
            return value;
        });
        for (const char16_t* const file : {u"north.dwg", u"south.dwg"}) {
            OxDbDatabase drawing(true, true);
            // Both drawings are built by the same steps, so one handle denotes the published sign
            // in either of them. That sign's text is the file name, which shows later which
            // drawing was read, while a reference that picked the wrong object would show "Other".
            addSign(drawing, u"Other");
            sign = addSign(drawing, file).handle();
            EXPECT_EQ(drawing.saveAs(folder.text() + u'\\' + file), Quarn::eOk);
            StovraEntityRecord sent;
            const VyreFilename path = VyreFilename(folder).append(file);
            EXPECT_EQ(manager.addFile(alder, path, u"", sent, false, 0, false), Quarn::eOk);
        }
    }
    ~SharedPlansTest() override {
        // The hook and the collection are global and outlive the fixture. The collection goes
        // before the class is unregistered, since its stores can still hold PublishedSigns
        // objects.
        DatabaseHooks::setDatabaseResolverHook({});
        VyreProjectStoreCol::Destroy();
        VyreProjectStoreExtension::UnregisterExtensionClass(&PublishedSigns::runtimeClass);
    }

    OxDbHandle sign;
};

}  // namespace

TEST_F(SharedPlansTest, ListProjectsAsSoonAsTheServerIsAvailableAgain) {
    for (const Fault fault : {Fault::Proxy, Fault::Ellipsis}) {
        VyreProjectStoreCol::Destroy();
        server.faults = {{u"fillProjectIdsSlot", fault}};
        // A failure while the list is read gives an empty collection instead of an exception. The
        // same instance must then find Alder below, so the empty result may not be kept as the
        // final list.
        EXPECT_NO_THROW(EXPECT_TRUE(VyreProjectStoreCol::GetInstance()->GetStores().IsEmpty()));
        server.faults.clear();
        EXPECT_NE(VyreProjectStoreCol::GetInstance()->FindStore(u"C:\\Work", u"Alder"), nullptr);
    }
}

TEST_F(SharedPlansTest, KeepASeparatelyLoadedProjectDuringLookUps) {
    const std::int64_t id = VyreProjectStoreCol::GetInstance()->GetStoreId(u"C:\\Work", u"Alder");
    VyreProjectStoreCol::Destroy();
    // The collection is created without a connection, and only then is one project loaded by its
    // id. The stores therefore hold that project without the full list having been read.
    manager.resetConnection();
    VyreProjectStoreCol& projects = *VyreProjectStoreCol::GetInstance();
    ASSERT_TRUE(server.connect());
    projects.LoadProject(id);
    // GetCount returns the store with this id. Without a share object in it, the unchanged counter
    // below would prove nothing.
    ASSERT_NE(projects.GetCount(id)->FindSharedObjectByName(u"VyreDbRoadSign"), nullptr);
    const int ended = PublishedSigns::ended;
    EXPECT_EQ(projects.FindStoreOfItem(u"VyreDbRoadSign", 1, nullptr), nullptr);
    EXPECT_EQ(PublishedSigns::ended, ended);
}

TEST_F(SharedPlansTest, WaitOnlyOnceForAnUnavailableServer) {
    OxDbDatabase* const plan = host().newDocument();
    const CString north = u"C:\\Work\\Alder\\north.dwg";
    // Three references to the same sign, each of which could lead to its own request for the
    // project list.
    for (int i = 0; i < 3; ++i) {
        const SmartObject<VyreDbRoadSign> reference(addSign(*plan, u"?"), OxDb::kForWrite);
        reference->setDataReferenceFlags(false, true, false);
        reference->setDataShortcutKey(signKey(north + u":x", {north, sign.value()}), false);
    }
    VyreProjectStoreCol::Destroy();
    server.faults = {{u"fillProjectIdsSlot", Fault::Proxy}};
    VyreProjectStoreCol& projects = *VyreProjectStoreCol::GetInstance();
    for (int time = 0; time < 2; ++time) {
        // Calls are counted per round. One request in each round means that a failure is
        // remembered for the rest of one synchronization, but not for the next.
        server.calls.clear();
        VyreDataShortcuts::synchronizeReferences(plan);
        EXPECT_EQ(server.count(u"fillProjectIdsSlot"), 1);
    }
    server.faults.clear();
    // The result is ignored; what matters is that this look-up fills the list although the
    // synchronizations before it had failed.
    projects.FindStoreOfItem(u"VyreDbRoadSign", 1, nullptr);
    EXPECT_FALSE(projects.GetStores().IsEmpty()) << "other look-ups must read the list again";
    host().closeDocument(plan);
}

TEST_F(SharedPlansTest, ReadAProjectFileOnceTheServerIsAvailableAgain) {
    write(u"C:\\Work\\Alder\\project.xml",
          R"(<ProjectInfo><Shortcuts><Shortcut name="C:\Work\Alder\a.xml"/></Shortcuts></ProjectInfo>)");
    VyreDataShortcuts shortcuts;
    // The same collection is used for all three rounds, with the working server last. A failed
    // attempt must leave no entries and must not count as having read the file, or the last round
    // would stay empty.
    for (const Fault fault : {Fault::Proxy, Fault::Ellipsis, Fault::None}) {
        server.faults = {{u"getFoldersByIdsSlot", fault}};
        const auto status = shortcuts.loadProjectFile(VyreFilename(u"C:\\Work"), u"Alder");
        EXPECT_EQ(status, fault == Fault::None ? Quarn::eOk : Quarn::eFileInternalErr);
        EXPECT_EQ(shortcuts.entries().empty(), fault != Fault::None);
    }
}

TEST_F(SharedPlansTest, ShowPublishedChangesOnceTheServerIsAvailableAgain) {
    VyreProjectStoreCol& projects = *VyreProjectStoreCol::GetInstance();
    VyreProjectStore& alder = *projects.FindStore(u"C:\\Work", u"Alder");
    VyreProjectFileProperties file;
    file.typeTag = u"VyreDbRoadSign";
    file.objectName = u"km 4.5";
    file.handleLow = sign.low();
    EXPECT_EQ(alder.FindSharedObjectByName(file.typeTag)->PublishShortcut(u"C:\\Work\\Alder\\north.dwg", file, {}), 1);

    OxDbDatabase* plan = host().newDocument();
    const OxDbObjectId id = addSign(*plan, u"?");
    {
        const SmartObject<VyreDbRoadSign> reference(id, OxDb::kForWrite);
        reference->setDataReferenceFlags(true, false, true);
        // Publishing has put the shortcut into Alder's collection, so its key is taken from there
        // instead of being built by hand.
        reference->setDataShortcutKey(alder.GetShortcuts()->entries().begin()->first, false);
    }
    EXPECT_EQ(stateOf(id), State(1, false, u"north.dwg"));
    // The object id belongs to the open document, while the handle is saved with the drawing and
    // finds the sign again in each reopened plan.
    const OxDbHandle handle = id.handle();
    EXPECT_EQ(host().saveDocumentAs(plan, u"C:\\Work\\plan.dwg"), Quarn::eOk);
    host().closeDocument(plan);

    CString source = u"north.dwg";
    for (const Fault fault : {Fault::Proxy, Fault::Ellipsis}) {
        bool wasAway = true;
        // Each pass lets the server fail one call later than the pass before. The loop ends with
        // the first pass that makes fewer calls than allowed, since wasAway then stays false; 200
        // is only a bound against an endless loop.
        for (int call = 0; wasAway && call < 200; ++call) {
            SCOPED_TRACE(testing::Message() << "fault " << int(fault) << ", unavailable from call " << call);
            // Ann publishes the sign of her other drawing instead, and Ben starts a new session.
            source = source == u"north.dwg" ? u"south.dwg" : u"north.dwg";
            store.setProperties(u"$/Alder/Signs/km 4.5", {{stovraSourceDrawing, u"$/Alder/" + source}});
            VyreProjectStoreCol::Destroy();
            wasAway = false;
            server.inEachCall = [&, left = call]() mutable {
                // With call = 2, two calls succeed and the third throws. The counter then stays
                // below zero, so all later calls throw too.
                if (left-- > 0) return;
                wasAway = true;
                if (fault == Fault::Proxy) throw VyreProxy::Exception();
                throw VyreEllipsis();
            };
            ASSERT_NO_THROW(ASSERT_EQ(host().openDocument(u"C:\\Work\\plan.dwg", plan), Quarn::eOk));
            const OxDbObjectId shown = idOf(*plan, handle.value());
            // While the server is away these steps only have to finish without an exception. Their
            // results are not checked, as they depend on the call at which the server failed.
            EXPECT_NO_THROW(stateOf(shown));
            EXPECT_NO_THROW(SmartObject<VyreDbRoadSign>(shown)->refreshDataReferenceStatus());
            EXPECT_NO_THROW(VyreDataShortcuts::synchronizeReferences(plan));
            // Besides bringing the server back, this drops a callback that refers to wasAway and
            // fault before they go out of scope.
            server.inEachCall = nullptr;

            // A single synchronization has to be enough to catch up with whatever was missed
            // during the failure.
            VyreDataShortcuts::synchronizeReferences(plan);
            EXPECT_EQ(stateOf(shown), State(1, false, source));
            host().closeDocument(plan);
        }
    }
}
