// Users who do this and that in any order: every undo and every aborted transaction brings back what was there, to the
// last field, a file holds all of it, and whatever lists an object owns it.
//
// `WALK_SEED=7 WALK_LENGTH=200 WALK_TELL=1` takes another walk and tells of each step; `WALK_SKIP=,13,14,` leaves out
// actions.

#include <cstdlib>
#include <map>
#include <random>
#include <sstream>

#include "SampleModule.h"
#include "VyreDbRoadSign.h"
#include "attributes/GeneralAttributes.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbLine.h"
#include "database/OxTransactionManager.h"
#include "editor/PropertyPalette.h"
#include "filers/DwgRecorder.h"
#include "framework/KivAnchor.h"
#include "framework/KivObjectLists.h"
#include "settings/classes/VyreDbClassFolderNode.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/styles/VyreDbStyle.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "text/Encodings.h"
#include "typeinfo/TextTypeInfos.h"
#include "units/KivVarsScope.h"

namespace {

using Folder = VyreDbClassFolderNode;

class RandomWalkTest : public DrawingTest {
protected:
    static void SetUpTestSuite() { loadRoadSigns(); }

    struct Object {
        std::string name;
        DwgRecord record{DwgRecord::Ids::handles};
        bool operator==(const Object& other) const { return record == other.record; }
    };
    using Content = std::map<std::uint64_t, Object>;
    // Undo leaves those alone who watch a node, so they only count in files.
    static Content contentOf(const OxDbDatabase& of, OxDbDwgFiler::Type type = OxDbDwgFiler::kUndoFiler) {
        Content content;
        for (std::size_t i = 0; i < of.objects().size(); ++i) {
            const SmartObject<OxDbObject> object(of.objects().idAt(i));
            const bool isForFile = type == OxDbDwgFiler::kFileFiler;
            if (!object || object->objectId().isEffectivelyErased()) continue;
            Object& entry = content[object->handle().value()];
            entry.name = utf8Of(CString(object->isA()->name()));
            const bool isNode = oxrxCast<VyreDbTreeNode>(&*object);
            DwgRecorder recorder(entry.record, isNode ? type : OxDbDwgFiler::kFileFiler, object->database());
            EXPECT_EQ(object->dwgOutFields(&recorder), Quarn::eOk);
            if (isForFile)  // where erased objects are nobody's
                entry.record.changeIds([&](DwgKind, OxDbObjectId handle) {
                    const OxDbObjectId id = dwgIdOfHandle(object->database(), handle.value());
                    return id.isEffectivelyErased() ? OxDbObjectId() : handle;
                });
        }
        return content;
    }
    static void expectSame(const Content& now, const Content& then, const std::string& when) {
        if (now == then) return;
        ADD_FAILURE() << when;
        int shown = 0;
        for (const auto& [handle, object] : then) {
            const auto found = now.find(handle);
            if (found == now.end())
                std::cerr << "  gone: " << object.name << ' ' << handle << '\n';
            else if (found->second != object && ++shown < 4) {
                std::cerr << "  differs: " << object.name << ' ' << handle << '\n';
                std::istringstream a(found->second.record.toText()), b(object.record.toText());
                std::string x, y;
                for (int line = 0, told = 0; told < 6; ++line) {
                    const bool hasX = bool(std::getline(a, x)), hasY = bool(std::getline(b, y));
                    if (!hasX && !hasY) break;
                    if (!hasX) x = "-";
                    if (!hasY) y = "-";
                    if (x != y) ++told, std::cerr << "    " << line << ": now " << x << " | then " << y << '\n';
                }
            }
        }
        for (const auto& [handle, object] : now)
            if (!then.contains(handle)) std::cerr << "  new: " << object.name << ' ' << handle << '\n';
    }

