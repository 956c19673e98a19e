/*
 * Checks the relations between a drawing's objects: those that are set or added, their opposites
 * seen from the other object, and ownership, which is there without being added. The second test
 * checks how references are collected from an entity.
 */
#include "framework/KivRelations.h"

#include <gtest/gtest.h>

#include "database/OxDbDatabase.h"
#include "database/OxDbLine.h"
#include "database/OxDbSymbolTable.h"
#include "host/HostSession.h"

using Ids = std::vector<OxDbObjectId>;
using Kinds = std::vector<int>;

TEST(KivRelations, HaveOppositesAndIncludeOwners) {
    HostSession host;
    OxDbDatabase drawing;
    KivRelations& relations = *KivRelationManager::instance()->of(&drawing);
    // The two lists run in parallel: the object at an index is related by the kind at the same
    // index.
    const auto related = [&](OxDbObjectId id, bool incoming) {
        std::pair<Ids, Kinds> found;
        relations.related(id, incoming, found.first, found.second);
        return found;
    };
    const auto addLine = [&] {
        auto* const line = new OxDbLine;
        OxDbObjectId id;
        EXPECT_EQ(drawing.addOxDbObject(id, line), Quarn::eOk);
        line->close();
        return id;
    };
    const OxDbObjectId a = addLine(), b = addLine(), c = addLine();

    KivReferenceCollector references;
    references.addObject(b);
    references.addEntity(c);
    relations.setReferences(*OpenedObject<OxDbLine>(a), references);
    relations.addRelation(a, b, KivRelations::LocationReferenceOf);
    // Kinds 1 and 2 are seen from the other side as 0 and 3, so the line b lists a twice, as 0 and
    // 3.
    EXPECT_EQ(related(a, false), (std::pair{Ids{b, c, b}, Kinds{1, 1, 2}}));
    EXPECT_EQ(related(a, true), (std::pair{Ids{b, c, b}, Kinds{0, 0, 3}}));
    EXPECT_EQ(related(b, false), (std::pair{Ids{a, a}, Kinds{0, 3}}));
    references.ids = {c};
    relations.setReferences(*OpenedObject<OxDbLine>(a), references);
    // Setting references replaces the earlier ones, so b is lost as a reference but stays as a
    // location reference, which was added separately.
    EXPECT_EQ(related(a, false), (std::pair{Ids{b, c}, Kinds{2, 1}}));
    relations.removeRelations(a);
    // Removing the relations of a also clears them from the other side.
    EXPECT_EQ(related(b, false), std::pair(Ids(), Kinds()));

    const auto layers = related(drawing.layerTableId(), false);
    EXPECT_EQ(layers, (std::pair{Ids{drawing.layerZero()}, Kinds{KivRelations::OwnerOf}}));
    EXPECT_EQ(related(drawing.layerZero(), false),
              (std::pair{Ids{drawing.layerTableId()}, Kinds{KivRelations::OwnedBy}}));

    Ids lines;
    // Asks for the base class and gets the lines, in order of creation.
    relations.objectsOfKind(OxDbCurve::desc(), lines);
    EXPECT_EQ(lines, (Ids{a, b, c}));

    KivRelationManager::instance()->hasNoRelations = true;
    EXPECT_EQ(KivRelationManager::instance()->of(&drawing), nullptr);
    // The manager is shared, so the switch is put back for later tests.
    KivRelationManager::instance()->hasNoRelations = false;
}

TEST(KivReferenceCollector, ListsEachPointerOnce) {
    OxDbDatabase drawing;
    OxDbLine line;
    line.setLayer(drawing.layerZero());
    line.setLinetype(drawing.continuousLinetype());
    // The layer is used again here just to make a duplicate, so three pointers give two ids.
    line.setMaterial(drawing.layerZero());
    KivReferenceCollector references(2, &line, nullptr);
    EXPECT_EQ(references.fill(), Quarn::eOk);
    EXPECT_EQ(references.ids, (Ids{drawing.layerZero(), drawing.continuousLinetype()}));
}
