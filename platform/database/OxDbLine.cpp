/*
 * Implements a line as a curve that consists of a single straight piece.
 */
#include "database/OxDbLine.h"

#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbLine)

static const HostClasses classes{{u"OxDbLine", u"OxDbCurve", oxrxCreate<OxDbLine>}};

OXDB_DEFINE_FILING(OxDbLine, OxDbCurve, record(startPoint_), record(endPoint_), record(normal_))

Quarn::ErrorStatus OxDbLine::eachPiece(const CurvePieceVisitor& visit, bool extended) const {
    assertReadEnabled();
    // The index is ignored, because there is only one piece.
    visitChain(
        1, extended, [&](std::size_t) -> CurvePiece { return OxGeLineSeg3d(startPoint_, endPoint_); }, visit);
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbLine::subTransformBy(const OxGeMatrix3d& matrix) {
    startPoint_.transformBy(matrix);
    endPoint_.transformBy(matrix);
    // Scaling by 2 turns (0, 0, 1) into (0, 0, 2), so the length is brought back to 1.
    normal_ = (matrix * normal_).normal();
    return Quarn::eOk;
}
