#include "Utils/DiagnosticLog.h"

#include <cstdio>

#include "Utils/SystemVariables.h"
#include "machine/ExtensionModule.h"
#include "machine/Machine.h"
#include "machine/Times.h"
#include "utilities/LogLibrary.h"

// Returns the function that writes the log, or null if the log is off. For safety, it is only taken from a registered
// library, never from a file that is found in the search path.
static WriteMessageToFile logSink() {
    static const WriteMessageToFile sink = []() -> WriteMessageToFile {
        std::int32_t enabled = 0;
        if (!getSysVarInt32(u"EnableVyreLog", enabled) || !enabled) return nullptr;
        ModuleTable& modules = Machine::current().modules;
        const ModuleHandle library = modules.load(u"VyreLogMgd.dll");
        return reinterpret_cast<WriteMessageToFile>(library ? modules.symbol(library, "WriteMessageToFile") : nullptr);
    }();
    return sink;
}

// Returns true if this thread is loading or unloading a library, or if that can't be determined.
static bool isLoaderLockHeld() {
    static bool isProbeStarted = false;
    if (!isProbeStarted && !(isProbeStarted = startLoaderLockProbe())) return true;
    const std::optional<bool> held = probeLoaderLock();
    if (!held) std::puts("AuxUlibIsDLLSynchronizationHeld failed. error = 0");
    return held.value_or(true);
}

static bool canWrite() {
    return isLogEnabled() && !isLoaderLockHeld();
}

static CString timeText() {
    const auto now = localTime(nowSeconds());
    return now ? formatTime(u"%Y-%m-%d %H:%M:%S", *now) : CString();
}

// Must only be called if `canWrite` is true, so that no text is formatted while the log is off.
template <class... T>
static void writeLine(std::uint32_t level, const CString& detail, TextView format, const T&... arguments) {
    CString text;
    text.Format(format, arguments...);
    logSink()(level, text, detail);
}

bool isLogEnabled() {
    return logSink() != nullptr;
}

void writeLogMessage(const CString& message, std::uint32_t level, const CString& detail) {
    if (canWrite()) logSink()(level, message, detail);
}

void writeTimedLogMessage(const CString& message, std::uint32_t level, const CString& detail) {
    if (canWrite()) writeLine(level, detail, u"Time : %s, Message : %s", timeText(), message);
}

void writeObjectLogMessage(OxDbObjectId object, std::uint32_t level, const CString& detail) {
    if (!canWrite()) return;
    const OxRxClass* const objectClass = object.objectClass();
    writeLine(level, detail, u"Object className=%s , handle=%s", objectClass ? objectClass->name() : u"",
              object.handle().text());
}

std::int64_t VyreLogTimer::start(const CString& note) {
    startTicks = lastTicks = nowTicks();
    if (canWrite()) writeLine(level, {}, u"Start timer %s at : %s %s", name, timeText(), note);
    return startTicks;
}

// Measures the time since the timer was started or since it was last used. The log says "from last" in both cases.
double VyreLogTimer::measure(std::int64_t from, const CString& note) {
    lastTicks = nowTicks();
    const double seconds = static_cast<double>(lastTicks - from) * 1e-7;
    if (canWrite()) writeLine(level, {}, u"Time span of timer %s from last : %f seconds %s", name, seconds, note);
    return seconds;
}
