#pragma once

#include <concepts>
#include <memory>
#include <unordered_set>

#include "Utils/KivULongList.h"
#include "attributes/Categories.h"

class IVyreAttributeBin;
class OxDbDatabase;

// Chooses attributes by their ids: only those that users define, only texts, only some categories, …
//
// A caller puts a filter into the list that it hands to a bin, and gets the ids that it wants:
//
//     const VyreAttributeUDPFilter userDefined;
//     KivULongFilterList ids(userDefined);
//     bin.getAttrIds(ids);
//
// Filters know drawings and bins, but never own them. A type info is found as everywhere: an id without one of its own
// has that of its kind.
class VyreAttributeFilter {
public:
    virtual ~VyreAttributeFilter() = default;
    virtual std::unique_ptr<VyreAttributeFilter> clone() const = 0;
    virtual bool accept(std::uint32_t id) const = 0;
};

// What every filter has; most differ only in `accept`.
#define VYRE_ATTRIBUTE_FILTER(Class)                              \
public:                                                           \
    std::unique_ptr<VyreAttributeFilter> clone() const override { \
        return std::make_unique<Class>(*this);                    \
    }                                                             \
    bool accept(std::uint32_t id) const override;                 \
    static_assert(true)

// --- by the id alone ---

// Those that users define.
class VyreAttributeUDPFilter : public VyreAttributeFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeUDPFilter);
};
// All but built-in ones with a GUID in their names.
class VyreAttributeDynamicAttributesFilter : public VyreAttributeFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeDynamicAttributesFilter);
};
// Texts that may hold property-field codes.
class VyreAttributeTextWithPropertiesFilter : public VyreAttributeFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeTextWithPropertiesFilter);
};
// What the tags of numbered objects can show.
class VyreAttributeTagFilter : public VyreAttributeFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeTagFilter);
};

// --- by a list ---

// The base of filters with a list that callers fill. Unless a class says otherwise, it holds the ids to refuse.
class VyreAttributeListFilter : public VyreAttributeFilter {
public:
    void Add(std::uint32_t id) { listed_.insert(id); }
    template <class Ids>
    requires(!std::integral<Ids>) void Add(const Ids& ids) { listed_.insert(std::begin(ids), std::end(ids)); }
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

// Refuses from the start what groups of points can't be asked for.
class VyreAttributePointGroupFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributePointGroupFilter);
    VyreAttributePointGroupFilter() { Initialize(); }
    void Initialize();
};

// The ids in its list.
class VyreAttributeFilterIn : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeFilterIn);
};
// The kinds in its list, as in VyreAttribute::Kind.
class VyreAttributeAttrTypeFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeAttrTypeFilter);
};
// The categories in its list. Hidden attributes, and those without a type info of their own, have none. Nothing without
// a drawing.
class VyreAttributeCategoryFilterIn : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeCategoryFilterIn);
    explicit VyreAttributeCategoryFilterIn(OxDbDatabase* drawing) : drawing_(drawing) {}

private:
    OxDbDatabase* drawing_;
};

// The parameters of rules for the parts of pipe networks. They are the same in all drawings.
class VyreAttributePipeRulesFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributePipeRulesFilter);
    explicit VyreAttributePipeRulesFilter(OxDbDatabase* = nullptr) {}
};
class VyreAttributeStructureRulesFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeStructureRulesFilter);
    explicit VyreAttributeStructureRulesFilter(OxDbDatabase* = nullptr) {}
};

// --- by the categories that a page of a dialog shows ---

// The type infos are the bin's, or those of the working drawing without one. Ids without a type info pass.
class VyreAttributeSurfaceStyleFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeSurfaceStyleFilter);
    // The pages: 0 borders, 1 contours, 2 grid, 3 points, 4 triangles, 5 watersheds, 6 analysis, 7 all but the level of
    // detail.
    explicit VyreAttributeSurfaceStyleFilter(std::uint32_t page = 0, const IVyreAttributeBin* bin = nullptr)
        : page_(page), bin_(bin) {}

