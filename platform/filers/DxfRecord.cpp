/*
 * Writes groups to the end of a list and reads them from position `next_`. Writing doesn't move
 * that position, so one filer can read back what it wrote. `write`, `atSubclassData` and
 * `readItem` all begin with `check`, which returns the first error again on every later call.
 */
#include "filers/DxfRecord.h"

#include <utility>

#include "filers/RecordText.h"

void DxfRecordFiler::setError(Quarn::ErrorStatus status, const CString& text) {
    if (status_) return;
    status_ = status;
    errorText_ = text;
}

void DxfRecordFiler::failAt(int n, Quarn::ErrorStatus status) {
    callsToFailure_ = n;
    statusToCome_ = status;
}

// After `failAt(2, status)`, the first call lowers the counter to 1 and succeeds, and the second
// lowers it to 0 and fails. The counter then rests at 0, but the error remains.
Quarn::ErrorStatus DxfRecordFiler::check() {
    if (callsToFailure_ && --callsToFailure_ == 0) setError(statusToCome_, {});
    return status_;
}

Quarn::ErrorStatus DxfRecordFiler::write(DxfGroup group) {
    if (const auto status = check()) return status;
    record_.groups.push_back(std::move(group));
    return Quarn::eOk;
}

// Moves on only if the marker matches, so a caller can try another name at the same position.
bool DxfRecordFiler::atSubclassData(const char16_t* name) {
    if (check() || next_ == record_.groups.size()) return false;
    const DxfGroup& group = record_.groups[next_];
    const bool here = group == DxfGroup{100, CString(name)};
    next_ += here;
    return here;
}

Quarn::ErrorStatus DxfRecordFiler::readItem(resbuf& item) {
    if (const auto status = check()) return status;
    item = resbuf();
    // At the end of the list, the caller gets an empty item and `eOk`, not an error.
    justRead_ = next_ < record_.groups.size();
    if (!justRead_) return Quarn::eOk;
    const DxfGroup& group = record_.groups[next_++];
    item.restype = static_cast<std::int16_t>(group.code);
    if (const auto* number = std::get_if<std::int64_t>(&group.value)) {
        item.kind = resbuf::Kind::Integer;
        item.resval.mnInt64 = *number;
    } else if (const auto* real = std::get_if<double>(&group.value)) {
        item.kind = resbuf::Kind::Real;
        item.resval.rreal = *real;
    } else {
        item.kind = resbuf::Kind::Text;
        // The item points to the text in the record, so it is valid only while that group is
        // unchanged.
        item.resval.rstring = const_cast<char16_t*>(std::get<CString>(group.value).GetString());
    }
    return Quarn::eOk;
}

void DxfRecordFiler::pushBackItem() {
    // Clearing the flag allows one step back for each item read, so `next_` can't fall below 0.
    if (std::exchange(justRead_, false)) --next_;
}

std::string DxfRecord::toText() const {
    std::string text;
    for (const auto& [code, value] : groups) {
        text += std::to_string(code);
        if (const auto* number = std::get_if<std::int64_t>(&value)) appendNumber(text, *number);
        if (const auto* real = std::get_if<double>(&value)) appendNumber(text, *real);
        if (const auto* quoted = std::get_if<CString>(&value)) appendQuoted(text, *quoted);
        text += '\n';
    }
    return text;
}
