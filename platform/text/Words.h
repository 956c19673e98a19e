#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "text/CString.h"

// The ways in which `convertCase` changes a string. `caseWords` capitalises the first letter of each word, unless a
// digit comes first: "12th" doesn't change, and "(north" becomes "(North". Words are separated by white space.
enum CaseCode : std::uint32_t { caseUpper = 2450, caseLower = 2451, caseWords = 2452 };

// Returns the string unchanged if the code isn't a CaseCode.
CString convertCase(const CString& text, std::uint32_t code);

// Splits text at the separators. Returns no empty parts. The result refers to `text`, which must outlive it.
std::vector<std::u16string_view> tokensOf(TextView text, TextView separators);
