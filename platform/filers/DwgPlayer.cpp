#include "filers/DwgPlayer.h"

#include <algorithm>

// Nothing but bytes may be read while a block is open.
Quarn::ErrorStatus DwgPlayer::checkBetweenBlocks() {
    if (const auto status = check()) return status;
    return blockLeft_ ? fail(Quarn::eFileInternalErr) : Quarn::eOk;
}

// Readers that ask for no bytes don't take the empty block that was written for them.
bool DwgPlayer::passEmptyBlock() {
    const DwgItem item = firstDwgItem({at_, end_});
    if (item.kind != DwgKind::Bytes || !item.content.empty()) return false;
    at_ += item.size;
    return true;
}

// The value ends behind the record's end, or is of another kind.
Quarn::ErrorStatus DwgPlayer::missed(DwgKind asked) {
    const bool cut = at_ == end_ || isReadableAs(static_cast<DwgKind>(*at_), asked);
    return fail(cut ? Quarn::eEndOfFile : Quarn::eFileInternalErr);
}

Quarn::ErrorStatus DwgPlayer::takeText(CString& text) {
    if (const auto status = checkBetweenBlocks()) return status;
    DwgItem item;
    while ((item = firstDwgItem({at_, end_})).kind != DwgKind::Text)
        if (!passEmptyBlock()) return missed(DwgKind::Text);
    // Mostly an object reads what it holds already: a text keeps its memory then.
    if (!isDwgTextOf(text, item.content)) text = texts_ ? texts_->textOf(item.content) : dwgTextOf(item.content);
    at_ += item.size;
    return Quarn::eOk;
}

Quarn::ErrorStatus DwgPlayer::readBytes(void* bytes, std::size_t length) {
    if (const auto status = check()) return status;
    // Looked through first, since a failed read leaves the caller's block untouched.
    const auto at = at_;
    const auto left = blockLeft_;
    if (!walkBlocks(nullptr, length)) return missed(DwgKind::Bytes);
    at_ = at;
    blockLeft_ = left;
    walkBlocks(static_cast<std::byte*>(bytes), length);
    watched_ = watched_ || blockLeft_;
    return Quarn::eOk;
}

// Goes `length` bytes on in a run of blocks, copying them if asked to. False at its end.
bool DwgPlayer::walkBlocks(std::byte* to, std::size_t length) {
    while (length) {
        if (!blockLeft_) {
            const DwgItem item = firstDwgItem({at_, end_});
            if (item.kind != DwgKind::Bytes) return false;
            at_ = item.content.data();
            blockLeft_ = item.content.size();
        }
        const std::size_t step = std::min(length, blockLeft_);
        if (to) to = std::copy_n(at_, step, to);
        at_ += step;
        blockLeft_ -= step;
        length -= step;
    }
    return true;
}

Quarn::ErrorStatus DwgPlayer::readAddress(void*& value) {
    if (filerType() != kUndoFiler) return fail(Quarn::eNotImplementedYet);
    return take<DwgKind::Address>(value);
}

DwgRecord DwgPlayer::takeRest() {
    if (checkBetweenBlocks()) return DwgRecord(ids_);
    const std::byte* const begin = at_;
    while (const std::size_t size = firstDwgItem({at_, end_}).size) at_ += size;
    return DwgRecord({begin, at_}, ids_);
}
