#include "references/GlobalCaches.h"

#include <mutex>

#include "Utils/DiagnosticLog.h"
#include "database/OxDbDatabase.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "machine/VyreFilename.h"
#include "runtime/UnloadingModule.h"
#include "text/Encodings.h"
#include "utilities/VyreProgress.h"

// --- registered caches ---

namespace {

struct RegisteredCache {
    std::shared_ptr<IVyreCache> (*make)() = nullptr;
    std::weak_ptr<IVyreCache> present;
};
class CacheRegistry {
public:
    static CacheRegistry& only() {
        static CacheRegistry registry;
        return registry;
    }

    void enter(const CString& name, std::shared_ptr<IVyreCache> (*make)()) {
        writeLogMessage(u"Registering factory for cache [" + name + u"]...", 2);
        const std::scoped_lock lock(lock_);
        caches_[name].make = make;
    }
    void forget(const UnloadingModule& module) {
        if (module.holds(this)) return;  // this module stays loaded if the program is linked to it
        const std::scoped_lock lock(lock_);
        std::erase_if(caches_, [&](const auto& entry) { return module.has(entry.second.make); });
    }
    std::shared_ptr<IVyreCache> get(const CString& name) {
        const std::scoped_lock lock(lock_);
        const auto found = caches_.find(name);
        if (found == caches_.end()) return nullptr;
        auto cache = found->second.present.lock();
        if (!cache) found->second.present = cache = found->second.make();
        return cache;
    }

private:
    CacheRegistry() {
        registerWithoutLog<VyreDatabaseGlobalCache>();
        registerWithoutLog<VyreWaypointGlobalCache>();
    }
    // Writes nothing to the log. The first message determines whether there is a log, and it would come too early here:
    // users may not have switched the log on yet.
    template <class Cache>
    void registerWithoutLog() {
        caches_[Cache::cacheName].make = []() -> std::shared_ptr<IVyreCache> { return std::make_shared<Cache>(); };
    }

    CCriticalSection lock_;
    std::map<CString, RegisteredCache> caches_;
};

const OnModuleUnload forget([&all = CacheRegistry::only()](const UnloadingModule& module) { all.forget(module); });

}  // namespace

void registerGlobalCache(const CString& name, std::shared_ptr<IVyreCache> (*make)()) {
    CacheRegistry::only().enter(name, make);
}

std::shared_ptr<IVyreCache> getGlobalCache(const CString& name) {
    if (name.IsEmpty()) writeLogMessage(u"The cache name is not specified.", 3);
    return CacheRegistry::only().get(name);
}

// --- source drawings ---

CString VyreDatabaseGlobalCache::cacheKeyOf(const CString& path) {
    const VyreFilename folder(Machine::current().currentFolder);
    CString place = VyreFilename::absolute(VyreFilename(path), folder).value_or(VyreFilename(path)).normalised().text();
    return place.MakeLower();
}

VyreDatabaseGlobalCache::Entry VyreDatabaseGlobalCache::find(const CString& path) const {
    const CString place = cacheKeyOf(path);
    const std::scoped_lock lock(lock_);
    const auto found = entries_.find(place);
    return found == entries_.end() ? Entry() : found->second;
}

// The functions below release the lock before the old drawings are destroyed, because destroying a drawing may call
// this cache.

void VyreDatabaseGlobalCache::store(const CString& path, Entry entry) {
    const CString place = cacheKeyOf(path);
    const std::scoped_lock lock(lock_);
    std::swap(entries_[place], entry);
}

void VyreDatabaseGlobalCache::release(const CString& path) {
    const CString place = cacheKeyOf(path);
    decltype(entries_)::node_type released;
    const std::scoped_lock lock(lock_);
    released = entries_.extract(place);
}

void VyreDatabaseGlobalCache::clear() {
    decltype(entries_) released;
    const std::scoped_lock lock(lock_);
    if (entries_.empty()) return;
    writeLogMessage(u"Clearing the Vyre cache...", 1);
    released.swap(entries_);
}

