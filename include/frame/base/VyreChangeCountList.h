#pragma once

#include <utility>
#include <vector>

#include "runtime/ErrorStatus.h"

class OxDbDwgFiler;

// Counts of changes by id. Only drawings of some older versions hold such a list.
class VyreChangeCountList {
public:
    virtual ~VyreChangeCountList() = default;

    void clear() { entries.clear(); }
    // Appends what it reads. A damaged count costs nothing: it ends at the first failed read.
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer);
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const;

    std::vector<std::pair<std::uint32_t, std::uint32_t>> entries;

private:
    template <class Fields>
    Quarn::ErrorStatus file(Fields record);
};
