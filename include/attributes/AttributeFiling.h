#pragma once

#include <memory>
#include <vector>

#include "attributes/VyreAttribute.h"

// Functions that read and write more than a single attribute value; for one value, see `VyreAttribute::dwgOut`.
// `version` is the class version of the object that owns the attributes. It determines the form of some values.

// Write and read an attribute that may have no value. In that case only its id and flag are written, and the reader
// gets null.
Quarn::ErrorStatus writeAttribute(const VyreAttribute* attribute, OxDbDwgFiler* filer, int version, std::uint32_t id,
                                  bool flag);
Quarn::ErrorStatus readAttribute(OxDbDwgFiler* filer, int version, std::uint32_t& id, bool& flag,
                                 std::unique_ptr<VyreAttribute>& attribute);

// Write and read the number of attributes and each attribute. The flag is written with each of them, but ignored by the
// reader. After a failure, the attributes read so far are kept.
Quarn::ErrorStatus writeAttributeVector(const std::vector<VyreAttribute>& attributes, OxDbDwgFiler* filer, int version,
                                        bool flag = false);
Quarn::ErrorStatus readAttributeVector(std::vector<VyreAttribute>& attributes, OxDbDwgFiler* filer, int version);

// Returns the text of attribute `id` as another drawing needs it. The numbers in its property-field codes are
// translated: in each drawing, a property of a property set can have another number, and so can a user-defined
// attribute in text from older versions. This function and the next two are defined in
// attributes/fields/PropertyFieldText.cpp.
CString fieldTextForDrawing(std::uint32_t id, const CString& text, OxDbDatabase* from, OxDbDatabase* to);
// Returns the text of attribute `id` as it has to be written. For copies into another drawing, this is the result of
// `fieldTextForDrawing`. For files, codes contain the names of user-defined attributes, because their numbers differ
// from process to process.
CString fieldTextForFiler(std::uint32_t id, const CString& text, const OxDbDwgFiler* filer);
// Translates any text of an object whose module is missing. Only the numbers of property sets are changed. The numbers
// of user-defined attributes are left unchanged, as in the rest of the object's record.
CString fieldTextOfMissingModule(const CString& text, OxDbDatabase* from, OxDbDatabase* to);

// Write and read text that contains formatting codes. It is stored as bytes.
Quarn::ErrorStatus writeMText(OxDbDwgFiler* filer, int version, const CString& text);
Quarn::ErrorStatus readMText(OxDbDwgFiler* filer, int version, CString& text);
