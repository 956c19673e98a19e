#pragma once

#include <memory>
#include <optional>

#include "editor/OxDbDimData.h"
#include "geometry/OxArray.h"

class KivEditDimension;

// Receives the value that the user types into a dimension. The grip's `KivGripDimensions` sets `editDimension` to that
// dimension.
class KivValueHandler {
public:
    virtual ~KivValueHandler() = default;

    // Moves the dragged grip so that the dimension has the value. If this isn't possible, returns `eInvalidInput` and
    // moves nothing.
    virtual Quarn::ErrorStatus valueTyped(double value);

    // Set to null when the dimension is destroyed.
    KivEditDimension* editDimension = nullptr;
};

// A dimension that is shown while a grip is dragged, and into which the user may type a value.
//
// It belongs to the grip's `KivGripDimensions`. The host only sees its record (OxDbDimData.h), which exists until the
// end of the hover or drag. An edit dimension that lives longer gets a new record for the next drag.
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
    // Returns the value with the sign of the side on which the grip is. Users type lengths without a sign.
    virtual double signedValue(const OxGeVector3d& /*toInput*/, double value) const { return value; }
    // Sets `displacement` to the vector from the start of the drag to the point where the dimension has the value.
    virtual OxGeVector3d& displacementForValue(OxGeVector3d& displacement, double value) const;
    // Sets `direction` if the dimension measures only along one direction. Otherwise returns false.
    virtual bool constraintDirection(OxGeVector3d& /*direction*/) const { return false; }
    // Creates the record and appends it to the list. Does nothing if there is a record already.
    virtual void appendDimData(OxArray<OxDbDimData*>& records);
    // Returns the present record or a new one, or null if there is no dimension to show.
    virtual OxDbDimData* createDimData() { return nullptr; }
    virtual Quarn::ErrorStatus setEnteredValue(double value);
    virtual void setLowerLimit(double value) { lowerLimit_ = {0, value}; }
    virtual void setUpperLimit(double value) { upperLimit_ = {0, value}; }
    enum LimitCheck { kInside = 0, kBelow = 2, kAbove = 3, kNoLimit = 4 };
    virtual LimitCheck checkLimits(double value) const;
    // Returns the typed value, converted to the unit that limits and displacements use.
    virtual double measureFromEntry() const { return enteredValue_; }
    virtual void updateDimension() {}
    // Returns whether the dimension now shows the typed value. Ignores the sign.
    virtual bool showsValue(double typed) const;

    OxGeVector3d normal() const { return normal_; }
    // Also sets the second normal. A zero vector sets the normal to the z axis and leaves the second normal unchanged.
    void setNormal(const OxGeVector3d& normal);
    OxGeVector3d secondNormal() const { return secondNormal_; }
    void setSecondNormal(const OxGeVector3d& normal) { secondNormal_ = normal; }
    // The distance between the measured points and the dimension line.
    double distance() const { return distance_; }
    void setDistance(double distance) {
        if (distance >= 0) distance_ = distance;
    }
    double measuredValue() const { return measuredValue_; }
    double enteredValue() const { return enteredValue_; }
    // Restores the former value after a typed value was refused.
    void restoreEnteredValue(double value) { enteredValue_ = value; }
    OxDbObjectId ownerId() const { return owner_; }

    // Flags of `OxDbDimData`. Any change is also made in the record.
    std::uint32_t flags() const { return flags_; }
    void setFlags(std::uint32_t mask, bool on);
    // Sets whether the user can type into the dimension. If `on` is true, this also clears the flag `kReadOnly`.
    void setEditable(bool on);
    // Returns null if there is no record yet, and after the end of the hover or drag that the record was made for.
    OxDbDimData* record() const { return record_.lock().get(); }

protected:
    struct Limit {
        std::int32_t unit = 0;
        double value = 0;
    };

    OxDbDimData* createRecord(std::unique_ptr<OxDbDimension> dimension);
    // Returns null if there is no record, or if its dimension is of another class.
    template <class Dimension>
    Dimension* hostDimension() const {
        OxDbDimData* const shown = record();
        return shown ? dynamic_cast<Dimension*>(shown->dimension.get()) : nullptr;
    }
    // Derived classes call this to use the same dimension for another owner.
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
    bool flag_;  // stored, but not used
};
