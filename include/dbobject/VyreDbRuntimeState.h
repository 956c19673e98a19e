#pragma once

#include "dbobject/VyreEntityLevel.h"

// Two texts that live as long as the object is in memory: they are neither filed nor copied.
class VyreImpRuntimeState : public VyreImpEnt {
    VYRE_DECLARE_CLASS(VyreImpRuntimeState);

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    virtual void clearTexts();

    CString value1, value2;
};

// The least that a product entity can be: it marks a passing state in the drawing.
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

// By the names under which other modules know the two ways to open one.
inline Quarn::ErrorStatus openRuntimeState(VyreDbRuntimeState*& state, OxDbObjectId id, OxDb::OpenMode mode,
                                           bool openErased = false) {
    return VyreDbRuntimeState::openObject(state, id, mode, openErased);
}
inline Quarn::ErrorStatus getRuntimeStateInTransaction(VyreDbRuntimeState*& state, OxDbObjectId id, OxDb::OpenMode mode,
                                                       bool openErased = false) {
    return VyreDbRuntimeState::openObjectInTransaction(state, id, mode, openErased);
}
