#pragma once

#include "dbobject/display/GlyphOutlines.h"
#include "geometry/OxGeMatrix3d.h"
#include "geometry/OxGePoint2d.h"
#include "graphics/OxGiDraw.h"

// Small marks that are drawn over a drawing, at the same size on screen whatever the zoom. They show grades, bends and
// selected points of a line while it is being edited.
//
// Glyphs are plain objects that are in no drawing. VyreTransientGlyph shows one on the screen.
class VyreGlyph {
public:
    virtual ~VyreGlyph() = default;

    // Draws the glyph in its own colour, fill and line weight, then restores the traits of `draw`. Draws nothing if the
    // glyph is hidden.
    virtual void drawWithTraits(OxGiViewportDraw* draw) const;
    virtual void drawShape(OxGiViewportDraw* draw) const = 0;

    // The glyph's size on the screen, in units of 8 pixels. `setSize` ignores a size that isn't above 0.
    double size() const { return size_; }
    void setSize(double size) {
        if (size > 0) size_ = size;
    }
    double pixelSize() const { return size_ * 8; }

    // The glyph's colour depends on its state: the states 0, 1 and 2 each have a colour, and in any other state the
    // glyph is black. `color` returns the index of the present colour, or 0 if this is a true colour.
    std::uint32_t colorState() const { return state_; }
    void setColorState(std::uint32_t state) { state_ = state; }
    OxCmEntityColor entityColor() const;
    std::uint16_t color() const { return entityColor().colorIndex(); }
    // The colour that the glyph has in its normal state, which is the state 0.
    OxCmEntityColor baseColor() const { return colors_[0]; }
    void setBaseColor(const OxCmEntityColor& color) { colors_[0] = color; }
    std::uint16_t baseColorIndex() const { return colors_[0].colorIndex(); }
    void setBaseColorIndex(std::uint16_t index) { colors_[0].setColorIndex(index); }

    // If the line weight is above 0, outlines are drawn as wide as that line weight is on the screen. Otherwise they
    // have no width.
    std::int32_t lineWeight() const { return lineWeight_; }
    void setLineWeight(std::int32_t weight) { lineWeight_ = weight; }
    void show() { isVisible_ = true; }
    void hide() { isVisible_ = false; }
    bool isVisible() const { return isVisible_; }
    bool isFilled() const { return isFilled_; }
    void setFilled(bool filled) { isFilled_ = filled; }
    // Whether points are converted from the framework's coordinates to those of the host before they are drawn
    // (framework/KivConversions.h).
    bool convertsCoordinates() const { return convertsCoordinates_; }
    void setConvertCoordinates(bool convert) { convertsCoordinates_ = convert; }

protected:
    void drawOutline(OxGiViewportDraw* draw, const OxGePoint3d* points, std::size_t count) const;
    void drawOutline(OxGiViewportDraw* draw, const std::vector<OxGePoint3d>& points) const {
        drawOutline(draw, points.data(), points.size());
    }
    // Convert coordinates if `convertsCoordinates` returns true.
    OxGePoint3d toDrawing(const OxGePoint3d& point) const;
    OxGeVector3d toDrawing(const OxGeVector3d& vector) const;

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

// A glyph at a point. Its direction is a unit vector. Setting a direction without length changes nothing.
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
    // Returns the glyph's size in drawing units, which depends on the viewport's zoom at the glyph's position.
    double worldSize(OxGiViewportDraw* draw) const;

    // Transforms the position but not the direction. Fails with `eNotApplicable`, and changes nothing, if the matrix
    // mirrors.
    virtual Quarn::ErrorStatus transformBy(const OxGeMatrix3d& matrix);

protected:
    // Transforms the position and the direction.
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
    // `ratio` is the width across the direction divided by the length along it.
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

// A line with a length in drawing units, so it is larger on the screen when the user zooms in.
class VyreLineGlyph : public VyrePointGlyph {
public:
    VyreLineGlyph(const OxGePoint3d& start, const OxGePoint3d& end)
        : VyrePointGlyph(start, end - start), length_(start.distanceTo(end)) {}
    // Creates a line of length 0.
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

// An arc through three points in drawing coordinates. Transforming it moves only its start point.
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

    // `length` is in drawing units. 0 stands for no limit.
    virtual void setMaximumLength(double length) { shape_.maximumLength = length; }
    virtual double arrowLength(OxGiViewportDraw* draw) const { return ::arrowLength(place_, worldSize(draw), shape_); }
    virtual void setTailRatio(double ratio) {
        if (ratio > 0) shape_.tailRatio = ratio;
    }
    virtual std::vector<OxGePoint3d> outline(double size) const { return arrowOutline(place_, size, shape_); }

private:
    ArrowShape shape_;
};

// --- marks on feature lines and gradings, created from two-dimensional points and directions ---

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
