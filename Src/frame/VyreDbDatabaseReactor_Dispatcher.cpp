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
    recipients_.clear();
}

void VyreDbDatabaseReactor_Dispatcher::removeClassReactor(OxDbDatabaseReactor* reactor, const OxRxClass* oxClass) {
    for (auto& [registered, reactors] : registrations_)
        if (registered && (registered == oxClass || !oxClass)) reactors.erase(reactor);
    recipients_.clear();
}

void VyreDbDatabaseReactor_Dispatcher::addClassReactorAll(OxDbDatabaseReactor* reactor) {
    registrations_[nullptr].insert(reactor);
    recipients_.clear();
}

void VyreDbDatabaseReactor_Dispatcher::removeClassReactorAll(OxDbDatabaseReactor* reactor) {
    registrations_[nullptr].erase(reactor);
    recipients_.clear();
}

// --- notices ---

const VyreDbDatabaseReactor_Dispatcher::Recipients& VyreDbDatabaseReactor_Dispatcher::recipientsFor(
    const OxRxClass* oxClass) {
    Recipients& known = recipients_[oxClass];
    if (known) return known;
    std::set<OxDbDatabaseReactor*> concerned;
    const OxRxClass* registered = oxClass;
    do {
        const auto found = registrations_.find(registered);
        if (found != registrations_.end()) concerned.insert(found->second.begin(), found->second.end());
    } while (registered && (registered = registered->myParent()));
    return known = std::make_shared<const Reactors>(concerned.begin(), concerned.end());
}

template <class... Parameter, class... Argument>
void VyreDbDatabaseReactor_Dispatcher::tell(const OxRxClass* oxClass, void (OxDbDatabaseReactor::*notice)(Parameter...),
                                            Argument&&... arguments) {
    const Recipients recipients = recipientsFor(oxClass);  // a share: registrations may change meanwhile
    for (OxDbDatabaseReactor* const reactor : *recipients) (reactor->*notice)(arguments...);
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

// Registrations end here. What a recipient registers now ends with the drawing's data, unheard.
void VyreDbDatabaseReactor_Dispatcher::goodbye(const OxDbDatabase* drawing) {
    std::set<OxDbDatabaseReactor*> all;
    for (const auto& [registered, reactors] : registrations_) all.insert(reactors.begin(), reactors.end());
    registrations_.clear();
    recipients_.clear();
    for (OxDbDatabaseReactor* const reactor : all) reactor->goodbye(drawing);
}
