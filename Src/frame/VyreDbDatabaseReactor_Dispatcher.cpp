#include "frame/VyreDbDatabaseReactor_Dispatcher.h"

#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"

VyreDbDatabaseReactor_Dispatcher::VyreDbDatabaseReactor_Dispatcher(VyreDatabaseDataVyreBase& data)
    : drawing_(data.database()) {
    drawing_->addReactor(this);
}

VyreDbDatabaseReactor_Dispatcher::~VyreDbDatabaseReactor_Dispatcher() {
    drawing_->removeReactor(this);
}

VyreDbDatabaseReactor_Dispatcher* getDatabaseReactorDispatcher(OxDbDatabase* drawing, bool create) {
    auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    if (!data) return nullptr;
    return create ? &data->parts.get<VyreDbDatabaseReactor_Dispatcher>()
                  : data->parts.find<VyreDbDatabaseReactor_Dispatcher>();
}

// --- registrations ---

void VyreDbDatabaseReactor_Dispatcher::addClassReactor(OxDbDatabaseReactor* reactor, const OxRxClass* oxClass) {
    if (!oxClass) return;
    registrations_[oxClass].insert(reactor);
    clearRecipients();
}

void VyreDbDatabaseReactor_Dispatcher::removeClassReactor(OxDbDatabaseReactor* reactor, const OxRxClass* oxClass) {
    for (auto& [registered, reactors] : registrations_)
        if (registered && (registered == oxClass || !oxClass)) reactors.erase(reactor);
    clearRecipients();
}

void VyreDbDatabaseReactor_Dispatcher::addClassReactorAll(OxDbDatabaseReactor* reactor) {
    registrations_[nullptr].insert(reactor);
    clearRecipients();
}

void VyreDbDatabaseReactor_Dispatcher::removeClassReactorAll(OxDbDatabaseReactor* reactor) {
    registrations_[nullptr].erase(reactor);
    clearRecipients();
}

// --- notifications ---

class VyreDbDatabaseReactor_Dispatcher::Notice {
public:
    explicit Notice(VyreDbDatabaseReactor_Dispatcher& dispatcher) : dispatcher_(dispatcher) { ++dispatcher_.notices_; }
    ~Notice() {
        if (!--dispatcher_.notices_ && !dispatcher_.outdated_.empty()) dispatcher_.outdated_.clear();
    }
    Notice(const Notice&) = delete;
    Notice& operator=(const Notice&) = delete;

private:
    VyreDbDatabaseReactor_Dispatcher& dispatcher_;
};

void VyreDbDatabaseReactor_Dispatcher::clearRecipients() {
    if (notices_) outdated_.push_back(std::move(recipients_));
    recipients_.clear();
    last_ = nullptr;
}

const VyreDbDatabaseReactor_Dispatcher::Reactors& VyreDbDatabaseReactor_Dispatcher::lookUp(const OxRxClass* oxClass) {
    auto known = recipients_.find(oxClass);
    if (known == recipients_.end()) {
        std::set<OxDbDatabaseReactor*> concerned;
        const OxRxClass* registered = oxClass;
        do {
            const auto found = registrations_.find(registered);
            if (found != registrations_.end()) concerned.insert(found->second.begin(), found->second.end());
        } while (registered && (registered = registered->myParent()));
        known = recipients_.emplace(oxClass, Reactors(concerned.begin(), concerned.end())).first;
    }
    lastClass_ = oxClass;
    last_ = &known->second;
    return *last_;
}

template <class... Parameter, class... Argument>
void VyreDbDatabaseReactor_Dispatcher::tell(const OxRxClass* oxClass, void (OxDbDatabaseReactor::*notice)(Parameter...),
                                            Argument&&... arguments) {
    const Notice underWay(*this);
    for (OxDbDatabaseReactor* const reactor : recipientsFor(oxClass)) (reactor->*notice)(arguments...);
}

void VyreDbDatabaseReactor_Dispatcher::objectAppended(const OxDbDatabase* drawing, const OxDbObject* object) {
    tell(object->isA(), &OxDbDatabaseReactor::objectAppended, drawing, object);
}

void VyreDbDatabaseReactor_Dispatcher::objectUnAppended(const OxDbDatabase* drawing, const OxDbObject* object) {
    tell(object->isA(), &OxDbDatabaseReactor::objectUnAppended, drawing, object);
}

void VyreDbDatabaseReactor_Dispatcher::objectReAppended(const OxDbDatabase* drawing, const OxDbObject* object) {
    tell(object->isA(), &OxDbDatabaseReactor::objectReAppended, drawing, object);
}

void VyreDbDatabaseReactor_Dispatcher::objectOpenedForModify(const OxDbDatabase* drawing, const OxDbObject* object) {
    tell(object->isA(), &OxDbDatabaseReactor::objectOpenedForModify, drawing, object);
}

void VyreDbDatabaseReactor_Dispatcher::objectModified(const OxDbDatabase* drawing, const OxDbObject* object) {
    tell(object->isA(), &OxDbDatabaseReactor::objectModified, drawing, object);
}

void VyreDbDatabaseReactor_Dispatcher::objectErased(const OxDbDatabase* drawing, const OxDbObject* object,
                                                    bool erased) {
    tell(object->isA(), &OxDbDatabaseReactor::objectErased, drawing, object, erased);
}

void VyreDbDatabaseReactor_Dispatcher::headerSysVarWillChange(const OxDbDatabase* drawing, const char16_t* name) {
    tell(nullptr, &OxDbDatabaseReactor::headerSysVarWillChange, drawing, name);
}

void VyreDbDatabaseReactor_Dispatcher::headerSysVarChanged(const OxDbDatabase* drawing, const char16_t* name,
                                                           bool success) {
    tell(nullptr, &OxDbDatabaseReactor::headerSysVarChanged, drawing, name, success);
}

void VyreDbDatabaseReactor_Dispatcher::proxyResurrectionCompleted(const OxDbDatabase* drawing,
                                                                  const char16_t* application,
                                                                  OxArray<OxDbObjectId>& ids) {
    tell(nullptr, &OxDbDatabaseReactor::proxyResurrectionCompleted, drawing, application, ids);
}

// Removes all registrations before it notifies the reactors. If a reactor registers again now, it isn't notified.
void VyreDbDatabaseReactor_Dispatcher::goodbye(const OxDbDatabase* drawing) {
    std::set<OxDbDatabaseReactor*> all;
    for (const auto& [registered, reactors] : registrations_) all.insert(reactors.begin(), reactors.end());
    registrations_.clear();
    clearRecipients();
    for (OxDbDatabaseReactor* const reactor : all) reactor->goodbye(drawing);
}
