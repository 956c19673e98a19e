/*
 * Checks three ways in which code takes part in the life of an object: overrules that intercept
 * its methods, change information that is collected while it is open for write, and audits that
 * let it check and repair itself. Overrules are registered with classes rather than with a
 * drawing, so the test that adds them must also remove them. The other tests observe the object
 * through a listener or a callback.
 */
#include <gtest/gtest.h>

#include "SampleObject.h"
#include "database/OxDbAuditInfo.h"
#include "database/OxDbChangeInformation.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbLine.h"
#include "database/OxDbObjectOverrule.h"
#include "database/OxDbSymbolTable.h"

using namespace Quarn;
using namespace OxDb;

namespace {

// Records its name and calls the next overrule.
class Passing : public OxDbObjectOverrule {
public:
    Passing(std::string name, std::string& log) : name(std::move(name)), log(log) {}
    bool isApplicable(const OxRxObject*) const override { return applies; }
    ErrorStatus erase(OxDbObject* object, bool erasing) override {
        // The name is written before the call is passed on, so the log shows the order in which
        // the overrules are entered.
        log += name;
        return OxDbObjectOverrule::erase(object, erasing);
    }

    const std::string name;
    std::string& log;
    // Can be switched by a test while the overrule remains registered.
    bool applies = true;
};

}  // namespace

TEST(Overrules, AreCalledOnceEachFromTheObjectsClassUpwards) {
    OxDbDatabase drawing(false);
    const OxDbObjectId id = addSample(drawing);
    // Erases the object, or restores it if the previous call has erased it, so that every call is
    // a real change. It therefore opens erased objects too.
    const auto order = [&](std::string& log) {
        log.clear();
        OpenedObject<Sample>(id, kForWrite, true)->erase(!id.isErased());
        return log;
    };
    std::string log;
    Passing a("a", log), b("b", log), c("c", log);
    // The same overrule can be added to several classes.
    for (OxRxClass* objectClass : {Sample::desc(), OxDbObject::desc()})
        for (Passing* overrule : {&a, &b}) OxRxOverrule::addOverrule(objectClass, overrule);
    OxRxOverrule::addOverrule(OxDbObject::desc(), &c);

    // `a` and `b` are registered with both classes, `c` only with the base class. The sample's own
    // class yields a and b; in the base class, only c is new.
    EXPECT_EQ(order(log), "abc");
    b.applies = false;
    EXPECT_EQ(order(log), "ac");
    OxRxOverrule::setIsOverruling(false);
    EXPECT_EQ(order(log), "");
    OxRxOverrule::setIsOverruling(true);
    // The overrules are local variables, so none may remain registered after the test. Some of
    // these pairs were never added, for example `c` with the sample's class; removing them must do
    // no harm.
    for (OxRxClass* objectClass : {Sample::desc(), OxDbObject::desc(), OxRxObject::desc()})
        for (Passing* overrule : {&a, &b, &c}) OxRxOverrule::removeOverrule(objectClass, overrule);
    EXPECT_FALSE(OxRxOverrule::areThereAny());
    EXPECT_EQ(order(log), "");
}

TEST(ChangeInformation, IsDeletedAfterTheObjectWasClosed) {
    // Must be static, because the member functions of a local class can't use ordinary variables
    // of the enclosing function.
    static int alive = 0;
    struct Change : OxDbChangeInformation {
        Change() { ++alive; }
        ~Change() override { --alive; }
    };
    // Reads the list when it is notified that the object was modified.
    struct Listener : OxDbDatabaseReactor {
        void objectModified(const OxDbDatabase*, const OxDbObject* object) override {
            const OxArray<OxDbChangeInformation*>* changes = nullptr;
            oxdbGetOxDbChangeInformationArray(object, changes, modified);
            // Tells a missing list (-1) from an empty one (0).
            count = changes ? changes->length() : -1;
        }
        int count = 0;
        bool modified = false;
    };

    OxDbDatabase drawing(false);
    const OxDbObjectId id = addSample(drawing);
    Listener listener;
    drawing.addReactor(&listener);
    {
        const OpenedObject<Sample> object(id, kForWrite);
        // The list takes over the new change. The test never deletes it, but the counter must be
        // back at 0 once the object is closed.
        oxdbAssertWriteEnabledExtended(object.get(), true, true)->append(new Change);
    }
    EXPECT_EQ(listener.count, 1);
    // No setter was called, so requesting the list with these arguments is enough to make the
    // object count as modified.
    EXPECT_TRUE(listener.modified);
    EXPECT_EQ(alive, 0);
    OpenedObject<Sample>(id, kForWrite)->setNumber(1);
    EXPECT_EQ(listener.count, -1) << "no list was requested";
    // There is no list for an object that is only open for read, nor for one that is in no
    // drawing.
    EXPECT_EQ(oxdbAssertWriteEnabledExtended(OpenedObject<Sample>(id).get(), true, true), nullptr);
    Sample loose;
    EXPECT_EQ(oxdbAssertWriteEnabledExtended(&loose, true, true), nullptr);
    drawing.removeReactor(&listener);
}

TEST(Audit, EachObjectChecksItselfInTwoPasses) {
    OxDbDatabase drawing(false);
    const OxDbObjectId id = addSample(drawing, -1);
    auto* sample = static_cast<Sample*>(ObjectStore::objectOf(id));
    sample->onAudit = [&](OxDbAuditInfo& audit) {
        // Without the check of the pass, the error would be counted twice when nothing is
        // repaired, because the number is still negative in the second pass.
        if (audit.pass() == 1 && sample->number() < 0) {
            audit.errorsFound(1);
            audit.printError(sample, u"-1", u"not negative", u"0");
            if (audit.fixErrors()) sample->setNumber(0), audit.errorsFixed(1);
        }
        return eOk;
    };
    const OxDbAuditInfo found = auditDatabase(drawing, false);
    EXPECT_EQ(found.numErrors(), 1);
    EXPECT_EQ(found.numFixes(), 0);
    EXPECT_EQ(found.printed(), std::vector<CString>{u"Sample(1) -1 not negative 0"});
    EXPECT_EQ(auditDatabase(drawing, true).numFixes(), 1);
    // The audit before this one has set the number to 0, so there is nothing left to report.
    EXPECT_EQ(auditDatabase(drawing, true).numErrors(), 0);
}

TEST(Audit, RepairsObjectsOnLockedLayers) {
    struct Mending : OxDbLine {
        // Calls an ordinary setter, which needs write access. The audit must provide it even
        // though the line can't be opened for write normally.
        ErrorStatus audit(OxDbAuditInfo*) override { return setLinetypeScale(2); }
    };
    OxDbDatabase drawing;
    auto* const line = new Mending;
    OxDbObjectId id;
    ASSERT_EQ(drawing.addOxDbObject(id, line), eOk);
    line->close();
    OpenedObject<OxDbLayerTableRecord>(drawing.layerZero(), kForWrite)->setIsLocked(true);
    auditDatabase(drawing, true);
    EXPECT_EQ(OpenedObject<OxDbLine>(id)->linetypeScale(), 2);
}
