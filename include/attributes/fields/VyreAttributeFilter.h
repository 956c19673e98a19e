#pragma once

#include <memory>
#include <ranges>
#include <unordered_set>

#include "Utils/KivULongList.h"
#include "attributes/Categories.h"

class IVyreAttributeBin;
class OxDbDatabase;

// Selects attributes by their ids: for example only user-defined ones, only text, or only certain categories.
//
// To get selected ids from a bin, pass a list with a filter:
//
//     const VyreAttributeUDPFilter userDefined;
//     KivULongFilterList ids(userDefined);
//     bin.getAttrIds(ids);
//
// A filter may refer to a drawing or a bin, but never owns it. If an id has no type info, filters use the type info of
// its kind.
class VyreAttributeFilter {
public:
    virtual ~VyreAttributeFilter() = default;
    virtual std::unique_ptr<VyreAttributeFilter> clone() const = 0;
    virtual bool accept(std::uint32_t id) const = 0;
};

// Declares the functions that every filter has. Most filters only differ in `accept`.
#define VYRE_ATTRIBUTE_FILTER(Class)                              \
public:                                                           \
    std::unique_ptr<VyreAttributeFilter> clone() const override { \
        return std::make_unique<Class>(*this);                    \
    }                                                             \
    bool accept(std::uint32_t id) const override;                 \
    static_assert(true)

// --- filters that only need the id ---

// Accepts user-defined attributes.
class VyreAttributeUDPFilter : public VyreAttributeFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeUDPFilter);
};
// Accepts all attributes except built-in ones whose names begin with a GUID.
class VyreAttributeDynamicAttributesFilter : public VyreAttributeFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeDynamicAttributesFilter);
};
// Accepts text attributes that may contain property-field codes.
class VyreAttributeTextWithPropertiesFilter : public VyreAttributeFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeTextWithPropertiesFilter);
};
// Accepts the attributes that can be shown in the tags of numbered objects.
class VyreAttributeTagFilter : public VyreAttributeFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeTagFilter);
};

// --- filters with a list ---

// The base class of filters with a list that callers can change. Unless a derived class says otherwise, the filter
// refuses the ids in this list.
class VyreAttributeListFilter : public VyreAttributeFilter {
public:
    void Add(std::uint32_t id) { listed_.insert(id); }
    template <std::ranges::range Ids>
    void Add(const Ids& ids) {
        listed_.insert(std::begin(ids), std::end(ids));
    }
    void Remove(std::uint32_t id) { listed_.erase(id); }
    void Remove(const KivULongList& ids) {
        for (const std::uint32_t id : ids) listed_.erase(id);
    }
    void Clear() { listed_.clear(); }

protected:
    bool isListed(std::uint32_t id) const { return listed_.contains(id); }

private:
    std::unordered_set<std::uint32_t> listed_;
};

class VyreAttributeFilterOut : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeFilterOut);
};
using VyreAttributeGradingCriteriaFilter = VyreAttributeFilterOut;

// At first, the list contains the attributes that can't be used to define groups of points.
class VyreAttributePointGroupFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributePointGroupFilter);
    VyreAttributePointGroupFilter() { Initialize(); }
    void Initialize();
};

// Accepts only the ids in its list.
class VyreAttributeFilterIn : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeFilterIn);
};
// Accepts only the kinds in its list: see `VyreAttribute::Kind`.
class VyreAttributeAttrTypeFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeAttrTypeFilter);
};
// Accepts only the categories in its list. Refuses hidden attributes, and all attributes if there is no drawing.
class VyreAttributeCategoryFilterIn : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeCategoryFilterIn);
    explicit VyreAttributeCategoryFilterIn(OxDbDatabase* drawing) : drawing_(drawing) {}

private:
    OxDbDatabase* drawing_;
};

// The following two filters accept the parameters of rules for the parts of pipe networks. These parameters are the
// same in all drawings, so the drawing isn't used.
class VyreAttributePipeRulesFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributePipeRulesFilter);
    explicit VyreAttributePipeRulesFilter(OxDbDatabase* = nullptr) {}
};
class VyreAttributeStructureRulesFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeStructureRulesFilter);
    explicit VyreAttributeStructureRulesFilter(OxDbDatabase* = nullptr) {}
};

// --- filters for the pages of dialogs ---

// The following two filters use the type infos of the bin or, if it is null, those of the working drawing. They accept
// ids without a type info.
class VyreAttributeSurfaceStyleFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeSurfaceStyleFilter);
    // The pages of surface styles: 0 borders, 1 contours, 2 grid, 3 points, 4 triangles, 5 watersheds, 6 analysis, 7
    // everything except the level of detail.
    explicit VyreAttributeSurfaceStyleFilter(std::uint32_t page = 0, const IVyreAttributeBin* bin = nullptr)
        : page_(page), bin_(bin) {}

