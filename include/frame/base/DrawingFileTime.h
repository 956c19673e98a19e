#pragma once

#include "machine/Times.h"
#include "text/CString.h"

class OxDbDatabase;
class VyreDatabaseDataVyreBase;

// What is known of a drawing's file beside its name.
//
// The time tells which state of the file a drawing in memory shows: what is written later, even while the file is being
// read, is newer.
struct DrawingFileTime {
    explicit DrawingFileTime(VyreDatabaseDataVyreBase&) {}

    FILETIME lastWrite;  // when the drawing was read or saved; 0 for a new one, and for one that shows newer data
    CString saveTarget;  // while it is being saved

    // Null for a drawing without data.
    static DrawingFileTime* of(OxDbDatabase* drawing);
    void note(const CString& file);
};
