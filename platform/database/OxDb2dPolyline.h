#pragma once

#include <vector>

#include "database/OxDbCurve.h"

namespace OxDb {

enum Poly2dType : std::int32_t { kSimple2d = 0, kCurveFit2d = 1, kQuadratic2d = 2, kCubic2d = 3 };
enum Poly3dType : std::int32_t { kSimple3d = 0, kQuadratic3d = 1, kCubic3d = 2 };

}  // namespace OxDb

// A vertex of the older 2-D and 3-D polylines, in world coordinates. Vertices of 3-D polylines have no bulge.
class OxDbPolylineVertex : public OxDbEntity {
public:
    OXRX_DECLARE_MEMBERS(OxDbPolylineVertex);

    OXDB_FIELD(OxGePoint3d, position, setPosition);
    OXDB_FIELD(double, bulge, setBulge, 0.0);
    OXDB_FILED_FIELDS;
};

// Walks over the vertices of a polyline, which must not change in the meantime. The caller deletes the iterator.
class OxDbObjectIterator {
public:
    struct Vertex {
        OxGePoint3d position;
        double bulge = 0;
    };

    explicit OxDbObjectIterator(const std::vector<Vertex>& vertices) : vertices_(vertices) {}

    bool done() const { return at_ >= vertices_.size(); }
    void step() { ++at_; }
    // Returns the current vertex, which is open for read until the next step. The iterator owns the vertex. Closing it
    // is allowed, but not necessary.
    Quarn::ErrorStatus openVertex(OxDbPolylineVertex*& vertex);

private:
    const std::vector<Vertex>& vertices_;
    std::size_t at_ = 0;
    OxDbPolylineVertex vertex_;
};

// The common part of 2-D and 3-D polylines. The vertices are either connected by straight segments and arcs, or they
// are the control points of a spline.
class OxDbVertexPolyline : public OxDbCurve {
public:
    OxDbObjectIterator* vertexIterator() const;
    Quarn::ErrorStatus appendVertex(const OxGePoint3d& position, double bulge = 0);

    bool isClosed() const;
    Quarn::ErrorStatus setClosed(bool closed);

    Quarn::ErrorStatus getSpline(OxDbCurve*& spline) const override;
    Quarn::ErrorStatus eachPiece(const CurvePieceVisitor& visit, bool extended = false) const override;

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

protected:
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override;
    // Returns the degree of the spline, or 1 for straight segments and arcs.
    virtual int degree() const = 0;
    bool hasArcs() const;
    virtual OxGeVector3d bulgeNormal() const { return OxGeVector3d::kZAxis; }

private:
    std::vector<OxDbObjectIterator::Vertex> vertices_;
    bool closed_ = false;
};

class OxDb2dPolyline : public OxDbVertexPolyline {
public:
    OXRX_DECLARE_MEMBERS(OxDb2dPolyline);

    OXDB_FIELD(OxDb::Poly2dType, polyType, setPolyType, OxDb::kSimple2d);
    OXDB_FIELD(OxGeVector3d, normal, setNormal, OxGeVector3d::kZAxis);
    OXDB_FILED_FIELDS;

protected:
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override;
    int degree() const override { return polyType_ <= OxDb::kCurveFit2d ? 1 : polyType_; }
    OxGeVector3d bulgeNormal() const override { return normal_; }
};

class OxDb3dPolyline : public OxDbVertexPolyline {
public:
    OXRX_DECLARE_MEMBERS(OxDb3dPolyline);

    OXDB_FIELD(OxDb::Poly3dType, polyType, setPolyType, OxDb::kSimple3d);
    OXDB_FILED_FIELDS;

protected:
    int degree() const override { return polyType_ + 1; }
};

// A uniform B-spline of degree 1, 2 or 3. An open spline starts at its first control point and ends at the last one.
class OxDbSpline : public OxDbCurve {
public:
    OXRX_DECLARE_MEMBERS(OxDbSpline);

    OxDbSpline() = default;
    OxDbSpline(int degree, bool closed, std::vector<OxGePoint3d> controlPoints)
        : controlPoints_(std::move(controlPoints)), degree_(degree), closed_(closed) {}

    Quarn::ErrorStatus eachPiece(const CurvePieceVisitor& visit, bool extended = false) const override;

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

protected:
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override;

private:
    std::vector<OxGePoint3d> controlPoints_;
    std::int32_t degree_ = 3;
    bool closed_ = false;
};
