#pragma once

#include <cstdint>

#include "resources/KivResMgr.h"

// An event in a drawing that may be of interest to the user.
//
// All constructors set the current time and user, even the copy constructor. So the time of an entry in a log is the
// time at which it was added.
class VyreEventLogEntry {
public:
    static constexpr std::uint32_t information = 1, warning = 2, error = 4;

    VyreEventLogEntry() { stampEventLogEntry(); }
    VyreEventLogEntry(const VyreEventLogEntry& other)
        : VyreEventLogEntry(other.severity, other.source, other.message, other.data, other.code) {}
    VyreEventLogEntry(std::uint32_t severity, const CString& source, const CString& message, std::uintptr_t data = 0,
                      std::uint32_t code = 0)
        : severity(severity), code(code), source(source), message(message), data(data) {
        stampEventLogEntry();
    }
    // Loads the source and the message from a resource module, and inserts the arguments into the message.
    template <class... T>
    VyreEventLogEntry(std::uint32_t severity, TextView module, std::uint32_t source, std::uint32_t message,
                      const T&... arguments)
        : VyreEventLogEntry(severity, KivResMgr::load(module, source),
                            KivResMgr::format(module, message, arguments...)) {}
    VyreEventLogEntry& operator=(const VyreEventLogEntry&) = default;

    void stampEventLogEntry();

    std::uint32_t severity = 0;
    std::uint32_t code = 0;  // defined by the caller
    CString source;          // the object or feature concerned
    CString userName;
    CString message;
    std::uintptr_t data = 0;  // defined by the caller; never read or freed here
    std::int64_t time = 0;    // seconds since 1970, UTC
};
