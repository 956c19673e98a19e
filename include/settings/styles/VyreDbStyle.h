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
// Values that users set are attributes of the style. `setStyleId` assigns a style to an entity
// (dbobject/VyreOwnAttributes.h).
//
// In addition, a style has components, with a separate set for each kind of view. Components of table A say how lines
// are drawn, those of table B what else the framework draws. Each component has a key, which the derived class defines.
//
//     style->getComponentA(kBorder, kPlanView)->setLayerId(layer);  // the style must be open for write
//
// To add a component to a style class:
//
//     1. Define a key, such as `kBorder`.
//     2. Return its name from `componentNameA`. Components without a name are never shown.
//     3. Create it in `createDefaultComponentsA`: `addComponentA(kBorder, kPlanView)`. This is called only for new
//        styles.
//     4. In styles of older drawings, `getComponentA` returns null for this key. Call `addComponentA` for them, for
//        example when they are upgraded.
class VyreDbStyle : public VyreTypedOpen<VyreDbStyle, VyreDbXTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbStyle);

    using VyreTypedOpen::VyreTypedOpen;

    // ===== components =====
    // The kinds of views. Each has its own set of components. VyreDbDispRep::displayKindName uses the same numbers.
    enum View : std::uint32_t { kPlanView, kProfileView, kSectionView, kGraphView };
    // Return false if the set already has a component with that key, or if there is no such set.
    bool addComponentA(std::int32_t key, std::uint32_t set);
    bool addComponentB(std::int32_t key, std::uint32_t set);
    // Return null if there is no such component. If the style is open for write, the caller may change the component;
    // the change is recorded for undo.
    KivDisplayComponent* getComponentA(std::int32_t key, std::uint32_t set) const;
    KivSecondaryComponent* getComponentB(std::int32_t key, std::uint32_t set) const;
    // Change the key of a component. Return the component that had the new key before, or null.
    std::unique_ptr<KivDisplayComponent> rekeyComponentA(std::int32_t oldKey, std::int32_t newKey, std::uint32_t set);
    std::unique_ptr<KivSecondaryComponent> rekeyComponentB(std::int32_t oldKey, std::int32_t newKey, std::uint32_t set);
    void clearComponents();
    bool hasDisplayComponents(std::uint32_t set) const;
    bool hasAnyDisplayComponents() const;
    // Checks the references of a component. If the audit fixes errors, they are repaired and the function returns
    // `eFixedAllErrors`. Otherwise returns the status of the first error.
    static Quarn::ErrorStatus auditComponent(OxDbAuditInfo* info, OxDbObject* owner, KivDisplayComponent& component);

    // ===== styles of a drawing, by id =====
    // Lists the names and ids of the nodes below a node. `skipHidden` leaves out hidden styles, but not the styles
    // below them. `indent` indents the names by depth.
    static Quarn::ErrorStatus listChildStyles(const OxDbObjectId* node, VyreStrObjIdList& list, bool skipHidden,
                                              bool recursive, bool indent, int depth);
    static Quarn::ErrorStatus listChildStylesFromTop(const OxDbObjectId* node, VyreStrObjIdList& list, bool skipHidden,
                                                     bool recursive, bool indent) {
        return listChildStyles(node, list, skipHidden, recursive, indent, 0);
    }
    // Erases a style. Fails with `eObjectIsReferenced` if the document server reports that the style or one below it is
    // in use, and with status 107 if the style is in no drawing or already erased. The tree is unchanged after a
    // failure. This doesn't check for uses inside the drawing: call `OxDbDatabase::purge` for that.
    static Quarn::ErrorStatus eraseStyle(OxDbObjectId style);
    // Copies nodes, usually styles, into another drawing. All ids must belong to the same drawing. `conflicts` decides
    // what to do with nodes that the target already has; if it is null, they are kept. Returns
    // `eNotAllowedForThisProxy` if the target's tree was written by a later release.
    //
    // Layers and similar objects that a copied style refers to replace those of the same name in the target. If the
    // target has the class node of a class, only missing attributes are added to it. The drawing's unit, scale and
    // coordinate system aren't copied with the root settings, because they are stored outside the tree.
    static Quarn::ErrorStatus exportToDatabase(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target,
                                               VyreNameConflictRecord* conflicts = nullptr);
    // Copies nodes like the function above, but uses the drawing `temporary` for intermediate results. `temporary` is
    // null after this drawing has been inserted into the target.
    static Quarn::ErrorStatus exportToDatabase(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target,
                                               std::unique_ptr<OxDbDatabase>& temporary,
                                               VyreNameConflictRecord* conflicts = nullptr);

    // Sets `scale` to the scale of the viewport, see `getDrawingScaleFactor` in ViewportScales.h.
    Quarn::ErrorStatus getDrawingScale(double& scale, const OxRxObject* viewport) const;

    // ===== virtual functions, in the order of the interface =====
    // The first function gets the components of table A, but leaves out those without a name. The second function gets
    // those of table B. Both append to `names`, but replace the content of `components`.
    virtual void getDisplayComponents(std::vector<CString>& names, OxArray<KivDisplayComponent*>& components,
                                      std::uint32_t set) const;
    virtual void getSecondaryComponents(std::vector<CString>& names, OxArray<KivSecondaryComponent*>& components,
                                        std::uint32_t set) const;
    virtual CString componentNameA(std::int32_t /*key*/, std::uint32_t /*set*/) const { return {}; }
    virtual CString componentNameB(std::int32_t /*key*/, std::uint32_t /*set*/) const { return {}; }
    // Called for a new style that has no components yet, to create those of its class.
    virtual void createDefaultComponentsA() {}
    virtual void createDefaultComponentsB() {}
    virtual void initDefaultComponentsA() {}
    virtual void initDefaultComponentsB() {}
    virtual bool isStyleFlagSet() const { return false; }
    // These return `eInvalidInput` if the value can't be stored.
    virtual Quarn::ErrorStatus updateDateModified();
    virtual Quarn::ErrorStatus updateLastEditedBy();
    virtual bool removeComponentA(std::int32_t key, std::uint32_t set);
    virtual bool removeComponentB(std::int32_t key, std::uint32_t set);

    void beforeAddNew() override;
    void afterAddNew() override;
    void afterAddCopy() override { VyreDbStyle::afterAddNew(); }

    // ===== the style as an attribute bin =====
    // The lists of attributes for text, for name templates and for collections come from the class node of the objects
    // that the style is for.
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    using VyreDbXTreeNode::getAttrIds;
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    void getAttrIds(KivULongList& ids, const Key& key, bool flag) const override;
    void getNameTemplateAttrIds(KivULongList& ids, const Key& key) const override;
    // Returns 0xFFFFFFFF if the class of the style's objects isn't loaded.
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

// These check a reference of `owner`. If the audit fixes errors, a wrong id is replaced by a default, and the function
// returns `eFixedAllErrors`.
Quarn::ErrorStatus auditLayerId(OxDbAuditInfo* info, const OxDbObject* owner, OxDbObjectId& id);
Quarn::ErrorStatus auditLinetypeId(OxDbAuditInfo* info, const OxDbObject* owner, OxDbObjectId& id);
Quarn::ErrorStatus auditPlotStyleId(OxDbAuditInfo* info, const OxDbObject* owner, OxDbObjectId& id);
// Returns whether the document server's add-in reports the object as in use, or false if there is no add-in.
bool isObjectIdReferenced(OxDbObjectId id);
// Copies all blocks except those of layouts. Blocks of the same name in the target are replaced.
void copyBlockDefinitions(OxDbDatabase* source, OxDbDatabase* target);
// Returns an estimate in bytes for the styles of the working drawing.
std::uint64_t stylesMemoryUsage();
