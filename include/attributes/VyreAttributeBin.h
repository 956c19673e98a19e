#pragma once

#include "attributes/IVyreAttributeBin.h"
#include "framework/KivReferences.h"
#include "geometry/OxGePoint2d.h"
#include "geometry/OxGePoint3d.h"
#include "machine/Guid.h"
#include "text/CString.h"

class KivULongPtrList;
struct VyreFieldTextOptions;

// The base class of all attribute bins. A derived class only has to define `getAttribute` and `setAttribute`. This
// class uses them to provide a getter and a setter for each type of value.
//
// If the bin has no value for the id, or the attribute is of another kind, a getter returns 0 or an empty value and
// sets the status to `eNotApplicable`. If the id is of another kind, a setter stores nothing and returns
// `eNotApplicable`.
class VyreAttributeBin : public IVyreAttributeBin {
public:
    std::uint32_t getAttributes(KivULongList& ids, std::vector<VyreAttribute>& found,
                                const Key& key = vyreDefaultAttributeKey) const override;
    void getAttrIds(KivULongList&, const Key& = vyreDefaultAttributeKey) const override {}
    void getAttrIds(KivULongList& ids, const Key& key, bool) const override { getAttrIds(ids, key); }
    VyreAttributeTypeInfo* getTypeInfoCopy(std::uint32_t id) const override;
    void reserved7() override {}
    void getNameTemplateAttrIds(KivULongList&, const Key&) const override {}
    void reserved9() override {}
    bool reserved10() const override { return false; }

    bool supportsParentLookup(std::uint32_t) const override { return false; }
    bool hasAttribute(std::uint32_t) const override { return false; }
    bool removeAttribute(std::uint32_t) override { return false; }
    void clearValuesKeepFlags() override {}
    bool getEntryFlag(std::uint32_t) const override { return false; }
    void setEntryFlag(std::uint32_t, bool) override {}
    void clearEntryFlags() override {}
    void removeAll() override {}

    void addWatcher(std::uint32_t, OxDbObjectId) override {}
    void removeWatcher(std::uint32_t, OxDbObjectId) override {}
    void attributeChanged(const VyreAttributeChange&) override {}

    // Returns the host's working drawing.
    OxDbDatabase* database() const override;
    // Accepts names with 1 to 128 characters, all of which the host must allow in names.
    bool isValidName(const CString& name) const override;
    std::uint32_t createUserAttribute(VyreAtom, const CString&, const GUID&, const VyreAttributeTypeInfo*) override {
        return 0;
    }
    bool reserved25() const override { return false; }
    Quarn::ErrorStatus getAttributeSet(VyreAttributeSet& attributes) const override {
        attributes.clear();
        return Quarn::eOk;
    }
    Quarn::ErrorStatus reserved27() override { return Quarn::eNotImplementedYet; }
    std::uint32_t getCollectionAttrIds(KivULongList&, const Key&, bool) const override { return 0; }
    std::uint32_t reserved29() const override { return 0; }
    Quarn::ErrorStatus prepareForWrite(const KivULongList&) override { return Quarn::eNotImplementedYet; }

    OxRxClass* objectClass() const override { return nullptr; }
    const OxDbObject* asDbObject() const override { return nullptr; }
    OxDbObject* asDbObject() override { return nullptr; }

    std::uint32_t findUserAttrIdByName(const CString& name) const override;
    Quarn::ErrorStatus audit(OxDbAuditInfo*) override { return Quarn::eOk; }
    void reserved37() override {}
    bool getPropertySetValue(const CString&, VyreAttribute&) const override { return false; }

    // Replaces the property-field codes in `text` by the values of the bin: see PropertyFieldText.h.
    static CString& resolveFieldText(const IVyreAttributeBin& bin, CString& text, const VyreFieldTextOptions& options);

