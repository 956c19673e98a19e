#pragma once

#include "geometry/OxArray.h"
#include "graphics/OxGiGeometry.h"
#include "graphics/OxGiSubEntityTraits.h"
#include "graphics/OxGiViewport.h"

namespace OxGi {

enum RegenType { kStandardDisplay = 2 };

}  // namespace OxGi

class OxGiContext {
public:
    virtual ~OxGiContext() = default;
    // Returns the drawing, which may be null.
    virtual OxDbDatabase* database() const = 0;
    virtual bool isPlotGeneration() const = 0;
};

// The object that the host passes to a drawable when the drawable has to draw itself.
class OxGiCommonDraw {
public:
    virtual ~OxGiCommonDraw() = default;

    virtual OxGi::RegenType regenType() const = 0;
    virtual bool regenAbort() const = 0;
    virtual OxGiSubEntityTraits& subEntityTraits() const = 0;
    virtual OxGiGeometry& rawGeometry() const = 0;
    virtual bool isDragging() const = 0;
    // Returns how far a chord may be from a curve of that kind at the point.
    virtual double deviation(int kind, const OxGePoint3d& point) const = 0;
    virtual std::uint32_t numberOfIsolines() const = 0;
    virtual OxGiContext* context() const = 0;
};

// Draws for all viewports at once.
class OxGiWorldDraw : public OxGiCommonDraw {
public:
    virtual OxGiWorldGeometry& geometry() const = 0;
};

// Draws for a single viewport.
class OxGiViewportDraw : public OxGiCommonDraw {
public:
    virtual bool secondaryCall() const = 0;
    virtual const OxGiViewport& viewport() const = 0;
    virtual OxGiViewportGeometry& geometry() const = 0;
    virtual std::uint32_t sequenceNumber() const = 0;
    virtual bool isValidId(std::uint32_t number) const = 0;
    // Returns the id of the viewport's record or entity, or the null id if it is unknown.
    virtual OxDbObjectId viewportObjectId() const = 0;
    // Returns the database objects that are being drawn, from the outermost block reference to the drawable.
    virtual OxArray<OxDbObjectId> drawablePath() const = 0;
};
