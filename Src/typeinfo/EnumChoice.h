#pragma once

class CString;
class VyreAttribute;
class VyreEnumMap;

// Sets a value that is a number to the choice of that text. A number may be typed too, if the map knows it. False, and
// no change, for everything else.
bool readChoice(const VyreEnumMap& choices, const CString& text, VyreAttribute& value);
