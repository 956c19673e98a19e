/*
 * Checks the service object through which modules share hooks, command queries, named values,
 * messages and one callback object. The object is found in the service dictionary under the name
 * of its interface, and getVyreBaseServices() returns the same one. It isn't created by the
 * fixture, so a hook or callback that a test sets stays until it is taken back.
 */
#include "frame/base/VyreBaseServices.h"

#include "editor/KivDocument.h"
#include "framework/KivAppMox.h"
#include "support/DrawingTest.h"

namespace {

class BaseServicesTest : public DrawingTest {
protected:
    VyreBaseServices& services = *getVyreBaseServices();
};

}  // namespace

TEST_F(BaseServicesTest, AreRegisteredUnderTheNameOfTheirInterface) {
    // This is the decorated type name that Visual C++ gives the interface class, not the name of
    // the implementing class.
    EXPECT_EQ(VyreBaseServices::serviceName(), u".?AVVyreBaseServices@@");
    EXPECT_EQ(oxrxServiceDictionary()->at(VyreBaseServices::serviceName()), &services);
    EXPECT_EQ(services.isA()->name(), CString(u"VyreBaseServicesImp"));
    EXPECT_EQ(services.dependencyCount(), 2);
}

TEST_F(BaseServicesTest, ReturnDefaultsIfNoHookIsSet) {
    // The last argument is the result when no hook is set. With the hook below, the style 4 comes
    // back instead of the default 1.
    EXPECT_EQ(services.callHook(u"", u"", 0, 1), 1u);
    services.setHook([](const char16_t*, const char16_t*, std::uint32_t style) { return style; });
    EXPECT_EQ(services.callHook(u"", u"", 4, 1), 4u);
    services.setHook(nullptr);
    // The returned hook can be called even though none was set, and then yields 0.
    EXPECT_EQ(services.getTaskDialogHook()(u"", u"", nullptr, nullptr, true), 0u);
    EXPECT_FALSE(services.isPlotRunning());
    EXPECT_TRUE(services.getDrawingSwitch(nullptr));
    EXPECT_FALSE(services.isSaving(nullptr));
}

TEST_F(BaseServicesTest, RecogniseExportCommandsByTheBeginningOfTheirName) {
    // Case is ignored and one leading dash is skipped, but not two. The name may go on after the
    // known beginning, as in "-exportlayout2", but "EXPORT" alone is too short.
    const struct {
        const char16_t* command;
        bool exports, exportsDrawing, layout;
    } cases[] = {
        {u"", false, false, false},
        {u"EXPORT", false, false, false},
        {u"EXPORTLAYOUT", true, true, true},
        {u"-exportlayout2", true, true, true},
        {u"--EXPORTLAYOUT", false, false, false},
        {u"EXPORTQ7RDRAWING", true, true, false},
        {u"RONDALBATCHCONVERTER", true, false, false},
    };
    for (const auto& c : cases) {
        const RunningCommandScope running(c.command);
        EXPECT_EQ(services.isExportCommandActive(), c.exports);
        EXPECT_EQ(services.isExportDrawingCommandActive(), c.exportsDrawing);
        EXPECT_EQ(services.isExportLayoutActive(), c.layout);
    }
}

TEST_F(BaseServicesTest, StoreValuesForOtherModules) {
    std::uint32_t value = 5;
    EXPECT_FALSE(services.getNamedValue(u"lanes", value));
    services.setNamedValue(u"lanes", 2);
    services.setNamedValue(u"lanes", 3);
    EXPECT_TRUE(services.getNamedValue(u"lanes", value));
    EXPECT_EQ(value, 3u);

    CString messages;
    services.appendMessage(u"a");
    services.appendMessage(u"b");
    // Messages are joined without a separator, and taking them empties the store. The second call
    // must also overwrite the "ab" in `messages`.
    services.takeMessages(messages);
    EXPECT_EQ(messages, u"ab");
    services.takeMessages(messages);
    EXPECT_EQ(messages, u"");
}

TEST_F(BaseServicesTest, OwnTheCallbackObject) {
    static int living = 0;
    struct Callback : VyreServicesCallback {
        Callback() { ++living; }
        ~Callback() override { --living; }
        std::uint32_t query(void*, void*, void*) override { return 7; }
        void callback1(void*, void*, bool flag, bool sameFlag) override { bothFlags = flag && sameFlag; }
        void callback2(void*, void*, void*, bool) override {}
        void callback3(void*, void*, void*, bool) override {}
        void callback4(void*, void*, void*, bool) override {}
        void callback5(void*, void*, void*) override {}
        bool bothFlags = false;
    };
    EXPECT_EQ(services.callCallbackQuery(nullptr, nullptr, nullptr), 0u);
    services.setCallbackObject(new Callback);
    auto* callback = new Callback;
    // The first object replaces the earlier one, which is deleted. Setting the same object again
    // must not delete it, and null must not remove it. The cast is needed because all elements of
    // the list must have one type.
    for (VyreServicesCallback* object : {callback, callback, static_cast<Callback*>(nullptr)})
        services.setCallbackObject(object);
    EXPECT_EQ(living, 1);
    EXPECT_EQ(services.callCallbackQuery(nullptr, nullptr, nullptr), 7u);
    // The one flag passed here reaches the callback as both of its flags.
    services.callCallback1(nullptr, nullptr, nullptr, true);
    EXPECT_TRUE(callback->bothFlags);
    services.clearCallbackObject();
    EXPECT_EQ(living, 0);
}
