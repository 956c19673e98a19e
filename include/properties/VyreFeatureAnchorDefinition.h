#pragma once

#include <set>

#include "attributes/VyreAttributeBucket.h"
#include "framework/KivReferences.h"
#include "geometry/OxGeMatrix3d.h"
#include "geometry/OxGePoint2d.h"

// Describes the feature to which a product object is anchored. The feature is identified by its type, by the object
// from which it originates, and by some of its attributes. An attribute is only used in comparisons if it was
// registered for this. A definition can have child definitions for parts of the feature.
//
// Definitions are plain values: they can be copied, compared and sorted. An object files its definition together with
// its own data.
class VyreFeatureAnchorDefinition : public VyreAttributeBucket {
public:
    explicit VyreFeatureAnchorDefinition(OxDbObjectId origin = {}) : origin_(origin) {}
    VyreFeatureAnchorDefinition(std::uint32_t featureType, OxDbObjectId origin) : origin_(origin) {
        setFeatureType(featureType);
    }
    // Copies everything except `secondFlag_`, which is false in the copy.
    VyreFeatureAnchorDefinition(const VyreFeatureAnchorDefinition& other) : VyreFeatureAnchorDefinition() {
        *this = other;
    }
    VyreFeatureAnchorDefinition& operator=(const VyreFeatureAnchorDefinition& other);

    bool operator==(const VyreFeatureAnchorDefinition& other) const;
    bool operator<(const VyreFeatureAnchorDefinition& other) const;
    // Compare only the attributes that are registered for comparison: first their ids, then which of them have no
    // value, and then their values. The definition with more missing values is the smaller one.
    bool registeredAttributesEqual(const VyreFeatureAnchorDefinition& other) const;
    bool registeredAttributesLess(const VyreFeatureAnchorDefinition& other) const;

    // Returns false and leaves `type` unchanged if no type was set.
    bool getFeatureType(std::uint32_t& type) const;
    void setFeatureType(std::uint32_t type);
    void getOriginatingObject(KivCrossReference& origin) const { origin = origin_; }
    void setOriginatingObject(KivCrossReference origin) { origin_ = origin; }
    // This flag is neither filed nor copied, and comparisons ignore it.
    bool getSecondFlag() const { return secondFlag_; }
    void setSecondFlag(const bool* flag) { secondFlag_ = *flag; }

    bool registerAttributeForCompare(std::uint32_t id) { return registered_.insert(id).second; }
    void registerAttributesForCompare(const std::set<std::uint32_t>& ids) {
        registered_.insert(ids.begin(), ids.end());
    }
    std::size_t unregisterAttributeForCompare(std::uint32_t id) { return registered_.erase(id); }
    void clearRegisteredAttributes() { registered_.clear(); }

    std::size_t numChildren() const { return children_.size(); }
    // Returns false if there is no child with this index.
    bool getChild(std::size_t index, VyreFeatureAnchorDefinition& child) const;
    void addChild(const VyreFeatureAnchorDefinition& child) { children_.push_back(child); }

    // Writes the whole definition to the debugger's output. If `drawing` is null, the type infos of the working drawing
    // format the values.
    void dump(OxDbDatabase* drawing) const;

    using VyreAttributeBucket::getAttrIds;
    // `ids` receives the attributes that are registered for comparison.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    virtual VyreFeatureAnchorDefinition* clone() const { return new VyreFeatureAnchorDefinition(*this); }
    virtual std::size_t numRegisteredAttributes() const { return registered_.size(); }
    // `dwgInFields` stops at the first error. It refuses definitions that are nested more than 256 levels deep.
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, int version);
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer, int version) const;

private:
    Quarn::ErrorStatus read(OxDbDwgFiler* filer, int version, int depth);

    KivCrossReference origin_;
    std::uint32_t featureType_ = 0;
    bool hasFeatureType_ = false, secondFlag_ = false;
    std::set<std::uint32_t> registered_;
    std::vector<VyreFeatureAnchorDefinition> children_;
};

// Position and direction at which an object is anchored to a feature. Only other modules use this.
struct VyreFeatureAnchorFrame {
    // Transforms all points and the direction. `inPlan` is transformed as a point with the height 0, and the height of
    // the result is dropped.
    void transformBy(const OxGeMatrix3d& matrix);

    std::uint64_t first = 0;
    OxGePoint3d position;
    OxGeVector3d direction = OxGeVector3d::kXAxis;
    std::uint64_t second = 0;
    OxGePoint2d inPlan;
    std::int32_t number = 0;
    OxGePoint3d start, end;
};
