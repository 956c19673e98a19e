#pragma once

#include "database/OxDbCurve.h"
#include "framework/KivDatabaseHalf.h"
#include "framework/KivGraphicsItem.h"

class KivDbEntityWarningData;
class KivImpEnt;
class KivStreamQuarn;

// Base class of the framework's entities.
class KivDbEntity : public KivImplementationOwner<OxDbCurve> {
public:
    OXRX_DECLARE_MEMBERS(KivDbEntity);

    // Classes with their own implementation pass true and then attach it.
    explicit KivDbEntity(bool noImplementation = false);
    ~KivDbEntity() override;

    // Returns null if the implementation isn't a `KivImpEnt`.
    KivImpEnt* entityImplementation() const;

    // Requests an update that runs when the entity is closed. Only product classes have such updates.
    virtual void markModified() {}
    // Returns the name of the class that users see.
    virtual CString classNameText(const OxRxClass* oxClass) const;
    virtual OxDbObjectId linkedId() const { return {}; }
    virtual CString parentName() const { return {}; }

    // Draws the entity, also when it is exploded. Returns whether there was anything to draw.
    virtual bool drawTo(KivStreamQuarn&) const { return false; }

    // Matrices for exploding: `explodeTransform` applies to everything that the entity draws, `blockTransform` to the
    // block references that result from it.
    virtual OxGeMatrix3d explodeTransform() const;
    virtual OxGeMatrix3d blockTransform() const { return {}; }

    // Highlight the parts of the entity that have these selection markers, and remove the highlighting.
    virtual void highlightMarkers(const std::vector<std::int64_t>&) const {}
    virtual void unhighlightMarkers(const std::vector<std::int64_t>&) const {}

    // Called after an object that this entity follows was modified and closed. This entity is then open for notify.
    virtual void ownerModified(const OxDbObject&) {}

    // Takes ownership of the warning, unless this fails. The warning is shown with the entity, but never filed.
    virtual Quarn::ErrorStatus addWarning(KivDbEntityWarningData* warning);
    const std::vector<std::unique_ptr<KivDbEntityWarningData>>& warnings() const { return warnings_; }

    int graphicsItemCount() const { return static_cast<int>(graphicsItems_.size()); }
    // If there is no such item, `graphicsItemAt` returns null and `removeGraphicsItemAt` does nothing.
    KivGraphicsItem* graphicsItemAt(int index) const;
    void removeGraphicsItemAt(int index);
    void addGraphicsItem(std::unique_ptr<KivGraphicsItem> item) { graphicsItems_.push_back(std::move(item)); }
    // Returns whether the graphics items are drawn into the stream.
    virtual bool mayDraw(const KivStreamQuarn&) const { return true; }

protected:
    // Entities are drawn separately for each viewport, because their display may depend on it. The display
    // representations draw first, then the warnings on top of them.
    bool subWorldDraw(OxGiWorldDraw*) override { return false; }
    void subViewportDraw(OxGiViewportDraw* draw) override;

private:
    std::vector<std::unique_ptr<KivDbEntityWarningData>> warnings_;
    std::vector<std::unique_ptr<KivGraphicsItem>> graphicsItems_;
};

// Lets all entities repair themselves after a damaged drawing was read. Returns the number of repairs.
int kivRepairEntities(const OxDbDatabase& drawing);
