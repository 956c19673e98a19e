#pragma once

#include <set>
#include <unordered_map>
#include <vector>

#include "database/OxDbDatabaseReactor.h"

class VyreDatabaseDataVyreBase;

// Forwards notifications about a drawing to the reactors for which they are relevant.
//
// A reactor that is registered for a class is notified of changes to objects of that class and of derived classes. A
// reactor that is registered for the whole drawing is notified of changes to its system variables and proxies, but not
// of changes to objects. All reactors are notified when the drawing is closed.
//
// Each reactor gets a notification only once, even if it is registered several times. The order is that of the
// reactors' addresses. A reactor may change registrations while it is notified; this has an effect from the next
// notification on.
//
// The dispatcher is created when the first reactor is registered, and belongs to the drawing's data.
class VyreDbDatabaseReactor_Dispatcher final : public OxDbDatabaseReactor {
public:
    explicit VyreDbDatabaseReactor_Dispatcher(VyreDatabaseDataVyreBase& data);
    ~VyreDbDatabaseReactor_Dispatcher() override;
    VyreDbDatabaseReactor_Dispatcher(const VyreDbDatabaseReactor_Dispatcher&) = delete;
    VyreDbDatabaseReactor_Dispatcher& operator=(const VyreDbDatabaseReactor_Dispatcher&) = delete;

    // If `oxClass` is null, `addClassReactor` adds nothing, and `removeClassReactor` removes the reactor from all
    // classes.
    void addClassReactor(OxDbDatabaseReactor* reactor, const OxRxClass* oxClass);
    void removeClassReactor(OxDbDatabaseReactor* reactor, const OxRxClass* oxClass);
    void addClassReactorAll(OxDbDatabaseReactor* reactor);
    void removeClassReactorAll(OxDbDatabaseReactor* reactor);

    void objectAppended(const OxDbDatabase* drawing, const OxDbObject* object) override;
    void objectUnAppended(const OxDbDatabase* drawing, const OxDbObject* object) override;
    void objectReAppended(const OxDbDatabase* drawing, const OxDbObject* object) override;
    void objectOpenedForModify(const OxDbDatabase* drawing, const OxDbObject* object) override;
    void objectModified(const OxDbDatabase* drawing, const OxDbObject* object) override;
    void objectErased(const OxDbDatabase* drawing, const OxDbObject* object, bool erased) override;
    void headerSysVarWillChange(const OxDbDatabase* drawing, const char16_t* name) override;
    void headerSysVarChanged(const OxDbDatabase* drawing, const char16_t* name, bool success) override;
    void proxyResurrectionCompleted(const OxDbDatabase* drawing, const char16_t* application,
                                    OxArray<OxDbObjectId>& ids) override;
    void goodbye(const OxDbDatabase* drawing) override;

private:
    using Reactors = std::vector<OxDbDatabaseReactor*>;
    using ByClass = std::unordered_map<const OxRxClass*, Reactors>;
    class Notice;

    // The last result is cached, because objects that are modified one after the other usually have the same class.
    const Reactors& recipientsFor(const OxRxClass* oxClass) {
        return last_ && lastClass_ == oxClass ? *last_ : lookUp(oxClass);
    }
    const Reactors& lookUp(const OxRxClass* oxClass);
    void clearRecipients();
    template <class... Parameter, class... Argument>
    void tell(const OxRxClass* oxClass, void (OxDbDatabaseReactor::*notice)(Parameter...), Argument&&... arguments);

    OxDbDatabase* const drawing_;
    // The reactors registered for each class. Those that are registered for the whole drawing have the key null.
    std::unordered_map<const OxRxClass*, std::set<OxDbDatabaseReactor*>> registrations_;
    // The reactors to notify for each class, including those of its base classes. Cleared when a registration changes.
    ByClass recipients_;
    const OxRxClass* lastClass_ = nullptr;
    const Reactors* last_ = nullptr;
    // While notifications are running, they still use the old lists, so these are kept until the last notification has
    // ended.
    int notices_ = 0;
    std::vector<ByClass> outdated_;
};

// Returns null if the drawing is null or has no product data. Without `create`, also returns null if no reactor has
// been registered yet.
VyreDbDatabaseReactor_Dispatcher* getDatabaseReactorDispatcher(OxDbDatabase* drawing, bool create);
