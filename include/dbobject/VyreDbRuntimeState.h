#pragma once

#include "dbobject/VyreEntityLevel.h"

// The implementation of VyreDbRuntimeState. Its two strings are neither filed nor copied: they are lost when the object
// is removed from memory.
class VyreImpRuntimeState : public VyreImpEnt {
    VYRE_DECLARE_CLASS(VyreImpRuntimeState);

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    virtual void clearTexts();

    CString value1, value2;
};

// A simple product entity that marks a temporary state in the drawing.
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

// These are `openObject` and `openObjectInTransaction` under the names that other modules use.
inline Quarn::ErrorStatus openRuntimeState(VyreDbRuntimeState*& state, OxDbObjectId id, OxDb::OpenMode mode,
                                           bool openErased = false) {
    return VyreDbRuntimeState::openObject(state, id, mode, openErased);
}
inline Quarn::ErrorStatus getRuntimeStateInTransaction(VyreDbRuntimeState*& state, OxDbObjectId id, OxDb::OpenMode mode,
                                                       bool openErased = false) {
    return VyreDbRuntimeState::openObjectInTransaction(state, id, mode, openErased);
}
