#pragma once

class CString;
class IVyreAttributeBin;
class OxDbObject;

// The attributes of any object of a drawing, for as long as it is open: a part of the object, never to be deleted. Null
// for null and for objects that have none.
IVyreAttributeBin* vyreGetAttributeBin(OxDbObject* object);
const IVyreAttributeBin* vyreGetAttributeBin(const OxDbObject* object);
// What users call the object. False, and the text stays, for null and for objects without a name. Defined with the
// object model.
bool vyreGetDisplayName(OxDbObject* object, CString& name);
