#pragma once

#include "runtime/OxDbObjectId.h"

class OxGsView;

// A view of a drawing. It may stand where a drawing stream may, for whoever asks only what is seen and where.
class KivView : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivView);

    explicit KivView(OxDbObjectId viewportId = {}, OxDbDatabase* database = nullptr, OxGsView* graphicsView = nullptr)
        : viewportId_(viewportId), database_(database), graphicsView_(graphicsView) {}

    OxDbObjectId viewportId() const { return viewportId_; }
    OxDbDatabase* database() const { return database_; }
    // Null for a view that isn't shown.
    OxGsView* graphicsView() const { return graphicsView_; }

private:
    const OxDbObjectId viewportId_;
    OxDbDatabase* const database_;
    OxGsView* const graphicsView_;
};
