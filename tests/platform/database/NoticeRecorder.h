/*
 * Turns the callbacks of a drawing and its transaction manager into short strings, so that a test
 * can compare their exact order with a list. The constructor registers the recorder with both, and
 * the destructor removes it from both, so the drawing must outlive it. The callbacks go through
 * note(), which appends to one shared list, and take() hands that list over.
 */
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "SampleObject.h"
#include "database/OxDbDatabase.h"
#include "database/OxTransactionManager.h"

// Records all notifications from a drawing and its transactions. "modified 2" refers to the object with handle 2.
class NoticeRecorder : public OxDbDatabaseReactor, public OxTransactionReactor {
public:
    using Notices = std::vector<std::string>;

    explicit NoticeRecorder(OxDbDatabase& drawing) : drawing_(drawing) {
        drawing.addReactor(this);
        drawing.transactionManager()->addReactor(this);
    }
    ~NoticeRecorder() override {
        drawing_.removeReactor(this);
        drawing_.transactionManager()->removeReactor(this);
    }

    // Leaves the list empty, so each call returns just the notices since the previous one.
    Notices take() { return std::exchange(notices_, {}); }

    void objectAppended(const OxDbDatabase*, const OxDbObject* o) override { note("appended", o); }
    void objectUnAppended(const OxDbDatabase*, const OxDbObject* o) override { note("unappended", o); }
    void objectReAppended(const OxDbDatabase*, const OxDbObject* o) override { note("reappended", o); }
    void objectOpenedForModify(const OxDbDatabase*, const OxDbObject* o) override { note("openedForModify", o); }
    void objectModified(const OxDbDatabase*, const OxDbObject* o) override { note("modified", o); }
    // The flag tells the direction: false means that the object was restored, noted as "unerased".
    void objectErased(const OxDbDatabase*, const OxDbObject* o, bool erased) override {
        note(erased ? "erased" : "unerased", o);
    }

    void transactionAboutToStart(int& n, OxTransactionManager*) override { note("aboutToStart", n); }
    void transactionStarted(int& n, OxTransactionManager*) override { note("started", n); }
    void transactionAboutToEnd(int& n, OxTransactionManager*) override { note("aboutToEnd", n); }
    void transactionEnded(int& n, OxTransactionManager*) override {
        note("ended", n);
        // Called after "ended" is noted, so notices caused by the callback come later in the list.
        // An empty onEnded is skipped, as calling it would throw.
        if (onEnded) onEnded();
    }
    void transactionAboutToAbort(int& n, OxTransactionManager*) override { note("aboutToAbort", n); }
    void transactionAborted(int& n, OxTransactionManager*) override { note("aborted", n); }
    void endCalledOnOutermostTransaction(int& n, OxTransactionManager*) override { note("outermost", n); }

    std::function<void()> onEnded;

private:
    // The inner parentheses matter: they build a string first, whereas what + ' ' would merely
    // move the pointer. For "started" and 1, the notice is "started 1".
    void note(const char* what, std::uint64_t number) { notices_.push_back(what + (' ' + std::to_string(number))); }
    void note(const char* what, const OxDbObject* object) { note(what, object->handle().value()); }

    OxDbDatabase& drawing_;
    Notices notices_;
};
