#pragma once

#include "filers/DwgFilerState.h"
#include "filers/DwgRecord.h"
#include "filers/RepeatedTexts.h"

// Reads the fields of a record in the order in which they were written. The record must not change in the meantime.
//
// Reading past the end fails with `eEndOfFile`. Reading a value as a different kind fails with `eFileInternalErr`. Not
// all values have to be read; `remaining` returns how many bytes are left.
class DwgPlayer final : public DwgFilerState {
public:
    explicit DwgPlayer(const DwgRecord& record, Type type = kCopyFiler, OxDbDatabase* database = nullptr,
                       OxDbAuditInfo* audit = nullptr)
        : DwgPlayer(record.bytes(), record.ids(), type, database, audit) {}
    // `texts` allows several records to share equal strings.
    DwgPlayer(std::span<const std::byte> bytes, DwgRecord::Ids ids, Type type, OxDbDatabase* database,
              OxDbAuditInfo* audit, RepeatedTexts* texts = nullptr)
        : DwgFilerState(type, database, audit), at_(bytes.data()), end_(at_ + bytes.size()), texts_(texts), ids_(ids) {}

    std::size_t remaining() const override { return static_cast<std::size_t>(end_ - at_); }

#define OXDB_PLAY_FIELD(Type, Name)                                    \
    Quarn::ErrorStatus read##Name(DwgVariable<Type>& value) override { \
        return take<DwgKind::Name>(value);                             \
    }                                                                  \
    Quarn::ErrorStatus write##Name(DwgArgument<Type>) override {       \
        return fail(Quarn::eNotImplementedYet);                        \
    }
    OXDB_FIELD_TYPES(OXDB_PLAY_FIELD)
#undef OXDB_PLAY_FIELD
    // Blocks that follow each other are treated as one, so bytes can be read in other portions than they were written.
    Quarn::ErrorStatus readBytes(void* bytes, std::size_t length) override;
    Quarn::ErrorStatus writeBytes(const void*, std::size_t) override {
        return fail(Quarn::eNotImplementedYet);
    }
    Quarn::ErrorStatus readAddress(void*& value) override;
    Quarn::ErrorStatus writeAddress(const void*) override {
        return fail(Quarn::eNotImplementedYet);
    }

    // Returns all values that haven't been read yet, up to the first damaged one.
    DwgRecord readRest();

private:
    template <DwgKind kind, class T>
    Quarn::ErrorStatus take(T& value) {
        if (watched_) [[unlikely]]
            if (const auto status = checkBetweenBlocks()) return status;
        while (remaining() <= sizeof value || !isReadableAs(static_cast<DwgKind>(*at_), kind))
            [[unlikely]] if (!skipEmptyBlock()) return failToRead(kind);
        std::memcpy(&value, at_ + 1, sizeof value);
        at_ += 1 + sizeof value;
        return Quarn::eOk;
    }
    template <DwgKind kind>
    Quarn::ErrorStatus take(bool& value) {
        std::uint8_t byte = 0;
        const auto status = take<kind>(byte);
        if (!status) value = byte != 0;
        return status;
    }
    template <DwgKind kind>
    Quarn::ErrorStatus take(OxDbObjectId& id) {
        std::uint64_t value = 0;
        const auto status = take<kind>(value);
        if (!status) id = ids_ == DwgRecord::Ids::session ? OxDbObjectId(value) : dwgIdOfHandle(database(), value);
        return status;
    }
    template <DwgKind kind>
    Quarn::ErrorStatus take(CString& text) {
        return takeText(text);
    }
    Quarn::ErrorStatus takeText(CString& text);

    Quarn::ErrorStatus checkBetweenBlocks();
    bool skipEmptyBlock();
    Quarn::ErrorStatus failToRead(DwgKind asked);
    bool walkBlocks(std::byte* to, std::size_t length);

    const std::byte* at_;
    const std::byte* const end_;
    RepeatedTexts* const texts_;
    std::size_t blockLeft_ = 0;  // unread bytes of a block that was read partly
    const DwgRecord::Ids ids_;
};
