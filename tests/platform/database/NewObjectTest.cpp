/*
 * Checks that an entry is either made completely or leaves no trace when something throws on the
 * way. The NewObjects tests run once without and once within a transaction, and provoke exceptions
 * from the finishing callback and from a listener. The last test covers a TransactionScope that is
 * left by an exception before end() is reached.
 */
#include <gtest/gtest.h>

#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbXrecord.h"
#include "database/OxTransactionManager.h"

namespace {

// Throws an exception when it is notified that an object was added or removed.
struct Thrower : OxDbDatabaseReactor {
    void objectAppended(const OxDbDatabase*, const OxDbObject*) override {
        if (atAdding) throw std::runtime_error("added");
    }
    void objectUnAppended(const OxDbDatabase*, const OxDbObject*) override { throw std::runtime_error("taken back"); }
    bool atAdding = false;
};

class NewObjects : public testing::TestWithParam<bool> {
protected:
    void SetUp() override {
        if (GetParam()) drawing.transactions().startTransaction();
    }
    void TearDown() override {
        while (drawing.transactions().numActiveTransactions()) drawing.transactions().endTransaction();
        // Counted only after the transactions have ended, so the failed attempts must not have
        // left an object open either.
        EXPECT_EQ(openObjectCount(&drawing), 0);
    }
    // The status is dropped, so callers recognise a missing entry by the null id.
    OxDbObjectId find(const char16_t* name) {
        OxDbObjectId id;
        findEntry(drawing.namedObjectsDictionaryId(), name, id);
        return id;
    }
    Quarn::ErrorStatus make(const char16_t* name, auto&& finish) {
        OxDbObjectId id;
        return findOrMakeEntry<OxDbXrecord>(drawing.namedObjectsDictionaryId(), name, id, finish);
    }

    OxDbDatabase drawing;
};

TEST_P(NewObjects, AreAddedCompletelyOrNotAtAll) {
    const auto fine = [](OxDbXrecord&) {};
    const auto fails = [](OxDbXrecord&) { throw std::bad_alloc(); };
    Thrower thrower;
    drawing.addReactor(&thrower);
    // Two exceptions compete here: finish throws bad_alloc, and taking the object back makes the
    // listener throw runtime_error. The first one must reach the caller.
    EXPECT_THROW(make(u"A", fails), std::bad_alloc)
        << "not the exception that the listener throws when the object is removed";
    thrower.atAdding = true;
    EXPECT_THROW(make(u"A", fine), std::runtime_error);
    drawing.removeReactor(&thrower);
    EXPECT_TRUE(find(u"A").isNull());

    EXPECT_EQ(make(u"A", fine), Quarn::eOk);
    const OxDbObjectId made = find(u"A");
    EXPECT_FALSE(made.isNull());
    // `fails` would throw if it were called, so eOk also shows that finish is not run for an
    // existing entry.
    EXPECT_EQ(make(u"A", fails), Quarn::eOk) << "it already exists";
    EXPECT_EQ(find(u"A"), made);
}
INSTANTIATE_TEST_SUITE_P(OutsideAndInsideATransaction, NewObjects, testing::Bool());

TEST(TransactionScope, AbortsATransactionThatWasNotEnded) {
    OxDbDatabase drawing;
    const OxDbObjectId named = drawing.namedObjectsDictionaryId();
    OxDbObjectId id;
    const auto work = [&](bool fails) {
        TransactionScope transaction(drawing.transactions());
        findOrMakeEntry<OxDbXrecord>(named, u"A", id);
        if (fails) throw std::runtime_error("half-way");
        transaction.end();
    };
    // The failing run comes first, because an entry left by a successful one would hide whether
    // the abort removed it.
    EXPECT_THROW(work(true), std::runtime_error);
    EXPECT_EQ(drawing.transactions().numActiveTransactions(), 0);
    EXPECT_EQ(findEntry(named, u"A", id), Quarn::eKeyNotFound);
    work(false);
    EXPECT_EQ(findEntry(named, u"A", id), Quarn::eOk);
}

}  // namespace
