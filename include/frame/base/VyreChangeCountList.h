#pragma once

#include <utility>
#include <vector>

#include "runtime/ErrorStatus.h"

class OxDbDwgFiler;

// The number of changes for each id. Only drawings of some older versions contain such a list.
class VyreChangeCountList {
public:
    virtual ~VyreChangeCountList() = default;

    void clear() { entries.clear(); }
    // Appends the entries that are read. Stops at the first failure, so a wrong count in a damaged file does no harm.
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer);
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const;

    std::vector<std::pair<std::uint32_t, std::uint32_t>> entries;

private:
    template <class Fields>
    Quarn::ErrorStatus file(Fields record);
};
