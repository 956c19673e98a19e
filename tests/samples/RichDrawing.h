#pragma once

#include "text/CString.h"

// Saves a drawing that contains as many kinds of data as possible: those of the sample module, of its users, and of the
// rest of the product. Nothing depends on its last line. Its last entity is a sign that another sign follows.
void makeRichDrawing(const CString& file);
