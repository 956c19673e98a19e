#pragma once

class CString;
class VyreAttribute;
class VyreEnumMap;

// Sets the value to the choice with this text. Also accepts a typed number if the enum map does. Returns false and
// changes nothing if there is no such choice or the attribute doesn't hold an integer.
bool readChoice(const VyreEnumMap& choices, const CString& text, VyreAttribute& value);
