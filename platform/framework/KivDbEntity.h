#pragma once

#include "database/OxDbCurve.h"
#include "framework/KivDatabaseHalf.h"
#include "framework/KivGraphicsItem.h"

class KivDbEntityWarningData;
class KivImpEnt;
class KivStreamQuarn;

// The root of the framework's entities.
class KivDbEntity : public KivDatabaseHalf<OxDbCurve> {
public:
    OXRX_DECLARE_MEMBERS(KivDbEntity);

    // Classes with an implementation of their own ask for none here and attach theirs.
    explicit KivDbEntity(bool noImplementation = false);
    ~KivDbEntity() override;

    // Null where the implementation is none of an entity's.
    KivImpEnt* entityImplementation() const;

    // Asks for an update when the entity is closed; only product classes have one.
    virtual void markModified() {}
    // What people call the class.
    virtual CString classNameText(const OxRxClass* oxClass) const;
    virtual OxDbObjectId linkedId() const { return {}; }
    virtual CString parentName() const { return {}; }

    // Draws the entity, also when it is exploded. Whether there was something to draw.
    virtual bool drawTo(KivStreamQuarn&) const { return false; }

    // Of the entity as it is exploded, and of the block references that come out.
    virtual OxGeMatrix3d explodeTransform() const;
    virtual OxGeMatrix3d blockTransform() const { return {}; }

    // The parts that these selection markers stand for.
    virtual void highlightMarkers(const std::vector<std::int64_t>&) const {}
    virtual void unhighlightMarkers(const std::vector<std::int64_t>&) const {}

    // An object that this one follows was modified and closed. The entity is open for notify.
    virtual void ownerModified(const OxDbObject&) {}

    // Takes the warning over: it is shown with the entity and never filed. After a failure it stays the caller's.
    virtual Quarn::ErrorStatus addWarning(KivDbEntityWarningData* warning);
    const std::vector<std::unique_ptr<KivDbEntityWarningData>>& warnings() const { return warnings_; }

    int graphicsItemCount() const { return static_cast<int>(graphicsItems_.size()); }
    // Null and nothing where there is no such item.
    KivGraphicsItem* graphicsItemAt(int index) const;
    void removeGraphicsItemAt(int index);
    void addGraphicsItem(std::unique_ptr<KivGraphicsItem> item) { graphicsItems_.push_back(std::move(item)); }
    // Whether its items are shown there.
    virtual bool mayDraw(const KivStreamQuarn&) const { return true; }

protected:
    // Display depends on the viewport: there the representations of the entity's class draw it, with its warnings over
    // them.
    bool subWorldDraw(OxGiWorldDraw*) override { return false; }
    void subViewportDraw(OxGiViewportDraw* draw) override;

private:
    std::vector<std::unique_ptr<KivDbEntityWarningData>> warnings_;
    std::vector<std::unique_ptr<KivGraphicsItem>> graphicsItems_;
};

// After a recovering read: each entity mends what it can. Answers how much that was.
int kivRepairEntities(const OxDbDatabase& drawing);
