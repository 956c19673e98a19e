#pragma once

#include "attributes/IVyreAttributeBin.h"
#include "framework/KivReferences.h"
#include "geometry/OxGePoint2d.h"
#include "geometry/OxGePoint3d.h"
#include "machine/Guid.h"
#include "text/CString.h"

class KivULongPtrList;
struct VyreFieldTextOptions;

// The base of all bins: it needs only `getAttribute` and `setAttribute`, and gives each type of value a getter and a
// setter built on them.
//
// Getters answer the type's zero and status `eNotApplicable` when the bin has no value under the id or the id's kind is
// not of the type. Setters then store nothing and answer `eNotApplicable`.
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

    // The host's working drawing.
    OxDbDatabase* database() const override;
    // 1 to 128 characters that the host takes in names.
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

    // Puts the bin's values in place of the property-field codes of a text: see PropertyFieldText.h.
    static CString& resolveFieldText(const IVyreAttributeBin& bin, CString& text, const VyreFieldTextOptions& options);

    // `getInt(id)`, `getInt(id, &status)`, `getInt(id, &status, key)`.
#define VYRE_BIN_GETTER(Type, name) \
    Type name(std::uint32_t id, Quarn::ErrorStatus* status = nullptr, const Key& key = vyreDefaultAttributeKey) const
    VYRE_BIN_GETTER(std::int32_t, getInt);  // also Booleans, enumerations, atoms and the low half of object ids
    VYRE_BIN_GETTER(bool, getBool);
    VYRE_BIN_GETTER(CString, getString);  // also the names of atoms
    VYRE_BIN_GETTER(VyreAtom, getAtom);
    VYRE_BIN_GETTER(OxDbObjectId, getObjectId);  // of all five kinds
    VYRE_BIN_GETTER(std::int64_t, getInt64);     // -1 without a value
    VYRE_BIN_GETTER(double, getDouble);          // also expressions; 0 and status 1000001 when one fails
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

    // `setInt(id, 5)`, `setInt(id, 5, key)`.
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

    // Works out an attribute that the object's class defines by an expression; it comes back holding the expression.
    // False where there is no such definition. Defined with the expressions.
    bool getDouble(VyreAttribute& attribute, const Key& key) const;
    bool evaluateExpression(VyreAttribute& attribute, OxDbObjectId definition, const Key& key) const;

    // --- values that come from, or are locked by, a parent: the object in GeneralParentId ---
    bool isLockable(std::uint32_t id) const;
    bool isNotProvidedByParent(std::uint32_t id) const;
    bool isLockedByParent(std::uint32_t id) const;
};
