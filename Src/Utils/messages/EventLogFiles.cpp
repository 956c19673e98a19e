#include <array>

#include "Utils/ModuleText.h"
#include "Utils/messages/EventSeverities.h"
#include "Utils/messages/VyreEventLog.h"
#include "machine/CFile.h"
#include "machine/Locale.h"
#include "machine/Machine.h"
#include "machine/Times.h"
#include "machine/Utf16TextFile.h"
#include "text/Encodings.h"

// A log file consists of a line that identifies the format, the number of records, and the records. Numbers are
// little-endian. Each string is in the ANSI code page. It is preceded by its length and followed by a zero byte, which
// is included in the length.

namespace {

constexpr std::string_view header = "Vantoro Land Log File (Version 1.0)\x1A";

// Reads or writes an entry, depending on the class of `file`. Returns false if that fails.
template <class File, class Entry>
bool readOrWriteEntry(File&& file, Entry& entry) {
    return file.number(entry.severity) && file.number(entry.time) && file.text(entry.source) &&
           file.text(entry.userName) && file.text(entry.message);
}

class LogFileWriter {
public:
    explicit LogFileWriter(CFile& file) : file_(file) {}

    bool bytes(std::string_view bytes) {
        file_.Write(bytes.data(), static_cast<std::uint32_t>(bytes.size()));
        return true;
    }
    template <class Number>
    bool number(Number value) {
        return bytes({reinterpret_cast<const char*>(&value), sizeof value});
    }
    bool text(const CString& text) {
        std::string narrow = ansiOf(text);
        narrow += '\0';
        return number(static_cast<std::uint32_t>(narrow.size())) && bytes(narrow);
    }

private:
    CFile& file_;
};

class LogFileReader {
public:
    explicit LogFileReader(CFile& file) : file_(file), left_(file.GetLength()) {}

    // Lengths come from the file and may be wrong, so compare them with the number of remaining bytes.
    bool bytes(std::string& bytes, std::uint32_t count) {
        if (count > left_) return false;
        left_ -= count;
        bytes.resize(count);
        return file_.Read(bytes.data(), count) == count;
    }
    template <class Number>
    bool number(Number& value) {
        if (sizeof value > left_) return false;
        left_ -= sizeof value;
        return file_.Read(&value, sizeof value) == sizeof value;
    }
    bool text(CString& text) {
        std::uint32_t length = 0;
        std::string narrow;
        if (!number(length) || !bytes(narrow, length)) return false;
        text = textOfAnsi(narrow.c_str());
        return true;
    }

private:
    CFile& file_;
    std::uint64_t left_;
};

struct LogFileContent {
    std::uint32_t status = VyreEventLog::kDone;
    std::vector<std::unique_ptr<VyreEventLogEntry>> entries;
};

LogFileContent readLogFile(CFile& file) {
    LogFileReader reader(file);
    LogFileContent content;
    std::string start;
    std::uint32_t count = 0;
    if (!reader.bytes(start, header.size())) return {VyreEventLog::kNotRead, {}};
    if (start != header) return {VyreEventLog::kNoLogFile, {}};
    if (!reader.number(count)) return {VyreEventLog::kNotRead, {}};

    // A record is only incomplete if the file ends there, so stop at the first incomplete record.
    for (; count > 0; --count) {
        auto entry = std::make_unique<VyreEventLogEntry>();
        if (!readOrWriteEntry(reader, *entry)) break;
        content.entries.push_back(std::move(entry));
    }
    return content;
}

LogFileContent readLogFile(const CString& path) {
    std::optional<CFile> file;
    try {
        file.emplace(path, CFile::modeRead);
    } catch (const CFileException&) {
        return {VyreEventLog::kNotOpened, {}};
    }
    try {
        return readLogFile(*file);
    } catch (const CFileException&) {
        return {VyreEventLog::kNotRead, {}};
    }
}

std::uint32_t writeLogFile(const CString& path, const std::vector<std::unique_ptr<VyreEventLogEntry>>& entries,
                           const VyreEventLogEntry& last) {
    ReplacementFile replacement(path);
    if (replacement.path().IsEmpty()) return VyreEventLog::kNotOpened;
    try {
        CFile file(replacement.path(), CFile::modeCreate | CFile::modeWrite);
        LogFileWriter writer(file);
        writer.bytes(header);
        writer.number(static_cast<std::uint32_t>(entries.size() + 1));
        for (const auto& entry : entries) readOrWriteEntry(writer, *entry);
        readOrWriteEntry(writer, last);
        file.Close();
    } catch (const CFileException&) {
        return VyreEventLog::kNotWritten;
    }
    return replacement.commit() ? VyreEventLog::kDone : VyreEventLog::kNotWritten;
}

VyreEventLogEntry entryAbout(std::uint32_t severity, std::uint32_t message, const CString& path) {
    return {severity, vyreResourceModule, 20701, message, path};
}

// Adds an event that reports the outcome of a file operation to the user. Returns whether the operation was successful.
bool report(std::uint32_t status, const std::array<std::uint32_t, 5>& messages, const CString& path) {
    const auto severity = status ? VyreEventLogEntry::warning : VyreEventLogEntry::information;
    if (messages[status]) VyreEventLog::postEventLogEntry(entryAbout(severity, messages[status], path));
    return status == VyreEventLog::kDone;
}

CString severityWord(std::uint32_t severity) {
    for (const auto& known : eventSeverities)
        if (severity == known.severity) return vyreText(known.word);
    return {};
}

CString timeText(std::int64_t seconds) {
    const auto time = localTime(seconds);
    if (!time) return {};
    const Locale& locale = Machine::current().locale;
    const auto date = locale.dateText(toSystemTime(*time)), clock = locale.timeText(toSystemTime(*time));
    if (date && clock) return *date + u' ' + *clock;
    return formatTime(u"%m/%d/%y %I:%M:%S %p", *time);
}

}  // namespace

bool VyreEventLog::exportText(const CString& path, std::uint32_t format,
                              const std::vector<VyreEventLogEntry*>* entries) {
    std::vector<VyreEventLogEntry*> all;
    if (!entries) getEntries(all);

    Utf16TextFile file(path);
    const bool opened = file.isOpen();
    const char16_t* const line = format == 1 || format == 3   ? u"%s\t%s\t%s\t%s\t%s\n"
                                 : format == 2 || format == 4 ? u"%s,%s,%s,%s,%s\n"
                                                              : nullptr;
    if (opened && line)
        for (const VyreEventLogEntry* entry : entries ? *entries : all) {
            if (!entry) continue;
            CString text;
            text.Format(line, severityWord(entry->severity), timeText(entry->time), entry->source, entry->userName,
                        entry->message);
            file.write(text);
        }
    writeStatus_ = !opened ? kNotOpened : file.close() ? kDone : kNotWritten;
    return report(writeStatus_, {0, 20702, 0, 20706, 0}, path);
}

bool VyreEventLog::writeBinary(const CString& path) {
    writeStatus_ = writeLogFile(path, entries_, entryAbout(VyreEventLogEntry::information, 20710, path));
    return report(writeStatus_, {20710, 20703, 0, 20706, 0}, path);
}

bool VyreEventLog::readBinary(const CString& path) {
    LogFileContent content = readLogFile(path);
    readStatus_ = content.status;
    if (readStatus_ == kDone) entries_ = std::move(content.entries);
    return report(readStatus_, {20709, 20703, 20704, 0, 20707}, path);
}
