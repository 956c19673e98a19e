/*
 * Provides a line segment for the tests, which files its two points as start and then end, the
 * order in which reading must take them, and counts how often it is open.
 */
#pragma once

#include "filers/OxDbDwgFiler.h"
#include "grips/GmModel.h"

// A line of the geometric model, as another module of the product would implement it.
class GmLine : public VyreGmLineSeg {
public:
    GmLine() = default;
    GmLine(const OxGePoint2d& start, const OxGePoint2d& end) : start_(start), end_(end) {}

    std::uint32_t typeId() const override { return type.id(); }
    const VyreGmDispatchRow& dispatchRow() const override { return type.dispatchRow; }
    Quarn::ErrorStatus readFields(OxDbDwgFiler* filer, std::int16_t) override {
        filer->readPoint2d(start_);
        return filer->readPoint2d(end_);
    }
    Quarn::ErrorStatus writeFields(OxDbDwgFiler* filer, std::int16_t) const override {
        filer->writePoint2d(start_);
        return filer->writePoint2d(end_);
    }
    OxGePoint2d startPoint() const override { return start_; }
    OxGePoint2d endPoint() const override { return end_; }
    OxGeVector2d direction() const override { return (end_ - start_).normal(); }

    Quarn::ErrorStatus getObject(VyreObject*& object, std::int32_t mode) override {
        // The count rises even if the base class then fails, so closeObject() must follow each
        // call. It is 0 again once the calls are balanced.
        ++opened;
        return VyreGmLineSeg::getObject(object, mode);
    }
    void closeObject() override { --opened; }
    int opened = 0;

private:
    OxGePoint2d start_, end_;
};
