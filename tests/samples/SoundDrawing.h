/*
 * Lets a test examine a whole drawing for contradictions between its objects. expectSound() first
 * checks the state of the drawing as a whole, then goes through its objects and compares what each
 * one lists with what the listed objects say about their owner. It hands objects that aren't
 * erased to expectKnown(), which compares them with the data kept for quick access. Failed
 * expectations don't stop the walk, so one call can report several contradictions. Call it when
 * nothing is open and no transaction is running, as both count as failures.
 */
#pragma once

#include "VyreDbRoadSign.h"
#include "assoc/VyreDbAssocDependency.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDictionary.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreBaseTransactionReactor.h"
#include "framework/KivAnchor.h"
#include "framework/KivDrawingState.h"
#include "projects/VyreProjectData.h"
#include "settings/TreeTest.h"

// Checks data that isn't stored in the object's record, but elsewhere for quick access: it must match the record.
inline void expectKnown(const OxDbObject& object, OxDbDatabase& in) {
    const OxDbObjectId id = object.objectId();
    // Adds the object's handle to each failure reported below, as the expectations themselves
    // don't tell which object is meant.
    SCOPED_TRACE(id.handle().value());
    if (const auto* const anchor = oxrxCast<KivObjectAnchor>(&object)) {
        // The followers are listed under the object they follow, and the entry is the anchor's
        // owner, not the anchor. An erased object needn't have its followers listed any more.
        for (const OxDbObjectId followed : anchor->referredObjects())
            EXPECT_TRUE(
                std::ranges::count(KivDrawingState::of(&in)->followers.followersOf(followed), anchor->ownerId()) ||
                followed.isErased());
    } else if (const auto* const dependency = oxrxCast<OxDbAssocDependency>(&object)) {
        OxDbObjectIdArray known;
        OxDbAssocDependency::dependenciesOnObject(dependency->dependsOn(), true, true, known);
        // A dependency that depends on nothing can't be found through an object, so it passes.
        EXPECT_TRUE(dependency->dependsOn().isNull() || known.contains(id));
    } else if (const auto* const definition = oxrxCast<VyreDbUserDefinedAttribute>(&object)) {
        EXPECT_TRUE(VyreAttribute::lookupTypeInfo(definition->attributeId(), &in));
    } else if (const auto* const sign = oxrxCast<VyreDbRoadSign>(&object)) {
        // Compares both ways: a missing entry is a failure, and so is one left over from a sign
        // that no longer is a data reference.
        EXPECT_EQ(VyreProjectData::getProjectData(&in)->references().contains(id), sign->isDataReference());
    }
}

// Checks that no object of the drawing is open or lost, that each object that lists another one as its child owns it,
// and that no transaction is running.
inline void expectSound(OxDbDatabase& of) {
    // Has to come before the walk, which opens objects itself.
    EXPECT_EQ(openObjectCount(&of), 0);
    const auto* const transactions = getVyreBaseServices()->getDatabaseDataObject(&of);
    EXPECT_TRUE(transactions->state() == VyreBaseTransactionReactor::State::None && !transactions->isFinishing());
    EXPECT_EQ(lostNodesIn(of), u"");
    for (std::size_t i = 0; i < of.objects().size(); ++i) {
        const OxDbObjectId id = of.objects().idAt(i);
        const SmartObject<OxDbObject> object(id);
        // Objects that can't be opened are skipped here. If another object still lists one as its
        // child, the check of that parent reports it.
        if (!object) continue;
        // Looks from the parent to the child: the child must exist and name this very object as
        // its owner. `where` tells in the message which kind of list it was in.
        const auto owned = [&](OxDbObjectId child, const char* where) {
            const SmartObject<OxDbObject> there(child);
            EXPECT_TRUE(there && there->ownerId() == id)
                << where << ' ' << object->handle().value() << " lists " << child.handle().value();
        };
        if (const auto* const node = oxrxCast<VyreDbTreeNode>(&*object)) {
            KivULongList keys;
            node->getChildKeys(keys, false, {});
            for (const std::uint32_t key : keys) {
                OxDbObjectId child;
                // If the key isn't found, `child` stays null, and the next check fails as well.
                EXPECT_TRUE(node->findChildByKey(VyreAtom(key), child, false));
                owned(child, "node");
                // The way back: the child has to give the same key under which its parent lists
                // it.
                EXPECT_EQ(getTreeNodeKey(child), VyreAtom(key));
            }
        } else if (const auto* const block = oxrxCast<OxDbBlockTableRecord>(&*object)) {
            for (const OxDbObjectId entity : block->entities()) owned(entity, "block");
        } else if (const auto* const entries = oxrxCast<OxDbDictionary>(&*object)) {
            for (const auto& [name, entry, number] : entries->entries()) owned(entry, "dictionary");
        } else if (const auto* const sign = oxrxCast<VyreDbRoadSign>(&*object)) {
            // A sign may do without an anchor, but if it has one, it must own it.
            if (!sign->anchorId().isNull()) owned(sign->anchorId(), "sign");
            // The folder doesn't own the sign, so only its existence is checked. No folder at all
            // is fine.
            const OxDbObjectId folder = sign->getParentFolderId();
            EXPECT_TRUE(folder.isNull() || !folder.isErased()) << "sign in an erased folder";
        }
        // The data for quick access has to match only for objects that still count as present,
        // also taking into account what the id says about erasure.
        if (!id.isEffectivelyErased()) expectKnown(*object, of);
    }
}
