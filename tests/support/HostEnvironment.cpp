/*
 * Creates one simulated machine for the whole test program, starts a host session on it and loads
 * the module, all before the first test runs. Tests reach this session through `host()`.
 */
#include <optional>

#include "machine/Paths.h"
#include "machine/TestMachine.h"
#include "support/BuiltFile.h"
#include "support/DrawingTest.h"

// The classes and type infos of tests don't belong to a module.
extern __attribute__((visibility("hidden"))) void* moduleInstanceHandle;
void* moduleInstanceHandle = nullptr;

namespace {

class HostEnvironment : public testing::Environment {
public:
    void SetUp() override {
        machine_.emplace();
        (*machine_)->flushesFiles = false;
        session.emplace();
        ASSERT_EQ(session->loadModule(fromMachinePath(builtFile("VyrevBase.mox"))), Quarn::eOk);
    }
    void TearDown() override {
        // The session was started on the machine, so it has to end before the machine goes.
        session.reset();
        machine_.reset();
    }

    std::optional<HostSession> session;

private:
    std::optional<TestMachine> machine_;
};

auto* const environment = new HostEnvironment;
const auto* const registered = testing::AddGlobalTestEnvironment(environment);

}  // namespace

HostSession& host() {
    return *environment->session;
}
