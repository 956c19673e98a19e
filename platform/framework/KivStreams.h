#pragma once

#include <vector>

#include "database/OxDbEntity.h"
#include "graphics/OxGiDraw.h"

class OxGeCurve3d;

// The target that an entity of the framework is drawn into. Streams hide what the drawing is for: the host's display,
// or a list of host entities when the entity is exploded. Display representations draw only through streams.
//
// If a getter doesn't apply to a kind of stream, it returns null, 0 or false.
class KivStreamQuarn : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivStreamQuarn);

    KivStreamQuarn() = default;
    explicit KivStreamQuarn(const OxDbEntity* entity) : drawable_(const_cast<OxDbEntity*>(entity)) {}

    // --- what is drawn, and where ---
    OxGiDrawable* drawable() const { return drawable_; }
    OxDbEntity* entity() const { return dynamic_cast<OxDbEntity*>(drawable_); }
    virtual OxDbDatabase* database() const { return entity() ? entity()->database() : nullptr; }
    // `hostDraw` returns the host's draw object that the stream was created with. If that is null, callers use
    // `outerHostDraw`, which derived classes may override.
    virtual OxGiCommonDraw* hostDraw() const { return nullptr; }
    virtual OxGiCommonDraw* outerHostDraw() const { return hostDraw(); }
    // Returns null unless the stream draws for a single viewport.
    virtual OxGiViewportDraw* viewportDraw() const { return nullptr; }
    OxDbObjectId viewportId() const { return viewportDraw() ? viewportDraw()->viewportObjectId() : OxDbObjectId(); }
    std::int16_t viewportNumber() const { return viewportDraw() ? viewportDraw()->viewport().viewportId() : 0; }
    int regenType() const { return hostDraw() ? hostDraw()->regenType() : 0; }
    bool isDragging() const { return hostDraw() && hostDraw()->isDragging(); }
    // Returns the direction to the viewer, or the z axis if there is no viewport.
    OxGeVector3d viewDirection() const {
        return viewportDraw() ? viewportDraw()->viewport().viewDir() : OxGeVector3d::kZAxis;
    }
    // A flag that drawing code can pass on to the code that it calls. It is 0 by default. Code that changes it must
    // restore the old value after drawing.
    std::uint8_t contextFlag() const { return contextFlag_; }
    void setContextFlag(std::uint8_t flag) { contextFlag_ = flag; }

    // --- drawing ---
    // Colour, layer, linetype, fill and other properties of the pieces that are drawn next.
    virtual OxGiSubEntityTraits& properties() { return properties_; }
    virtual OxGeMatrix3d currentTransform() const;
    virtual void pushTransform(const OxGeMatrix3d& matrix);
    virtual void popTransform();
    virtual Quarn::ErrorStatus drawLine(const OxGePoint3d& start, const OxGePoint3d& end);
    Quarn::ErrorStatus drawCurve(const OxGeCurve3d& curve);
    // Draws a temporary entity with the entity's own properties. The stream doesn't keep a pointer to it.
    virtual Quarn::ErrorStatus drawEntity(const OxDbEntity& entity) = 0;

    // --- what depends on the kind of stream ---
    // Draws a whole drawable.
    virtual Quarn::ErrorStatus drawDrawable(OxGiDrawable& drawable);
    virtual bool canDrawCurves() const { return true; }
    virtual bool canDrawSolids() const { return true; }
    virtual bool isSectioning() const { return false; }
    virtual bool isPlainDisplay() const { return plain_ && !special_; }
    virtual bool isPublishing() const { return false; }
    virtual bool isHitTesting() const { return false; }
    virtual double curveDeviation() const { return 0.5; }
    virtual double scaleHint() const { return 1.0; }
    virtual bool optionC() const { return optionC_; }
    virtual void setOptionC(bool on) { optionC_ = on; }
    virtual bool supportsItems() const { return true; }
    virtual bool needsSolids() const { return false; }
    virtual bool needsTextures() const { return false; }

protected:
    explicit KivStreamQuarn(OxGiDrawable* drawable) : drawable_(drawable) {}

    bool plain_ = false, special_ = false, optionC_ = false;

