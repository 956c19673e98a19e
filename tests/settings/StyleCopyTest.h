/*
 * Builds a source drawing and offers helpers that copy its content to another drawing and read
 * back what arrived. Before each test, the member initializers create the style and the
 * user-defined attribute, and the constructor then adds one entity that uses both. A test can loop
 * over the table of copy operations, running each against a target drawing, and then look up the
 * copied entity, style or layer there. Most helpers are static and take the drawing as a
 * parameter, so the same code serves source and target.
 */
#pragma once

#include "TreeTest.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbSymbolTable.h"
#include "dbobject/VyreDbEntity.h"
#include "geometry/OxGeMatrix3d.h"
#include "geometry/OxGePoint3d.h"
#include "settings/classes/VyreDbClassFolderNode.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/styles/VyreDbStyle.h"
#include "typeinfo/TextTypeInfos.h"

// Provides a drawing with an entity that has the style "Roads\Main". This style stores the value 1 in its attribute
// kGeneralDouble. The entity is on the layer "Signs", and this layer has the color 1.
class StyleCopyTest : public TreeTest {
protected:
    // The same attribute id plays two parts: on the entity it holds the style, and on the style
    // "Main" it holds a reference to the style "Ends".
    static constexpr std::uint32_t styleOfEntity = kGeneralObjectHardPointerId;

    // Can also be built on a target drawing to cause a name clash. With Styles{target, 2}, reading
    // 2 from "Main" after a copy means the target's style survived, while 1 means the source's
    // value replaced it.
    struct Styles {
        explicit Styles(OxDbDatabase& drawing, double value) {
            roads = addNode(VyreDbTreeNode::getStyleRootNode(&drawing, true), u"Roads");
            main = addNode<VyreDbStyle>(roads, u"Main");
            write(main)->setDouble(kGeneralDouble, value);
        }
        OxDbObjectId roads, main;
    };

    StyleCopyTest() {
        const SmartObject<OxDbBlockTableRecord> space(drawing.modelSpaceId(), OxDb::kForWrite);
        auto* const made = new VyreDbEntity;
        // EXPECT is used because googletest's fatal assertions do not compile in a constructor. A
        // failure is recorded and the setup continues.
        EXPECT_EQ(space->appendEntity(entity, made), Quarn::eOk);
        made->setLayer(addSigns(drawing, 1));
        made->setObjectId(styleOfEntity, source.main);
        // Differs from the class-wide "City", so a copy that reads "City" has lost the entity's
        // own value.
        made->setString(owner, u"Mine");
        const SmartObject<VyreDbClassFolderNode> folders(
            VyreDbClassFolderNode::getClassFolderNode(&drawing, VyreDbEntity::desc(), true), OxDb::kForWrite);
        EXPECT_TRUE(folders->createSubFolder(u"North"));
        EXPECT_TRUE(made->setParentFolderId(findChildByKey(folders->objectId(), key(u"North"))));
        made->close();
        // The entity's style refers to another style, which must be copied too.
        const OxDbObjectId ends = addNode<VyreDbStyle>(VyreDbTreeNode::getStyleRootNode(&drawing, true), u"Ends");
        // "Ends" lies directly under the style root and the entity does not refer to it, so the
        // link is from "Main".
        write(source.main)->setObjectId(kGeneralObjectHardPointerId, ends);
    }

    // Searches only inside "Roads", so it cannot find "Ends".
    static OxDbObjectId styleNamed(OxDbDatabase& in, const char16_t* name) {
        return findChildByKey(findChildByKey(VyreDbTreeNode::getStyleRootNode(&in, false), key(u"Roads")), key(name));
    }
    static double valueOf(OxDbObjectId style) { return read(style)->getDouble(kGeneralDouble); }
    static OxArray<OxDbObjectId> list(OxDbObjectId id) {
        OxArray<OxDbObjectId> ids;
        ids.append(id);
        return ids;
    }
    // A target can get its own "Signs" with another color, such as 2. colorOf then tells which of
    // the two layers a copied entity is on.
    static OxDbObjectId addSigns(OxDbDatabase& drawing, std::uint16_t color) {
        const SmartObject<OxDbSymbolTable> layers(drawing.layerTableId(), OxDb::kForWrite);
        auto* const layer = new OxDbLayerTableRecord;
        layer->setName(u"Signs");
        OxCmColor shown;
        shown.setColorIndex(color);
        layer->setColor(shown);
        OxDbObjectId id;
        EXPECT_EQ(layers->add(layer, id), Quarn::eOk);
        layer->close();
        return id;
    }
    static int colorOf(OxDbObjectId layer) { return SmartObject<OxDbLayerTableRecord>(layer)->color().colorIndex(); }

