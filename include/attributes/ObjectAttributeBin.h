#pragma once

class CString;
class IVyreAttributeBin;
class OxDbObject;

// Return the attributes of an object, or null if the object is null or has no attributes. The bin is part of the
// object: never delete it, and use it only while the object is open.
IVyreAttributeBin* vyreGetAttributeBin(OxDbObject* object);
const IVyreAttributeBin* vyreGetAttributeBin(const OxDbObject* object);
// Gets the name by which users know the object. Returns false and leaves `name` unchanged if the object is null or has
// no name. Defined in settings/base/VyreBaseProtocols.cpp.
bool vyreGetDisplayName(OxDbObject* object, CString& name);
