#pragma once

#include <memory>
#include <vector>

#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "filers/FieldFiler.h"
#include "machine/Files.h"

// Writes and reads plain structs, each through its own `file(record)`, as a program without drawings would do. This is
// the reference for saving and opening drawings.
namespace bench {

template <class Plain>
auto makePlain(int count) {
    std::vector<std::unique_ptr<Plain>> made;
    for (int i = 0; i < count; ++i) made.push_back(std::make_unique<Plain>());
    return made;
}

template <class Plain>
void writePlain(const std::vector<std::unique_ptr<Plain>>& structs, const CString& path, OxDbDatabase& drawing) {
    constexpr std::size_t piece = 1 << 18;  // a single record for all would keep allocating new memory
    DwgRecord record(DwgRecord::Ids::handles);
    DwgRecorder filer(record, OxDbDwgFiler::kFileFiler, &drawing);
    ReplacementFile file(path);
    const auto write = [&] {
        file.write({reinterpret_cast<const char*>(record.bytes().data()), record.size()});
        record.clear();
    };
    for (const auto& each : structs) {
        each->file(FieldWriter(&filer));
        if (record.size() > piece) write();
    }
    write();
    keep(file.commit());
}

template <class Plain>
void readPlain(int count, const CString& path, OxDbDatabase& drawing) {
    const std::string bytes = *readWholeFile(path);
    const DwgRecord record(std::as_bytes(std::span(bytes)), DwgRecord::Ids::handles);
    DwgPlayer filer(record, OxDbDwgFiler::kFileFiler, &drawing);
    for (const auto& each : makePlain<Plain>(count)) each->file(FieldReader(&filer));
}

}  // namespace bench