std::vector<VyreDatabaseGlobalCache::Reading> VyreDatabaseGlobalCache::readings() const {
    const std::scoped_lock lock(lock_);
    return readings_;
}

void VyreDatabaseGlobalCache::noteReading(const CString& path, std::int64_t milliseconds) {
    constexpr std::size_t most = 1000;
    const std::scoped_lock lock(lock_);
    if (readings_.size() == most) readings_.erase(readings_.begin());
    readings_.push_back({path, milliseconds});
}

VyreDwgCacheReader::VyreDwgCacheReader() : cache_(getGlobalCache<VyreDatabaseGlobalCache>()) {}

VyreDwgCacheReader& VyreDwgCacheReader::getInstance() {
    static VyreDwgCacheReader only;
    return only;
}

Quarn::ErrorStatus VyreDwgCacheReader::readDatabase(std::shared_ptr<OxDbDatabase>& drawing, const CString& path,
                                                    int mode) {
    const auto file = fileInfo(path);
    if (!file) return Quarn::eFileNotFound;
    if (auto known = cache_->find(path); (known.drawing || known.status) && known.lastWrite == file->lastWrite) {
        if (!known.status) drawing = std::move(known.drawing);
        return known.status;
    }

    struct Quiet {
        Quiet() { VyreProgress::setProgressEnabled(false); }
        ~Quiet() { VyreProgress::setProgressEnabled(true); }
    } const quiet;
    const std::int64_t start = nowTicks();
    auto read = drawing ? drawing : std::make_shared<OxDbDatabase>(false, true);
    const auto status = read->readDwgFile(path, mode);
    cache_->noteReading(path, (nowTicks() - start) / 10000);
    if (status) {
        // Remember that the file is damaged. If memory has run out or the file can't be accessed now, the next attempt
        // may succeed.
        if (status != Quarn::eOutOfMemory && readWholeFile(path))
            cache_->store(path, {nullptr, file->lastWrite, status});
        return status;
    }
    read->closeInput(true);
    cache_->store(path, {read, file->lastWrite});
    drawing = std::move(read);
    return Quarn::eOk;
}

// --- measurements ---

void VyreWaypointGlobalCache::beginMeasurement() {
    const std::scoped_lock lock(lock_);
    ++measurements_;
}

void VyreWaypointGlobalCache::endMeasurement() {
    const std::scoped_lock lock(lock_);
    --measurements_;
}

bool VyreWaypointGlobalCache::isActive() const {
    const std::scoped_lock lock(lock_);
    return measurements_ > 0;
}

bool VyreWaypointGlobalCache::put(const CString& name, const zel::Dom& value) {
    const std::scoped_lock lock(lock_);
    values_.try_emplace(name, zel::Dom::array()).first->second.append(value);
    return true;
}

zel::Dom VyreWaypointGlobalCache::values(const CString& name) const {
    const std::scoped_lock lock(lock_);
    const auto found = values_.find(name);
    return found == values_.end() ? zel::Dom::array() : found->second;
}

void VyreWaypointGlobalCache::clear() {
    const std::scoped_lock lock(lock_);
    values_.clear();
}

void VyreWaypointGlobalCache::setWaypointHandler(std::shared_ptr<IVyreWaypointHandler> handler) {
    const std::scoped_lock lock(lock_);
    handlers_[currentHandler_].swap(handler);
}

std::shared_ptr<IVyreWaypointHandler> VyreWaypointGlobalCache::waypointHandler() const {
    const std::scoped_lock lock(lock_);
    const auto found = handlers_.find(currentHandler_);
    return found == handlers_.end() ? nullptr : found->second;
}

void VyreCacheForOpenSourceDwgWaypointHandler::collect(IVyreCache& records) {
    zel::Dom list = zel::Dom::array();
    for (const auto& [path, milliseconds] : VyreDwgCacheReader::getInstance().cache().readings()) {
        zel::Dom reading = zel::Dom::object();
        reading.set("File", std::string_view(utf8Of(path)));
        reading.set("Time", milliseconds);
        list.append(reading);
    }
    records.put(name_, list);
}
