#pragma once

#include <map>

#include "assoc/VyreRondalScriptParam.h"

// Selects the parameters that are cleared or merged: one group, or all parameters.
enum VyreScriptParamChoice : std::int32_t { kFirstGroup = 1, kSecondGroup = 2, kAllParams = 3 };

// Contains the script parameters of one kind, sorted by name. The names are compared by character code.
//
// Pointers to a parameter are valid until the parameter is removed. The order of the virtual functions is part of the
// interface.
class VyreRondalScriptParamMap {
public:
    using Kind = VyreRondalScriptParam::Kind;
    using Entries = std::map<CString, VyreRondalScriptParam>;
    using const_iterator = Entries::const_iterator;

    virtual ~VyreRondalScriptParamMap() = default;
    // If `choice` is a single group, parameters that belong to both groups are kept.
    virtual void clear(std::int32_t choice);
    // Copies parameters from another map, and replaces those with the same name. If `choice` is a single group,
    // parameters that belong to both groups are copied too.
    virtual void mergeFrom(const VyreRondalScriptParamMap& other, std::int32_t choice);
    // Returns the kind of the parameters (VyreRondalScriptParam::Kind).
    virtual std::int32_t paramType() const = 0;
    // The display name of a new parameter is its name.
    virtual VyreRondalScriptParam& getOrCreateParam(const CString& name) = 0;
    virtual bool removeParam(const CString& name) { return entries_.erase(name); }
    // `version` is the class version of the object that contains the map. If a file contains the same name twice, the
    // first parameter is kept.
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, int version);
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer, int version) const;
    // Returns whether a parameter takes its value from this object.
    virtual bool isLinkedTo(OxDbObjectId object) const;

    std::size_t size() const { return entries_.size(); }
    const_iterator begin() const { return entries_.begin(); }
    const_iterator end() const { return entries_.end(); }
    // Finds a parameter by its name. If `resourceModule` isn't null, finds the first parameter by its display name
    // instead, as users see it.
    const_iterator find(const CString& name, void* resourceModule = nullptr) const;
    // Returns null if there is no such parameter.
    VyreRondalScriptParam* findParam(const CString& name, void* resourceModule = nullptr);

    bool operator==(const VyreRondalScriptParamMap& other) const { return entries_ == other.entries_; }

    // Creates an empty map for parameters of one kind (VyreRondalScriptParam::Kind). Returns null if there is no such
    // kind.
    static std::unique_ptr<VyreRondalScriptParamMap> createMap(std::int32_t paramType);
    static auto createBoolMap() { return createMap(VyreRondalScriptParam::kBool); }
    static auto createIntMap() { return createMap(VyreRondalScriptParam::kInt); }
    static auto createDoubleMap() { return createMap(VyreRondalScriptParam::kDouble); }
    static auto createStringMap() { return createMap(VyreRondalScriptParam::kText); }
    static auto createObjectMap() { return createMap(VyreRondalScriptParam::kObject); }
    static auto createPointMap() { return createMap(VyreRondalScriptParam::kPoint); }
    static auto createMultipleObjectsMap() { return createMap(VyreRondalScriptParam::kObjectList); }

    // Convert between a parameter's name and its number in the string pool of the working drawing. Return -1 or an
    // empty string if the pool doesn't contain it.
    static std::int32_t scriptNameIndexInWorkingPool(const CString& name);
    static CString scriptNameFromWorkingPool(std::int32_t index);

protected:
    VyreRondalScriptParam& getOrCreate(const CString& name, Kind kind);

private:
    Entries entries_;
};

template <VyreRondalScriptParam::Kind kind>
class VyreRondalScriptParamMapOf final : public VyreRondalScriptParamMap {
public:
    std::int32_t paramType() const override { return kind; }
    VyreRondalScriptParam& getOrCreateParam(const CString& name) override { return getOrCreate(name, kind); }
};
using VyreRondalScriptParamBoolMap = VyreRondalScriptParamMapOf<VyreRondalScriptParam::kBool>;
using VyreRondalScriptParamIntMap = VyreRondalScriptParamMapOf<VyreRondalScriptParam::kInt>;
using VyreRondalScriptParamDoubleMap = VyreRondalScriptParamMapOf<VyreRondalScriptParam::kDouble>;
using VyreRondalScriptParamStringMap = VyreRondalScriptParamMapOf<VyreRondalScriptParam::kText>;
using VyreRondalScriptParamObjectMap = VyreRondalScriptParamMapOf<VyreRondalScriptParam::kObject>;
using VyreRondalScriptParamPointMap = VyreRondalScriptParamMapOf<VyreRondalScriptParam::kPoint>;
using VyreRondalScriptParamMultipleObjectsMap = VyreRondalScriptParamMapOf<VyreRondalScriptParam::kObjectList>;
