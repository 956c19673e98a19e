#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "runtime/ErrorStatus.h"
#include "runtime/OxDbObjectId.h"

class OxDbDwgFiler;

// Names an object of this drawing or of one that is attached to it, and survives that the other is detached.
//
// An object of an attached drawing goes by the block that shows the drawing there, and by its handle. In copies it is
// the same object, or none where that drawing isn't attached.
//
// Three words that may be copied as bytes. Null is all zeros.
class KivCrossReference {
public:
    constexpr KivCrossReference() = default;
    // `holder` is the drawing that keeps the reference. Without it an object of an attached drawing is named as the
    // drawing does that shows it.
    explicit KivCrossReference(OxDbObjectId id, const OxDbDatabase* holder = nullptr);

    // Null while the other drawing isn't attached. One that is loaded later than the reference is found then.
    OxDbObjectId objectId() const { return id_ & behindBlock ? objectBehindBlock() : OxDbObjectId(id_); }
    constexpr OxDbHandle handle() const { return OxDbHandle(handle_); }
    // The handle of the attachment's block record in the holding drawing; 0 for an object of that drawing itself.
    constexpr std::uint64_t furtherWord() const { return attachment_; }
    constexpr bool isNull() const { return id_ == 0 && handle_ == 0; }

    // Both leave the further word to the caller.
    bool equals(const KivCrossReference& other) const {
        return handle_ == other.handle_ && objectId() == other.objectId();
    }
    bool less(const KivCrossReference& other) const {
        return handle_ != other.handle_ ? handle_ < other.handle_ : objectId() < other.objectId();
    }
    // Appends the handles that lead to the object; they are the same in every session.
    void handles(std::vector<OxDbHandle>& list) const;

    // `kind`: 0 soft pointer, 1 hard pointer, 2 soft owner, 3 hard owner.
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int kind) const;
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int kind);

private:
    // With this bit the first word names the attachment's block record.
    static constexpr std::uint64_t behindBlock = std::uint64_t{1} << 63;
    OxDbObjectId block() const { return id_ & behindBlock ? OxDbObjectId(id_ & ~behindBlock) : OxDbObjectId(); }
    void goBehind(OxDbObjectId block) {
        id_ = block.value() | behindBlock;
        attachment_ = block.handle().value();
    }
    OxDbObjectId objectBehindBlock() const;

    std::uint64_t id_ = 0;
    std::uint64_t handle_ = 0;
    std::uint64_t attachment_ = 0;
};

// Names an object that may stand in blocks within blocks: the way leads through their references, the outermost first.
class KivObjectReference {
public:
    KivObjectReference() = default;
    explicit KivObjectReference(OxDbObjectId id, std::vector<OxDbObjectId> containers = {})
        : id_(id), containers_(std::move(containers)) {}

    OxDbObjectId objectId() const { return id_; }
    const std::vector<OxDbObjectId>& containers() const { return containers_; }
    // The containers, then the object. `eNullObjectId` for a null reference.
    Quarn::ErrorStatus ids(std::vector<OxDbObjectId>& list) const {
        if (id_.isNull()) return Quarn::eNullObjectId;
        list = containers_;
        list.push_back(id_);
        return Quarn::eOk;
    }
    bool operator==(const KivObjectReference&) const = default;

private:
    OxDbObjectId id_;
    std::vector<OxDbObjectId> containers_;
};