    static OxDbObjectId folderOf(const VyreDbTreeNode& node) {
        const auto* const classNode = oxrxCast<VyreDbClassNode>(&node);
        return classNode ? classNode->folderId() : OxDbObjectId();
    }
    static void expectSound(OxDbDatabase& of) {
        EXPECT_EQ(openObjectCount(&of), 0);
        for (std::size_t i = 0; i < of.objects().size(); ++i) {
            const OxDbObjectId id = of.objects().idAt(i);
            const SmartObject<OxDbObject> object(id);
            if (!object) continue;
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
                    EXPECT_TRUE(node->findChildByKey(VyreAtom(key), child, false));
                    owned(child, "node");
                    EXPECT_EQ(getTreeNodeKey(child), VyreAtom(key));
                }
                const OxDbObjectId parent = node->ownerId();
                const SmartObject<VyreDbTreeNode> above(parent);
                EXPECT_TRUE(!above || id == folderOf(*above) || above->hasChildId(id, false))
                    << object->handle().value() << ' ' << utf8Of(CString(object->isA()->name())) << ' '
                    << utf8Of(CString(node->getAtom(kGeneralName).name(true))) << " isn't listed";
            } else if (const auto* const block = oxrxCast<OxDbBlockTableRecord>(&*object)) {
                for (const OxDbObjectId entity : block->entities()) owned(entity, "block");
            } else if (const auto* const entries = oxrxCast<OxDbDictionary>(&*object)) {
                for (const auto& [name, entry, number] : entries->entries()) owned(entry, "dictionary");
            } else if (const auto* const sign = oxrxCast<VyreDbRoadSign>(&*object)) {
                if (!sign->anchorId().isNull()) owned(sign->anchorId(), "sign");
                const OxDbObjectId folder = sign->getParentFolderId();
                EXPECT_TRUE(folder.isNull() || !folder.isErased()) << "sign in a folder that is gone";
            }
        }
    }

    // --- chance ---
    int below(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); }
    double length() { return below(1000) / 8.0; }
    CString word() { return CString(names[below(6)]); }
    VyreAtom key() { return VyreAtom::findOrCreate(word(), VyreAttribute::kATOM); }
    template <class List>
    OxDbObjectId any(const List& ids) {
        return ids.empty() ? OxDbObjectId() : ids[below(static_cast<int>(ids.size()))];
    }
    OxDbObjectId anySign() { return any(kivObjectsOfClass(&drawing, VyreDbRoadSign::desc())); }
    OxDbObjectId anyLine() { return any(kivObjectsOfClass(&drawing, OxDbLine::desc())); }
    OxDbObjectId anyNode(OxDbObjectId top) {
        std::vector<OxDbObjectId> ids{top};
        getAllDescendantIdsById(top, ids);
        return any(ids);
    }
    template <class T>
    static SmartObject<T> write(OxDbObjectId id) {
        return SmartObject<T>(id, OxDb::kForWrite);
    }
    OxArray<OxDbObjectId> someEntities() {
        OxArray<OxDbObjectId> ids;
        const SmartObject<OxDbBlockTableRecord> space(drawing.modelSpaceId());
        for (const OxDbObjectId id : space->entities())
            if (below(3) == 0) ids.append(id);
        return ids;
    }
    template <class T>
    void append(T* entity) {
        OxDbObjectId id;
        const auto space = write<OxDbBlockTableRecord>(drawing.modelSpaceId());
        ASSERT_EQ(space->appendEntity(id, entity), Quarn::eOk);
        entity->close();
    }

    // One thing that a user does; answers what it was.
    const char* act() {
        const OxDbObjectId id = anySign();
        const int what = below(37);
        static const char* const skipped = std::getenv("WALK_SKIP");
        if (skipped && std::string(skipped).find("," + std::to_string(what) + ",") != std::string::npos) return "-";
        switch (what) {
            case 0:
                append(new OxDbLine({length(), 0, 0}, {length(), 100, 0}));
                return "new line";
            case 1:
                append(new VyreDbRoadSign(word(), RoadSignKind(below(3)), {length(), 3, 0}));
                return "new sign";
            case 2:
                if (const auto sign = write<VyreDbRoadSign>(id)) {
                    sign->setString(kSignText, word());
                    sign->setDouble(kBoardHeight, 0.5 + length());
                    sign->setDescription(word());
                }
                return "attributes";
            case 3:
                if (const auto sign = write<VyreDbRoadSign>(id)) sign->setName(key());
                return "name";
            case 4:
                if (const auto sign = write<VyreDbRoadSign>(id)) {
                    sign->setLocation({length(), length(), 0});
                    sign->setRotation(length());
                }
                return "place";
            case 5:
            case 6:
                if (const auto sign = write<VyreDbRoadSign>(id)) {
                    auto* const anchor = new KivObjectAnchor;
                    anchor->addReference(below(2) ? anyLine() : anySign(), 0);
                    if ((below(2) ? sign->setAnchor(anchor) : sign->attachAnchor(anchor)) != Quarn::eOk) delete anchor;
                }
                return "anchor";
            case 7:
                if (const auto sign = write<VyreDbRoadSign>(id)) sign->releaseAnchor();
                return "release anchor";
            case 8:
            case 9:
                if (const auto line = write<OxDbLine>(anyLine()))
                    line->transformBy(OxGeMatrix3d().setToTranslation({length(), 1, 0}));
                return "move line";
            case 10:
                if (const auto sign = write<VyreDbRoadSign>(id)) sign->erase();
                return "erase sign";
            case 11:
                if (const auto line = write<OxDbLine>(anyLine())) line->erase();
                return "erase line";
            case 12: {
                OxDbIdMapping map;
                drawing.deepCloneObjects(someEntities(), drawing.modelSpaceId(), map);
                return "copy";
            }
            case 13: {
                OxDbIdMapping map;
                OxDbDatabase other(true, true);
                EXPECT_EQ(drawing.wblockCloneObjects(someEntities(), other.modelSpaceId(), map, OxDb::kKeepPresent),
                          Quarn::eOk);
                expectSound(other);
                EXPECT_EQ(drawing.insert(OxGeMatrix3d().setToTranslation({1, 0, 0}), &other, below(2),
                                         below(2) ? OxDb::kKeepPresent : OxDb::kReplacePresent),
                          Quarn::eOk);
                return "there and back";
            }
            case 14: {
                OxDbDatabase* made = nullptr;
                EXPECT_EQ(below(2) ? drawing.wblock(made) : drawing.wblock(made, someEntities(), {1, 1, 0}),
                          Quarn::eOk);
                const std::unique_ptr<OxDbDatabase> other(made);
                if (!other) return "wblock";
                expectSound(*other);
                OxDbObjectId block;
                if (below(2)) {
                    drawing.insert(block, word(), made);
                } else {
                    EXPECT_EQ(drawing.insert(OxGeMatrix3d::kIdentity, made), Quarn::eOk);
                }
                return "wblock and insert";
            }
            case 15:
            case 16:
                if (const auto node = write<VyreDbClassNode>(classNode)) {
                    const VyreAttributeTypeInfoString info;
                    const std::uint32_t made =
                        node->createUserDefinedAttribute(VyreAtom(VyreAttribute::kSTRING), word(), {}, &info);
                    if (made) users.push_back(made);
                }
                return "new user attribute";
            case 17:
                if (const auto node = write<VyreDbClassNode>(classNode); node && !users.empty())
                    below(2) ? node->setString(users[below(int(users.size()))], word())
                             : node->setDouble(kBoardHeight, length());
                return "class value";
            case 18:
                if (const auto node = write<VyreDbClassNode>(classNode); node && !users.empty())
                    node->removeUserDefinedAttribute(users[below(int(users.size()))]);
                return "remove user attribute";
            case 19:
                if (const auto sign = write<VyreDbRoadSign>(id); sign && !users.empty())
                    sign->setString(users[below(int(users.size()))], word());
                return "user attribute of a sign";
            case 20:
                if (const auto node = write<VyreDbClassNode>(classNode); node && !users.empty()) {
                    const OxDbObjectId to = node->getClassification(key());
                    if (const auto target = write<VyreDbTreeNode>(to))
                        node->moveUserDefinedAttribute(users[below(int(users.size()))], &*target);
                }
                return "classification";
            case 21:
            case 22:
                if (const auto folder = write<Folder>(anyNode(folders))) folder->createSubFolder(word());
                return "new folder";
            case 23:
                if (const auto sign = write<VyreDbRoadSign>(id)) sign->setParentFolderId(anyNode(folders));
                return "into a folder";
            case 24: {
                const OxDbObjectId from = anyNode(folders), to = anyNode(folders);
                const auto source = write<Folder>(from);
                const auto target = write<Folder>(to);
                if (source && target) source->moveSubFolder(key(), *target, below(2));
                return "move folder";
            }
            case 25:
                if (const auto folder = write<Folder>(anyNode(folders))) {
                    switch (below(3)) {
                        case 0:
                            folder->deleteSubFolder(word());
                            return "delete folder";
                        case 1:
                            folder->removeSubFolder(word(), below(2));
                            return "remove folder";
                        default:
                            folder->renameFolder(word());
                            return "rename folder";
                    }
                }
                return "folder";
            case 26:
                VyreDbTreeNode::addNewChildById(anyNode(styles), std::make_unique<VyreDbStyle>(key()));
                return "new style";
            case 27:
                if (const auto style = write<VyreDbStyle>(anyNode(styles))) {
                    style->addComponentA(below(4), below(4));
                    style->setDouble(kGeneralDouble, length());
                    if (below(2)) style->removeComponentA(below(4), below(4));
                }
                return "style";
            case 28: {
                const OxDbObjectId style = anyNode(styles);
                if (style == styles) return "-";
                if (below(2)) {
                    VyreDbStyle::eraseStyle(style);
                    return "erase style";
                }
                if (const auto node = write<VyreDbTreeNode>(style)) node->copyAsSibling(key(), false);
                return "copy style";
            }
            case 29:
                if (const auto sign = write<VyreDbRoadSign>(id))
                    sign->setObjectId(kGeneralObjectHardPointerId, anyNode(styles));
                return "style of a sign";
            case 30: {
                const OxDbObjectId found = VyreDbSettingsNode::findSettingsNodeByPath(
                    &drawing, word() + u"\\" + word(), VyreDbSettingsNode::PathMode::Find);
                const OxDbObjectId node =
                    found.isNull() ? VyreDbSettingsNode::getRootSettingsNode(&drawing, false) : found;
                if (const auto setting = write<VyreDbSettingsNode>(node)) {
                    setting->setDouble(kGeneralDouble, length());
                    setting->setEntryFlag(kGeneralDouble, below(2));
                    if (below(3) == 0) setting->removeAttribute(kGeneralDouble);
                }
                return "settings";
            }
            case 31:
            case 32:
                if (const auto sign = write<VyreDbRoadSign>(id)) sign->swapIdWith(below(2) ? anyLine() : anySign());
                return "trade ids";
            case 33: {
                OxDbObject* former = nullptr;
                if (oxdbOpenObject(former, anyLine(), OxDb::kForWrite)) return "-";
                auto* const line = new OxDbLine({length(), 0, 0}, {length(), 50, 0});
                const bool isDone = former->handOverTo(line) == Quarn::eObjectToBeDeleted;
                EXPECT_TRUE(isDone);
                line->close();
                delete former;
                return "another line in the place";
            }
            case 34:
            case 35:
                write<OxDbObject>(onDemand(below(onDemandCount)))->erase();
                if (below(2)) onDemand(below(onDemandCount));
                return "erase settings";
            default:
                if (const auto sign = write<VyreDbRoadSign>(id))
                    sign->transformBy(OxGeMatrix3d().setToTranslation({length(), 1, 0}));
                return "move sign";
        }
    }
    // By itself, because the palette makes a step of each edit.
    const char* editInPalette() {
        const OxDbObjectId id = anySign();
        PropertyPalette palette;
        if (id.isNull()) return "-";
        palette.select(std::vector{id, anySign()});
        if (const auto& rows = palette.rows(); !rows.empty())
            palette.edit(rows[below(int(rows.size()))], below(2) ? word() : CString(u"2.5"));
        return "palette";
    }

    // Anybody may ask for these at any time, and so make them, which is no step.
    static constexpr int onDemandCount = 7;
    OxDbObjectId onDemand(int which) {
        using Node = VyreDbSettingsNode;
        switch (which) {
            case 0:
                return KivVarsScope(&drawing, OxDb::kForRead)->objectId();
            case 1:
                return Node::getRootSettingsNode(&drawing, true);
            default: {
                static constexpr const char16_t* paths[] = {u"North", u"North\\Hill", u"South\\Hill", u"RoadSigns",
                                                            u"VyreAlignment"};
                return Node::findSettingsNodeByPath(&drawing, paths[which - 2], Node::PathMode::Create);
            }
        }
    }
    // What there is when somebody has asked for all of them.
    Content content() {
        const std::size_t position = drawing.undoLog().position();
        for (int which = 0; which < onDemandCount; ++which) onDemand(which);
        EXPECT_EQ(drawing.undoLog().position(), position);
        return contentOf(drawing);
    }
    void walk(unsigned seed, int length);

    const OxDbObjectId classNode = VyreDbClassNode::getClassNode(&drawing, VyreDbRoadSign::desc(), true);
    const OxDbObjectId folders = Folder::getClassFolderNode(&drawing, VyreDbRoadSign::desc(), true);
    const OxDbObjectId styles = VyreDbTreeNode::getStyleRootNode(&drawing, true);
    std::vector<std::uint32_t> users;
    std::mt19937 random;
    static constexpr const char16_t* names[] = {u"North", u"South", u"Hill", u"Bridge", u"Road 1", u"Ünder"};
};

