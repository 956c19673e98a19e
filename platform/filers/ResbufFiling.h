#pragma once

#include "filers/OxDbDwgFiler.h"
#include "runtime/resbuf.h"

// Writes a chain with the kinds of its values. Extended data and Xrecords are stored in this form.
Quarn::ErrorStatus writeResbuf(OxDbDwgFiler* filer, const resbuf* chain);
// After a failure, `chain` contains the values that were read so far.
Quarn::ErrorStatus readResbuf(OxDbDwgFiler* filer, ResbufChain& chain);
