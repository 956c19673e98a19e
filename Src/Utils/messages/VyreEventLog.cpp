#include "Utils/messages/VyreEventLog.h"

#include "Utils/VyreUsageCounters.h"
#include "Utils/messages/EventSeverities.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Machine.h"
#include "machine/Times.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"

ModuleHook<VyreEventLog::Observer> VyreEventLog::observer_;
ModuleHook<VyreEventLog::DrawingPredicate> VyreEventLog::viewerIsOpen_;

namespace {

// Returns whether the settings of the drawing say that the event viewer opens by itself.
bool viewerPopsUp(OxDbDatabase* drawing) {
    return readObjectSetting(getRootSettingsNodeId(drawing), kSettingsPopUpEventViewer).value<bool>();
}

void countSeverity(std::uint32_t severity) {
    for (const auto& [bit, counter, word] : eventSeverities)
        if (severity & bit) return VyreUsageCounters::getUsageCounters().addUsageCounter(counter, 1);
}

}  // namespace

void VyreEventLogEntry::stampEventLogEntry() {
    static CString user;  // if the system can't determine the name, try again for the next entry
    if (user.IsEmpty()) user = Machine::current().userName.value_or(CString());
    userName = user;
    time = nowSeconds();
}

VyreEventLog* VyreEventLog::getDatabaseEventLog(OxDbDatabase* drawing) {
    auto* data = VyreDatabaseDataVyreBase::of(drawing ? drawing : oxdbWorkingDatabase());
    return data ? &data->parts.get<VyreEventLog>() : nullptr;
}

bool VyreEventLog::postEventLogEntry(const VyreEventLogEntry& entry, OxDbDatabase* drawing) {
    VyreEventLog* log = getDatabaseEventLog(drawing);
    if (!log) return false;
    countSeverity(entry.severity);
    return log->addEventLogEntry(entry);
}

bool VyreEventLog::logObjectEvent(std::uint32_t severity, const CString& source, const CString& message,
                                  std::uintptr_t data, OxDbDatabase* drawing, std::uint32_t code) {
    return postEventLogEntry(VyreEventLogEntry(severity, source, message, data, code), drawing);
}

bool VyreEventLog::addEventLogEntry(const VyreEventLogEntry& entry) {
    VyreEventLogEntry* added = entries_.emplace_back(std::make_unique<VyreEventLogEntry>(entry)).get();
    ++codeCounts_[added->code];
    if (!observer_) return true;

    OxDbDatabase* drawing = owner_ ? owner_->database() : oxdbWorkingDatabase();
    const int index = static_cast<int>(entries_.size()) - 1;
    if ((viewerIsOpen_ && viewerIsOpen_(drawing)) || viewerPopsUp(drawing)) observer_(drawing, added, index);
    return true;
}

void VyreEventLog::clear() {
    entries_.clear();
    readStatus_ = writeStatus_ = kDone;
}

void VyreEventLog::getEntries(std::vector<VyreEventLogEntry*>& entries) const {
    entries.clear();
    for (const auto& entry : entries_) entries.push_back(entry.get());
}

std::int64_t VyreEventLog::countOfCode(std::uint32_t code) const {
    const auto found = codeCounts_.find(code);
    return found == codeCounts_.end() ? 0 : found->second;
}

bool VyreEventLog::forEach(Callback callback, void* context) const {
    // By index: the callback may add entries.
    for (std::size_t i = 0; callback && i < entries_.size(); ++i)
        if (!callback(entries_[i].get(), context)) return false;
    return true;
}

bool VyreEventLog::forEachReverse(Callback callback, void* context) const {
    for (std::size_t i = entries_.size(); callback && i-- > 0;)
        if (i < entries_.size() && !callback(entries_[i].get(), context)) return false;
    return true;
}
