#pragma once

#include <vector>

#include "text/CString.h"

class OxDbDatabase;
class OxDbObject;

// The errors that an audit has found so far. Objects report their errors here, and repair themselves if `fixErrors`
// returns true. What an object checks can depend on the pass.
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

    // Add a line to the report: what has the error, its value, why that is wrong, and the value that replaces it.
    void printError(const CString& name, const CString& value, const CString& validation, const CString& defaultValue);
    void printError(const OxDbObject* object, const CString& value, const CString& validation,
                    const CString& defaultValue);
    // Returns the lines of the report. Some errors are only counted and have no line.
    const std::vector<CString>& printed() const { return printed_; }

private:
    const bool fixErrors_;
    int pass_ = 1;
    int numErrors_ = 0;
    int numFixes_ = 0;
    std::vector<CString> printed_;
};

// Lets all objects check themselves in two passes, each in the order of their handles.
OxDbAuditInfo auditDatabase(OxDbDatabase& drawing, bool fix);
