#pragma once

#include "text/CString.h"

// The locale whose order `CString::Collate` follows, such as "en-US".
CString textLocale();
