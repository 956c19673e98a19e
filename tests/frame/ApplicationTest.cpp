/*
 * Checks what the application sets up and takes down around its modules and drawings: display
 * names read from the registry, managers called at the start and end of a module, records that tie
 * classes to their module, and the state of new or reopened drawings. There is no fixture. The
 * tests work on the application, registry, host and class records that the whole program shares,
 * so they close their documents, clear their hooks and unload their module themselves. Managers in
 * the start and end tests are found by module name, not by a direct call.
 */
#include <algorithm>

#include "Utils/EditorClassIds.h"
#include "assoc/VyreDbAssocManager.h"
#include "attributes/VyreAttributeInitializer.h"
#include "database/OxDbObject.h"
#include "dbobject/VyreDbEntity.h"
#include "dbobject/base/VyreDbObject.h"
#include "dbobject/base/VyreProtocolExtensionManager.h"
#include "frame/KivCvBaseApp.h"
#include "frame/VyreModuleApp.h"
#include "frame/base/ApplicationManagers.h"
#include "frame/base/DatabaseHooks.h"
#include "frame/base/ResourceClassInfoRegistry.h"
#include "framework/KivDisplayRegistry.h"
#include "graphics/OxGiDriver.h"
#include "machine/Machine.h"
#include "machine/Paths.h"
#include "projects/base/DataReferenceScopes.h"
#include "properties/VyreDynamicPropertiesManager.h"
#include "settings/classes/VyreDbClassNode.h"
#include "support/BuiltFile.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

TEST(ApplicationTest, ReadsDisplayRepresentationsOfKnownClasses) {
    KivCvBaseApp& application = *getKivCvBaseApp();
    const CString key = application.registryPath() + u"\\DisplayRepresentations";
    Registry& registry = Machine::current().registry;
    EXPECT_TRUE(registry.openKey(HKEY_CURRENT_USER, key)) << "the key must be created at start";
    // Two of the keys name a class that exists, the last one a class that doesn't, so registration
    // has to get past a name it can't resolve.
    for (const char16_t* path : {u"\\VyreDbObject\\Plan", u"\\VyreDbObject\\Model", u"\\NoSuchClass\\Plan"})
        registry.createKey(HKEY_CURRENT_USER, key + path);

    application.registerDisplayRepresentations();
    // Plan is expected before Model, which is the order in which the keys were created and not the
    // alphabetical one.
    EXPECT_EQ(kivDisplayNames(VyreDbObject::desc()), (std::vector<CString>{u"Plan", u"Model"}));
    application.unregisterDisplayRepresentations();
    EXPECT_TRUE(kivDisplayNames(VyreDbObject::desc()).empty());
}

TEST(ApplicationTest, ManagersAreCalledAtStartAndOnceAtTheEnd) {
    ApplicationManagers<int> managers;
    int first = 0, second = 0;
    managers.add(u"VyrevBase130", &first);
    managers.add(u"VyrevBase130", &second);
    const auto count = [](int& manager) { ++manager; };
    // Adds 10 and then throws the new value, so `second` gets its 10 only if release() goes on
    // after the failure of `first`.
    const auto end = [](int& manager) { throw manager += 10; };
    // In the first round, callEach() adds 1 and the first release() adds 10, which makes 11; the
    // second release() must do nothing. The next round gives 12 and then 22, so released managers
    // stay registered and can be started and released again.
    for (const int calls : {11, 22}) {
        managers.callEach(u"VyrevBase130", count);
        managers.callEach(u"RoadSigns130", count);
        managers.release(u"VyrevBase130", end);
        managers.release(u"VyrevBase130", end);
        EXPECT_EQ(first, calls);
        EXPECT_EQ(second, calls);
    }
}

TEST(ApplicationTest, StartsAndEndsWhatTheModuleHasRegistered) {
    // Static because member functions of local classes can't use the automatic variables of the
    // test.
    static std::string calls;
    struct Attributes : VyreAttributeInitializer {
        Attributes() : VyreAttributeInitializer(u"Posts130") {}
        void initialize() override { calls += "attributes "; }
    } const attributes;
    struct Properties : VyreDynamicPropertiesManager {
        Properties() : VyreDynamicPropertiesManager(u"Posts130") {}
        void addProperties() override { calls += "properties "; }
        void removeProperties() override { calls += "-properties "; }
    } const properties;
    struct Extensions : VyreProtocolExtensionManager {
        Extensions() : VyreProtocolExtensionManager(u"Posts130") {}
        void attach() override { calls += "extensions "; }
        void detach() override { calls += "-extensions "; }
    } const extensions;
    // The name equals the one passed to the three managers above. It is their only link to this
    // application.
    VyreModuleApp application(u"Posts130", &calls, nullptr, u"Posts");
    EXPECT_EQ(application.init(), Quarn::eOk);
    EXPECT_EQ(application.initPhase2(), Quarn::eOk);
    EXPECT_EQ(application.unloadPhase2(), Quarn::eOk);
    // The ending mirrors the start: properties are added last and removed first. The attributes
    // have no counterpart at the end.
    EXPECT_EQ(calls, "attributes extensions properties -properties -extensions ");
}

