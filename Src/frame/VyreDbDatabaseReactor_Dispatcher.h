#pragma once

#include <set>
#include <unordered_map>
#include <vector>

#include "database/OxDbDatabaseReactor.h"

class VyreDatabaseDataVyreBase;

// Passes a drawing's notices on to exactly those reactors that they concern.
//
// A reactor registered for a class hears of objects of that class and of classes derived from it. One registered for
// the whole drawing hears of its variables and proxies, and of no object. All hear its goodbye. Each gets a notice
// once, however often it is registered, and in the order of the reactors' addresses. Whoever hears a notice may change
// registrations: they count from the next one on.
//
// The drawing's data own it, from the first request for a registration.
class VyreDbDatabaseReactor_Dispatcher final : public OxDbDatabaseReactor {
public:
    explicit VyreDbDatabaseReactor_Dispatcher(VyreDatabaseDataVyreBase& data);
    ~VyreDbDatabaseReactor_Dispatcher() override;
    VyreDbDatabaseReactor_Dispatcher(const VyreDbDatabaseReactor_Dispatcher&) = delete;
    VyreDbDatabaseReactor_Dispatcher& operator=(const VyreDbDatabaseReactor_Dispatcher&) = delete;

    // Without a class nothing is added, and the reactor is removed from all classes.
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

    // The last answer is at hand: what is modified in a row is mostly of one class.
    const Reactors& recipientsFor(const OxRxClass* oxClass) {
        return last_ && lastClass_ == oxClass ? *last_ : lookUp(oxClass);
    }
    const Reactors& lookUp(const OxRxClass* oxClass);
    void forgetRecipients();
    template <class... Parameter, class... Argument>
    void tell(const OxRxClass* oxClass, void (OxDbDatabaseReactor::*notice)(Parameter...), Argument&&... arguments);

    OxDbDatabase* const drawing_;
    // By class; those of the whole drawing stand under null.
    std::unordered_map<const OxRxClass*, std::set<OxDbDatabaseReactor*>> registrations_;
    // Worked out since the registrations changed.
    ByClass recipients_;
    const OxRxClass* lastClass_ = nullptr;
    const Reactors* last_ = nullptr;
    // Notices under way go on with the lists that they began with.
    int notices_ = 0;
    std::vector<ByClass> outdated_;
};

// Null for null and for a drawing without data; without `create`, also where nothing was ever registered.
VyreDbDatabaseReactor_Dispatcher* getDatabaseReactorDispatcher(OxDbDatabase* drawing, bool create);
