#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// A file that a drawing needs beside itself, for those who pack and send drawings.
struct VyreDependentFile {
    enum Flag : std::uint32_t { kSourceOfReference = 4 };

    VyreDependentFile(const CString& path, std::int32_t pathMode) : path(path), pathMode(pathMode) {}
    void addFlags(std::uint32_t more) { flags |= more; }

    CString path;
    std::int32_t pathMode;
    std::uint32_t flags = 0;
    CString referenceId;  // the same for all references to one source
    CString extraText;

    // Upper-case hexadecimal; "0" for an object in no drawing.
    static CString getHandleString(OxDbObjectId object) { return object.handle().text(); }
};

inline void addDependentFile(std::vector<VyreDependentFile>& files, const VyreDependentFile& file) {
    files.push_back(file);
}

// The file lies elsewhere now.
struct VyreFileRetarget {
    CString text;  // whom it concerns: handles with ";" between, or a reference id
    CString path;
};
