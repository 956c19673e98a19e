/*
 * Registers and files points and multiline texts, and adapts their stored values when they are
 * transformed.
 */
#include "database/OxDbMText.h"

#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbPoint)
OXRX_DEFINE_MEMBERS(OxDbMText)

static const HostClasses classes{
    {u"OxDbPoint", u"OxDbEntity", oxrxCreate<OxDbPoint>},
    {u"OxDbMText", u"OxDbEntity", oxrxCreate<OxDbMText>},
};

OXDB_DEFINE_FILING(OxDbPoint, OxDbEntity, record(position_))
OXDB_DEFINE_FILING(OxDbMText, OxDbEntity, record(location_), record(contents_), record(textHeight_), record(width_),
                   record(attachment_), record(rotation_), record(textStyle_))

Quarn::ErrorStatus OxDbPoint::subTransformBy(const OxGeMatrix3d& matrix) {
    position_.transformBy(matrix);
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbMText::subTransformBy(const OxGeMatrix3d& matrix) {
    // The image of the text's unit direction gives both the new rotation and the scale. For
    // rotation 0 and a scaling by 2 it is (2, 0, 0), so the rotation stays 0 and the height
    // doubles.
    const OxGeVector3d along = matrix * OxGeVector3d(std::cos(rotation_), std::sin(rotation_), 0);
    // Checked before any field changes, so a refused matrix leaves the text as it was.
    if (along.isZeroLength()) return Quarn::eInvalidInput;
    location_.transformBy(matrix);
    rotation_ = OxGeVector3d::kXAxis.angleTo(along, OxGeVector3d::kZAxis);
    textHeight_ *= along.length();
    width_ *= along.length();
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbMText::subGetSnapPoints(OxDb::SnapMode mode, OxArray<OxGePoint3d>& points) const {
    // Other modes add no points, but still succeed.
    if (mode == OxDb::kSnapInsertion) points.append(location_);
    return Quarn::eOk;
}
