#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"
#include "text/CString.h"

// A file that a drawing depends on. Programs that pack drawings for sending use this list to include all necessary
// files.
struct VyreDependentFile {
    enum Flag : std::uint32_t { kSourceOfReference = 4 };

    VyreDependentFile(const CString& path, std::int32_t pathMode) : path(path), pathMode(pathMode) {}
    void addFlags(std::uint32_t more) { flags |= more; }

    CString path;
    std::int32_t pathMode;
    std::uint32_t flags = 0;
    CString referenceId;  // the same for all references to objects of one source drawing
    CString extraText;

    // Returns the handle in upper-case hexadecimal, or "0" if the object is in no drawing.
    static CString getHandleString(OxDbObjectId object) { return object.handle().text(); }
};

inline void addDependentFile(std::vector<VyreDependentFile>& files, const VyreDependentFile& file) {
    files.push_back(file);
}

// The new path of a file on which data references depend.
struct VyreFileRetarget {
    CString text;  // identifies the references: a list of handles, separated by ";", or a reference id
    CString path;
};
