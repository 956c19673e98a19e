#pragma once

#include "editor/OxDbDimData.h"
#include "editor/OxDbGripData.h"
#include "editor/OxDbGripModes.h"
#include "editor/OxEdGripGlyph.h"
#include "graphics/OxGiRecorder.h"
#include "runtime/OxRxEvent.h"

class KivGrip;

// Does what the host does while a user works with the grips of an entity. Grip classes can rely on this order of calls.
// To test a grip, call the functions in place of the user:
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
    // Grips are drawn into `sink`, as they appear in its view.
    explicit OxEdGripSession(OxGiRecorder& sink);
    ~OxEdGripSession() override;
    OxEdGripSession(const OxEdGripSession&) = delete;
    OxEdGripSession& operator=(const OxEdGripSession&) = delete;

    // Reads the grips of the entity: its grip records or, if it has none, its plain grip points. Returns an error if
    // the entity has neither.
    Quarn::ErrorStatus open(OxDbObjectId entity);
    int count() const { return grips_.length(); }
    const OxGePoint3d& pointOf(int index) const { return grips_[index]->gripPoint; }

    // Moves the cursor over a grip and returns its tooltip. Does nothing during a drag.
    CString hover(int index);
    // Starts to drag a grip.
    void pick(int index);
    // Moves the cursor. Returns false if the point isn't accepted; the grip then isn't moved.
    bool moveTo(const OxGePoint3d& point);
    // Types a value into the dimension that has the focus. If none has, the first one that can be edited is used.
    // Returns `eInvalidInput` if the value isn't possible; the grip then isn't moved.
    Quarn::ErrorStatus type(double value);
    // Moves the focus to the next dimension that can be edited. After the last one, the first one follows.
    void nextDimension();
    // Returns the dimensions that are shown now.
    const OxArray<OxDbDimData*>& dimensions() const { return shown_; }
    // Right-clicks the grip that is being dragged: shows its menu and passes on the item that is picked. Returns the
    // name of the menu.
    CString rightClick();
    // Return the modes in a grip's menu, and pick one of them. A grip without several modes has no such menu.
    OxArray<OxDbGripMode> modes(int index);
    bool setMode(int index, std::uint32_t mode);
    // Ends the drag and moves the entity. The entity isn't changed before this call.
    Quarn::ErrorStatus drop();
    // Ends the session without changing the entity. Closing the drawing does the same. Once the session has ended, this
    // does nothing.
    void cancel() { end(OxDb::kGripCancelled); }

private:
    void drawingClosing(OxDbDatabase* drawing) override;
    KivGrip* hotFrameworkGrip() const;
    void showDimensions(OxDbGripData::Dimension callback, OxDbGripData& grip);
    void dropDimensions();
    // Returns the index of the dimension that the user types into, or -1 if there is none.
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
    OxArray<OxDbGripData*> grips_;  // created by the entity, or here for its plain points
    OxEdGripGlyphs shapes_;         // shapes of the first plain grips
    bool isPlain_ = false;
    int hot_ = -1;
    bool isHostsOwn_ = false;  // the host moves the entity itself
    OxGePoint3d entered_;      // current position, unless the grip is a `KivGrip`, which has its own
    OxArray<OxDbDimData*> shown_;
    int chosen_ = -1;  // index of the dimension that the user has moved the focus to, or -1
    OxDbDimRecords dimensionRecords_;
};
