/*
 * Builds the view's axes from its camera; the reverse transform and both model transforms are
 * derived from this one.
 */
#include "graphics/OxGiViewport.h"

OxGeMatrix3d OxGiView::getEyeToWorldTransform() const {
    const OxGeVector3d z = viewDir();
    OxGeVector3d x = up.crossProduct(z);
    if (x.isZeroLength()) x = z.perpVector();  // looking along the up vector
    x = x.normal();
    OxGeMatrix3d matrix;
    return matrix.setCoordSystem(target, x, z.crossProduct(x), z);
}
