#pragma once

#include <cstdint>

#include "runtime/OxDbObjectId.h"
#include "runtime/OxHeap.h"

class OxDbDatabase;
class OxDbDwgFiler;
class OxDbObject;

// Base class of the components of a style that the framework draws with: the line of a curve, a symbol, a border. The
// style owns its components and files them with itself. It must also call `setOwner` and `setDatabase`.
class KivStyleComponent {
public:
    static void* operator new(std::size_t size) { return OxHeapAllocator<std::byte>().allocate(size); }
    static void operator delete(void* block) noexcept { oxdbFree(block); }

    void setOwner(const OxDbObject* owner) { owner_ = owner; }
    const OxDbObject* owner() const { return owner_; }
    void setDatabase(OxDbDatabase* drawing) { drawing_ = drawing; }
    OxDbDatabase* database() const { return drawing_; }

private:
    const OxDbObject* owner_ = nullptr;
    OxDbDatabase* drawing_ = nullptr;
};

// How something is drawn. The ids are filed as hard pointers, so that a layer in use isn't purged.
class KivDisplayComponent : public KivStyleComponent {
public:
    OxDbObjectId layerId() const { return layer_; }
    void setLayerId(OxDbObjectId layer) { layer_ = layer; }
    OxDbObjectId linetypeId() const { return linetype_; }
    void setLinetypeId(OxDbObjectId linetype) { linetype_ = linetype; }
    // The id is only used for kind 2, a named plot style.
    OxDbObjectId plotStyleId() const { return plotStyle_; }
    void setPlotStyle(std::int32_t kind, OxDbObjectId plotStyle) {
        plotStyleKind_ = kind;
        plotStyle_ = plotStyle;
    }

    bool isVisible = true;
    std::int32_t color = 256;  // by layer
    std::int32_t lineWeight = -1;
    double linetypeScale = 1;

    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer);
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer) const;

private:
    template <class Fields>
    void file(Fields& record);

    OxDbHardPointerId layer_, linetype_, plotStyle_;
    std::int32_t plotStyleKind_ = 0;
};

// How additional elements such as hatches are drawn.
class KivSecondaryComponent : public KivStyleComponent {
public:
    std::int32_t kind = 0;
    double angle = 0, scale = 1;

    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer);
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer) const;

private:
    template <class Fields>
    void file(Fields& record);
};
