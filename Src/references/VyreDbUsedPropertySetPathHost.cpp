#include "references/VyreDbUsedPropertySetPathHost.h"

#include <algorithm>

#include "Utils/ModuleText.h"
#include "attributes/PropertySetPaths.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "filers/FieldFiler.h"
#include "filers/OxDbDxfFiler.h"
#include "frame/base/VyreUndoDisabler.h"

VYRE_DEFINE_CLASS(VyreDbUsedPropertySetPathHost, VyreDbObject, .creator = oxrxCreate<VyreDbUsedPropertySetPathHost>,
                  .dxfName = u"VYRE_USED_PROPERTY_SET_PATH_HOST", .module = vyreResourceModule, .dwgVersion = 26)

using Host = VyreDbUsedPropertySetPathHost;

// --- access through the drawing ---

OxDbObjectId Host::getHostId(OxDbDatabase* drawing, bool create) {
    OxDbObjectId id;
    if (!drawing) return id;
    const VyreUndoDisabler undoOff(drawing);  // if undo erased the object, its numbers would be used again
    const OxDbObjectId named = drawing->namedObjectsDictionaryId();
    const auto status = create ? findOrMakeEntry<Host>(named, entryName, id) : findEntry(named, entryName, id);
    return status ? OxDbObjectId() : id;
}

std::uint32_t Host::getPathIndex(OxDbDatabase* drawing, const CString& path) {
    const SmartObject<Host> host(getHostId(drawing, false));
    return host ? host->indexOfPath(path) : 0;
}

bool Host::getPath(CString& path, OxDbDatabase* drawing, std::uint32_t index) {
    const SmartObject<Host> host(getHostId(drawing, false));
    if (!host) return false;
    const auto found = host->byIndex_.find(index);
    if (found == host->byIndex_.end()) return false;
    path = found->second;
    return true;
}

CString getPropertySetPath(OxDbDatabase* drawing, std::uint32_t index) {
    CString path;
    Host::getPath(path, drawing, index);
    return path;
}

std::uint32_t getPropertySetPathIndex(OxDbDatabase* drawing, const CString& path) {
    return Host::getPathIndex(drawing, path);
}

std::uint32_t findOrAddPropertySetPath(OxDbDatabase* drawing, const CString& path) {
    if (const std::uint32_t known = Host::getPathIndex(drawing, path)) return known;
    const SmartObject<Host> host(Host::getHostId(drawing, true), OxDb::kForWrite);
    return host ? host->insertPath(path) : 0;
}

// --- paths ---

const Host::Paths& Host::paths() const {
    assertReadEnabled();
    return paths_;
}

std::uint32_t Host::indexOfPath(const CString& path) const {
    const auto found = paths().find(path);
    return found == paths_.end() ? 0 : found->second;
}

void Host::enter(const CString& path, std::uint32_t index) {
    paths_[path] = index;
    byIndex_[index] = path;
    nextIndex_ = std::max(nextIndex_, index + 1);
}

std::uint32_t Host::insertPath(const CString& path) {
    if (const std::uint32_t present = indexOfPath(path)) return present;
    KivDbObject::assertWriteEnabled();
    const std::uint32_t index = nextIndex_;
    enter(path, index);
    return index;
}

void Host::removePath(const CString& path) {
    const std::uint32_t index = indexOfPath(path);
    if (!index) return;
    const accessOxDbObjectForWrite writing(this);
    KivDbObject::assertWriteEnabled();
    paths_.erase(path);
    byIndex_.erase(index);
}

// --- filing ---

Quarn::ErrorStatus Host::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const {
    FieldWriter record(filer);
    Paths filed = paths_;
    if (filer->filerType() == OxDbDwgFiler::kFileFiler)
        std::erase_if(filed, [this](const auto& entry) { return leftOut_.contains(entry.first); });
    record.value(static_cast<std::uint32_t>(filed.size()));
    for (const auto& [path, index] : filed) {
        record.value(path);
        record.value(index);
    }
    return record.value(nextIndex_);
}

Quarn::ErrorStatus Host::dwgInFieldsVersioned(OxDbDwgFiler* filer, int) {
    FieldReader record(filer);
    // Undo keeps the present paths. Updates of references, which undo doesn't reverse, may have added some of them.
    if (filer->filerType() != OxDbDwgFiler::kUndoFiler) {
        paths_.clear();
        byIndex_.clear();
        nextIndex_ = 1;
    }
    std::uint32_t count = 0, next = 0;
    for (record.value(count); count && !record.status(); --count) {
        CString path;
        std::uint32_t index = 0;
        record.value(path);
        if (!record.value(index) && index) enter(path, index);
    }
    if (!record.value(next)) nextIndex_ = std::max(nextIndex_, next);
    return record.status();
}

static constexpr int numberGroup = 90, pathGroup = 300;

Quarn::ErrorStatus Host::dxfOutFieldsVersioned(OxDbDxfFiler* filer, int) const {
    filer->writeItem(numberGroup, static_cast<std::int64_t>(paths_.size()));
    for (const auto& [path, index] : paths_) {
        filer->writeItem(pathGroup, path.GetString());
        filer->writeItem(numberGroup, std::int64_t{index});
    }
    return filer->writeItem(numberGroup, std::int64_t{nextIndex_});
}

Quarn::ErrorStatus Host::dxfInFieldsVersioned(OxDbDxfFiler* filer, int) {
    paths_.clear();
    byIndex_.clear();
    nextIndex_ = 1;
    const auto number = [filer] {
        resbuf item;
        return !filer->readItem(item) && item.restype == numberGroup ? static_cast<std::uint32_t>(item.resval.rlong)
                                                                     : 0;
    };
    for (std::uint32_t count = number(); count; --count) {
        resbuf item;
        if (filer->readItem(item) || item.restype != pathGroup) return Quarn::eBadDxfSequence;
        const CString path = item.resval.rstring;
        if (const std::uint32_t index = number()) enter(path, index);
    }
    nextIndex_ = std::max(nextIndex_, number());
    return filer->filerStatus();
}