    // Each getter can be called in three ways: `getInt(id)`, `getInt(id, &status)` or `getInt(id, &status, key)`.
#define VYRE_BIN_GETTER(Type, name) \
    Type name(std::uint32_t id, Quarn::ErrorStatus* status = nullptr, const Key& key = vyreDefaultAttributeKey) const
    VYRE_BIN_GETTER(std::int32_t, getInt);  // also for Booleans, enumerations, atoms and the low half of object ids
    VYRE_BIN_GETTER(bool, getBool);
    VYRE_BIN_GETTER(CString, getString);  // also for atoms: returns their name
    VYRE_BIN_GETTER(VyreAtom, getAtom);
    VYRE_BIN_GETTER(OxDbObjectId, getObjectId);  // for all five kinds of object ids
    VYRE_BIN_GETTER(std::int64_t, getInt64);     // returns -1 if there is no value
    VYRE_BIN_GETTER(double, getDouble);          // also for expressions; 0 and `eUnknownFailure` if one fails
    VYRE_BIN_GETTER(GUID, getGuid);
    VYRE_BIN_GETTER(OxGePoint2d, getPoint2d);
    VYRE_BIN_GETTER(OxGeVector2d, getVector2d);
    VYRE_BIN_GETTER(OxGePoint3d, getPoint3d);
    VYRE_BIN_GETTER(OxGeVector3d, getVector3d);
    VYRE_BIN_GETTER(OxArray<double>, getDoubleArray);
    VYRE_BIN_GETTER(KivULongList, getULongList);
    VYRE_BIN_GETTER(KivULongPtrList, getULongPtrList);
    VYRE_BIN_GETTER(std::vector<VyreAttribute>, getAttributeVector);
    VYRE_BIN_GETTER(KivCrossReference, getXrefReference);
#undef VYRE_BIN_GETTER

    // Each setter can be called in two ways: `setInt(id, 5)` or `setInt(id, 5, key)`.
#define VYRE_BIN_SETTER(Type, name) \
    Quarn::ErrorStatus name(std::uint32_t id, Type value, const Key& key = vyreDefaultAttributeKey)
    VYRE_BIN_SETTER(std::int32_t, setInt);
    VYRE_BIN_SETTER(bool, setBool);
    VYRE_BIN_SETTER(const CString&, setString);
    VYRE_BIN_SETTER(VyreAtom, setAtom);
    VYRE_BIN_SETTER(OxDbObjectId, setObjectId);
    VYRE_BIN_SETTER(OxDbSoftPointerId, setSoftPointerId);
    VYRE_BIN_SETTER(OxDbHardPointerId, setHardPointerId);
    VYRE_BIN_SETTER(OxDbSoftOwnershipId, setSoftOwnershipId);
    VYRE_BIN_SETTER(OxDbHardOwnershipId, setHardOwnershipId);
    VYRE_BIN_SETTER(std::int64_t, setInt64);
    VYRE_BIN_SETTER(double, setDouble);
    VYRE_BIN_SETTER(const GUID&, setGuid);
    VYRE_BIN_SETTER(const OxGePoint2d&, setPoint2d);
    VYRE_BIN_SETTER(const OxGeVector2d&, setVector2d);
    VYRE_BIN_SETTER(const OxGePoint3d&, setPoint3d);
    VYRE_BIN_SETTER(const OxGeVector3d&, setVector3d);
    VYRE_BIN_SETTER(const OxArray<double>&, setDoubleArray);
    VYRE_BIN_SETTER(const KivULongList&, setULongList);
    VYRE_BIN_SETTER(const KivULongPtrList&, setULongPtrList);
    VYRE_BIN_SETTER(const std::vector<VyreAttribute>&, setAttributeVector);
    VYRE_BIN_SETTER(const KivCrossReference&, setXrefReference);
#undef VYRE_BIN_SETTER

    // `getDouble` evaluates an attribute that the object's class defines by an expression. `evaluateExpression` does
    // the same with the definition from another object. Afterwards the attribute holds the evaluated expression. Both
    // functions return false if there is no definition. They are defined in expressions/DefinedExpressions.cpp.
    bool getDouble(VyreAttribute& attribute, const Key& key) const;
    bool evaluateExpression(VyreAttribute& attribute, OxDbObjectId definition, const Key& key) const;

    // --- values that the parent object (the attribute GeneralParentId) provides or locks ---
    bool isLockable(std::uint32_t id) const;
    bool isNotProvidedByParent(std::uint32_t id) const;
    bool isLockedByParent(std::uint32_t id) const;
};
