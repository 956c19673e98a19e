#pragma once

#include <map>

#include "assoc/VyreRondalScriptParam.h"

// Which parameters an operation on a whole map takes: those of one group, or all.
enum VyreScriptParamChoice : std::int32_t { kFirstGroup = 1, kSecondGroup = 2, kAllParams = 3 };

// Script parameters of one kind by name, in the order of their names' character codes.
//
// Pointers to parameters stay valid until their entry goes. The order of the operations is part of the interface.
class VyreRondalScriptParamMap {
public:
    using Kind = VyreRondalScriptParam::Kind;
    using Entries = std::map<CString, VyreRondalScriptParam>;
    using const_iterator = Entries::const_iterator;

    virtual ~VyreRondalScriptParamMap() = default;
    // A choice of one group leaves the parameters that belong to both.
    virtual void clear(std::int32_t choice);
    // The other map's parameters take the place of those with the same name. A choice of one group brings those along
    // that belong to both.
    virtual void mergeFrom(const VyreRondalScriptParamMap& other, std::int32_t choice);
    // The kind of its parameters.
    virtual std::int32_t paramType() const = 0;
    // A new parameter's display name is its name.
    virtual VyreRondalScriptParam& getOrCreateParam(const CString& name) = 0;
    virtual bool removeParam(const CString& name) { return entries_.erase(name); }
    // `version` is that of the object which holds the map. Of equal names in a file the first one stays.
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, int version);
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer, int version) const;
    // Whether a parameter takes its value from there.
    virtual bool isLinkedTo(OxDbObjectId object) const;

    std::size_t size() const { return entries_.size(); }
    const_iterator begin() const { return entries_.begin(); }
    const_iterator end() const { return entries_.end(); }
    // With a resource module: the first whose display name, as users see it, is the text.
    const_iterator find(const CString& name, void* resourceModule = nullptr) const;
    // The same to write to; null when there is none.
    VyreRondalScriptParam* findParam(const CString& name, void* resourceModule = nullptr);

    bool operator==(const VyreRondalScriptParamMap& other) const { return entries_ == other.entries_; }

    // An empty map for parameters of the kind; null for codes that are none.
    static std::unique_ptr<VyreRondalScriptParamMap> createMap(std::int32_t paramType);
    static auto createBoolMap() { return createMap(VyreRondalScriptParam::kBool); }
    static auto createIntMap() { return createMap(VyreRondalScriptParam::kInt); }
    static auto createDoubleMap() { return createMap(VyreRondalScriptParam::kDouble); }
    static auto createStringMap() { return createMap(VyreRondalScriptParam::kText); }
    static auto createObjectMap() { return createMap(VyreRondalScriptParam::kObject); }
    static auto createPointMap() { return createMap(VyreRondalScriptParam::kPoint); }
    static auto createMultipleObjectsMap() { return createMap(VyreRondalScriptParam::kObjectList); }

    // The number of a parameter's name in the string pool of the working drawing, and back; -1 and empty for none.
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
