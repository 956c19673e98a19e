#pragma once

#include "filers/DwgFilerState.h"
#include "filers/DwgRecord.h"

// Writes fields to the end of a record.
//
// If memory runs out, a recorder for undo throws `std::bad_alloc` and clears the record, because the caller must not
// make a change that can't be undone. Other recorders return a failure.
class DwgRecorder final : public DwgFilerState {
public:
    explicit DwgRecorder(DwgRecord& record, Type type = kCopyFiler, OxDbDatabase* database = nullptr,
                         OxDbAuditInfo* audit = nullptr)
        : DwgFilerState(type, database, audit), record_(record) {}

#define OXDB_RECORD_FIELD(Type, Name)                                  \
    Quarn::ErrorStatus write##Name(DwgArgument<Type> value) override { \
        return put(DwgKind::Name, value);                              \
    }                                                                  \
    Quarn::ErrorStatus read##Name(DwgVariable<Type>&) override {       \
        return fail(Quarn::eNotImplementedYet);                        \
    }
    OXDB_FIELD_TYPES(OXDB_RECORD_FIELD)
#undef OXDB_RECORD_FIELD
    Quarn::ErrorStatus writeBytes(const void* bytes, std::size_t length) override;
    Quarn::ErrorStatus readBytes(void*, std::size_t) override {
        return fail(Quarn::eNotImplementedYet);
    }
    Quarn::ErrorStatus writeAddress(const void* value) override;
    Quarn::ErrorStatus readAddress(void*&) override {
        return fail(Quarn::eNotImplementedYet);
    }

    // Returns whether the bytes of the other record can be copied unchanged. Its ids belong to `database`.
    bool canCopyBytesOf(const DwgRecord& other, const OxDbDatabase* database) const;
    Quarn::ErrorStatus writeRecord(std::span<const std::byte> bytes);

private:
    template <class T>
    Quarn::ErrorStatus put(DwgKind kind, const T& value) {
        if (watched_) [[unlikely]]
            if (const auto status = check()) return status;
        std::byte* to = record_.extend(1 + sizeof value);
        if (!to) [[unlikely]]
            return failForMemory();
        *to = static_cast<std::byte>(kind);
        std::memcpy(to + 1, &value, sizeof value);
        return Quarn::eOk;
    }
    Quarn::ErrorStatus put(DwgKind kind, const OxDbObjectId& id) {
        return put(kind, record_.ids() == DwgRecord::Ids::session ? id.value() : dwgHandleOf(database(), id));
    }
    Quarn::ErrorStatus put(DwgKind kind, const CString& text) {
        const auto length = static_cast<std::size_t>(text.GetLength());
        return putCounted(kind, text.GetString(), length, length * sizeof(char16_t));
    }
    Quarn::ErrorStatus putCounted(DwgKind kind, const void* content, std::size_t count, std::size_t size);

    Quarn::ErrorStatus failForMemory();

    DwgRecord& record_;
};
