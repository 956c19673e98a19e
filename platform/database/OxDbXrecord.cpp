/*
 * Holds a `resbuf` chain and a block of bytes, which are set independently of each other. They are
 * filed in that order, with the length in front of the bytes, so reading and writing must keep the
 * same sequence. `data` returns a copy, but `bytes` returns a reference to the stored block.
 */
#include "database/OxDbXrecord.h"

#include "filers/FieldFiler.h"
#include "filers/ResbufFiling.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbXrecord)

static const HostClasses classes{{u"OxDbXrecord", u"OxDbObject", oxrxCreate<OxDbXrecord>}};

ResbufChain OxDbXrecord::data() const {
    assertReadEnabled();
    return ResbufChain::copyOf(data_.get());
}

Quarn::ErrorStatus OxDbXrecord::setData(const resbuf* chain) {
    assertWriteEnabled();
    resbuf* copy = resbufCopy(chain);
    // A null chain is valid and clears the list. If copying fails, the old list is kept, because
    // `data_` is replaced only afterwards.
    if (chain && !copy) return Quarn::eOutOfMemory;
    data_.reset(copy);
    return Quarn::eOk;
}

const std::vector<std::uint8_t>& OxDbXrecord::bytes() const {
    assertReadEnabled();
    return bytes_;
}

Quarn::ErrorStatus OxDbXrecord::setBytes(const void* bytes, std::size_t length) {
    assertWriteEnabled();
    const auto* first = static_cast<const std::uint8_t*>(bytes);
    bytes_.assign(first, first + length);
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbXrecord::dwgOutFields(OxDbDwgFiler* filer) const {
    if (const auto status = OxDbObject::dwgOutFields(filer)) return status;
    writeResbuf(filer, data_.get());
    filer->writeUInt32(static_cast<std::uint32_t>(bytes_.size()));
    if (!bytes_.empty()) filer->writeBytes(bytes_.data(), bytes_.size());
    return filer->filerStatus();
}

Quarn::ErrorStatus OxDbXrecord::dwgInFields(OxDbDwgFiler* filer) {
    if (const auto status = OxDbObject::dwgInFields(filer)) return status;
    readResbuf(filer, data_);
    std::uint32_t length = 0;
    filer->readUInt32(length);
    // Tested before `resize`, so that a damaged length, such as 4000000000 with 100 bytes left,
    // doesn't cause a huge allocation.
    if (length > filer->remaining()) filer->setFilerStatus(Quarn::eEndOfFile);
    // Also catches errors from the two reads above. `bytes_` is still unchanged here, but `data_`
    // may already have been replaced.
    if (const auto status = filer->filerStatus()) return status;
    bytes_.resize(length);
    if (length) filer->readBytes(bytes_.data(), length);
    return filer->filerStatus();
}
