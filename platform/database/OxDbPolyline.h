#pragma once

#include <vector>

#include "database/OxDbCurve.h"
#include "geometry/OxGePoint2d.h"

// A chain of lines and arcs in one plane.
//
// Vertices are points in the coordinate system of the plane, at the height `elevation`. A vertex also describes the
// segment that begins at it. Its bulge is the tangent of a quarter of the arc's sweep angle: positive if the arc runs
// counter-clockwise around the normal, and 0 for a line. No segment begins at the last vertex of an open polyline.
class OxDbPolyline : public OxDbCurve {
public:
    OXRX_DECLARE_MEMBERS(OxDbPolyline);

    enum SegType { kLine = 0, kArc = 1, kCoincident = 2, kPoint = 3, kEmpty = 4 };

    unsigned int numVerts() const;
    // Return a vertex in world coordinates (3-D) or in the coordinates of the plane (2-D). All functions with an index
    // fail with `eInvalidInput` if there is no such vertex.
    Quarn::ErrorStatus getPointAt(unsigned int index, OxGePoint3d& point) const;
    Quarn::ErrorStatus getPointAt(unsigned int index, OxGePoint2d& point) const;
    Quarn::ErrorStatus getBulgeAt(unsigned int index, double& bulge) const;
    Quarn::ErrorStatus getWidthsAt(unsigned int index, double& start, double& end) const;
    bool isClosed() const;

    SegType segType(unsigned int index) const;
    // The arc has the same direction as the segment.
    Quarn::ErrorStatus getArcSegAt(unsigned int index, OxGeCircArc3d& arc) const;

    OXDB_FIELD(OxGeVector3d, normal, setNormal, OxGeVector3d::kZAxis);
    OXDB_FIELD(double, elevation, setElevation, 0.0);

public:
    virtual Quarn::ErrorStatus addVertexAt(unsigned int index, const OxGePoint2d& point, double bulge = 0,
                                           double startWidth = 0, double endWidth = 0);
    virtual Quarn::ErrorStatus setConstantWidth(double width);
    virtual void setClosed(bool closed);
    // Removes all vertices.
    virtual Quarn::ErrorStatus reset();

    Quarn::ErrorStatus getStartPoint(OxGePoint3d& point) const override;
    Quarn::ErrorStatus getEndPoint(OxGePoint3d& point) const override;
    Quarn::ErrorStatus eachPiece(const CurvePieceVisitor& visit, bool extended = false) const override;
    Quarn::ErrorStatus eachPieceNear(const CurvePiece& other, const OxGeVector3d* sight, const CurvePieceVisitor& visit,
                                     bool extended) const override;
    void getEcs(OxGeMatrix3d& system) const override;

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

protected:
    bool subWorldDraw(OxGiWorldDraw* draw) override;
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override;

private:
    struct Vertex {
        OxGePoint2d point;
        double bulge = 0;
        double startWidth = 0;
        double endWidth = 0;
    };

    std::size_t segmentCount() const;
    const Vertex& segmentEnd(std::size_t index) const {
        return index + 1 < vertices_.size() ? vertices_[index + 1] : vertices_.front();
    }
    OxGePoint3d toWorld(const OxGeMatrix3d& plane, const OxGePoint2d& point) const {
        return plane * OxGePoint3d(point.x, point.y, elevation_);
    }
    OxGeCircArc3d arcAt(const OxGeMatrix3d& plane, std::size_t index) const;
    template <class IsFar>
    void visitPieces(const CurvePieceVisitor& visit, bool extended, IsFar&& isFar) const;
    template <class Record>
    static void fileVertex(const Record& record, Vertex& vertex);

    std::vector<Vertex> vertices_;
    bool closed_ = false;
};

// Returns the arc between two points of a plane. `plane` converts the coordinates of the plane to world coordinates.
OxGeCircArc3d arcOfBulge(const OxGeMatrix3d& plane, const OxGePoint3d& start, const OxGePoint3d& end, double bulge);
// Returns whether circles remain circles if a transformation turns the axes of their plane into `x` and `y`.
bool keepsCircles(const OxGeVector3d& x, const OxGeVector3d& y);
// Returns false if the arc is so flat that it can't be distinguished from a line.
bool isArc(const OxGePoint3d& start, const OxGePoint3d& end, double bulge);
