#include "Utils/VyreSideDatabaseCache.h"

#include "machine/Clock.h"
#include "machine/Times.h"
#include "machine/VyreFilename.h"
#include "utilities/VyreProgress.h"

static std::unique_ptr<OxDbDatabase> readQuietly(const VyreFilename& file) {
    struct Quiet {
        Quiet() { VyreProgress::setProgressEnabled(false); }
        ~Quiet() { VyreProgress::setProgressEnabled(true); }
    } const quiet;
    auto drawing = std::make_unique<OxDbDatabase>(false, true);
    if (drawing->readDwgFile(file.text())) return nullptr;
    drawing->closeInput(true);
    return drawing;
}

OxDbDatabase* VyreSideDatabaseCache::getDatabase(const std::u16string& path) {
    const VyreFilename file = VyreFilename(TextView(path)).normalised();
    if (!file.exists()) return nullptr;

    const auto present = databasesByPath_.find(path);
    if (present != databasesByPath_.end()) {
        if ((nowTicks() - present->second.loadedAt) / ticksPerSecond <= maxAgeSeconds_)
            return present->second.database.get();
        present->second.database.reset();
    }
    auto drawing = readQuietly(file);
    if (!drawing) return nullptr;
    Entry& entry = databasesByPath_[path];
    entry = {std::move(drawing), nowTicks()};
    return entry.database.get();
}
