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

// A cache that all modules of the process share. It exists as long as any code has a shared pointer to it.
class IVyreCache {
public:
    virtual ~IVyreCache() = default;
    virtual bool isActive() const = 0;
    // Returns false if the cache doesn't accept values in this way.
    virtual bool put(const CString& name, const zel::Dom& value) = 0;
    virtual void clear() = 0;
};

// Returns the cache with the given name, which is the constant `cacheName` of its class. Creates the cache if it
// doesn't exist at present. Returns null if the name is unknown.
std::shared_ptr<IVyreCache> getGlobalCache(const CString& name);
void registerGlobalCache(const CString& name, std::shared_ptr<IVyreCache> (*make)());
template <class Cache>
std::shared_ptr<Cache> getGlobalCache() {
    return std::static_pointer_cast<Cache>(getGlobalCache(Cache::cacheName));
}

// The source drawings that have been read, by path. Different spellings of a path lead to the same drawing, such as
// "C:\A.dwg" and "c:/a.dwg". A drawing that was removed from the cache still exists as long as any code has a shared
// pointer to it.
class VyreDatabaseGlobalCache : public IVyreCache {
public:
    static constexpr char16_t cacheName[] = u"VyreDatabaseGlobalCache";

    // The result of reading a file. A failure is stored too, so that a damaged file isn't read again for each reference
    // to it.
    struct Entry {
        std::shared_ptr<OxDbDatabase> drawing;
        FILETIME lastWrite;
        Quarn::ErrorStatus status = Quarn::eOk;
    };
    // Returns an entry without a drawing and with the status `eOk` if the cache doesn't contain the path.
    Entry find(const CString& path) const;
    void store(const CString& path, Entry entry);
    void release(const CString& path);
    void clear() override;

    // How long it took to read a file. `readings` returns the last 1,000 of these, whether or not the drawings are
    // still in the cache.
    struct Reading {
        CString path;
        std::int64_t milliseconds;
    };
    std::vector<Reading> readings() const;
    void noteReading(const CString& path, std::int64_t milliseconds);

    bool isActive() const override { return true; }
    bool put(const CString&, const zel::Dom&) override { return false; }

private:
    static CString cacheKeyOf(const CString& path);

    mutable CCriticalSection lock_;
    std::map<CString, Entry> entries_;
    std::vector<Reading> readings_;
};

// Reads source drawings through the cache. The only object of this class exists until the program ends, and so does the
// cache.
class VyreDwgCacheReader {
public:
    static VyreDwgCacheReader& getInstance();

    // Sets `drawing` to the cached drawing if its file hasn't changed since it was read. Otherwise, reads the file into
    // `drawing`, or into a new drawing if `drawing` is null.
    Quarn::ErrorStatus readDatabase(std::shared_ptr<OxDbDatabase>& drawing, const CString& path, int mode = 3);
    void releaseDatabase(const CString& path) { cache_->release(path); }
    VyreDatabaseGlobalCache& cache() { return *cache_; }

private:
    VyreDwgCacheReader();
    const std::shared_ptr<VyreDatabaseGlobalCache> cache_;
};

// Collects records for a performance measurement.
class IVyreWaypointHandler {
public:
    virtual ~IVyreWaypointHandler() = default;
    virtual CString name() const = 0;
    virtual void collect(IVyreCache& records) = 0;
};

// The handlers of a performance measurement, by name.
class VyreWaypointService {
public:
    virtual ~VyreWaypointService() = default;
    std::map<CString, std::shared_ptr<IVyreWaypointHandler>> handlers;
};

// The records of performance measurements: lists of JSON values, by name. `isActive` returns true during a measurement.
class VyreWaypointGlobalCache : public IVyreCache {
public:
    static constexpr char16_t cacheName[] = u"VyreWaypointGlobalCache";

    // A measurement runs as long as this object exists.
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
    // Appends a value to the list with this name.
    bool put(const CString& name, const zel::Dom& value) override;
    // Returns the list with this name as a JSON array. It is empty if nothing was added.
    zel::Dom values(const CString& name) const;
    void clear() override;

    // Replaces the present handler.
    void setWaypointHandler(std::shared_ptr<IVyreWaypointHandler> handler);
    std::shared_ptr<IVyreWaypointHandler> waypointHandler() const;

private:
    mutable CCriticalSection lock_;
    int measurements_ = 0;
    std::map<CString, zel::Dom> values_;
    std::unordered_map<std::uint32_t, std::shared_ptr<IVyreWaypointHandler>> handlers_;
    std::uint32_t currentHandler_ = 0;
};

// Collects how long it took to read the source drawings.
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
