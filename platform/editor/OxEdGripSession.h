#pragma once

#include "editor/OxDbDimData.h"
#include "editor/OxDbGripData.h"
#include "editor/OxDbGripModes.h"
#include "editor/OxEdGripGlyph.h"
#include "graphics/OxGiRecorder.h"
#include "runtime/OxRxEvent.h"

class KivGrip;

// What the host does while the user works with the grips of one entity. This is the order of calls that every grip
// class is written for, and the way to test one:
//
//     OxEdGripSession session(sink);
//     session.open(entity);
//     session.pick(0);
//     session.moveTo({7, 3, 0});
//     session.type(4);  // into the dimension that has the focus
//     session.nextDimension();
//     session.type(2);
//     session.drop();
class OxEdGripSession : OxRxEventReactor {
public:
    // Glyphs are drawn into the sink, for its view.
    explicit OxEdGripSession(OxGiRecorder& sink);
    ~OxEdGripSession() override;
    OxEdGripSession(const OxEdGripSession&) = delete;
    OxEdGripSession& operator=(const OxEdGripSession&) = delete;

    // Asks the entity for its grip records, else for plain points. Another answer than 0: it has none.
    Quarn::ErrorStatus open(OxDbObjectId entity);
    int count() const { return grips_.length(); }
    const OxGePoint3d& pointOf(int index) const { return grips_[index]->gripPoint; }

    // The cursor stands over the grip, until it does something else: answers its tooltip. Nothing during a drag.
    CString hover(int index);
    // Dragging begins.
    void pick(int index);
    // False: the point doesn't count, and the grip stays where it was.
    bool moveTo(const OxGePoint3d& point);
    // The user types into the dimension that has the focus, or into the first that can be typed into. `eInvalidInput`:
    // the value isn't possible, and the grip stays where it was.
    Quarn::ErrorStatus type(double value);
    // The focus goes to the next one that can be typed into, and from the last to the first.
    void nextDimension();
    // The dimensions that are shown now.
    const OxArray<OxDbDimData*>& dimensions() const { return shown_; }
    // The right button on the hot grip: shows its menu and hands on what is picked. Answers the menu's name.
    CString rightClick();
    // What the menu of the grip's modes offers, and a pick in it. Without several modes there is none.
    OxArray<OxDbGripMode> modes(int index);
    bool setMode(int index, std::uint32_t mode);
    // The entity changes once, here.
    Quarn::ErrorStatus drop();
    // Ends the session without a change, as the end of the drawing does. Nothing happens after it has ended.
    void cancel() { end(OxDb::kGripCancelled); }

private:
    void drawingClosing(OxDbDatabase* drawing) override;
    KivGrip* hotFrameworkGrip() const;
    void showDimensions(OxDbGripData::Dimension callback, OxDbGripData& grip);
    void dropDimensions();
    // The index of the dimension that the user types into; -1: there is none.
    int focus() const;
    OxGePoint3d hotPoint() const;
    void drawDrag();
    void draw(int index, OxDb::GripDrawType type);
    Quarn::ErrorStatus apply(const OxGeVector3d& offset);
    void endDrag(OxDb::GripOpState state);
    void end(OxDb::GripOpState state);
    void release() noexcept;

    OxGiRecorder& sink_;
    OxDbObjectId entity_;
    OxArray<OxDbGripData*> grips_;  // the entity's, or made for its plain points
    OxEdGripGlyphs shapes_;         // of the first plain points
    bool isPlain_ = false;
    int hot_ = -1;
    bool isHostsOwn_ = false;  // the grip has left the drag to the host
    OxGePoint3d entered_;      // of a grip that doesn't know itself where it is dragged
    OxArray<OxDbDimData*> shown_;
    int chosen_ = -1;  // by the user, among the dimensions that are shown
    OxDbDimRecords dimensionRecords_;
};