private:
    std::uint32_t page_;
    const IVyreAttributeBin* bin_;
};
class VyreAttributeLSCFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeLSCFilter);
    // The pages of label styles: 0 general, 1 dragged state, 2 everything.
    explicit VyreAttributeLSCFilter(std::uint32_t page = 0, const IVyreAttributeBin* bin = nullptr)
        : page_(page), bin_(bin) {}

private:
    std::uint32_t page_;
    const IVyreAttributeBin* bin_;
};
// Accepts the attributes in the categories for abbreviations.
class VyreAttributeAbbreviationsFilter : public VyreAttributeFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeAbbreviationsFilter);
    explicit VyreAttributeAbbreviationsFilter(OxDbDatabase* drawing) : drawing_(drawing) {}

private:
    OxDbDatabase* drawing_;
};

// --- attributes of entities ---

// Accepts groups of attributes. Selectors from 0 to 5 stand for groups of built-in attributes, and selector 6 for all
// user-defined ones. User-defined attributes can also be filtered by their classification and, if they are expressions,
// by the kind of entity for which they are defined.
class VyreAttributeEntityFilter : public VyreAttributeFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeEntityFilter);
    VyreAttributeEntityFilter(std::uint32_t selector, OxDbDatabase* drawing)
        : groups_(groupMask(selector)), drawing_(drawing) {}
    explicit VyreAttributeEntityFilter(OxDbDatabase* drawing) : VyreAttributeEntityFilter(0, drawing) {}

    virtual bool hasGroup(std::uint32_t selector) const { return groups_ & groupMask(selector); }
    virtual void addGroup(std::uint32_t selector) { groups_ |= groupMask(selector); }
    virtual void removeGroup(std::uint32_t selector) { groups_ &= ~groupMask(selector); }
    // Sets an atom: a classification, `VyreCategory::Unclassified`, or `VyreCategory::All`, which is the default.
    virtual void setClassification(std::uint32_t classification);
    // 0 stands for all kinds of entities.
    virtual void setEntityKind(std::uint32_t kind) { entityKind_ = kind; }
    // Returns 0 if the selector is unknown.
    static std::uint32_t groupMask(std::uint32_t selector) { return selector <= 6 ? 1u << selector : 0; }
    // The type info of an expression may contain a sub-category instead of the kind of entity. Returns the kind that
    // belongs to the sub-category, or the argument itself if there is none.
    static std::uint32_t entityKindOfSubCategory(std::uint32_t subCategory);

private:
    std::uint32_t groups_;
    std::uint32_t classification_ = VyreCategory::All;
    std::uint32_t entityKind_ = 0;
    OxDbDatabase* drawing_;
};

// --- attributes in settings dialogs ---

// Refuses the ids and categories in its lists. At first, these are the ones that settings dialogs don't show.
class VyreAttributeSettingsNodeFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeSettingsNodeFilter);
    explicit VyreAttributeSettingsNodeFilter(OxDbDatabase* drawing) : drawing_(drawing) { setDefaults(); }

    // Resets both lists to their initial content.
    virtual void Initialize() { setDefaults(); }
    void AddCategory(std::uint32_t category) { categories_.insert(category); }
    void RemoveCategory(std::uint32_t category) { categories_.erase(category); }
    void ClearCategories() { categories_.clear(); }

private:
    void setDefaults();

    std::unordered_set<std::uint32_t> categories_;
    OxDbDatabase* drawing_;
};
// Refuses only the attributes of the drawing's root settings node, because they are shown for all objects anyway.
class VyreAttributeRootSettingsNodeExclusionFilter : public VyreAttributeSettingsNodeFilter {
public:
    explicit VyreAttributeRootSettingsNodeExclusionFilter(OxDbDatabase* drawing);
    std::unique_ptr<VyreAttributeFilter> clone() const override {
        return std::make_unique<VyreAttributeRootSettingsNodeExclusionFilter>(*this);
    }
};
// Also refuses the conversion factors between survey feet and other units.
class VyreAttributeLandXMLSettingsNodeExclusionFilter : public VyreAttributeRootSettingsNodeExclusionFilter {
public:
    explicit VyreAttributeLandXMLSettingsNodeExclusionFilter(OxDbDatabase* drawing);
    std::unique_ptr<VyreAttributeFilter> clone() const override {
        return std::make_unique<VyreAttributeLandXMLSettingsNodeExclusionFilter>(*this);
    }
};
