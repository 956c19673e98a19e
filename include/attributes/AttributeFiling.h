#pragma once

#include <memory>
#include <vector>

#include "attributes/VyreAttribute.h"

// Filing of attributes beyond one value, which VyreAttribute does itself. `version` is the class version of the object
// that holds them; it decides on the form of some values.

// An attribute that may have no value: then only the id and the flag are filed, and null comes back.
Quarn::ErrorStatus writeAttribute(const VyreAttribute* attribute, OxDbDwgFiler* filer, int version, std::uint32_t id,
                                  bool flag);
Quarn::ErrorStatus readAttribute(OxDbDwgFiler* filer, int version, std::uint32_t& id, bool& flag,
                                 std::unique_ptr<VyreAttribute>& attribute);

// A count and the attributes, each with the flag, which readers drop. What was read before a failure stays.
Quarn::ErrorStatus writeAttributeVector(const std::vector<VyreAttribute>& attributes, OxDbDwgFiler* filer, int version,
                                        bool flag = false);
Quarn::ErrorStatus readAttributeVector(std::vector<VyreAttribute>& attributes, OxDbDwgFiler* filer, int version);

// An attribute's text for another drawing, where the paths of property sets have other numbers, and those of users'
// attributes in old texts mean something else. Defined with the fields.
CString fieldTextForDrawing(std::uint32_t id, const CString& text, OxDbDatabase* from, OxDbDatabase* to);
// The same for clones whose ids are translated. In files, fields know users' attributes by name: their numbers differ
// from process to process.
CString fieldTextForFiler(std::uint32_t id, const CString& text, const OxDbDwgFiler* filer);
// Any text of an object whose module is missing. Attributes keep their numbers, as in the rest of its record.
CString fieldTextOfMissing(const CString& text, OxDbDatabase* from, OxDbDatabase* to);

// Text with formatting, as bytes.
Quarn::ErrorStatus writeMText(OxDbDwgFiler* filer, int version, const CString& text);
Quarn::ErrorStatus readMText(OxDbDwgFiler* filer, int version, CString& text);
