#pragma once

#include <optional>

#include "database/OpenMode.h"

class KivSetupVars;
class OxDbDatabase;

// A drawing's set-up variables (KivSetupVars.h), open while the scope lives.
//
// A drawing without any gets them, if the module's services allow it. Making them changes the drawing's own unit
// variables, which the scope puts back at its end.
class KivVarsScope {
public:
    KivVarsScope(OxDbDatabase* drawing, OxDb::OpenMode mode);
    ~KivVarsScope();
    KivVarsScope(const KivVarsScope&) = delete;
    KivVarsScope& operator=(const KivVarsScope&) = delete;

    // 15 when there are none to be had.
    Quarn::ErrorStatus status() const { return vars_ ? Quarn::eOk : Quarn::eNullObjectPointer; }
    KivSetupVars* get() const { return vars_; }
    KivSetupVars* operator->() const { return vars_; }
    explicit operator bool() const { return vars_ != nullptr; }

private:
    struct UnitVariables {
        std::int16_t lunits, luprec, aunits, auprec;
        double angbase;
        std::int16_t insunits;
    };

    std::optional<UnitVariables> former_;
    KivSetupVars* vars_ = nullptr;
};
