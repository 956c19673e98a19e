#pragma once

#include "machine/Times.h"
#include "text/CString.h"

class OxDbDatabase;
class VyreDatabaseDataVyreBase;

// Data about the drawing's file, in addition to its name.
//
// `lastWrite` is the time of the file when the drawing was read or saved. If the file has a later time now, it contains
// newer data. This is also true for a change that was made while the file was being read. The time is 0 if the drawing
// is new or contains newer data than any file.
struct DrawingFileTime {
    explicit DrawingFileTime(VyreDatabaseDataVyreBase&) {}

    FILETIME lastWrite;  // 0 if the drawing is new or contains newer data than any file
    CString saveTarget;  // the file that is being written while the drawing is saved

    // Returns null if the drawing has no product data.
    static DrawingFileTime* of(OxDbDatabase* drawing);
    void note(const CString& file);
};
