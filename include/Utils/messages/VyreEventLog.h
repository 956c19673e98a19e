#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "Utils/messages/VyreEventLogEntry.h"
#include "runtime/UnloadingModule.h"

class OxDbDatabase;
class VyreDatabaseDataVyreBase;

// The events of a drawing. The log exists as long as the drawing is open.
//
// The log can be exported as text, and it can be saved to a log file and read back. If a file can't be read or written,
// that is reported as an event in the log of the working drawing. Successful reading and writing of a log file is
// reported too.
class VyreEventLog {
public:
    explicit VyreEventLog(VyreDatabaseDataVyreBase& owner) : VyreEventLog(&owner) {}
    // Without an owner, the log is treated as that of the working drawing.
    explicit VyreEventLog(VyreDatabaseDataVyreBase* owner = nullptr) : owner_(owner) {}

    // If `drawing` is null, the working drawing is used. Returns null if the drawing has no product data.
    static VyreEventLog* getDatabaseEventLog(OxDbDatabase* drawing = nullptr);

    // --- adding ---
    // These two add an event to the log of a drawing, and count its severity in `VyreUsageCounters`. They return false
    // if the drawing has no log.
    static bool postEventLogEntry(const VyreEventLogEntry& entry, OxDbDatabase* drawing = nullptr);
    static bool logObjectEvent(std::uint32_t severity, const CString& source, const CString& message,
                               std::uintptr_t data = 0, OxDbDatabase* drawing = nullptr, std::uint32_t code = 0);
    // Adds a copy of the entry and notifies the observer. Always returns true.
    bool addEventLogEntry(const VyreEventLogEntry& entry);
    // Removes all entries and resets the status of files. Doesn't change the results of `countOfCode`.
    void clear();

    static bool isValidSeverity(const std::uint32_t& severity) { return severity <= VyreEventLogEntry::error; }

    // --- reading ---
    const std::vector<std::unique_ptr<VyreEventLogEntry>>& entries() const { return entries_; }
    // Returns pointers to the entries. The log still owns them.
    void getEntries(std::vector<VyreEventLogEntry*>& entries) const;
    std::int64_t countOfCode(std::uint32_t code) const;

    // Call the callback for each entry until it returns false. Return false in that case, or else true.
    using Callback = bool (*)(VyreEventLogEntry* entry, void* context);
    bool forEach(Callback callback, void* context) const;
    bool forEachReverse(Callback callback, void* context) const;

    // --- files ---
    // An existing file is only replaced after the new one has been written completely. The functions return true if the
    // status is `kDone`.
    enum FileStatus : std::uint32_t { kDone = 0, kNotOpened = 1, kNotRead = 2, kNotWritten = 3, kNoLogFile = 4 };

    // Writes a line for each entry with severity, time, source, user and message. They are separated by tabs (format 1
    // or 3) or by commas (format 2 or 4). For any other format, the file is empty. Strings that contain a separator
    // aren't quoted. Null pointers in `entries` are skipped.
    bool exportText(const CString& path, std::uint32_t format, const std::vector<VyreEventLogEntry*>* entries = {});
    // Saves the entries without their codes and data. A last record is added, which says that the log was written.
    bool writeBinary(const CString& path);
    // Replaces the entries by those of the file. If the file can't be opened or read, or if it isn't a log file, the
    // entries are left unchanged. If the end of the file is missing, all complete records are read.
    bool readBinary(const CString& path);

    std::uint32_t readStatus() const { return readStatus_; }
    std::uint32_t writeStatus() const { return writeStatus_; }

    // --- the event viewer ---
    // The observer is called for each new entry if the viewer is open in that drawing, or if the settings of the
    // drawing say that the viewer should open by itself.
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
