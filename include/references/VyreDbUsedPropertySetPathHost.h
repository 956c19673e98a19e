#pragma once

#include <map>
#include <unordered_map>

#include "dbobject/base/VyreDbObject.h"

// The paths ("Definition:Property") of a drawing's property sets that its texts use. Texts name them by number, so a
// number is never given twice, not even when its path has gone.
class VyreDbUsedPropertySetPathHost : public VyreDbObject {
    VYRE_DECLARE_CLASS(VyreDbUsedPropertySetPathHost);

    static constexpr char16_t entryName[] =
        u"VyreDbUsedPropertySetPathHost_baa91332-5602-4cca-994a-81510809577b";  // among the named objects

    // Each drawing has one at most. Null when it has none and none was to be made.
    static OxDbObjectId getHostId(OxDbDatabase* drawing, bool create);
    // 0, or empty, for what the drawing doesn't have. Neither makes anything.
    static std::uint32_t getPathIndex(OxDbDatabase* drawing, const CString& path);
    static bool getPath(CString& path, OxDbDatabase* drawing, std::uint32_t index);

    // With case.
    using Paths = std::map<CString, std::uint32_t>;
    const Paths& paths() const;
    std::uint32_t indexOfPath(const CString& path) const;
    // Answers the number of a path that is there already.
    std::uint32_t insertPath(const CString& path);
    void removePath(const CString& path);

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler* filer, int version) override;
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler* filer, int version) const override;

private:
    void enter(const CString& path, std::uint32_t index);

    Paths paths_;
    std::unordered_map<std::uint32_t, CString> byIndex_;
    std::uint32_t nextIndex_ = 1;
};
