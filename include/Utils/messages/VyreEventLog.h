#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "Utils/messages/VyreEventLogEntry.h"
#include "runtime/LeavingModule.h"

class OxDbDatabase;
class VyreDatabaseDataVyreBase;

// The events of one drawing, for as long as it is open.
//
// The log can be written as text, and saved to a log file and read back. What goes wrong with a file becomes an event
// itself, in the working drawing's log.
class VyreEventLog {
public:
    explicit VyreEventLog(VyreDatabaseDataVyreBase& owner) : VyreEventLog(&owner) {}
    // Without an owner it counts as the working drawing's.
    explicit VyreEventLog(VyreDatabaseDataVyreBase* owner = nullptr) : owner_(owner) {}

    // Null means the working drawing; the answer is null for a drawing without data.
    static VyreEventLog* getDatabaseEventLog(OxDbDatabase* drawing = nullptr);

    // --- adding ---
    // These two also count the severity in the usage counters. False when the drawing has no log.
    static bool postEventLogEntry(const VyreEventLogEntry& entry, OxDbDatabase* drawing = nullptr);
    static bool logObjectEvent(std::uint32_t severity, const CString& source, const CString& message,
                               std::uintptr_t data = 0, OxDbDatabase* drawing = nullptr, std::uint32_t code = 0);
    // Adds a copy and tells the observer. Always true.
    bool addEventLogEntry(const VyreEventLogEntry& entry);
    // Forgets the entries and the outcomes of files, but not how many entries a code had.
    void clear();

    static bool isValidSeverity(const std::uint32_t& severity) { return severity <= VyreEventLogEntry::error; }

    // --- looking ---
    const std::vector<std::unique_ptr<VyreEventLogEntry>>& entries() const { return entries_; }
    // The log keeps owning them.
    void getEntries(std::vector<VyreEventLogEntry*>& entries) const;
    std::int64_t countOfCode(std::uint32_t code) const;

    // Calls the callback entry by entry until it answers false, and passes its last answer on. True without a callback
    // or without entries.
    using Callback = bool (*)(VyreEventLogEntry* entry, void* context);
    bool forEach(Callback callback, void* context) const;
    bool forEachReverse(Callback callback, void* context) const;

    // --- files ---
    // An existing file is replaced, but only by a whole new one. Each answers whether its status is 0.
    enum FileStatus : std::uint32_t { kDone = 0, kNotOpened = 1, kNotRead = 2, kNotWritten = 3, kNoLogFile = 4 };

    // One line for each entry: severity, time, source, user and message, between tabs for format 1 or 3 and between
    // commas for 2 or 4. Another format writes no lines. The texts stand as they are, separators included. Null
    // pointers in the list are passed over.
    bool exportText(const CString& path, std::uint32_t format, const std::vector<VyreEventLogEntry*>* entries = {});
    // Codes and data aren't saved. The last record tells that the log was written.
    bool writeBinary(const CString& path);
    // Replaces the entries, unless the file can't be opened, read or isn't a log file. Of a file that was cut short the
    // whole records are read.
    bool readBinary(const CString& path);

    std::uint32_t readStatus() const { return readStatus_; }
    std::uint32_t writeStatus() const { return writeStatus_; }

    // --- the event viewer ---
    // The observer hears of each new entry when the viewer is open in that drawing, or when its settings want the
    // viewer to pop up. The setting isn't asked for an open viewer.
    using Observer = void (*)(OxDbDatabase* drawing, VyreEventLogEntry* entry, int index);
    using DrawingPredicate = bool (*)(OxDbDatabase* drawing);
    static void setEventLogObserver(Observer observer) { observer_ = observer; }
    static void setEventViewerPredicate(DrawingPredicate isOpen) { viewerIsOpen_ = isOpen; }

private:
    static ModuleHook<Observer> observer_;
    static ModuleHook<DrawingPredicate> viewerIsOpen_;

    std::vector<std::unique_ptr<VyreEventLogEntry>> entries_;
    std::unordered_map<std::uint32_t, std::int64_t> codeCounts_;
    VyreDatabaseDataVyreBase* owner_;
    std::uint32_t readStatus_ = kDone;
    std::uint32_t writeStatus_ = kDone;
};
