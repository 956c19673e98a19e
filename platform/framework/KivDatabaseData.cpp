/*
 * Keeps one data object for each application and drawing. Each application has a manager that maps
 * drawings to their data, and `lookUp` creates what is missing when the cached result doesn't fit.
 * The managers share one list of open drawings, which decides whether data may still be created.
 * Registering a class creates nothing by itself: drawings that are already open get their data
 * when it is first requested.
 */
#include "framework/KivDatabaseData.h"

#include <algorithm>
#include <memory>
#include <ranges>

#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(KivDatabaseData)

namespace {

const HostClasses classes{{u"KivDatabaseData", u"OxRxObject", oxrxCreate<KivDatabaseData>}};

struct Registrations {
    std::vector<std::unique_ptr<KivDataManager>> managers;
    // Contains each drawing from its creation until it begins to close. No data is created for a drawing that is
    // closing.
    std::vector<OxDbDatabase*> drawings;
};

Registrations& registrations() {
    // Never deleted, so that it can still be used while static objects are being destroyed.
    static Registrations& only = *new Registrations;
    return only;
}

}  // namespace

KivDatabaseData* KivDataManager::lookUp(OxDbDatabase* drawing) {
    if (const auto known = data_.find(drawing); known != data_.end()) {
        // A null entry means that the data is under construction. It isn't cached, because the
        // cache would go on returning null afterwards.
        if (!known->second) return nullptr;
        lastDrawing_ = drawing;
        return lastData_ = known->second;
    }
    if (ended_ || !std::ranges::count(registrations().drawings, drawing)) return nullptr;

    // Adds an empty entry first, so that `data` returns null if the constructor of the new data calls it.
    data_.emplace(drawing, nullptr);
    std::unique_ptr<OxRxObject> made(dataClass->create());
    auto* data = dynamic_cast<KivDatabaseData*>(made.get());
    if (!data) {
        data_.erase(drawing);
        return nullptr;
    }
    made.release();
    // Looks the entry up again, because the constructor may have changed the map.
    data_[drawing] = data;
    data->initForDatabase(drawing);
    return data;
}

void KivDataManager::end(OxDbDatabase* drawing) {
    const auto known = data_.find(drawing);
    if (known == data_.end()) return;
    const std::unique_ptr<KivDatabaseData> ending(known->second);
    data_.erase(known);
    // The cache must be cleared before `ending` goes out of scope and deletes the data, or the
    // destructor could get the dying object from `data`.
    lastDrawing_ = nullptr;
    lastData_ = nullptr;
}

void KivDataManager::endAll() {
    // Set first, because a destructor that calls `data` could otherwise add entries while the loop
    // empties the map.
    ended_ = true;
    while (!data_.empty()) end(data_.begin()->first);
}

Quarn::ErrorStatus kivRegisterDataClass(const CString& application, OxRxClass* dataClass) {
    if (!dataClass || !dataClass->isDerivedFrom(KivDatabaseData::desc())) return Quarn::eInvalidInput;
    if (kivDataManager(application)) return Quarn::eDuplicateKey;
    registrations().managers.push_back(std::make_unique<KivDataManager>(application, dataClass));
    return Quarn::eOk;
}

KivDataManager* kivDataManager(const CString& application) {
    for (const auto& manager : registrations().managers)
        if (manager->application == application) return manager.get();
    return nullptr;
}

void kivUnregisterDataClass(const CString& application) {
    KivDataManager* manager = kivDataManager(application);
    if (!manager) return;
    manager->endAll();
    std::erase_if(registrations().managers, [&](const auto& m) { return m.get() == manager; });
}

void kivUnregisterDataClasses(const std::vector<OxRxClass*>& classes) {
    // Collects the names first, because unregistering removes elements from the list that is
    // searched here.
    std::vector<CString> applications;
    for (const auto& manager : registrations().managers)
        if (std::ranges::count(classes, manager->dataClass)) applications.push_back(manager->application);
    for (const CString& application : applications) kivUnregisterDataClass(application);
}

void kivBeginDrawingData(OxDbDatabase* drawing) {
    registrations().drawings.push_back(drawing);
    // Goes by index, because creating data may register another class and so reallocate the list.
    for (std::size_t i = 0; i < registrations().managers.size(); ++i) registrations().managers[i]->data(drawing);
}

void kivEndDrawingData(OxDbDatabase* drawing) {
    std::erase(registrations().drawings, drawing);
    for (std::size_t i = registrations().managers.size(); i-- > 0;) registrations().managers[i]->end(drawing);
}
