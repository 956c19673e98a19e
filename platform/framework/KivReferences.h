#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "runtime/ErrorStatus.h"
#include "runtime/OxDbObjectId.h"

class OxDbDwgFiler;

// A reference to an object of the same drawing or of an attached drawing. It still works after that drawing was
// detached and attached again. After that drawing was bound, the reference leads to the copy of the object.
//
// An object of an attached drawing is identified by its handle and by the block that shows the attached drawing. If the
// reference is copied to another drawing, the copy refers to the same object, or to none if the attached drawing isn't
// attached there.
//
// The class consists of three plain 64-bit words, so callers may copy it as bytes. The null reference is all zeros.
class KivCrossReference {
public:
    constexpr KivCrossReference() = default;
    // `holder` is the drawing that stores the reference. If it is null, it is taken to be the drawing to which the
    // object's drawing is attached.
    explicit KivCrossReference(OxDbObjectId id, const OxDbDatabase* holder = nullptr);

    // Returns the null id while the other drawing isn't attached. Each call looks again, so the drawing may be loaded
    // after the reference.
    OxDbObjectId objectId() const { return id_ & isInAttachedDrawing ? objectInAttachedDrawing() : OxDbObjectId(id_); }
    constexpr OxDbHandle handle() const { return OxDbHandle(handle_); }
    // Returns the handle of the block that shows the attached drawing, or 0 for an object of the same drawing.
    constexpr std::uint64_t furtherWord() const { return attachment_; }
    constexpr bool isNull() const { return id_ == 0 && handle_ == 0; }

    // Both ignore `furtherWord`. The caller must compare it if it matters.
    bool equals(const KivCrossReference& other) const {
        return handle_ == other.handle_ && objectId() == other.objectId();
    }
    bool less(const KivCrossReference& other) const {
        return handle_ != other.handle_ ? handle_ < other.handle_ : objectId() < other.objectId();
    }
    // Appends the handles that identify the object. Unlike ids, they are the same in every session.
    void handles(std::vector<OxDbHandle>& list) const;

    // `kind` is the type of pointer to file: 0 soft pointer, 1 hard pointer, 2 soft ownership, 3 hard ownership.
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int kind) const;
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int kind);

private:
    // If this bit of `id_` is set, the other bits are the id of the block that shows the attached drawing.
    static constexpr std::uint64_t isInAttachedDrawing = std::uint64_t{1} << 63;
    OxDbObjectId block() const {
        return id_ & isInAttachedDrawing ? OxDbObjectId(id_ & ~isInAttachedDrawing) : OxDbObjectId();
    }
    void setAttachmentBlock(OxDbObjectId block) {
        id_ = block.value() | isInAttachedDrawing;
        attachment_ = block.handle().value();
    }
    OxDbObjectId objectInAttachedDrawing() const;

    std::uint64_t id_ = 0;
    std::uint64_t handle_ = 0;
    std::uint64_t attachment_ = 0;
};

// A reference to an object that may be inside nested blocks. The containers are the block references around the object,
// the outermost first.
class KivObjectReference {
public:
    KivObjectReference() = default;
    explicit KivObjectReference(OxDbObjectId id, std::vector<OxDbObjectId> containers = {})
        : id_(id), containers_(std::move(containers)) {}

    OxDbObjectId objectId() const { return id_; }
    const std::vector<OxDbObjectId>& containers() const { return containers_; }
    // Returns the containers, followed by the object. Fails with `eNullObjectId` if the reference is null.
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
