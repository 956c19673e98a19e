#pragma once

#include "filers/OxDbDwgFiler.h"
#include "runtime/resbuf.h"

// A chain as one value of a record, with the kinds of its values; extended data and Xrecords are filed so.
Quarn::ErrorStatus writeResbuf(OxDbDwgFiler* filer, const resbuf* chain);
// After a failure `chain` holds what was read so far.
Quarn::ErrorStatus readResbuf(OxDbDwgFiler* filer, ResbufChain& chain);
