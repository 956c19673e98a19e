#pragma once

#include "dbobject/display/GlyphOutlines.h"
#include "geometry/OxGeMatrix3d.h"
#include "geometry/OxGePoint2d.h"
#include "graphics/OxGiDraw.h"

// Small marks that are drawn over a drawing, as large on every screen: grades, bends and chosen points of a line that
// is being edited. They are plain objects, in no drawing. VyreTransientGlyph puts one on the screen.
class VyreGlyph {
public:
    virtual ~VyreGlyph() = default;

    // With the glyph's own look; the draw's traits are afterwards as they were. A hidden one draws nothing.
    virtual void drawWithTraits(OxGiViewportDraw* draw) const;
    virtual void drawShape(OxGiViewportDraw* draw) const = 0;

    // 1 is 8 pixels. Sizes that aren't above 0 are ignored.
    double size() const { return size_; }
    void setSize(double size) {
        if (size > 0) size_ = size;
    }
    double pixelSize() const { return size_ * 8; }

    // States 0, 1 and 2 each have a colour; any other is black. Indexes of true colours are 0.
    std::uint32_t colorState() const { return state_; }
    void setColorState(std::uint32_t state) { state_ = state; }
    OxCmEntityColor entityColor() const;
    std::uint16_t color() const { return entityColor().colorIndex(); }
    // That of state 0.
    OxCmEntityColor baseColor() const { return colors_[0]; }
    void setBaseColor(const OxCmEntityColor& color) { colors_[0] = color; }
    std::uint16_t baseColorIndex() const { return colors_[0].colorIndex(); }
    void setBaseColorIndex(std::uint16_t index) { colors_[0].setColorIndex(index); }

    // Above 0, outlines are as wide as the line weight on the screen.
    std::int32_t lineWeight() const { return lineWeight_; }
    void setLineWeight(std::int32_t weight) { lineWeight_ = weight; }
    void show() { isVisible_ = true; }
    void hide() { isVisible_ = false; }
    bool isVisible() const { return isVisible_; }
    bool isFilled() const { return isFilled_; }
    void setFilled(bool filled) { isFilled_ = filled; }
    // Whether points go through the framework's conversion before they are drawn.
    bool convertsCoordinates() const { return convertsCoordinates_; }
    void setConvertCoordinates(bool convert) { convertsCoordinates_ = convert; }

protected:
    void drawOutline(OxGiViewportDraw* draw, const OxGePoint3d* points, std::size_t count) const;
    void drawOutline(OxGiViewportDraw* draw, const std::vector<OxGePoint3d>& points) const {
        drawOutline(draw, points.data(), points.size());
    }
    template <class T>
    T toDrawing(const T& value) const;

private:
    double size_ = 1;
    OxCmEntityColor colors_[3] = {OxCmEntityColor(OxCmEntityColor::kByIndex, 7),
                                  OxCmEntityColor(OxCmEntityColor::kByIndex, 1),
                                  OxCmEntityColor(OxCmEntityColor::kByIndex, 9)};
    std::int32_t lineWeight_ = 0;
    std::uint32_t state_ = 0;
    bool isVisible_ = true;
    bool isFilled_ = false;
    bool convertsCoordinates_ = true;
};

// A glyph at a point. Its direction is a unit vector; one without length is ignored.
class VyrePointGlyph : public VyreGlyph {
public:
    VyrePointGlyph(const OxGePoint3d& position, const OxGeVector3d& direction)
        : place_{position, OxGeVector3d::kYAxis} {
        setDirection(direction);
    }

    const OxGePoint3d& position() const { return place_.position; }
    const OxGeVector3d& direction() const { return place_.direction; }
    void setPosition(const OxGePoint3d& position) { place_.position = position; }
    void setPosition(const OxGePoint3d& position, const OxGeVector3d& direction) {
        setPosition(position);
        setDirection(direction);
    }
    void setDirection(const OxGeVector3d& direction) {
        if (!direction.isZeroLength()) place_.direction = direction.normal();
    }
    // In drawing units, as the viewport shows them at the glyph.
    double worldSize(OxGiViewportDraw* draw) const;

    // Moves the position. `eNotApplicable` for a mirroring, which changes nothing.
    virtual Quarn::ErrorStatus transformBy(const OxGeMatrix3d& matrix);

protected:
    // Turns and scales the direction too.
    Quarn::ErrorStatus transformWithDirection(const OxGeMatrix3d& matrix);

    GlyphPlace place_;
};

class VyreTriangleGlyph : public VyrePointGlyph {
public:
    using VyrePointGlyph::VyrePointGlyph;
    void drawShape(OxGiViewportDraw* draw) const override { drawOutline(draw, outline(worldSize(draw))); }
    virtual std::vector<OxGePoint3d> outline(double size) const;
};

class VyreSquareGlyph : public VyrePointGlyph {
public:
    using VyrePointGlyph::VyrePointGlyph;
    void drawShape(OxGiViewportDraw* draw) const override { drawOutline(draw, outline(worldSize(draw))); }
    virtual std::vector<OxGePoint3d> outline(double size) const;
};

