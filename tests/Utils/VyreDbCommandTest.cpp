/*
 * Runs database commands against a connection that records each call as text, so that the order
 * and the values of the calls can be compared. A command first declares its parameters, then binds
 * the arguments, prepares and executes or reads. Failures come back as a status, and the count of
 * living BSTRs shows that no path leaks a string.
 */
#include "Utils/VyreDbCommand.h"

#include <gtest/gtest.h>

#include "palette/Bstr.h"
#include "support/PrintText.h"
#include "utilities/RecordingConnection.h"

namespace {

// Returns the calls that follow the declaration of the parameters.
std::vector<CString> boundValues(const RecordingConnection& connection) {
    const auto added = std::find(connection.calls.rbegin(), connection.calls.rend(), u"add");
    // The base of a reverse iterator points just past the element found, so the result starts
    // after the last "add". Without any "add" it holds all the calls.
    return {added.base(), connection.calls.end()};
}

}  // namespace

TEST(VyreDbCommand, DeclaresAndBindsParametersBeforeReading) {
    const auto connection = std::make_shared<RecordingConnection>();
    connection->count = 7;
    VyreDbCommand command(u"select ?, ?", 2, 16, 18);
    command.setCommandType(4);
    std::shared_ptr<DataReader> reader;
    EXPECT_EQ(command.executeReader(reader, connection, u"it's", 40000), S_OK);
    ASSERT_TRUE(reader);
    EXPECT_EQ(command.result(), 7);
    // Each parameter is declared with an empty or zero value, and the real arguments are bound
    // only after all declarations. The second one is declared as "value 16 0" but bound as "value
    // 18 40000".
    const std::vector<CString> expected{
        u"command",           u"type 4",         u"text select ?, ?",                     //
        u"parameter type 16", u"direction 1",    u"value 8 ",         u"size 1", u"add",  //
        u"parameter type 18", u"direction 1",    u"value 16 0",       u"size 2", u"add",  //
        u"value 8 it's",      u"value 18 40000", u"prepare",          u"read"};
    EXPECT_EQ(connection->calls, expected);
    EXPECT_EQ(livingBstrs(), 0);
}

TEST(VyreDbCommand, SkipsParametersThatCannotBeBound) {
    const auto connection = std::make_shared<RecordingConnection>();
    // Six parameters are declared but three arguments are enough: a skipped parameter consumes no
    // argument, so the values go to the remaining ones in order.
    VyreDbCommand command(u"", 6, 9, 11, 25, 12, 15, 99);
    EXPECT_EQ(command.executeNonQuery(connection, 5, std::int64_t{6}, 0.5), S_OK);
    EXPECT_EQ(boundValues(*connection),
              (std::vector<CString>{u"value 3 5", u"value 3 6", u"value 4 0.5", u"prepare", u"execute"}));

    VyreDbCommand plain(u"vacuum", 0);
    EXPECT_EQ(plain.executeNonQuery(connection), S_OK);
}

// Ids of users' attributes have the highest bit set.
TEST(VyreDbCommand, SignedParametersAcceptUnsignedNumbers) {
    const auto connection = std::make_shared<RecordingConnection>();
    // The 32 bits are kept and read as signed: 0x80000001 becomes -2^31 + 1.
    EXPECT_EQ(VyreDbCommand(u"", 1, 11).executeNonQuery(connection, 0x80000001u), S_OK);
    EXPECT_EQ(boundValues(*connection).front(), u"value 3 -2147483647");
}

TEST(VyreDbCommand, ReturnsEveryFailureAsStatus) {
    const auto connection = std::make_shared<RecordingConnection>();
    VyreDbCommand command(u"", 2, 16, 8);
    // Covers a missing connection, too few arguments, arguments of the wrong kind, a count that
    // exceeds the listed types, and a number too large for 32 bits.
    EXPECT_EQ(command.executeNonQuery(nullptr, u"a", 1.5), E_FAIL);
    EXPECT_EQ(command.executeNonQuery(connection, u"a"), E_FAIL);
    EXPECT_EQ(command.executeNonQuery(connection, 1.5, u"a"), E_FAIL);
    EXPECT_EQ(VyreDbCommand(u"", 2, 16).status(), E_FAIL);
    EXPECT_EQ(VyreDbCommand(u"", 1, 12).executeNonQuery(connection, std::int64_t{5'000'000'000}), E_FAIL);
    // Makes each of the 17 calls of one execution fail in turn, so that no failure is lost,
    // whichever step it comes from.
    for (int call = 1; call <= 17; ++call) {
        connection->failAt = call;
        EXPECT_EQ(command.executeNonQuery(connection, u"a", 2), E_FAIL) << call;
        EXPECT_EQ(command.status(), E_FAIL);
    }
    // The same command must still work after all those failures, so a failed run may not leave a
    // lasting error in it.
    EXPECT_EQ(command.executeNonQuery(connection, u"a", 2), S_OK);
    EXPECT_EQ(livingBstrs(), 0);
}
