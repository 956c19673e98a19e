#pragma once

#include "machine/VyreFilename.h"

// Keeps a map's folders as a tree is read: behind each stands what lies below it, as `VyreFilename::isBelow` says, and
// nothing else in between. Paths that differ only in letter case or in their separators are keys of their own, side by
// side.
//
//     for (auto at = folders.lower_bound(FolderOrder::Start{folder}); at != end && at->first.isBelow(folder); ++at)
struct FolderOrder {
    // Stands before all that lies below the folder, however that is written.
    struct Start {
        const VyreFilename& folder;
    };
    using is_transparent = void;

    bool operator()(const VyreFilename& a, const VyreFilename& b) const;
    bool operator()(const VyreFilename& path, const Start& start) const;
};