private:
    std::uint32_t page_;
    const IVyreAttributeBin* bin_;
};
class VyreAttributeLSCFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeLSCFilter);
    // The pages of label styles: 0 general, 1 dragged state, 2 all.
    explicit VyreAttributeLSCFilter(std::uint32_t page = 0, const IVyreAttributeBin* bin = nullptr)
        : page_(page), bin_(bin) {}

private:
    std::uint32_t page_;
    const IVyreAttributeBin* bin_;
};
class VyreAttributeAbbreviationsFilter : public VyreAttributeFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeAbbreviationsFilter);
    explicit VyreAttributeAbbreviationsFilter(OxDbDatabase* drawing) : drawing_(drawing) {}

private:
    OxDbDatabase* drawing_;
};

// --- what objects of a class have ---

// Built-in attributes by groups, which a selector from 0 to 5 names. Selector 6 stands for attributes that users
// define: those can also be chosen by their classification and, when they are expressions, by the kind of object that
// they are for.
class VyreAttributeEntityFilter : public VyreAttributeFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeEntityFilter);
    VyreAttributeEntityFilter(std::uint32_t selector, OxDbDatabase* drawing)
        : groups_(groupMask(selector)), drawing_(drawing) {}
    explicit VyreAttributeEntityFilter(OxDbDatabase* drawing) : VyreAttributeEntityFilter(0, drawing) {}

    virtual bool hasGroup(std::uint32_t selector) const { return groups_ & groupMask(selector); }
    virtual void addGroup(std::uint32_t selector) { groups_ |= groupMask(selector); }
    virtual void removeGroup(std::uint32_t selector) { groups_ &= ~groupMask(selector); }
    // An atom: of the classification, VyreCategory::Unclassified or, as at first, VyreCategory::All.
    virtual void setClassification(std::uint32_t classification);
    // 0 for any.
    virtual void setEntityKind(std::uint32_t kind) { entityKind_ = kind; }
    // 0 for an unknown selector.
    static std::uint32_t groupMask(std::uint32_t selector) { return selector <= 6 ? 1u << selector : 0; }
    // Expressions once named the kind of object that they are for by other codes. Any other code stays.
    static std::uint32_t entityKindOfSubCategory(std::uint32_t subCategory);

private:
    std::uint32_t groups_;
    std::uint32_t classification_ = VyreCategory::All;
    std::uint32_t entityKind_ = 0;
    OxDbDatabase* drawing_;
};

// --- what settings dialogs show ---

// Refuses ids and categories: from the start those that have no place in a dialog.
class VyreAttributeSettingsNodeFilter : public VyreAttributeListFilter {
    VYRE_ATTRIBUTE_FILTER(VyreAttributeSettingsNodeFilter);
    explicit VyreAttributeSettingsNodeFilter(OxDbDatabase* drawing) : drawing_(drawing) { setDefaults(); }

    // Back to the start.
    virtual void Initialize() { setDefaults(); }
    void AddCategory(std::uint32_t category) { categories_.insert(category); }
    void RemoveCategory(std::uint32_t category) { categories_.erase(category); }
    void ClearCategories() { categories_.clear(); }

private:
    void setDefaults();

    std::unordered_set<std::uint32_t> categories_;
    OxDbDatabase* drawing_;
};
// Refuses only what the drawing's root settings node has: all objects show that already.
class VyreAttributeRootSettingsNodeExclusionFilter : public VyreAttributeSettingsNodeFilter {
public:
    explicit VyreAttributeRootSettingsNodeExclusionFilter(OxDbDatabase* drawing);
    std::unique_ptr<VyreAttributeFilter> clone() const override {
        return std::make_unique<VyreAttributeRootSettingsNodeExclusionFilter>(*this);
    }
};
// Also the factors between the feet of surveys and other units.
class VyreAttributeLandXMLSettingsNodeExclusionFilter : public VyreAttributeRootSettingsNodeExclusionFilter {
public:
    explicit VyreAttributeLandXMLSettingsNodeExclusionFilter(OxDbDatabase* drawing);
    std::unique_ptr<VyreAttributeFilter> clone() const override {
        return std::make_unique<VyreAttributeLandXMLSettingsNodeExclusionFilter>(*this);
    }
};
