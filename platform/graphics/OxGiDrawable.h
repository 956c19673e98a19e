#pragma once

#include "runtime/OxDbObjectId.h"

class OxGiSubEntityTraits;
class OxGiWorldDraw;
class OxGiViewportDraw;
class OxDbExtents;

// Base class of everything that can be drawn, such as all database objects. The public functions call the overrules
// (OxGiDrawableOverrule.h) or, if there are none, the `sub…` function with the same name.
class OxGiDrawable : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxGiDrawable);

    virtual std::uint32_t setAttributes(OxGiSubEntityTraits* traits);
    // Returns true if everything is drawn. If it returns false, the host calls `viewportDraw` for each viewport.
    virtual bool worldDraw(OxGiWorldDraw* draw);
    virtual void viewportDraw(OxGiViewportDraw* draw);
    virtual std::uint32_t viewportDrawLogicalFlags(OxGiViewportDraw* draw);
    virtual bool isPersistent() const { return false; }
    virtual OxDbObjectId id() const { return {}; }
    virtual int drawableType() const { return 0; }
    virtual bool bounds(OxDbExtents&) const { return false; }
    virtual void setDrawStream(void* stream) { drawStream_ = stream; }
    virtual void* drawStream() const { return drawStream_; }
    virtual void setGsNode(void* node) { gsNode_ = node; }
    virtual void* gsNode() const { return gsNode_; }

protected:
    virtual std::uint32_t subSetAttributes(OxGiSubEntityTraits*) { return 0; }
    virtual bool subWorldDraw(OxGiWorldDraw*) { return true; }
    virtual void subViewportDraw(OxGiViewportDraw*) {}
    virtual std::uint32_t subViewportDrawLogicalFlags(OxGiViewportDraw*) { return 0; }

private:
    friend class OxGiDrawableOverrule;
    void* drawStream_ = nullptr;
    void* gsNode_ = nullptr;
};
