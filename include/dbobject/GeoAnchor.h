#pragma once

#include "framework/KivAnchor.h"

// What drives the place of an entity, and where that anchor is: with none, the entity is free.
//
// An anchor belongs to its entity, in the drawing too. One that is given to an entity in no drawing is held in memory,
// and comes along when the entity is closed in one. A copy first remembers whose anchor it needs one like.
class GeoAnchor {
public:
    enum class State : std::uint32_t {
        Free = 0,
        InDrawing = 1,
        Held = 2,
        ToBeCopied = 3,  // like the one with this id, which belongs to another entity
        // Held by a part of an exploded block until its references are translated: places nothing. A part that is
        // closed in a drawing before that is free.
        SwitchedOff = 4,
        Translated = 5,  // they are; the next closing brings it into the drawing
    };

    State state() const { return state_; }
    // Of the anchor in the drawing; in a copy that of the other entity's.
    OxDbObjectId id() const { return id_; }

    // Null when it is switched off or can't be opened. Each successful call needs a `close`.
    KivAnchor* open();
    // Lets nothing out, as scopes end with it.
    void close() noexcept;

    // Takes it over.
    void hold(std::unique_ptr<KivAnchor> anchor, State state = State::Held);
    // Brings a held one into the entity's drawing. One that can't get there is let go.
    void commit(OxDbObject& entity);
    // The entity is free; an anchor in the drawing stays there.
    void letGo();
    // What remains to be done with an anchor that was just taken over. When that throws, the entity is free, and the
    // anchor is in no drawing and its maker's.
    template <class Finish>
    void finishTaking(Finish&& finish) {
        try {
            finish();
        } catch (...) {
            giveBack();
            throw;
        }
    }
    // Never shares an anchor.
    void copyFrom(const GeoAnchor& other);

    void fileId(OxDbDwgFiler* filer, bool withoutAnchor) const;
    void readId(OxDbDwgFiler* filer);
    // References of a switched-off anchor, for the translation of ids.
    void writeReferences(OxDbDwgFiler* filer) const;
    void readReferences(OxDbDwgFiler* filer);

private:
    KivObjectAnchor* switchedOff() const;
    void copyOther();
    void giveBack();

    State state_ = State::Free;
    OxDbHardOwnershipId id_;
    std::unique_ptr<KivAnchor> held_;
    KivAnchor* opened_ = nullptr;  // in the drawing
};

// An anchor that is open for the scope's time; null where there is none.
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
