#pragma once

class CString;
class VyreAttribute;
class VyreEnumMap;

// Reads the text of a choice, and sets `value` to this choice. If the enum map supports typed numbers, the text can
// also be the number of the choice. Returns false and changes nothing if there is no such choice or the attribute
// doesn't hold an integer.
bool readChoice(const VyreEnumMap& choices, const CString& text, VyreAttribute& value);
