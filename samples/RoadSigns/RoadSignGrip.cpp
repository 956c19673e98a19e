/*
 * Builds a grip that slides along one line and shows how far it has been dragged. The same
 * direction goes to the constraint and to the dimension, so the number measures the path that the
 * grip can take. The dimension is built when its data is requested, its end then follows the grip,
 * and releasing drops it.
 */
#include "RoadSignGrip.h"

#include "grips/LineConstraints.h"
#include "grips/VyreEditDimensionLength.h"

namespace {

class DistanceMoved : public KivGripDimensions {
public:
    DistanceMoved(KivGrip* grip, const OxGeVector3d& direction) : KivGripDimensions(grip), direction_(direction) {}

    void appendEditDimData(OxDbObjectId sign, double scale, OxArray<OxDbDimData*>& records) override {
        const OxGeVector3d up = OxGeVector3d::kZAxis, aside = up.crossProduct(direction_);
        const OxGePoint3d& start = grip()->gripPoint();
        setScale(scale);
        // Both ends start at the grip's point, so the length is 0 until updateDimensions moves one
        // of them.
        length_ = std::make_unique<VyreEditDimensionLength>(start, start, aside, up, 0, handler_, sign, false);
        length_->setConstraintDirection(direction_);
        length_->setEditable(true);
        applyDistance(*length_);
        length_->appendDimData(records);
        handler_->editDimension = length_.get();
    }
    void updateDimensions(OxDbObjectId, double, OxArray<OxDbDimData*>&) override {
        // There is no dimension before appendEditDimData or after releaseDimensions.
        if (length_) length_->setMovingPoint(grip()->currentPoint());
    }
    void releaseDimensions() override { length_.reset(); }

private:
    const OxGeVector3d direction_;
    const std::shared_ptr<KivValueHandler> handler_ = std::make_shared<KivValueHandler>();
    std::unique_ptr<VyreEditDimensionLength> length_;
};

}  // namespace

std::unique_ptr<KivGrip> makeRoadSignGrip(const OxGePoint3d& position, const OxGeVector3d& direction,
                                          const OxDbObject& sign) {
    auto grip = std::make_unique<VyreGrip>(position, sign);
    // The constraint gets a plain pointer to the grip that owns it. Returning the unique_ptr
    // doesn't change the grip's address.
    grip->setConstraint(std::make_unique<VyreGripConstrainToLine>(grip.get(), direction));
    grip->setDimensions(std::make_unique<DistanceMoved>(grip.get(), direction));
    return grip;
}