void RandomWalkTest::walk(unsigned seed, int length) {
    random.seed(seed);
    const bool tells = std::getenv("WALK_TELL");
    editInPalette();
    savedAndRead();                          // both make settings that other modules expect
    std::vector<Content> states{content()};  // after each step
    std::size_t at = 0;
    std::string story;
    undoMark(&drawing);
    const std::size_t first = drawing.undoLog().position();
    for (int step = 0; step < length && !HasFailure(); ++step) {
        const int what = below(12);
        const std::size_t before = drawing.undoLog().position();
        std::string done;
        if (what < 2 && before > first && at > 0) {
            done = "undo";
            EXPECT_TRUE(undo(&drawing));
            expectSame(content(), states[--at], "undo");
        } else if (what == 2 && at + 1 < states.size()) {
            done = "redo";
            EXPECT_TRUE(redo(&drawing));
            expectSame(content(), states[++at], "redo");
        } else if (what == 3) {
            drawing.transactions().startTransaction();
            done = "aborted:";
            for (int i = below(4); i >= 0; --i) done += std::string(" ") + act() + ",";
            drawing.transactions().abortTransaction();
            expectSame(content(), states[at], "abort");
        } else if (what == 4 && step % 3 == 0) {
            done = "save";
            const auto again = savedAndRead();
            expectSame(content(), states[at], "the drawing after the save");
            expectSame(contentOf(*again, OxDbDwgFiler::kFileFiler), contentOf(drawing, OxDbDwgFiler::kFileFiler),
                       "what was read");
            expectSound(*again);
        } else {
            if (what == 5)
                done = editInPalette();
            else
                for (int i = below(3); i >= 0; --i) done += std::string(act()) + ", ";
            undoMark(&drawing);
            if (drawing.undoLog().position() != before) {
                states.resize(++at);
                states.push_back(content());
            } else
                expectSame(content(), states[at], "without a step");
        }
        if (tells) std::cerr << seed << '.' << step << ' ' << done << '\n';
        expectSound(drawing);
        story += "\n  " + done;
    }
    while (!HasFailure() && at > 0) {
        EXPECT_TRUE(undo(&drawing));
        expectSame(content(), states[--at], "undo of all");
    }
    if (HasFailure()) std::cerr << "seed " << seed << story << '\n';
}

}  // namespace

TEST_F(RandomWalkTest, NothingIsLostOrLeft) {
    const char* const seed = std::getenv("WALK_SEED");
    const char* const length = std::getenv("WALK_LENGTH");
    walk(seed ? std::atoi(seed) : 1, length ? std::atoi(length) : 60);
}
