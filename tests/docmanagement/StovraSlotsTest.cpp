// Calls every function in StovraSlots.def in the same way as other code does.

#include <tuple>

#include "DocumentServerTest.h"

namespace {

// Calls `work` with an empty value for each argument of the slot.
template <class R, class... A, class Work>
auto withEmptyArguments(const StovraSlot<R(A...)>&, Work&& work) {
    // The decayed types drop const and references, so the tuple owns a real object for each
    // parameter. Its default constructor sets numbers to 0 and pointers to null.
    std::tuple<std::decay_t<A>...> arguments;
    // The tuple is passed as an lvalue, so a parameter that is a non-const reference can bind to
    // its element. The elements live until the call returns.
    return std::apply(work, arguments);
}
// The slot is used only for the types of its parameters and isn't called itself. A generic lambda
// wraps the operation because a macro argument such as `manager.operation` can't be passed on as a
// function.
#define callWithEmptyArguments(slot, operation) \
    withEmptyArguments(stovraSlots.slot, [&](auto&... arguments) { return operation(arguments...); })

template <class Work>
bool isNotAvailable(Work&& work) {
    // Only a thrown `long` is examined. An exception of another type leaves this function and
    // fails the test.
    try {
        work();
        return false;
    } catch (long thrown) {
        return isStovraNotAvailable(thrown);
    }
}

}  // namespace

TEST(StovraSlots, ReturnDefaultsOrThrowIfThereIsNoAddIn) {
    VyreStovraManager manager;
    manager.setConnected(true);
    int operations = 0, services = 0;
// Entries of this kind expand to nothing, so they add to neither count.
#define slot(...)
#define quiet(number, name, operation, answer, ...)                                                        \
    EXPECT_EQ(callWithEmptyArguments(name, manager.operation), decltype(stovraSlots.name)::Answer(answer)) \
        << #operation;                                                                                     \
    ++operations;
// Both kinds must give their default answer here, so both add to `operations`.
#define connected quiet
#define service(number, name, operation, ...)                                                                         \
    EXPECT_TRUE(isNotAvailable([&] { callWithEmptyArguments(name, VyreStovraInterface::operation); })) << #operation; \
    ++services;
#include "docmanagement/base/StovraSlots.def"
    // The counts also fail the test if the list expands to fewer entries than expected, for
    // example to none.
    EXPECT_EQ(operations, 54);
    EXPECT_EQ(services, 29);

    EXPECT_FALSE(VyreStovraManager::isAddInPresent());
    EXPECT_EQ(VyreStovraManager::getInstance(), nullptr);
    EXPECT_FALSE(VyreStovraManager::isFileStatusMOrN({}));
    EXPECT_EQ(manager.callSlot4887() + manager.callSlot4889() + manager.callSlot4890(nullptr), 0);
    EXPECT_EQ(manager.callSlot4822({}) + manager.callSlot4830({}), 0);
    EXPECT_FALSE(manager.callSlot4809(u"", nullptr, 0, nullptr));
    EXPECT_TRUE(isNotAvailable([&] { manager.forwardSlot4863(); }));
    EXPECT_TRUE(manager.isLoggedIn(true));
    EXPECT_FALSE(manager.checkConnection());
    EXPECT_EQ(manager.getFileNumber({}), -1);
    EXPECT_TRUE(manager.getFoldersByIds({1}).empty());
    EXPECT_EQ(manager.setTypeTagProperties({}, u"", true, true), Quarn::eInvalidInput);
}

TEST_F(DocumentServerTest, CallsTheRightFunctionForEachOperation) {
    const auto isCalled = [&](const char* slot) {
        // The bracket ends the name, so a slot whose name is the beginning of another one's name
        // doesn't match. For a name of 3 characters, 4 are compared.
        return CString(slot) + u'(' == server.calls.back().Left(CString(slot).GetLength() + 1);
    };
#define slot(...)
#define quiet(number, name, operation, answer, ...)  \
    callWithEmptyArguments(name, manager.operation); \
    EXPECT_TRUE(isCalled(#name)) << #operation;
#define connected quiet
#define service(number, name, operation, ...)                     \
    callWithEmptyArguments(name, VyreStovraInterface::operation); \
    EXPECT_TRUE(isCalled(#name)) << #operation;
#include "docmanagement/base/StovraSlots.def"

    // This must follow the calls above, because the connected operations reach the server only
    // while there is a connection.
    manager.setConnected(false);
    const std::size_t before = server.calls.size();
#define slot(...)
#define connected(number, name, operation, answer, ...) callWithEmptyArguments(name, manager.operation);
#include "docmanagement/base/StovraSlots.def"
    EXPECT_EQ(server.calls.size(), before) << "these functions must not be called without a connection";
}
