#pragma once

#include <vector>

#include "database/OxDbEntity.h"
#include "graphics/OxGiDraw.h"

class OxGeCurve3d;

// What an entity of the framework is drawn into, whatever the picture is for: the host's display, or host entities that
// take the entity's place. Display representations know no other way to draw.
//
// A stream that doesn't know the answer to a question answers null, 0 or false.
class KivStreamQuarn : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivStreamQuarn);

    KivStreamQuarn() = default;
    explicit KivStreamQuarn(const OxDbEntity* entity) : drawable_(const_cast<OxDbEntity*>(entity)) {}

    // --- what is drawn, and for whom ---
    OxGiDrawable* drawable() const { return drawable_; }
    OxDbEntity* entity() const { return dynamic_cast<OxDbEntity*>(drawable_); }
    virtual OxDbDatabase* database() const { return entity() ? entity()->database() : nullptr; }
    // The host draw that it was made for, and the one that it draws for.
    virtual OxGiCommonDraw* hostDraw() const { return nullptr; }
    virtual OxGiCommonDraw* outerHostDraw() const { return hostDraw(); }
    // Null but for the drawing of one viewport.
    virtual OxGiViewportDraw* viewportDraw() const { return nullptr; }
    OxDbObjectId viewportId() const { return viewportDraw() ? viewportDraw()->viewportObjectId() : OxDbObjectId(); }
    std::int16_t viewportNumber() const { return viewportDraw() ? viewportDraw()->viewport().viewportId() : 0; }
    int regenType() const { return hostDraw() ? hostDraw()->regenType() : 0; }
    bool isDragging() const { return hostDraw() && hostDraw()->isDragging(); }
    // To the viewer; Z without a viewport.
    OxGeVector3d viewDirection() const {
        return viewportDraw() ? viewportDraw()->viewport().viewDir() : OxGeVector3d::kZAxis;
    }
    // For whoever draws with it: 0 at first. Who changes it gives it back after drawing.
    std::uint8_t contextFlag() const { return contextFlag_; }
    void setContextFlag(std::uint8_t flag) { contextFlag_ = flag; }

    // --- drawing ---
    // How the next pieces look: colour, layer, linetype, fill and so on.
    virtual OxGiSubEntityTraits& properties() { return properties_; }
    virtual OxGeMatrix3d currentTransform() const;
    virtual void pushTransform(const OxGeMatrix3d& matrix);
    virtual void popTransform();
    virtual Quarn::ErrorStatus drawLine(const OxGePoint3d& start, const OxGePoint3d& end);
    Quarn::ErrorStatus drawCurve(const OxGeCurve3d& curve);
    // A temporary entity, with its own properties. The stream takes what it needs at once.
    virtual Quarn::ErrorStatus drawEntity(const OxDbEntity& entity) = 0;

    // --- what kinds of streams answer differently ---
    // Hands the drawable on whole.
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
    // Gives a piece that is drawn by itself the present properties.
    Quarn::ErrorStatus drawPiece(OxDbEntity&& piece);

    OxGiDrawable* const drawable_ = nullptr;
    std::uint8_t contextFlag_ = 0;
    OxGiTraits properties_;
    std::vector<OxGeMatrix3d> transforms_;
};

// Draws through the host. Properties and transforms are those of the host's draw.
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

// Frees the pieces of a list from `from` on, unless somebody has taken them.
struct UntakenPieces {
    ~UntakenPieces() {
        for (int i = from; i < list.length(); ++i) delete static_cast<OxDbEntity*>(list[i]);
        list.setLogicalLength(from);
    }

    OxArray<void*>& list;
    int from = 0;
};

// Collects host entities in place of what is drawn, behind what the list holds already. The caller owns them.
//
// Who draws need not look at each answer: `status` is that of the first piece that couldn't be made.
class KivStreamObjExplode : public KivStreamQuarn {
public:
    OXRX_DECLARE_MEMBERS(KivStreamObjExplode);

    KivStreamObjExplode() = default;
    KivStreamObjExplode(const OxDbEntity* entity, OxArray<void*>* entities)
        : KivStreamQuarn(entity), entities_(entities) {}

    Quarn::ErrorStatus drawEntity(const OxDbEntity& entity) override;
    // Takes it apart: an entity by its own `explode`, anything else by what it draws.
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

// For the host's graphics system. Only its class matters: such a stream has no viewport.
class KivStreamGS : public KivStreamQuarn {
public:
    OXRX_DECLARE_MEMBERS(KivStreamGS);
    Quarn::ErrorStatus drawEntity(const OxDbEntity&) override { return Quarn::eNotImplementedYet; }
};
