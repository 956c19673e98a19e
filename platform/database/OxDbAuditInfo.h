#pragma once

#include <vector>

#include "text/CString.h"

class OxDbDatabase;
class OxDbObject;

// What an audit has found so far. Objects report to it, and repair themselves where `fixErrors` allows it; they do
// different work in pass 1 and later ones.
class OxDbAuditInfo {
public:
    explicit OxDbAuditInfo(bool fixErrors = false) : fixErrors_(fixErrors) {}

    bool fixErrors() const { return fixErrors_; }
    int pass() const { return pass_; }
    void setPass(int pass) { pass_ = pass; }

    void errorsFound(int count) { numErrors_ += count; }
    void errorsFixed(int count) { numFixes_ += count; }
    int numErrors() const { return numErrors_; }
    int numFixes() const { return numFixes_; }

    // One line of the report: what is wrong with which value, and what takes its place.
    void printError(const CString& name, const CString& value, const CString& validation, const CString& defaultValue);
    void printError(const OxDbObject* object, const CString& value, const CString& validation,
                    const CString& defaultValue);
    // Some errors are only counted.
    const std::vector<CString>& printed() const { return printed_; }

private:
    const bool fixErrors_;
    int pass_ = 1;
    int numErrors_ = 0;
    int numFixes_ = 0;
    std::vector<CString> printed_;
};

// Lets every object check itself, in handle order and two passes.
OxDbAuditInfo auditDatabase(OxDbDatabase& drawing, bool fix);
