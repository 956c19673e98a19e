#pragma once

#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

#include "formats/Json.h"
#include "machine/Times.h"
#include "runtime/ErrorStatus.h"
#include "text/CCriticalSection.h"
#include "text/CString.h"

class OxDbDatabase;

// Something that the whole process keeps, for as long as somebody holds it.
class IVyreCache {
public:
    virtual ~IVyreCache() = default;
    virtual bool isActive() const = 0;
    // False for what the cache doesn't take.
    virtual bool put(const CString& name, const zel::Dom& value) = 0;
    virtual void clear() = 0;
};

// By the name of its class, as in `VyreDatabaseGlobalCache::cacheName`: made by the first request that finds nobody
// holding it. Null for an unknown name.
std::shared_ptr<IVyreCache> getGlobalCache(const CString& name);
void registerGlobalCache(const CString& name, std::shared_ptr<IVyreCache> (*make)());
template <class Cache>
std::shared_ptr<Cache> getGlobalCache() {
    return std::static_pointer_cast<Cache>(getGlobalCache(Cache::cacheName));
}

// The source drawings that have been read, by path: "C:\A.dwg" and "c:/a.dwg" are one. Whoever got a drawing keeps it
// alive.
class VyreDatabaseGlobalCache : public IVyreCache {
public:
    static constexpr char16_t cacheName[] = u"VyreDatabaseGlobalCache";

    // How the reading of a file ended. That it's damaged is remembered too, so that it isn't read for each reference to
    // it.
    struct Entry {
        std::shared_ptr<OxDbDatabase> drawing;
        FILETIME lastWrite;
        Quarn::ErrorStatus status = Quarn::eOk;
    };
    // An entry without drawing and status for a path that isn't here.
    Entry find(const CString& path) const;
    void store(const CString& path, Entry entry);
    void release(const CString& path);
    void clear() override;

    // Each reading since the start, the last 1,000: also what `put` could add.
    struct Reading {
        CString path;
        std::int64_t milliseconds;
    };
    std::vector<Reading> readings() const;
    void noteReading(const CString& path, std::int64_t milliseconds);

    bool isActive() const override { return true; }
    bool put(const CString&, const zel::Dom&) override { return false; }

private:
    static CString placeOf(const CString& path);

    mutable CCriticalSection lock_;
    std::map<CString, Entry> entries_;
    std::vector<Reading> readings_;
};

// Reads source drawings. It holds the cache for good.
class VyreDwgCacheReader {
public:
    static VyreDwgCacheReader& getInstance();

    // Answers the drawing that was read before, if its file is still the same. Else the file is read into the given
    // one; null stands for a new one.
    Quarn::ErrorStatus readDatabase(std::shared_ptr<OxDbDatabase>& drawing, const CString& path, int mode = 3);
    void releaseDatabase(const CString& path) { cache_->release(path); }
    VyreDatabaseGlobalCache& cache() { return *cache_; }

private:
    VyreDwgCacheReader();
    const std::shared_ptr<VyreDatabaseGlobalCache> cache_;
};

// Turns what the module knows into records of a measurement.
class IVyreWaypointHandler {
public:
    virtual ~IVyreWaypointHandler() = default;
    virtual CString name() const = 0;
    virtual void collect(IVyreCache& records) = 0;
};

// Handlers by name, for whoever measures.
class VyreWaypointService {
public:
    virtual ~VyreWaypointService() = default;
    std::map<CString, std::shared_ptr<IVyreWaypointHandler>> handlers;
};

// Records of performance measurements: lists of JSON values by name. It takes some only while somebody measures.
class VyreWaypointGlobalCache : public IVyreCache {
public:
    static constexpr char16_t cacheName[] = u"VyreWaypointGlobalCache";

    // Measures while it lasts.
    class Measurement {
    public:
        explicit Measurement(VyreWaypointGlobalCache& cache) : cache_(cache) { cache_.beginMeasurement(); }
        ~Measurement() { cache_.endMeasurement(); }
        Measurement(const Measurement&) = delete;
        Measurement& operator=(const Measurement&) = delete;

    private:
        VyreWaypointGlobalCache& cache_;
    };
    void beginMeasurement();
    void endMeasurement();

    bool isActive() const override;
    // Appends to the list of that name.
    bool put(const CString& name, const zel::Dom& value) override;
    // An array; empty where nothing was put.
    zel::Dom values(const CString& name) const;
    void clear() override;

    // Takes the place of the present one.
    void setWaypointHandler(std::shared_ptr<IVyreWaypointHandler> handler);
    std::shared_ptr<IVyreWaypointHandler> waypointHandler() const;

private:
    mutable CCriticalSection lock_;
    int measurements_ = 0;
    std::map<CString, zel::Dom> values_;
    std::unordered_map<std::uint32_t, std::shared_ptr<IVyreWaypointHandler>> handlers_;
    std::uint32_t currentHandler_ = 0;
};

// How long it took to read source drawings.
class VyreCacheForOpenSourceDwgWaypointHandler : public IVyreWaypointHandler {
public:
    VyreCacheForOpenSourceDwgWaypointHandler(const CString& name, std::unique_ptr<VyreWaypointService> service)
        : name_(name), service_(std::move(service)) {}
    CString name() const override { return name_; }
    void collect(IVyreCache& records) override;

private:
    const CString name_;
    const std::unique_ptr<VyreWaypointService> service_;
};
