/*
 * Reduces the notifications of the application, of drawings and of their transaction managers to
 * calls of one plain function without arguments. Three nested reactors do this, each with a
 * reference to the enclosing object, whose function they call. The application-wide reactor is
 * registered from construction to destruction. When it hears that a drawing was made, it passes
 * that drawing to the same method that callers use for existing drawings, which registers the
 * other two reactors with it.
 */
#pragma once

#include "database/OxDbDatabase.h"
#include "database/OxTransactionManager.h"
#include "runtime/OxRxEvent.h"

// Calls `heard` for each notification about a drawing. This applies to the drawings that are created while this object
// exists, and to those passed to `listenTo`.
class Listeners {
public:
    // The members are complete before this body runs, so the reactor can already forward a
    // notification when it is registered.
    explicit Listeners(void (*heard)()) : heard_(heard) { oxrxEvent()->addReactor(&events_); }
    ~Listeners() { oxrxEvent()->removeReactor(&events_); }
    // A copied reactor would still refer to the original object, and its own address would be
    // registered nowhere.
    Listeners(const Listeners&) = delete;
    Listeners& operator=(const Listeners&) = delete;

    // The drawing must not be null. All drawings share the same two reactors, so the function that
    // is called can't tell which drawing a notification is about.
    void listenTo(OxDbDatabase* drawing) {
        drawing->addReactor(&objects_);
        drawing->transactions().addReactor(&transactions_);
    }

private:
    using Db = OxDbDatabase;
    using Object = OxDbObject;
    using Name = char16_t;
    using Map = OxDbIdMapping;

    // The overrides drop their arguments. With `override`, a changed signature in the base class
    // stops the build instead of silencing a notification.
    struct Events : OxRxEventReactor {
        explicit Events(Listeners& all) : all(all) {}
        void dwgFileOpened(Db*, const Name*) override { all.heard_(); }
        void initialDwgFileOpenComplete(Db*) override { all.heard_(); }
        void dwgFileOpenFailed(Db*) override { all.heard_(); }
        void beginSave(Db*, const Name*) override { all.heard_(); }
        void saveComplete(Db*, const Name*) override { all.heard_(); }
        void abortSave(Db*) override { all.heard_(); }
        void beginInsert(Db*, const OxGeMatrix3d&, Db*) override { all.heard_(); }
        void beginInsert(Db*, const Name*, Db*) override { all.heard_(); }
        void otherInsert(Db*, Map&, Db*) override { all.heard_(); }
        void endInsert(Db*) override { all.heard_(); }
        void otherWblock(Db*, Map&, Db*) override { all.heard_(); }
        void endWblock(Db*) override { all.heard_(); }
        void beginWblockObjects(Db*, Map&) override { all.heard_(); }
        void beginDeepCloneXlation(Map&, Quarn::ErrorStatus*) override { all.heard_(); }
        void abortDeepClone(Map&) override { all.heard_(); }
        void endDeepClone(Map&) override { all.heard_(); }
        void beginAttach(Db*, const Name*, Db*) override { all.heard_(); }
        void drawingMade(Db* drawing) override {
            // Registers first, so that changes that `heard_` itself makes to the new drawing are
            // also heard.
            all.listenTo(drawing);
            all.heard_();
        }
        void drawingClosing(Db*) override { all.heard_(); }
        Listeners& all;
    };
    struct Objects : OxDbDatabaseReactor {
        explicit Objects(Listeners& all) : all(all) {}
        void objectAppended(const Db*, const Object*) override { all.heard_(); }
        void objectUnAppended(const Db*, const Object*) override { all.heard_(); }
        void objectReAppended(const Db*, const Object*) override { all.heard_(); }
        void objectOpenedForModify(const Db*, const Object*) override { all.heard_(); }
        void objectModified(const Db*, const Object*) override { all.heard_(); }
        void objectErased(const Db*, const Object*, bool) override { all.heard_(); }
        void headerSysVarWillChange(const Db*, const Name*) override { all.heard_(); }
        void headerSysVarChanged(const Db*, const Name*, bool) override { all.heard_(); }
        void goodbye(const Db*) override { all.heard_(); }
        Listeners& all;
    };
    struct Transactions : OxTransactionReactor {
        explicit Transactions(Listeners& all) : all(all) {}
        void transactionAboutToStart(int&, OxTransactionManager*) override { all.heard_(); }
        void transactionStarted(int&, OxTransactionManager*) override { all.heard_(); }
        void transactionAboutToEnd(int&, OxTransactionManager*) override { all.heard_(); }
        void transactionEnded(int&, OxTransactionManager*) override { all.heard_(); }
        void transactionAboutToAbort(int&, OxTransactionManager*) override { all.heard_(); }
        void transactionAborted(int&, OxTransactionManager*) override { all.heard_(); }
        void endCalledOnOutermostTransaction(int&, OxTransactionManager*) override { all.heard_(); }
        void objectIdSwapped(const Object*, const Object*, OxTransactionManager*) override { all.heard_(); }
        Listeners& all;
    };

    // This is a plain function pointer, so a lambda with captures doesn't fit, and the function
    // has to count or record in static data.
    void (*const heard_)();
    Events events_{*this};
    Objects objects_{*this};
    Transactions transactions_{*this};
};
