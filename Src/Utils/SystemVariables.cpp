/*
 * Reads system variables of the host through a function that is looked up by name, and converts
 * them to C++ types. The typed getters all go through `readSysVar`, which can answer from a cache
 * shared by all callers. A cached value stays as it is until `refreshCachedSysVar` reads it anew.
 */
#include "Utils/SystemVariables.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <map>

#include "Utils/HostEnvironment.h"
#include "geometry/OxGeContext.h"

using Kind = resbuf::Kind;
using Value = decltype(resbuf::resval);

static bool isCacheable(const CString& upperName) {
    // These must be in upper case, because callers pass the name in upper case.
    constexpr std::u16string_view names[] = {u"VYREVIEWPORTOPT", u"LABELOVERRIDEGLYPHS"};
    return std::ranges::find(names, upperName.View()) != std::end(names);
}

static std::map<CString, ResbufChain>& cache() {
    static std::map<CString, ResbufChain> values;
    return values;
}

static ResbufChain readFromHost(const CString& name) {
    const auto getVar = reinterpret_cast<OxedGetVar>(name.IsEmpty() ? nullptr : findCoreSymbol("oxedGetVar"));
    ResbufChain value(getVar ? resbufNew(0, 0) : nullptr);
    // A failed read frees the buffer, so callers only need to check for an empty chain.
    if (value && getVar(name, value.get()) != OxEd::kRead) value.reset();
    return value;
}

bool readSysVar(const CString& name, ResbufChain& value, bool useCache) {
    const CString key = CString(name).MakeUpper();
    // Without `useCache`, a read neither uses the cache nor updates it.
    const bool isCached = useCache && isCacheable(key);
    if (const auto found = isCached ? cache().find(key) : cache().end(); found != cache().end()) {
        // The caller gets its own copy, so changing it leaves the cache intact.
        value = ResbufChain::copyOf(found->second.get());
        return true;
    }
    ResbufChain read = readFromHost(name);
    if (!read) return false;
    if (isCached) cache().insert_or_assign(key, ResbufChain::copyOf(read.get()));
    value = std::move(read);
    return true;
}

void refreshCachedSysVar(const CString& name) {
    const CString key = CString(name).MakeUpper();
    if (!isCacheable(key)) return;
    // If the host can't deliver the value, the cached one is kept.
    if (ResbufChain read = readFromHost(name)) cache()[key] = std::move(read);
}

// --- by type ---

template <class Field, class T>
static bool read(const CString& name, Kind kind, Field Value::*field, T& value, bool useCache) {
    ResbufChain variable;
    // There is no conversion between kinds: asking for a real when the variable is an integer
    // returns false and leaves `value` unchanged.
    if (!readSysVar(name, variable, useCache) || variable->kind != kind) return false;
    value = variable->resval.*field;
    return true;
}

bool getSysVarInt16(const CString& name, std::int16_t& value, bool useCache) {
    return read(name, Kind::Integer, &Value::rint, value, useCache);
}

bool getSysVarInt32(const CString& name, std::int32_t& value, bool useCache) {
    return read(name, Kind::Integer, &Value::rlong, value, useCache);
}

bool getSysVarInt64(const CString& name, std::int64_t& value, bool useCache) {
    return read(name, Kind::Integer, &Value::mnInt64, value, useCache);
}

bool getSysVarReal(const CString& name, double& value, bool useCache) {
    return read(name, Kind::Real, &Value::rreal, value, useCache);
}

bool getSysVarString(const CString& name, CString& value, bool useCache) {
    return read(name, Kind::Text, &Value::rstring, value, useCache);
}

bool getSysVarBool(const CString& name, bool& value, bool useCache) {
    ResbufChain variable;
    if (!readSysVar(name, variable, useCache)) return false;
    if (variable->kind == Kind::Integer) value = variable->resval.mnInt64 != 0;
    // A real number counts as true only if its magnitude exceeds the point tolerance.
    if (variable->kind == Kind::Real) value = std::abs(variable->resval.rreal) > OxGeContext::gTol.equalPoint();
    return true;
}
