#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "text/CString.h"

// The three conversions of a whole text. A word ends at white space; "12th" and "(north" become "12th" and "(North".
enum CaseCode : std::uint32_t { caseUpper = 2450, caseLower = 2451, caseWords = 2452 };

// Any other code changes nothing.
CString convertCase(const CString& text, std::uint32_t code);

// The pieces between separators, none of them empty. They look into the text, which must outlive them.
std::vector<std::u16string_view> tokensOf(TextView text, TextView separators);
