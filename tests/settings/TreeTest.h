#pragma once

#include "attributes/GeneralAttributes.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

// Drawings with a tree. Nodes are named by plain texts.
class TreeTest : public DrawingTest {
protected:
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
    // The names of a node's children, in order.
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
