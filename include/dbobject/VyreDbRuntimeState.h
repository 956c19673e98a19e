#pragma once

#include "dbobject/VyreEntityLevel.h"

// The data of a VyreDbRuntimeState: two strings that are neither filed nor copied. They are lost when the object is
// removed from memory.
class VyreImpRuntimeState : public VyreImpEnt {
    VYRE_DECLARE_CLASS(VyreImpRuntimeState);

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    virtual void clearTexts();

    CString value1, value2;
};

// An entity that marks a temporary state in the drawing by two strings, which exist only in memory.
class VyreDbRuntimeState
    : public VyreEntityLevel<VyreDbRuntimeState, VyreDbBridgeImpl<VyreDbEntity, VyreImpRuntimeState>> {
    VYRE_DECLARE_CLASS(VyreDbRuntimeState);
    using VyreEntityLevel::VyreEntityLevel;

    CString getValue1() const { return read(&VyreImpRuntimeState::value1); }
    void setValue1(const CString& text) { write(&VyreImpRuntimeState::value1, text); }
    CString getValue2() const { return read(&VyreImpRuntimeState::value2); }
    void setValue2(const CString& text) { write(&VyreImpRuntimeState::value2, text); }

private:
    CString read(CString VyreImpRuntimeState::*text) const;
    void write(CString VyreImpRuntimeState::*text, const CString& value);
};

// Open a VyreDbRuntimeState. These are other names for `openObject` and `openObjectInTransaction`, needed by other
// modules.
inline Quarn::ErrorStatus openRuntimeState(VyreDbRuntimeState*& state, OxDbObjectId id, OxDb::OpenMode mode,
                                           bool openErased = false) {
    return VyreDbRuntimeState::openObject(state, id, mode, openErased);
}
inline Quarn::ErrorStatus getRuntimeStateInTransaction(VyreDbRuntimeState*& state, OxDbObjectId id, OxDb::OpenMode mode,
                                                       bool openErased = false) {
    return VyreDbRuntimeState::openObjectInTransaction(state, id, mode, openErased);
}
