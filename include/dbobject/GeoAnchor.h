#pragma once

#include "framework/KivAnchor.h"

// Stores the anchor of an entity. An anchor ties an entity to other objects: it can change or refuse each request to
// move the entity (KivAnchor.h). An entity without an anchor can be moved freely.
//
// While an entity is in a drawing, its anchor is a separate object there, which the entity owns. Before that, the
// anchor is only held in memory. It is added to the drawing when the entity is closed there for the first time.
//
// Two entities never share an anchor. A copied entity first stores only the id of the original entity's anchor. It
// copies this anchor when the anchor is used for the first time.
class GeoAnchor {
public:
    enum class State : std::uint32_t {
        Free = 0,
        InDrawing = 1,
        Held = 2,
        ToBeCopied = 3,  // the entity is a copy, and `id` still returns the original entity's anchor
        // The entity was created by exploding a block, and its anchor still refers to objects inside that block. Such
        // an anchor has no effect. The host later replaces these references. If the entity is closed in a drawing
        // before that, it loses the anchor.
        SwitchedOff = 4,
        // The entity was created by exploding a block, and the host has already replaced the references to objects
        // inside that block. The anchor has an effect again as soon as it is added to the drawing, which happens when
        // the entity is closed.
        Translated = 5,
    };

    State state() const { return state_; }
    // Returns the anchor's id, or the null id if the anchor isn't in a drawing. If the entity is a copy that has no
    // anchor of its own yet, returns the id of the original entity's anchor.
    OxDbObjectId id() const { return id_; }

    // Opens the anchor. The caller must call `close` afterwards. If the entity has no anchor, returns the default
    // anchor, which allows every movement. Returns null if the anchor can't be opened, or if it has no effect at
    // present (`SwitchedOff` and `Translated`).
    KivAnchor* open();
    // Closes the anchor after `open`. Never throws, so destructors can call it.
    void close() noexcept;

    bool holds(const KivAnchor* anchor) const { return held_.get() == anchor; }
    // Replaces the entity's anchor by `anchor`, which is in no drawing yet, and takes ownership of it.
    void hold(std::unique_ptr<KivAnchor> anchor, State state = State::Held);
    // If the anchor is only held in memory, adds it to the drawing of `entity`. If this fails, the anchor is deleted.
    void commit(OxDbObject& entity);
    // Leaves the entity without an anchor. If the former anchor is in the drawing, it isn't erased there.
    void letGo();
    // Calls `finish`, which does the remaining work after `hold` has given the entity an anchor. If `finish` throws,
    // the anchor is removed from the entity and from the drawing. It isn't deleted, because the caller of `hold` owns
    // it again.
    template <class Finish>
    void finishOrReturn(Finish&& finish) {
        try {
            finish();
        } catch (...) {
            returnToCaller();
            throw;
        }
    }
    // Replaces the entity's anchor by a copy of another entity's anchor.
    void copyFrom(const GeoAnchor& other);

    void fileId(OxDbDwgFiler* filer, bool withoutAnchor) const;
    void readId(OxDbDwgFiler* filer);
    // Write and read the ids of the objects that the anchor refers to, if the entity was created by exploding a block.
    // The host uses these functions to replace the ids of copied objects by those of the copies.
    void writeReferences(OxDbDwgFiler* filer) const;
    void readReferences(OxDbDwgFiler* filer);

private:
    KivObjectAnchor* switchedOff() const;
    void copyFromOtherEntity();
    void returnToCaller();

    State state_ = State::Free;
    OxDbHardOwnershipId id_;
    std::unique_ptr<KivAnchor> held_;
    KivAnchor* opened_ = nullptr;  // the anchor that `open` has opened in the drawing
};

// Opens the anchor of an entity, which ties the entity to other objects, and closes it in the destructor. Converts to
// false if the anchor can't be opened.
template <class Geo>
class OpenAnchor {
public:
    explicit OpenAnchor(Geo& geo) : geo_(geo), anchor_(geo.openAnchor()) {}
    ~OpenAnchor() { close(); }
    OpenAnchor(const OpenAnchor&) = delete;
    OpenAnchor& operator=(const OpenAnchor&) = delete;
    void close() {
        if (std::exchange(anchor_, nullptr)) geo_.closeAnchor();
    }

    explicit operator bool() const { return anchor_; }
    KivAnchor* get() const { return anchor_; }
    KivAnchor* operator->() const { return anchor_; }
    KivAnchor& operator*() const { return *anchor_; }

private:
    Geo& geo_;
    KivAnchor* anchor_;
};