TEST(ApplicationTest, ClassRecordsAreGroupedByResourceModule) {
    const auto& records = getResourceClassInfoRegistry().records;
    // This has to be an ASSERT because the next line reads element 0.
    ASSERT_EQ(records.at(u"LAN_VYREBASE").size(), 1u);
    EXPECT_EQ(records.at(u"LAN_VYREBASE")[0]->find(), oxrxFindOxRxClass(u"VyreCommandEndedCallbackMgrMOX"));
    for (const auto& [module, name, isPersisted] : {std::tuple{u"VyrevBase130", u"VyreDbObject", false},
                                                    {u"VyrevBase130", u"VyreOverruleBlockCloning", false},
                                                    {u"VyrevBase130", u"VyreDbTreeNode", true},
                                                    {u"VyrevBase130", u"VyreDbMappingClass", true},
                                                    {u"VyrevBase130", u"VyreDbUsedPropertySetPathHost", true},
                                                    {u"VyreLand130", u"VyreDbScriptStringPool", true}}) {
        const OxRxClass* const oxClass = oxrxFindOxRxClass(name);
        // The projection turns each record into its class. The count must be exactly 1, so a class
        // that was recorded twice fails as well as a missing one.
        EXPECT_EQ(std::ranges::count(records.at(module), oxClass, [](auto* record) { return record->find(); }), 1)
            << utf8Of(name);
        if (!isPersisted) continue;
        // One operand of + must be a CString here, as a plain pointer and a literal can't be
        // added.
        EXPECT_EQ(CString(oxClass->appName()),
                  module + CString(u"|Product Desc: Geoforma|Company: Vantoro|WEB Address: vantoro.example"))
            << utf8Of(name);
    }
}

TEST(ApplicationTest, ReferencesUseAttachedDrawingsWhileADrawingOpens) {
    static bool serve = false;
    // The assignment overwrites `serve` on each call, so the value that remains is that of the
    // last call. The variable is static, which lets the lambda use it without a capture.
    DatabaseHooks::setWorkingDatabaseHook([](OxDbDatabase*) { return serve = VyreDataReferences::isUseXRefDb(); });
    host().closeDocument(host().newDocument());
    DatabaseHooks::setWorkingDatabaseHook({});
    EXPECT_TRUE(serve) << "the hook is called last and must also use attached drawings";
    EXPECT_FALSE(VyreDataReferences::isUseXRefDb());
}

TEST(ApplicationTest, NewDocumentsHaveClassNodes) {
    OxDbDatabase* const drawing = host().newDocument();
    EXPECT_FALSE(undo(drawing)) << "creating them must not be an undo step";
    EXPECT_FALSE(VyreDbClassNode::getClassNode(drawing, VyreDbEntity::desc()).isNull());
    host().closeDocument(drawing);
}

TEST(ApplicationTest, OpeningADrawingResetsAFailedNetwork) {
    OxDbDatabase* drawing = host().newDocument();
    OxDbObjectId network;
    VyreDbAssocManager::getModelSpaceNetwork(network, drawing, true);
    // The error state is saved with the drawing, so the file that is opened below starts with a
    // failed network.
    SmartObject<OxDbAssocNetwork>(network, OxDb::kForWrite)->setStatus(kAssocInError, false);
    ASSERT_EQ(host().saveDocumentAs(drawing, u"C:\\failed.dwg"), Quarn::eOk);
    host().closeDocument(drawing);

    // The module counts as loaded only while the drawing is opened, and the setting is taken back
    // at once for the tests that follow.
    setUiModuleLoaded(1);
    ASSERT_EQ(host().openDocument(u"C:\\failed.dwg", drawing), Quarn::eOk);
    setUiModuleLoaded(0);
    // The network must be looked up again, because the id from above belongs to the drawing that
    // was closed.
    VyreDbAssocManager::getModelSpaceNetwork(network, drawing, false);
    EXPECT_EQ(SmartObject<OxDbAssocNetwork>(network)->status(), kAssocUpToDate);
    EXPECT_FALSE(undo(drawing)) << "opening must not add an undo step";
    host().closeDocument(drawing);
}

TEST(ApplicationTest, EntitiesAreNotifiedOfTheirRegeneration) {
    struct Sign : VyreDbEntity {
        void beginRegen(bool standard) override { heard += standard ? "begin " : "begin other "; }
        void endRegen(bool standard) override { heard += standard ? "end " : "end other "; }
        std::string heard;
    } sign;
    OxGiDriver driver;
    // Without a second argument the entity is told of a standard regeneration, with 1 of another
    // one. Each call must give a complete pair of begin and end.
    driver.regen(sign);
    driver.regen(sign, 1);
    EXPECT_EQ(sign.heard, "begin end begin other end other ");
}

// This program isn't linked to the module RoadSigns, and knows nothing about its classes.
TEST(ApplicationTest, ClassesOfOtherModulesDeriveFromProductClasses) {
    ASSERT_EQ(host().loadModule(fromMachinePath(builtFile("RoadSigns.mox"))), Quarn::eOk);
    {
        // The inner block destroys the object before the module is unloaded, since its destructor
        // is code of that module.
        const std::unique_ptr<OxRxObject> sign(oxrxFindOxRxClass(u"VyreDbRoadSign")->create());
        EXPECT_NE(VyreDbEntity::cast(sign.get()), nullptr);
    }
    // This reference is used again after unloading, so the entry of the module must stay in the
    // map and only become empty.
    const auto& records = getResourceClassInfoRegistry().records.at(u"RoadSigns130");
    EXPECT_FALSE(records.empty());
    EXPECT_EQ(host().unloadNewestModule(), Quarn::eOk);
    EXPECT_TRUE(records.empty()) << "unloading the module must remove its records";
}
