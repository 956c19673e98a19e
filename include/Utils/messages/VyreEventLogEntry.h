#pragma once

#include <cstdint>

#include "resources/KivResMgr.h"

// Something that happened in a drawing and that the user may want to know.
//
// Every constructor stamps the entry with the present time and user, the copying one too: a log's copy tells when it
// was added.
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
    // From texts of a resource module; the message takes the arguments.
    template <class... T>
    VyreEventLogEntry(std::uint32_t severity, TextView module, std::uint32_t source, std::uint32_t message,
                      const T&... arguments)
        : VyreEventLogEntry(severity, KivResMgr::load(module, source),
                            KivResMgr::format(module, message, arguments...)) {}
    VyreEventLogEntry& operator=(const VyreEventLogEntry&) = default;

    void stampEventLogEntry();

    std::uint32_t severity = 0;
    std::uint32_t code = 0;  // the caller's own
    CString source;          // what the event concerns
    CString userName;
    CString message;
    std::uintptr_t data = 0;  // the caller's own; never read or freed here
    std::int64_t time = 0;    // seconds since 1970, UTC
};
