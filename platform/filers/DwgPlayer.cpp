#include "filers/DwgPlayer.h"

#include <algorithm>

// Fails if a block of bytes has been read only partly. Its remaining bytes must be read before any other value.
Quarn::ErrorStatus DwgPlayer::checkBetweenBlocks() {
    if (const auto status = check()) return status;
    return blockLeft_ ? fail(Quarn::eFileInternalErr) : Quarn::eOk;
}

// Skips an empty block. Writing 0 bytes stores such a block, but reading 0 bytes doesn't remove it.
bool DwgPlayer::skipEmptyBlock() {
    const DwgItem item = firstDwgItem({at_, end_});
    if (item.kind != DwgKind::Bytes || !item.content.empty()) return false;
    at_ += item.size;
    return true;
}

// Reports a value that can't be read: either the record ends too early, or it contains another kind of value.
Quarn::ErrorStatus DwgPlayer::failToRead(DwgKind asked) {
    const bool cut = at_ == end_ || isReadableAs(static_cast<DwgKind>(*at_), asked);
    return fail(cut ? Quarn::eEndOfFile : Quarn::eFileInternalErr);
}

Quarn::ErrorStatus DwgPlayer::takeText(CString& text) {
    if (const auto status = checkBetweenBlocks()) return status;
    DwgItem item;
    while ((item = firstDwgItem({at_, end_})).kind != DwgKind::Text)
        if (!skipEmptyBlock()) return failToRead(DwgKind::Text);
    // An object often reads the same text that it already has. It then keeps its string.
    if (!isDwgTextOf(text, item.content)) text = texts_ ? texts_->textOf(item.content) : dwgTextOf(item.content);
    at_ += item.size;
    return Quarn::eOk;
}

Quarn::ErrorStatus DwgPlayer::readBytes(void* bytes, std::size_t length) {
    if (const auto status = check()) return status;
    // Check the length first, because a failed read must not change the caller's bytes.
    const auto at = at_;
    const auto left = blockLeft_;
    if (!walkBlocks(nullptr, length)) return failToRead(DwgKind::Bytes);
    at_ = at;
    blockLeft_ = left;
    walkBlocks(static_cast<std::byte*>(bytes), length);
    watched_ = watched_ || blockLeft_;
    return Quarn::eOk;
}

// Moves forward by `length` bytes, which may be in several blocks. Copies them if `to` isn't null. Returns false if
// there aren't enough bytes.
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

DwgRecord DwgPlayer::readRest() {
    if (checkBetweenBlocks()) return DwgRecord(ids_);
    const std::byte* const begin = at_;
    while (const std::size_t size = firstDwgItem({at_, end_}).size) at_ += size;
    return DwgRecord({begin, at_}, ids_);
}
