#pragma once

#include "framework/KivStreams.h"

class KivGrip;

// Limits where a grip can be dragged. The constraint belongs to its grip, which calls it at each step of a drag.
class KivGripConstraint : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivGripConstraint);

    explicit KivGripConstraint(KivGrip* grip);

    KivGrip* grip() const { return grip_; }
    // The position of the cursor. Before the first step of a drag, this is the grip point.
    const OxGePoint3d& inputPoint() const { return inputPoint_; }
    void setInputPoint(const OxGePoint3d& point) { inputPoint_ = point; }

    // Sets `point` to the allowed point for the input point. If this fails, `point` is unchanged. Fails with
    // `eInvalidInput` if there is no geometry that the grip could follow.
    virtual Quarn::ErrorStatus constrainPoint(OxGePoint3d& point) = 0;
    // Sets the axes of the glyph at the grip's current point. Returns `eInvalidInput` if the glyph should keep its
    // axes, and 154 if the axes can't be determined.
    virtual Quarn::ErrorStatus glyphOrientation(OxGeVector3d& /*xAxis*/, OxGeVector3d& /*yAxis*/) {
        return Quarn::eInvalidInput;
    }
    virtual void orientationChanged(const OxGeVector3d& /*xAxis*/, const OxGeVector3d& /*yAxis*/) {}
    virtual void draw(KivStreamQuarn& /*context*/) {}
    virtual void resetCursor() {}

    // Whether constraints show a cursor of their own.
    static bool isConstraintCursorOn;

protected:
    // Draws the lines of a constraint, in red if the grip is at a limit. Use it within `draw`. Its destructor restores
    // the former colour.
    class Drawing {
    public:
        Drawing(KivStreamQuarn& context, bool isAtLimit);
        ~Drawing() { context_.properties().setTrueColor(color_); }
        Drawing(const Drawing&) = delete;
        Drawing& operator=(const Drawing&) = delete;

        void line(const OxGePoint3d& start, const OxGePoint3d& end) { context_.drawLine(start, end); }
        void curve(const OxGeCurve3d& curve) { context_.drawCurve(curve); }

    private:
        KivStreamQuarn& context_;
        const OxCmEntityColor color_;
    };

private:
    KivGrip* const grip_;
    OxGePoint3d inputPoint_;
};
