#pragma once

#include "runtime/OxDbObjectId.h"

class OxGsView;

// A view of a drawing. Code that only needs to know the drawing and its viewport accepts a view in place of a stream
// (KivStreams.h).
class KivView : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivView);

    explicit KivView(OxDbObjectId viewportId = {}, OxDbDatabase* database = nullptr, OxGsView* graphicsView = nullptr)
        : viewportId_(viewportId), database_(database), graphicsView_(graphicsView) {}

    OxDbObjectId viewportId() const { return viewportId_; }
    OxDbDatabase* database() const { return database_; }
    // Null if the view isn't displayed.
    OxGsView* graphicsView() const { return graphicsView_; }

private:
    const OxDbObjectId viewportId_;
    OxDbDatabase* const database_;
    OxGsView* const graphicsView_;
};
