#pragma once

#include "text/CString.h"

// Makes a drawing with all that the sample module, its users and the rest of the product put into one, and saves it.
// Nothing depends on its last line; its last entity is a sign that another one follows.
void makeRichDrawing(const CString& file);
