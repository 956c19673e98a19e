#pragma once

#include <array>

#include "assoc/VyreRondalScriptParamMap.h"

// All script parameters of one owner: a map for each kind, and three for objects, since scripts tell those apart by
// what they are for. Maps are made when they are needed.
//
// The codes here aren't those of the maps: 1 truths, 2 integers, 3 doubles, 4 texts, 5 points, 6 to 8 objects. Another
// code gives null, false or 0. The same name may be in several maps.
//
//     VyreRondalParams params_;
//     params_.getOrCreateParam(u"Width", 3)->setValue(3.5);
//     record.value(params_);  // in the owner's `fields` (VyreOwnFields.h)
class VyreRondalParams {
public:
    VyreRondalParams() = default;
    VyreRondalParams(const VyreRondalParams& other) { *this = other; }
    VyreRondalParams& operator=(const VyreRondalParams& other);
    // Single ones on the heap come from a pool.
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size) noexcept;

    // The order of these is part of the interface.
    virtual ~VyreRondalParams() = default;
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, int version);
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer, int version) const;
    virtual bool isEmpty() const { return count(true) == 0; }
    virtual std::size_t count(bool includePoints) const;
    // See VyreRondalScriptParamMap. A map that ends up empty goes.
    virtual void clear(std::int32_t choice);
    virtual bool removeParam(const CString& name, int code);
    virtual VyreRondalScriptParam* getOrCreateParam(const CString& name, int code);
    virtual VyreRondalScriptParam* findParam(const CString& name, int code) const;
    virtual VyreRondalScriptParam* findParamByDisplayName(const CString& name, int code, void* resourceModule) const;

    void mergeFrom(const VyreRondalParams& other, std::int32_t choice);

    // Null until there is one.
    VyreRondalScriptParamMap* getMap(int code) const;
    VyreRondalScriptParamMap* getOrCreateMap(int code);
    std::size_t countOf(int code) const;
    void clearMap(int code, std::int32_t choice);

private:
    std::array<std::unique_ptr<VyreRondalScriptParamMap>, 8> maps_;  // by code, from 1
};
