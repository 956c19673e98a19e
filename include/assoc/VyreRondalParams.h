#pragma once

#include <array>

#include "assoc/VyreRondalScriptParamMap.h"

// All script parameters of one object, in eight maps. There is one map for each kind of value, except that there are
// three maps for objects, because scripts use them for different purposes. A map is created when its first parameter is
// added.
//
// The maps are identified by these codes. They are not the same as VyreRondalScriptParam::Kind:
//
//     1 booleans   2 integers   3 doubles   4 strings   5 points   6, 7 and 8 objects
//
// For any other code, the functions return null, false or 0. Several maps may contain parameters of the same name.
//
//     VyreRondalParams params_;
//     params_.getOrCreateParam(u"Width", 3)->setValue(3.5);
//     record.value(params_);  // in the owner's `fields` (VyreOwnFields.h)
class VyreRondalParams {
public:
    VyreRondalParams() = default;
    VyreRondalParams(const VyreRondalParams& other) { *this = other; }
    VyreRondalParams& operator=(const VyreRondalParams& other);
    // Objects that are allocated one by one come from a memory pool.
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size) noexcept;

    // The order of the virtual functions is part of the interface.
    virtual ~VyreRondalParams() = default;
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, int version);
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer, int version) const;
    virtual bool isEmpty() const { return count(true) == 0; }
    virtual std::size_t count(bool includePoints) const;
    // For `choice`, see VyreRondalScriptParamMap. A map that becomes empty is removed.
    virtual void clear(std::int32_t choice);
    virtual bool removeParam(const CString& name, int code);
    virtual VyreRondalScriptParam* getOrCreateParam(const CString& name, int code);
    virtual VyreRondalScriptParam* findParam(const CString& name, int code) const;
    virtual VyreRondalScriptParam* findParamByDisplayName(const CString& name, int code, void* resourceModule) const;

    void mergeFrom(const VyreRondalParams& other, std::int32_t choice);

    // Returns null if there is no such map yet.
    VyreRondalScriptParamMap* getMap(int code) const;
    VyreRondalScriptParamMap* getOrCreateMap(int code);
    std::size_t countOf(int code) const;
    void clearMap(int code, std::int32_t choice);

private:
    std::array<std::unique_ptr<VyreRondalScriptParamMap>, 8> maps_;  // index: the map's code minus 1
};
