#pragma once

#include "framework/KivStreams.h"

class KivGrip;

// Holds the grip where it may go. It belongs to its grip; each step of a drag asks it.
class KivGripConstraint : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivGripConstraint);

    explicit KivGripConstraint(KivGrip* grip);

    KivGrip* grip() const { return grip_; }
    // Where the cursor is. Before the first step it's the grip point.
    const OxGePoint3d& inputPoint() const { return inputPoint_; }
    void setInputPoint(const OxGePoint3d& point) { inputPoint_ = point; }

    // The allowed point for the input point. Another answer than 0 leaves the point alone: `eInvalidInput` without
    // geometry.
    virtual Quarn::ErrorStatus constrainPoint(OxGePoint3d& point) = 0;
    // The axes of the glyph at the grip's current point. `eInvalidInput`: it keeps those it has; 154: they can't be
    // measured.
    virtual Quarn::ErrorStatus glyphOrientation(OxGeVector3d& /*xAxis*/, OxGeVector3d& /*yAxis*/) {
        return Quarn::eInvalidInput;
    }
    virtual void orientationChanged(const OxGeVector3d& /*xAxis*/, const OxGeVector3d& /*yAxis*/) {}
    virtual void draw(KivStreamQuarn& /*context*/) {}
    virtual void resetCursor() {}

    // Whether constraints show a cursor of their own.
    static bool isConstraintCursorOn;

protected:
    // Around what `draw` draws. At a limit the lines are red.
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
