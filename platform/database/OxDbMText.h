/*
 * Declares two entities that are placed by a single point: a plain point and a text with several
 * lines. Both store their values as filed fields and override the steps for drawing and
 * transforming. The text also offers its location for snapping.
 */
#pragma once

#include "database/OxDbEntity.h"

class OxDbPoint : public OxDbEntity {
public:
    OXRX_DECLARE_MEMBERS(OxDbPoint);

    OxDbPoint() = default;
    // Explicit, so that a bare position isn't silently converted to an entity.
    explicit OxDbPoint(const OxGePoint3d& position) : position_(position) {}

    OXDB_FIELD(OxGePoint3d, position, setPosition);

protected:
    bool subWorldDraw(OxGiWorldDraw* draw) override;
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override;

    OXDB_FILED_FIELDS;
};

// Text with several lines and formatting codes.
class OxDbMText : public OxDbEntity {
public:
    OXRX_DECLARE_MEMBERS(OxDbMText);

    // In reading order, from the top left to the bottom right.
    enum AttachmentPoint : std::int32_t {
        // The rest count up from 1 in rows of three. For kMiddleRight, which is 6, (6 - 1) / 3
        // gives row 1 and the remainder 2 gives the column, both counted from 0.
        kTopLeft = 1,
        kTopCenter,
        kTopRight,
        kMiddleLeft,
        kMiddleCenter,
        kMiddleRight,
        kBottomLeft,
        kBottomCenter,
        kBottomRight
    };

    // The result has two characters, a backslash and a P, and not a newline.
    static const char16_t* paragraphBreak() { return u"\\P"; }

    OXDB_FIELD(OxGePoint3d, location, setLocation);
    OXDB_FIELD(CString, contents, setContents);
    OXDB_FIELD(double, textHeight, setTextHeight, 1.0);
    OXDB_FIELD(double, width, setWidth, 0.0);  // width at which lines are wrapped, or 0 for no wrapping
    OXDB_FIELD(AttachmentPoint, attachment, setAttachment, kTopLeft);
    OXDB_FIELD(double, rotation, setRotation, 0.0);
    OXDB_FIELD(OxDbHardPointerId, textStyle, setTextStyle);

protected:
    bool subWorldDraw(OxGiWorldDraw* draw) override;
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override;
    Quarn::ErrorStatus subGetSnapPoints(OxDb::SnapMode mode, OxArray<OxGePoint3d>& points) const override;

    OXDB_FILED_FIELDS;
};
