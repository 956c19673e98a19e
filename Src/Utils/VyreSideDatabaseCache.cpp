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

    Entry& known = databasesByPath_[path];
    if (known.database && (nowTicks() - known.loadedAt) / ticksPerSecond <= maxAgeSeconds_) return known.database.get();
    known.database.reset();  // before the file is read again, so that only one copy is in memory
    // While the file is read, listeners may clear the cache. So look for the entry again.
    Entry loaded{readQuietly(file), nowTicks()};
    return (databasesByPath_[path] = std::move(loaded)).database.get();
}
