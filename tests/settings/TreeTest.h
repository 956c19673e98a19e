#pragma once

#include <set>

#include "attributes/GeneralAttributes.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "frame/base/VyreUndoDisabler.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "settings/tree/VyreNameConflictRecord.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

// Returns the names of nodes that can't be reached from the root of the tree. They would be lost when the drawing is
// saved.
inline CString lostNodesIn(OxDbDatabase& in) {
    const OxDbObjectId top = VyreDbTreeNode::getRootNode(&in, false);
    std::vector<OxDbObjectId> ids{top};
    getAllDescendantIdsById(top, ids);
    // The folders in which users group objects aren't listed as children, so add them here.
    for (std::size_t i = 0; i < ids.size(); ++i)
        if (const SmartObject<VyreDbClassNode> node(ids[i]); node && !node->folderId().isNull()) {
            ids.push_back(node->folderId());
            getAllDescendantIdsById(node->folderId(), ids);
        }
    const std::set<OxDbObjectId> met(ids.begin(), ids.end());
    CString lost;
    for (std::size_t i = 0; i < in.objects().size(); ++i)
        if (const SmartObject<VyreDbTreeNode> node(in.objects().idAt(i));
            node && !node->objectId().isEffectivelyErased() && !met.contains(node->objectId()))
            lost += node->isA()->name() + CString(u" ") + node->getAtom(kGeneralName).name(true) + u"; ";
    return lost;
}

// Answers that existing nodes are replaced.
inline VyreNameConflictRecord replacingAll() {
    VyreNameConflictRecord record;
    record.setApplyToAll();
    record.setLastAnswer(VyreNameConflictRecord::kReplace);
    return record;
}

// Provides a drawing with an empty settings tree, and functions for adding and reading nodes.
class TreeTest : public DrawingTest {
protected:
    // New drawings already contain some nodes. Remove them, so that the tree is empty.
    TreeTest() {
        const VyreUndoDisabler undoOff(&drawing);
        write(findChildByKey(root, kClassNodesKey))->erase();
        removeChildByKey(root, kClassNodesKey);
    }

    static VyreAtom key(const char16_t* name) { return VyreAtom::findOrCreate(name, VyreAttribute::kATOM); }
    template <class Node = VyreDbTreeNode>
    static OxDbObjectId addNode(OxDbObjectId parent, const char16_t* name) {
        return VyreDbTreeNode::addNewChildById(parent, std::make_unique<Node>(key(name)));
    }
    OxDbObjectId addNode(const char16_t* name) { return addNode(root, name); }

    static SmartObject<VyreDbTreeNode> read(OxDbObjectId id) { return SmartObject<VyreDbTreeNode>(id); }
    static SmartObject<VyreDbTreeNode> write(OxDbObjectId id) {
        return SmartObject<VyreDbTreeNode>(id, OxDb::kForWrite);
    }
    static void erase(OxDbObjectId id) { write(id)->erase(); }
    // Returns the names of a node's children, in order.
    static CString childrenOf(OxDbObjectId id, bool includeErased = false) {
        KivULongList keys;
        read(id)->getChildKeys(keys, includeErased, {});
        CString names;
        for (const std::uint32_t key : keys)
            names += (names.IsEmpty() ? u"" : u" ") + CString(VyreAtom(key).name(true));
        return names;
    }
    static DwgRecord recordOf(OxDbObjectId id, OxDbDwgFiler::Type type = OxDbDwgFiler::kFileFiler) {
        DwgRecord record(DwgRecord::Ids::handles);
        DwgRecorder filer(record, type, id.database());
        EXPECT_EQ(read(id)->dwgOutFields(&filer), Quarn::eOk);
        return record;
    }

    const OxDbObjectId root = VyreDbTreeNode::getRootNode(&drawing, true);
};