    // Returns the only entity in model space.
    static OxDbObjectId entityIn(OxDbDatabase& in) {
        const SmartObject<OxDbBlockTableRecord> space(in.modelSpaceId());
        // Returns in the first pass, so further entities would go unnoticed. An empty model space
        // gives a null id.
        for (const OxDbObjectId id : space->entities()) return id;
        return {};
    }

    // Adds an attribute to the class of entities, as users do. `value` applies to all entities that have no value of
    // their own.
    static std::uint32_t addOwner(OxDbDatabase& drawing, const char16_t* value) {
        const VyreAttributeTypeInfoString info;
        const GUID always{1, 0, 0, {}};
        const auto node = classNodeIn(drawing, true);
        const std::uint32_t id =
            node->createUserDefinedAttribute(VyreAtom(VyreAttribute::kSTRING), u"Owner", always, &info);
        node->setString(id, value);
        return id;
    }
    // Adds an attribute whose value refers to an object.
    std::uint32_t addAttribute(const char16_t* name, OxDbObjectId value) {
        // Relies on the class node that addOwner created during initialization, since classNodeIn
        // is called here without asking for creation.
        constexpr auto kind = VyreAttribute::kHARDPOINTER;
        const auto node = classNodeIn(drawing);
        const std::uint32_t id =
            node->createUserDefinedAttribute(VyreAtom(kind), name, {}, VyreAttribute::getTypeInfo(kind, &drawing));
        node->setObjectId(id, value);
        return id;
    }
    static SmartObject<VyreDbClassNode> classNodeIn(OxDbDatabase& drawing, bool create = false) {
        return SmartObject<VyreDbClassNode>(VyreDbClassNode::getClassNode(&drawing, VyreDbEntity::desc(), create),
                                            OxDb::kForWrite);
    }

    // Operations that copy objects to another drawing. `to` is the target drawing. Some operations create a new drawing
    // and store it in `to`.
    using Target = std::unique_ptr<OxDbDatabase>;
    // A plain function pointer allows no captures, so the source drawing and the entity are passed
    // in.
    struct Way {
        const char* name;
        void (*copy)(OxDbDatabase& from, OxDbObjectId entity, Target& to);
    };
    // The inserts and "objects" dereference `to`, so it must already hold a drawing. The first two
    // entries replace whatever it holds.
    static inline const Way ways[] = {
        {"write-block of objects",
         [](OxDbDatabase& from, OxDbObjectId entity, Target& to) {
             OxDbDatabase* made = nullptr;
             EXPECT_EQ(from.wblock(made, list(entity), OxGePoint3d()), Quarn::eOk);
             // Takes ownership of the new drawing. EXPECT does not stop on failure, so `to`
             // becomes empty if `made` is still null.
             to.reset(made);
         }},
        {"write-block of the drawing",
         [](OxDbDatabase& from, OxDbObjectId, Target& to) {
             OxDbDatabase* made = nullptr;
             EXPECT_EQ(from.wblock(made), Quarn::eOk);
             to.reset(made);
         }},
        {"insert", [](OxDbDatabase& from, OxDbObjectId,
                      Target& to) { EXPECT_EQ(to->insert(OxGeMatrix3d::kIdentity, &from), Quarn::eOk); }},
        {"write-block, then insert",
         [](OxDbDatabase& from, OxDbObjectId entity, Target& to) {
             OxDbDatabase* made = nullptr;
             EXPECT_EQ(from.wblock(made, list(entity), OxGePoint3d()), Quarn::eOk);
             // Owns the intermediate drawing until the insert is done and destroys it on return,
             // so tests examine `to` after it is gone.
             const Target between(made);
             EXPECT_EQ(to->insert(OxGeMatrix3d::kIdentity, made), Quarn::eOk);
         }},
        {"objects",
         [](OxDbDatabase& from, OxDbObjectId entity, Target& to) {
             // The mapping is dropped on return, so tests must find the copies by searching the
             // target.
             OxDbIdMapping map;
             EXPECT_EQ(from.wblockCloneObjects(list(entity), to->modelSpaceId(), map, OxDb::kKeepPresent), Quarn::eOk);
         }},
    };

    // Initialized in declaration order after the base class and before the constructor body, which
    // needs both `source.main` and `owner`.
    const Styles source{drawing, 1};
    const std::uint32_t owner = addOwner(drawing, u"City");
    OxDbObjectId entity;
};
