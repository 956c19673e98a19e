#pragma once

#include <vector>

#include "database/OxDbObject.h"
#include "runtime/resbuf.h"

// Stores a list of values or a block of bytes in a drawing. Modules choose what the values mean.
class OxDbXrecord : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbXrecord);

    // Both functions copy the list.
    ResbufChain data() const;
    Quarn::ErrorStatus setData(const resbuf* chain);
    const std::vector<std::uint8_t>& bytes() const;
    Quarn::ErrorStatus setBytes(const void* bytes, std::size_t length);

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    ResbufChain data_;
    std::vector<std::uint8_t> bytes_;
};
