#pragma once

#include "machine/VyreFilename.h"

// Sorts paths so that each folder is followed by everything below it, with nothing else in between.
// `VyreFilename::isBelow` defines what is below a folder. Paths that differ only in letter case or separators are
// separate keys, next to each other.
//
// This loop visits everything below `folder`:
//
//     for (auto at = folders.lower_bound(FolderOrder::Start{folder}); at != end && at->first.isBelow(folder); ++at)
struct FolderOrder {
    // A search key that sorts before everything below the folder, however the paths are spelt.
    struct Start {
        const VyreFilename& folder;
    };
    using is_transparent = void;

    bool operator()(const VyreFilename& a, const VyreFilename& b) const;
    bool operator()(const VyreFilename& path, const Start& start) const;
};
