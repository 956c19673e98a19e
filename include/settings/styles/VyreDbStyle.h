#pragma once

#include "framework/KivStyleComponents.h"
#include "geometry/OxArray.h"
#include "settings/styles/ComponentTable.h"
#include "settings/tree/VyreDbXTreeNode.h"

class VyreNameConflictRecord;
class VyreStrObjIdList;

// Says how objects look: their lines, texts, symbols. The product's modules derive their styles from this one.
//
// Styles hang in the tree of settings, below the node "styles" and below each other:
//
//     using Node = VyreDbTreeNode;
//     const OxDbObjectId styles = Node::getStyleRootNode(drawing, true);
//     const OxDbObjectId signs = Node::addNode(styles, std::make_unique<VyreDbXTreeNode>(kSigns));
//     Node::addNode(signs, std::make_unique<RoadSignStyle>(VyreAtom::findOrCreate(u"standard", {})));
//
// What users set is an attribute. An entity has the style that its `setStyleId` gets (dbobject/VyreOwnAttributes.h).
//
// Beside attributes a style has components for the four kinds of views: table A says how lines are drawn, table B what
// else the framework draws. A component has a key, which the deriving class gives a name.
//
//     style->addComponentA(kBorder, kPlanView);
//     style->getComponentA(kBorder, kPlanView)->setLayerId(layer);  // the style is open for write
//
// A new component is a key in the deriving class, its name in `componentNameA`, since one without a name is never
// shown, and its `addComponentA` in `createDefaultComponentsA`. Only new styles get it by that: in those of older
// drawings it is null until somebody adds it.
class VyreDbStyle : public VyreTypedOpen<VyreDbStyle, VyreDbXTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbStyle);

    using VyreTypedOpen::VyreTypedOpen;

    // ===== components =====
    // Kinds of views, which are the first four of VyreDbDispRep::displayKindName. Each is a set of components.
    enum View : std::uint32_t { kPlanView, kProfileView, kSectionView, kGraphView };
    // False when there is one with that key already, and for a set that is none of these views.
    bool addComponentA(std::int32_t key, std::uint32_t set);
    bool addComponentB(std::int32_t key, std::uint32_t set);
    // Null when there is none. Of a style that is open for write it may be changed, and undo brings back what it was.
    KivDisplayComponent* getComponentA(std::int32_t key, std::uint32_t set) const;
    KivSecondaryComponent* getComponentB(std::int32_t key, std::uint32_t set) const;
    // The caller gets what stood under the new key.
    std::unique_ptr<KivDisplayComponent> rekeyComponentA(std::int32_t oldKey, std::int32_t newKey, std::uint32_t set);
    std::unique_ptr<KivSecondaryComponent> rekeyComponentB(std::int32_t oldKey, std::int32_t newKey, std::uint32_t set);
    void clearComponents();
    bool hasDisplayComponents(std::uint32_t set) const;
    bool hasAnyDisplayComponents() const;
    // Repairs what a component refers to, where the audit may: `eFixedAllErrors` then, else the first thing that is
    // wrong.
    static Quarn::ErrorStatus auditComponent(OxDbAuditInfo* info, OxDbObject* owner, KivDisplayComponent& component);

    // ===== styles of a drawing, by id =====
    // Names and ids of what hangs below the node. `skipHidden` leaves out styles that say so themselves, not those
    // below them. `indent`: names are set in by their depth.
    static Quarn::ErrorStatus listChildStyles(const OxDbObjectId* node, VyreStrObjIdList& list, bool skipHidden,
                                              bool recursive, bool indent, int depth);
    static Quarn::ErrorStatus listChildStylesFromTop(const OxDbObjectId* node, VyreStrObjIdList& list, bool skipHidden,
                                                     bool recursive, bool indent) {
        return listChildStyles(node, list, skipHidden, recursive, indent, 0);
    }
    // `eObjectIsReferenced` while the document server's add-in knows that it is in use; what is in use in the drawing,
    // `OxDbDatabase::purge` tells. 107 when it is in no drawing or erased. After a failure it has its place still.
    static Quarn::ErrorStatus eraseStyle(OxDbObjectId style);
    // Copies nodes of one drawing, mostly styles, into another one, through a drawing that is made for that. The record
    // says what becomes of those that are there already; without one they stay. `eNotAllowedForThisProxy` for a target
    // whose tree was made by a later release.
    //
    // Layers and the like that a copied style points to replace their namesakes. A class node only gets what it lacks.
    // Root settings come without the drawing's unit, scale and coordinate system, which live outside the tree.
    static Quarn::ErrorStatus exportToDatabase(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target,
                                               VyreNameConflictRecord* conflicts = nullptr);
    // Through the given drawing. It is used up, and null, once it has been inserted.
    static Quarn::ErrorStatus exportToDatabase(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target,
                                               std::unique_ptr<OxDbDatabase>& temporary,
                                               VyreNameConflictRecord* conflicts = nullptr);

    // That of the viewport; see ViewportScales.h.
    Quarn::ErrorStatus getDrawingScale(double& scale, const OxRxObject* viewport) const;

    // ===== the operations that classes override, in the interface's order =====
    // The names come behind those that are there. Components of table A without a name are left out.
    virtual void getDisplayComponents(std::vector<CString>& names, OxArray<KivDisplayComponent*>& components,
                                      std::uint32_t set) const;
    virtual void getSecondaryComponents(std::vector<CString>& names, OxArray<KivSecondaryComponent*>& components,
                                        std::uint32_t set) const;
    virtual CString componentNameA(std::int32_t /*key*/, std::uint32_t /*set*/) const { return {}; }
    virtual CString componentNameB(std::int32_t /*key*/, std::uint32_t /*set*/) const { return {}; }
    // A new style without components gets those of its class here.
    virtual void createDefaultComponentsA() {}
    virtual void createDefaultComponentsB() {}
    virtual void initDefaultComponentsA() {}
    virtual void initDefaultComponentsB() {}
    virtual bool isStyleFlagSet() const { return false; }
    // `eInvalidInput` when it can't be stored.
    virtual Quarn::ErrorStatus updateDateModified();
    virtual Quarn::ErrorStatus updateLastEditedBy();
    virtual bool removeComponentA(std::int32_t key, std::uint32_t set);
    virtual bool removeComponentB(std::int32_t key, std::uint32_t set);

    void beforeAddNew() override;
    void afterAddNew() override;
    void afterAddCopy() override { VyreDbStyle::afterAddNew(); }

    // ===== the style as a bin =====
    // What its objects offer for texts, name templates and collections the node of their class says.
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    using VyreDbXTreeNode::getAttrIds;
    void getAttrIds(KivULongList& ids, const Key& key = vyreDefaultAttributeKey) const override;
    void getAttrIds(KivULongList& ids, const Key& key, bool flag) const override;
    void getNameTemplateAttrIds(KivULongList& ids, const Key& key) const override;
    // 0xFFFFFFFF when the class isn't there.
    std::uint32_t getCollectionAttrIds(KivULongList& ids, const Key& key, bool flag) const override;
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    void recordBeforeChange() const;
    template <class Call>
    bool askClass(const Key& key, Call&& call) const;

    ComponentTable<KivDisplayComponent> tableA_;
    ComponentTable<KivSecondaryComponent> tableB_;
};

// Each checks one reference of the owner, and repairs it where the audit may: `eFixedAllErrors` then.
Quarn::ErrorStatus auditLayerId(OxDbAuditInfo* info, const OxDbObject* owner, OxDbObjectId& id);
Quarn::ErrorStatus auditLinetypeId(OxDbAuditInfo* info, const OxDbObject* owner, OxDbObjectId& id);
Quarn::ErrorStatus auditPlotStyleId(OxDbAuditInfo* info, const OxDbObject* owner, OxDbObjectId& id);
// What the add-in for documents knows; false without it.
bool isObjectIdReferenced(OxDbObjectId id);
// All blocks but those of layouts; a block of the same name in the target is replaced.
void copyBlockDefinitions(OxDbDatabase* source, OxDbDatabase* target);
// Bytes, of the working drawing's styles.
std::uint64_t stylesMemoryUsage();
