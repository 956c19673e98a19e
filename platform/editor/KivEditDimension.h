#pragma once

#include <memory>
#include <optional>

#include "editor/OxDbDimData.h"
#include "geometry/OxArray.h"

class KivEditDimension;

// Takes what the user types into a dimension. The grip's dimensions tell it which edit dimension it serves.
class KivValueHandler {
public:
    virtual ~KivValueHandler() = default;

    // Moves the dragged grip to where the dimension has the value. `eInvalidInput` where that can't be: nothing moves
    // then.
    virtual Quarn::ErrorStatus valueTyped(double value);

    // Null again as soon as the dimension is gone.
    KivEditDimension* editDimension = nullptr;
};

// One number that is shown, and may be typed, while a grip is dragged.
//
// It belongs to the grip's dimensions. What the host sees of it is a record, which the running drag keeps; one that
// outlives its drag gets a new record in the next.
class KivEditDimension : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivEditDimension);

    explicit KivEditDimension(OxDbObjectId owner = {}, std::shared_ptr<KivValueHandler> handler = nullptr,
                              bool flag = false);
    ~KivEditDimension() override { setHandler(nullptr); }
    KivEditDimension(const KivEditDimension&) = delete;
    KivEditDimension& operator=(const KivEditDimension&) = delete;

    // --- what product classes override ---
    virtual void setMovingPoint(const OxGePoint3d& /*point*/) {}
    // The value with the sign of the side on which the grip lies; people type lengths without one.
    virtual double signedValue(const OxGeVector3d& /*toInput*/, double value) const { return value; }
    // How far the grip has to go from where the drag began for the dimension to have the value.
    virtual OxGeVector3d& displacementForValue(OxGeVector3d& displacement, double value) const;
    // The way along which alone the value counts. False: there is none.
    virtual bool constraintDirection(OxGeVector3d& /*direction*/) const { return false; }
    // Makes the record and appends it, but only once.
    virtual void appendDimData(OxArray<OxDbDimData*>& records);
    // The present record, or a new one. Null when there is no dimension to show.
    virtual OxDbDimData* createDimData() { return nullptr; }
    virtual Quarn::ErrorStatus setEnteredValue(double value);
    virtual void setLowerLimit(double value) { lowerLimit_ = {0, value}; }
    virtual void setUpperLimit(double value) { upperLimit_ = {0, value}; }
    enum LimitCheck { kInside = 0, kBelow = 2, kAbove = 3, kNoLimit = 4 };
    virtual LimitCheck checkLimits(double value) const;
    // The number that was typed, in the measure that limits and displacements are given in.
    virtual double measureFromEntry() const { return enteredValue_; }
    virtual void updateDimension() {}
    // Whether the dimension now shows the typed value, on whichever side.
    virtual bool showsValue(double typed) const;

    const OxGeVector3d& normal() const { return normal_; }
    // Zero becomes the Z axis, and leaves the second normal alone.
    void setNormal(const OxGeVector3d& normal);
    const OxGeVector3d& secondNormal() const { return secondNormal_; }
    void setSecondNormal(const OxGeVector3d& normal) { secondNormal_ = normal; }
    // Between the measured points and the dimension line.
    double distance() const { return distance_; }
    void setDistance(double distance) {
        if (distance >= 0) distance_ = distance;
    }
    double measuredValue() const { return measuredValue_; }
    double enteredValue() const { return enteredValue_; }
    // What was there before a value that is refused.
    void restoreEnteredValue(double value) { enteredValue_ = value; }
    OxDbObjectId ownerId() const { return owner_; }

    // The record's flags are always the dimension's own.
    std::uint32_t flags() const { return flags_; }
    void setFlags(std::uint32_t mask, bool on);
    // Can be typed into: that ends "read only".
    void setEditable(bool on);
    // Null before there is one, and after the hover or drag that it was made for.
    OxDbDimData* record() const { return record_.lock().get(); }

protected:
    struct Limit {
        std::int32_t unit = 0;
        double value = 0;
    };

    OxDbDimData* createRecord(std::unique_ptr<OxDbDimension> dimension);
    // Null when there is no record, or its dimension is of another class.
    template <class Dimension>
    Dimension* hostDimension() const {
        OxDbDimData* const shown = record();
        return shown ? dynamic_cast<Dimension*>(shown->dimension.get()) : nullptr;
    }
    // For `reset`: it serves another owner from now on.
    void serve(OxDbObjectId owner, std::shared_ptr<KivValueHandler> handler, bool flag);

    OxGeVector3d normal_ = OxGeVector3d::kZAxis, secondNormal_;
    double distance_ = 0, measuredValue_ = 0, enteredValue_ = 0;
    bool isDirectionSet_ = false;
    std::optional<Limit> lowerLimit_, upperLimit_;

private:
    void setHandler(std::shared_ptr<KivValueHandler> handler);

    std::uint32_t flags_ = 0;
    std::weak_ptr<OxDbDimData> record_;
    std::shared_ptr<KivValueHandler> handler_;
    OxDbObjectId owner_;
    bool flag_;  // given by whoever makes it, and only kept
};
