#pragma once

#include <map>
#include <set>
#include <unordered_map>

#include "dbobject/base/VyreDbObject.h"

// Numbers the properties of property sets that are used in the drawing's text. Text refers to a property by its number,
// and this object stores the number's path, such as "Roads:Owner". A number is never used again, not even after its
// path was removed.
class VyreDbUsedPropertySetPathHost : public VyreDbObject {
    VYRE_DECLARE_CLASS(VyreDbUsedPropertySetPathHost);

    // The key of this object in the dictionary of named objects.
    static constexpr char16_t entryName[] = u"VyreDbUsedPropertySetPathHost_baa91332-5602-4cca-994a-81510809577b";

    // Returns the drawing's only object of this class. If there is none, creates it, or returns the null id if `create`
    // is false.
    static OxDbObjectId getHostId(OxDbDatabase* drawing, bool create);
    // Return 0 or false if the drawing doesn't have the path or the index. They never create anything.
    static std::uint32_t getPathIndex(OxDbDatabase* drawing, const CString& path);
    static bool getPath(CString& path, OxDbDatabase* drawing, std::uint32_t index);

    // Paths are case-sensitive.
    using Paths = std::map<CString, std::uint32_t>;
    const Paths& paths() const;
    std::uint32_t indexOfPath(const CString& path) const;
    // Returns the number of the path. Adds the path if it is new.
    std::uint32_t insertPath(const CString& path);
    void removePath(const CString& path);
    // Leaves these paths out when the drawing is saved. The object itself keeps them, because undo may restore their
    // properties. This doesn't change the drawing, so the object may be open for read.
    void leaveOutOfFile(std::set<CString> paths) { leftOut_ = std::move(paths); }

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler* filer, int version) override;
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler* filer, int version) const override;

private:
    void enter(const CString& path, std::uint32_t index);

    Paths paths_;
    std::set<CString> leftOut_;
    std::unordered_map<std::uint32_t, CString> byIndex_;
    std::uint32_t nextIndex_ = 1;
};