private:
    // Gives the piece the stream's current properties, and draws it.
    Quarn::ErrorStatus drawPiece(OxDbEntity&& piece);

    OxGiDrawable* const drawable_ = nullptr;
    std::uint8_t contextFlag_ = 0;
    OxGiTraits properties_;
    std::vector<OxGeMatrix3d> transforms_;
};

// Draws through the host. Properties and transforms are those of the host's draw object.
class KivStreamOxGi : public KivStreamQuarn {
public:
    OXRX_DECLARE_MEMBERS(KivStreamOxGi);

    KivStreamOxGi() = default;
    KivStreamOxGi(OxGiWorldDraw* draw, OxGiDrawable* drawable) : KivStreamQuarn(drawable), draw_(draw) {}
    KivStreamOxGi(OxGiViewportDraw* draw, OxGiDrawable* drawable)
        : KivStreamQuarn(drawable), draw_(draw), viewportDraw_(draw) {}
    KivStreamOxGi(OxGiCommonDraw* draw, OxGiDrawable* drawable, OxDbDatabase* database)
        : KivStreamQuarn(drawable),
          draw_(draw),
          viewportDraw_(dynamic_cast<OxGiViewportDraw*>(draw)),
          database_(database) {}

    OxDbDatabase* database() const override { return database_ ? database_ : KivStreamQuarn::database(); }
    OxGiCommonDraw* hostDraw() const override { return draw_; }
    OxGiViewportDraw* viewportDraw() const override { return viewportDraw_; }
    OxGiSubEntityTraits& properties() override {
        return draw_ ? draw_->subEntityTraits() : KivStreamQuarn::properties();
    }
    OxGeMatrix3d currentTransform() const override;
    void pushTransform(const OxGeMatrix3d& matrix) override;
    void popTransform() override;
    Quarn::ErrorStatus drawLine(const OxGePoint3d& start, const OxGePoint3d& end) override;
    Quarn::ErrorStatus drawEntity(const OxDbEntity& entity) override;
    Quarn::ErrorStatus drawDrawable(OxGiDrawable& drawable) override;

private:
    OxGiCommonDraw* const draw_ = nullptr;
    OxGiViewportDraw* const viewportDraw_ = nullptr;
    OxDbDatabase* const database_ = nullptr;
};

// Deletes the entities of a list, from the index `from` to the end, and removes them from the list. To keep the
// entities, set `from` to the length of the list, or replace their pointers by null.
struct RemainingPieces {
    ~RemainingPieces() {
        for (int i = from; i < list.length(); ++i) delete static_cast<OxDbEntity*>(list[i]);
        list.setLogicalLength(from);
    }

    OxArray<void*>& list;
    int from = 0;
};

// Collects host entities that look like what is drawn, and appends them to a list. The caller owns them.
//
// Drawing code doesn't need to check each result: `status` returns the first error.
class KivStreamObjExplode : public KivStreamQuarn {
public:
    OXRX_DECLARE_MEMBERS(KivStreamObjExplode);

    KivStreamObjExplode() = default;
    KivStreamObjExplode(const OxDbEntity* entity, OxArray<void*>* entities)
        : KivStreamQuarn(entity), entities_(entities) {}

    Quarn::ErrorStatus drawEntity(const OxDbEntity& entity) override;
    // Breaks the drawable up. An entity is exploded; of anything else, the primitives that it draws are collected.
    Quarn::ErrorStatus drawDrawable(OxGiDrawable& drawable) override;
    Quarn::ErrorStatus status() const { return status_; }

private:
    void append(std::unique_ptr<OxDbEntity> piece);
    Quarn::ErrorStatus add(const OxDbEntity& entity);
    Quarn::ErrorStatus addPieces(OxGiDrawable& drawable);
    Quarn::ErrorStatus keep(Quarn::ErrorStatus status) {
        if (!status_) status_ = status;
        return status;
    }

    OxArray<void*>* const entities_ = nullptr;
    Quarn::ErrorStatus status_ = Quarn::eOk;
};

// The stream for the host's graphics system. It draws nothing and has no viewport: other code only checks its class.
class KivStreamGS : public KivStreamQuarn {
public:
    OXRX_DECLARE_MEMBERS(KivStreamGS);
    Quarn::ErrorStatus drawEntity(const OxDbEntity&) override { return Quarn::eNotImplementedYet; }
};
