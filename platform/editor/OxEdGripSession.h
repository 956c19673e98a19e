#pragma once

#include "editor/OxDbGripData.h"
#include "graphics/OxGiRecorder.h"

class KivGrip;

// What the host does while the user works with the grips of one entity. This is the order of calls that every grip
// class is written for, and the way to test one:
//
//     OxEdGripSession session(sink);
//     session.open(entity);
//     session.pick(0);
//     session.moveTo({7, 3, 0});
//     session.drop();
class OxEdGripSession {
public:
    // Glyphs are drawn into the sink, for its view.
    explicit OxEdGripSession(OxGiRecorder& sink) : sink_(sink) {}
    ~OxEdGripSession() { cancel(); }
    OxEdGripSession(const OxEdGripSession&) = delete;
    OxEdGripSession& operator=(const OxEdGripSession&) = delete;

    // Asks the entity for its grip records, else for plain points. Another answer than 0: it has none.
    Quarn::ErrorStatus open(OxDbObjectId entity);
    int count() const { return static_cast<int>(grips_.size()); }
    const OxGePoint3d& pointOf(int index) const { return grips_[index]->gripPoint; }

    // The cursor stands over the grip: answers its tooltip.
    CString hover(int index);
    // Dragging begins.
    void pick(int index);
    // False: the point doesn't count, and the grip stays where it was.
    bool moveTo(const OxGePoint3d& point);
    // The entity changes once, here.
    Quarn::ErrorStatus drop();
    // Ends the session without a change. Nothing happens after it has ended.
    void cancel() { end(OxDb::kGripCancelled); }

private:
    KivGrip* hotFrameworkGrip() const;
    void draw(OxDbGripData& grip, OxDb::GripDrawType type);
    Quarn::ErrorStatus apply(const OxGeVector3d& offset);
    void end(OxDb::GripOpState state);

    OxGiRecorder& sink_;
    OxDbObjectId entity_;
    OxArray<OxDbGripData*> records_;    // the entity's
    std::vector<OxDbGripData*> grips_;  // the same, or those of plain points
    bool isPlain_ = false;
    int hot_ = -1;
    bool isHostsOwn_ = false;  // the grip has left the drag to the host
    OxGePoint3d current_;
};
