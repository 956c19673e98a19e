#pragma once

#include <set>

#include "attributes/VyreAttributeBucket.h"
#include "framework/KivReferences.h"
#include "geometry/OxGeMatrix3d.h"
#include "geometry/OxGePoint2d.h"

// What makes out the feature that a product object is anchored to: its type, the object that it comes from, and some of
// its attributes. Only registered ones count in comparisons. Definitions may hold others, for parts of the feature.
//
// A value: definitions are copied, compared, sorted and filed inside the object that has them.
class VyreFeatureAnchorDefinition : public VyreAttributeBucket {
public:
    explicit VyreFeatureAnchorDefinition(OxDbObjectId origin = {}) : origin_(origin) {}
    VyreFeatureAnchorDefinition(std::uint32_t featureType, OxDbObjectId origin) : origin_(origin) {
        setFeatureType(featureType);
    }
    // All but the second flag.
    VyreFeatureAnchorDefinition(const VyreFeatureAnchorDefinition& other) : VyreFeatureAnchorDefinition() {
        *this = other;
    }
    VyreFeatureAnchorDefinition& operator=(const VyreFeatureAnchorDefinition& other);

    bool operator==(const VyreFeatureAnchorDefinition& other) const;
    bool operator<(const VyreFeatureAnchorDefinition& other) const;
    // By the registered ids, then by which of their values are missing (who lacks more is less), then by the values.
    bool registeredAttributesEqual(const VyreFeatureAnchorDefinition& other) const;
    bool registeredAttributesLess(const VyreFeatureAnchorDefinition& other) const;

    // False, and the type stays, as long as none was set.
    bool getFeatureType(std::uint32_t& type) const;
    void setFeatureType(std::uint32_t type);
    void getOriginatingObject(KivCrossReference& origin) const { origin = origin_; }
    void setOriginatingObject(KivCrossReference origin) { origin_ = origin; }
    // Neither filed nor compared.
    bool getSecondFlag() const { return secondFlag_; }
    void setSecondFlag(const bool* flag) { secondFlag_ = *flag; }

    bool registerAttributeForCompare(std::uint32_t id) { return registered_.insert(id).second; }
    void registerAttributesForCompare(const std::set<std::uint32_t>& ids) {
        registered_.insert(ids.begin(), ids.end());
    }
    std::size_t unregisterAttributeForCompare(std::uint32_t id) { return registered_.erase(id); }
    void clearRegisteredAttributes() { registered_.clear(); }

    std::size_t numChildren() const { return children_.size(); }
    // False for a bad index.
    bool getChild(std::size_t index, VyreFeatureAnchorDefinition& child) const;
    void addChild(const VyreFeatureAnchorDefinition& child) { children_.push_back(child); }

    // Writes everything to the debugger's output. Null: the working drawing's type infos.
    void dump(OxDbDatabase* drawing) const;

    using VyreAttributeBucket::getAttrIds;
    // The registered ones.
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    virtual VyreFeatureAnchorDefinition* clone() const { return new VyreFeatureAnchorDefinition(*this); }
    virtual std::size_t numRegisteredAttributes() const { return registered_.size(); }
    // Reading stops at the first failure, and refuses definitions nested more than 256 deep.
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

// Where a feature is anchored, for other modules.
struct VyreFeatureAnchorFrame {
    // The point in plan keeps its height 0.
    void transformBy(const OxGeMatrix3d& matrix);

    std::uint64_t first = 0;
    OxGePoint3d position;
    OxGeVector3d direction = OxGeVector3d::kXAxis;
    std::uint64_t second = 0;
    OxGePoint2d inPlan;
    std::int32_t number = 0;
    OxGePoint3d start, end;
};