class VyreDiamondGlyph : public VyrePointGlyph {
public:
    // `ratio`: of the width across to that along the direction.
    VyreDiamondGlyph(const OxGePoint3d& position, const OxGeVector3d& direction, double ratio)
        : VyrePointGlyph(position, direction), ratio_(ratio) {}
    void drawShape(OxGiViewportDraw* draw) const override { drawOutline(draw, outline(worldSize(draw))); }
    virtual void setRatio(double ratio) { ratio_ = ratio; }
    virtual std::vector<OxGePoint3d> outline(double size) const;

private:
    double ratio_;
};

class VyreXGlyph : public VyrePointGlyph {
public:
    using VyrePointGlyph::VyrePointGlyph;
    void drawShape(OxGiViewportDraw* draw) const override;
    virtual std::vector<OxGePoint3d> outline(double size) const { return crossOutline(place_, size); }
};

class VyreCircleGlyph : public VyrePointGlyph {
public:
    using VyrePointGlyph::VyrePointGlyph;
    void drawShape(OxGiViewportDraw* draw) const override { drawCircle(draw, 0.75); }

protected:
    void drawCircle(OxGiViewportDraw* draw, double factor) const;
};

// As long as it is in the model, whatever the zoom.
class VyreLineGlyph : public VyrePointGlyph {
public:
    VyreLineGlyph(const OxGePoint3d& start, const OxGePoint3d& end)
        : VyrePointGlyph(start, end - start), length_(start.distanceTo(end)) {}
    // Without length.
    VyreLineGlyph(const OxGePoint3d& position, const OxGeVector3d& direction) : VyrePointGlyph(position, direction) {}
    void drawShape(OxGiViewportDraw* draw) const override { drawOutline(draw, outline(drawnLength(draw))); }
    Quarn::ErrorStatus transformBy(const OxGeMatrix3d& matrix) override { return transformWithDirection(matrix); }
    virtual std::vector<OxGePoint3d> outline(double size) const { return lineOutline(place_, size); }

    double length() const { return length_; }
    void setLength(double length) { length_ = length; }
    double drawnLength(OxGiViewportDraw*) const { return length_ * size(); }

private:
    double length_ = 0;
};

// Through three points of the model. Only its start moves along when it is transformed.
class VyreArcGlyph : public VyrePointGlyph {
public:
    VyreArcGlyph(const OxGePoint3d& start, const OxGePoint3d& mid, const OxGePoint3d& end)
        : VyrePointGlyph(start, end - start), mid_(mid), end_(end) {}
    void drawShape(OxGiViewportDraw* draw) const override;

private:
    OxGePoint3d mid_, end_;
};

class VyreArrowGlyph : public VyrePointGlyph {
public:
    VyreArrowGlyph(const OxGePoint3d& position, const OxGeVector3d& direction, std::uint32_t kind, std::uint32_t anchor)
        : VyrePointGlyph(position, direction), shape_{.kind = kind, .anchor = anchor} {}
    void drawShape(OxGiViewportDraw* draw) const override { drawOutline(draw, outline(worldSize(draw))); }
    Quarn::ErrorStatus transformBy(const OxGeMatrix3d& matrix) override { return transformWithDirection(matrix); }

    // In drawing units; 0: none.
    virtual void setMaximumLength(double length) { shape_.maximumLength = length; }
    virtual double arrowLength(OxGiViewportDraw* draw) const { return ::arrowLength(place_, worldSize(draw), shape_); }
    virtual void setTailRatio(double ratio) {
        if (ratio > 0) shape_.tailRatio = ratio;
    }
    virtual std::vector<OxGePoint3d> outline(double size) const { return arrowOutline(place_, size, shape_); }

private:
    ArrowShape shape_;
};

// --- marks of feature lines and gradings, made from points and directions in plan ---

class VyreFeatureLineElevGlyph : public VyreCircleGlyph {
public:
    VyreFeatureLineElevGlyph(const OxGePoint2d& position, const OxGeVector2d& direction);
    void drawShape(OxGiViewportDraw* draw) const override { drawCircle(draw, 3.25); }
};

class VyreFeatureLinePiGlyph : public VyreTriangleGlyph {
public:
    VyreFeatureLinePiGlyph(const OxGePoint2d& position, const OxGeVector2d& direction);
    void drawShape(OxGiViewportDraw* draw) const override { drawOutline(draw, outline(3.25 * worldSize(draw))); }
};

class VyreFeatureLineSplitPntGlyph : public VyreTriangleGlyph {
public:
    VyreFeatureLineSplitPntGlyph(const OxGePoint2d& position, const OxGeVector2d& direction);
};

class VyreFeatureLineFlatGradeGlyph : public VyreDiamondGlyph {
public:
    VyreFeatureLineFlatGradeGlyph(const OxGePoint2d& position, const OxGeVector2d& direction);
};

class VyreFeatureLineGradeGlyph : public VyreArrowGlyph {
public:
    VyreFeatureLineGradeGlyph(const OxGePoint2d& position, const OxGeVector2d& direction, std::uint32_t anchor);
};

class VyreGradingGradeGlyph : public VyreArrowGlyph {
public:
    VyreGradingGradeGlyph(const OxGePoint2d& position, const OxGeVector2d& direction);
};
