#pragma once

#include "framework/KivStyleComponents.h"
#include "geometry/OxArray.h"
#include "settings/styles/ComponentTable.h"
#include "settings/tree/VyreDbXTreeNode.h"

class VyreNameConflictRecord;
class VyreStrObjIdList;

// A style says how objects look: their lines, text and symbols. The product's modules derive their styles from this
// class.
//
// Styles are nodes of the settings tree, below the node "styles". Styles can also be children of other styles.
//
//     using Node = VyreDbTreeNode;
//     const OxDbObjectId styles = Node::getStyleRootNode(drawing, true);
//     const OxDbObjectId signs = Node::addNode(styles, std::make_unique<VyreDbXTreeNode>(kSigns));
//     Node::addNode(signs, std::make_unique<RoadSignStyle>(VyreAtom::findOrCreate(u"standard", {})));
//
// Values that users set are attributes of the style.
//
// To add a style class for an entity class:
//
//     1. Derive it from this class, and register it with the host (frame/base/ClassRegistration.h):
//
//            class RoadSignStyle : public VyreDbStyle {
//                VYRE_DECLARE_CLASS(RoadSignStyle);
//                using VyreDbStyle::VyreDbStyle;
//            …
//            VYRE_DEFINE_CLASS(RoadSignStyle, VyreDbStyle, .creator = oxrxCreate<RoadSignStyle>,
//                              .dxfName = u"ROAD_SIGN_STYLE", .module = u"RoadSigns130")
//
//     2. Choose an id for the entity's attribute that contains the style, and set `styleAttribute` to it
//        (dbobject/VyreOwnAttributes.h). The kind must be kHARDPOINTER, so that the style is copied together with the
//        entity.
//     3. To let users choose the style in the property palette, add the attribute to `ownAttributes` too. Its type info
//        (typeinfo/ObjectIdTypeInfos.h) needs a list of the styles below the node `kSigns` (StyleEnumMaps.h):
//
//            auto style = std::make_unique<VyreAttributeTypeInfoEntityStyleId>();
//            style->setEnumMap(std::make_unique<VyreEnumListEntityStyleIdToStringDynamic>(kSigns));
//
//     4. Before the first entity is added to a drawing, create a standard style as shown above. Assign it to each new
//        entity by `setStyleId`.
//
// In addition, a style has components. Each component says how one part of an object is drawn, such as its border.
// Components A are for lines, components B for other elements such as hatches. A component has a key, which the derived
// class defines. There is a separate set of components for each kind of view.
//
//     style->getComponentA(kBorder, kPlanView)->setLayerId(layer);  // the style must be open for write
//
// To add a component to a style class:
//
//     1. Define a key, such as `kBorder`.
//     2. Return the component's name from `componentNameA`. Components without a name are never shown.
//     3. Create the component in `createDefaultComponentsA`: `addComponentA(kBorder, kPlanView)`. This function is
//        called only for new styles.
//     4. Styles in older drawings don't have the component, so `getComponentA` returns null. Call `addComponentA` for
//        them, for example when they are upgraded.
class VyreDbStyle : public VyreTypedOpen<VyreDbStyle, VyreDbXTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbStyle);

    using VyreTypedOpen::VyreTypedOpen;

    // ===== components =====
    // The kinds of views. A style has a separate set of components for each kind. In the functions below, the parameter
    // `set` is one of these numbers. VyreDbDispRep::displayKindName uses the same numbers.
    enum View : std::uint32_t { kPlanView, kProfileView, kSectionView, kGraphView };
    // Add a new component for one kind of view (`set`). Return false if there already is a component with this key for
    // that kind of view, or if `set` is invalid.
    bool addComponentA(std::int32_t key, std::uint32_t set);
    bool addComponentB(std::int32_t key, std::uint32_t set);
    // Return null if there is no component with this key for this kind of view (`set`). The caller may change the
    // component while the style is open for write. Undo then restores the component as it was before.
    KivDisplayComponent* getComponentA(std::int32_t key, std::uint32_t set) const;
    KivSecondaryComponent* getComponentB(std::int32_t key, std::uint32_t set) const;
    // Change the key of a component. If another component has the new key, remove and return that component. Otherwise,
    // return null.
    std::unique_ptr<KivDisplayComponent> rekeyComponentA(std::int32_t oldKey, std::int32_t newKey, std::uint32_t set);
    std::unique_ptr<KivSecondaryComponent> rekeyComponentB(std::int32_t oldKey, std::int32_t newKey, std::uint32_t set);
    void clearComponents();
    bool hasDisplayComponents(std::uint32_t set) const;
    bool hasAnyDisplayComponents() const;
    // Checks whether the component's layer, linetype and plot style exist. If one of them doesn't and the audit fixes
    // errors, the component gets a default instead, and the function returns `eFixedAllErrors`. Otherwise, returns the
    // status of the first error, or 0.
    static Quarn::ErrorStatus auditComponent(OxDbAuditInfo* info, OxDbObject* owner, KivDisplayComponent& component);

    // ===== styles of a drawing, by id =====
    // Adds the names and ids of the styles below a node to `list`. If `skipHidden` is set, leaves out hidden styles,
    // but not the styles below them. If `indent` is set, the names are indented to show the depth in the tree.
    static Quarn::ErrorStatus listChildStyles(const OxDbObjectId* node, VyreStrObjIdList& list, bool skipHidden,
                                              bool recursive, bool indent, int depth);
    static Quarn::ErrorStatus listChildStylesFromTop(const OxDbObjectId* node, VyreStrObjIdList& list, bool skipHidden,
                                                     bool recursive, bool indent) {
        return listChildStyles(node, list, skipHidden, recursive, indent, 0);
    }
    // Erases a style. Fails with `eObjectIsReferenced` if the document server reports that the style or a style below
    // it is in use. Fails with status 107 if the style isn't in a drawing or is already erased. After a failure, the
    // tree is unchanged. This function doesn't check whether the drawing itself uses the style. To find out, call
    // `OxDbDatabase::purge(ids, style)`, where `ids` contains the style and all styles below it: they are erased
    // together.
    static Quarn::ErrorStatus eraseStyle(OxDbObjectId style);
    // Copies nodes, usually styles, into another drawing. All ids must belong to the same drawing. If the target
    // already has one of the nodes, `conflicts` decides what to do; if `conflicts` is null, the target's node is kept.
    // Returns `eNotAllowedForThisProxy` if the target's settings tree was written by a later release.
    //
    // If a copied style uses layers or similar objects, these are copied too, and replace objects of the same name in
    // the target, except layer "0". References to entities become null, unless `ids` contains entities or the entity's
    // block is new in the target. Class nodes, which store what all objects of a class share, are merged: if the target
    // already has a node for the class, this node only gets the attributes that users have added and that it lacks. If
    // the root settings node is copied, the target keeps its unit, scale, coordinate system and project.
    static Quarn::ErrorStatus exportToDatabase(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target,
                                               VyreNameConflictRecord* conflicts = nullptr);
    // Copies nodes into another drawing in two steps: first into the empty drawing `temporary`, which is then inserted
    // into the target. After that, `temporary` is null.
    static Quarn::ErrorStatus exportToDatabase(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target,
                                               std::unique_ptr<OxDbDatabase>& temporary,
                                               VyreNameConflictRecord* conflicts = nullptr);

    // Sets `scale` to the scale at which objects are drawn. `viewport` is the stream or view that they are drawn to:
    // see `getDrawingScaleFactor` (ViewportScales.h).
    Quarn::ErrorStatus getDrawingScale(double& scale, const OxRxObject* viewport) const;

    // ===== virtual functions (don't reorder them: other modules are compiled against this order) =====
    // Return the components for one kind of view (`set`) with their names. `getDisplayComponents` returns the
    // components A that have a name, and `getSecondaryComponents` all components B. Both functions append to `names`,
    // but replace the content of `components`.
    virtual void getDisplayComponents(std::vector<CString>& names, OxArray<KivDisplayComponent*>& components,
                                      std::uint32_t set) const;
    virtual void getSecondaryComponents(std::vector<CString>& names, OxArray<KivSecondaryComponent*>& components,
                                        std::uint32_t set) const;
    virtual CString componentNameA(std::int32_t /*key*/, std::uint32_t /*set*/) const { return {}; }
    virtual CString componentNameB(std::int32_t /*key*/, std::uint32_t /*set*/) const { return {}; }
    // Called for a new style that has no components yet. A derived class creates its components here.
    virtual void createDefaultComponentsA() {}
    virtual void createDefaultComponentsB() {}
    virtual void initDefaultComponentsA() {}
    virtual void initDefaultComponentsB() {}
    virtual bool isStyleFlagSet() const { return false; }
    // Store the current time as the time of the last change, or the current user as its author. Return `eInvalidInput`
    // if the value can't be stored.
    virtual Quarn::ErrorStatus updateDateModified();
    virtual Quarn::ErrorStatus updateLastEditedBy();
    virtual bool removeComponentA(std::int32_t key, std::uint32_t set);
    virtual bool removeComponentB(std::int32_t key, std::uint32_t set);

    void beforeAddNew() override;
    void afterAddNew() override;
    void afterAddCopy() override { VyreDbStyle::afterAddNew(); }

    // ===== reading and writing attributes =====
    // A style is made for objects of one class, such as road signs. `getAttrIds(ids, key)` lists the attributes of the
    // style itself. `getAttrIds(ids, key, flag)`, `getNameTemplateAttrIds` and `getCollectionAttrIds` list attributes
    // of these objects. They find the class by its name, which a module must first store in the style's attribute
    // kGeneralFeatureRxClassName. Without this name, they list nothing.
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    using VyreDbXTreeNode::getAttrIds;
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    void getAttrIds(KivULongList& ids, const Key& key, bool flag) const override;
    void getNameTemplateAttrIds(KivULongList& ids, const Key& key) const override;
    // Returns 0xFFFFFFFF if the style is made for a class of objects that isn't loaded.
    std::uint32_t getCollectionAttrIds(KivULongList& ids, const Key& key, bool flag) const override;
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    void recordBeforeChange() const;
    template <class Call>
    bool queryClassNode(const Key& key, Call&& call) const;

    ComponentTable<KivDisplayComponent> tableA_;
    ComponentTable<KivSecondaryComponent> tableB_;
};

// Check whether the layer, linetype or plot style that `owner` uses exists. If it doesn't and the audit fixes errors,
// replace `id` by a default and return `eFixedAllErrors`.
Quarn::ErrorStatus auditLayerId(OxDbAuditInfo* info, const OxDbObject* owner, OxDbObjectId& id);
Quarn::ErrorStatus auditLinetypeId(OxDbAuditInfo* info, const OxDbObject* owner, OxDbObjectId& id);
Quarn::ErrorStatus auditPlotStyleId(OxDbAuditInfo* info, const OxDbObject* owner, OxDbObjectId& id);
// Asks the add-in of the document server whether the object is in use. Returns false if there is no add-in.
bool isObjectIdReferenced(OxDbObjectId id);
// Copies all blocks of `source` except those of layouts. Blocks with the same name in `target` are replaced.
void copyBlockDefinitions(OxDbDatabase* source, OxDbDatabase* target);
// Returns an estimate of the memory that the styles of the working drawing use, in bytes.
std::uint64_t stylesMemoryUsage();
