// Changes a drawing at random, in the way users do, with functions from all rooms. Undo and aborted transactions must
// restore the drawing exactly, a saved file must contain everything, and each object that lists another one as its
// child must own it.
//
// Environment variables change the test: `WALK_SEED=7 WALK_LENGTH=200 WALK_TELL=1` selects other random numbers and
// prints each step, and `WALK_SKIP=,copy,bind,` leaves out steps. See RandomWalks.h.

#include <cstdlib>
#include <functional>
#include <random>

#include "RoadSignStyle.h"
#include "SampleModule.h"
#include "SoundDrawing.h"
#include "Utils/TransactionHelpers.h"
#include "VyreDbRoadSign.h"
#include "WidthFollower.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbLine.h"
#include "database/OxTransactionManager.h"
#include "editor/PropertyPalette.h"
#include "frame/VyreDataPurger.h"
#include "framework/KivAnchor.h"
#include "framework/KivObjectLists.h"
#include "machine/Files.h"
#include "projects/VyreDataShortcuts.h"
#include "properties/VyrePropertySetDefSpec.h"
#include "settings/TreeTest.h"
#include "settings/classes/VyreDbClassFolderNode.h"
#include "settings/styles/VyreDbStyle.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "support/DrawingContent.h"
#include "support/RandomWalks.h"
#include "typeinfo/TextTypeInfos.h"
#include "units/KivVarsScope.h"

namespace {

using Folder = VyreDbClassFolderNode;
using Settings = VyreDbSettingsNode;

// Keeps a drawing under test, a source drawing whose signs the data references point to, and a
// table of random steps. `walk` runs the steps and compares the drawing with the contents it
// recorded earlier.
class RandomWalkTest : public TreeTest {
protected:
    static void SetUpTestSuite() {
        loadRoadSigns();
        loadObjectProperties();
    }
    // The folder has to exist before `publish` saves into it. The loop fills `published` through
    // the reference, and closes each sign so that `publish` can open it for write.
    RandomWalkTest() {
        createFolderTree(u"C:\\Job");
        for (OxDbObjectId& id : published) {
            auto* const sign = new VyreDbRoadSign(u"", RoadSignKind::Warning, {});
            EXPECT_EQ(transAddToModelSpace(id, sign, &source), Quarn::eOk);
            sign->close();
        }
        publish();
    }
    ~RandomWalkTest() override {
        for (const char16_t* const file : {sourceFile, siteFile}) deleteFile(file);
    }

    // --- random values ---
    int below(std::size_t limit) { return static_cast<int>(random() % limit); }
    // Gives 0 to 124.875 in steps of an eighth, which a double holds without rounding.
    double length() { return below(1000) / 8.0; }
    CString word() {
        // With only six words, names often collide, so the steps also meet duplicates. The last
        // word isn't ASCII.
        static constexpr const char16_t* words[] = {u"North", u"South", u"Hill", u"Bridge", u"Road 1", u"Ünder"};
        return words[below(std::size(words))];
    }
    VyreAtom key() { return VyreAtom::findOrCreate(word(), VyreAttribute::kATOM); }
    // An empty list gives `T()` without using a random number: a null id for objects, or 0 for
    // attributes. Steps pass these on, so the functions they call also get such arguments.
    template <class T>
    T any(const std::vector<T>& list) {
        return list.empty() ? T() : list[below(list.size())];
    }
    OxDbObjectId anySign() { return any(kivObjectsOfClass(&drawing, VyreDbRoadSign::desc())); }
    OxDbObjectId anyLine() { return any(kivObjectsOfClass(&drawing, OxDbLine::desc())); }
    OxDbObjectId anyEntity() { return below(2) ? anyLine() : anySign(); }
    OxDbObjectId anyNode(OxDbObjectId top) {
        std::vector<OxDbObjectId> ids{top};
        getAllDescendantIdsById(top, ids);
        return any(ids);
    }
    // Takes each entity with a chance of one in three, so the result may be empty. The steps that
    // copy expect success in that case too.
    OxArray<OxDbObjectId> someEntities() {
        OxArray<OxDbObjectId> ids;
        const SmartObject<OxDbBlockTableRecord> space(drawing.modelSpaceId());
        for (const OxDbObjectId id : space->entities())
            if (below(3) == 0) ids.append(id);
        return ids;
    }

    // --- objects that are created when code asks for them, which isn't an undo step ---
    OxDbObjectId classNode() { return VyreDbClassNode::getClassNode(&drawing, VyreDbRoadSign::desc(), true); }
    OxDbObjectId folders() { return Folder::getClassFolderNode(&drawing, VyreDbRoadSign::desc(), true); }
    OxDbObjectId styles() { return VyreDbTreeNode::getStyleRootNode(&drawing, true); }
    OxDbObjectId settings(const char16_t* path) {
        return Settings::findSettingsNodeByPath(&drawing, path, Settings::PathMode::Create);
    }
    // `content` runs all of these, while some steps run a single one. Whatever a new entry creates
    // must not advance the undo log, since `content` checks that.
    const std::vector<std::function<OxDbObjectId()>> onDemand = {
        [this] { return KivVarsScope(&drawing, OxDb::kForRead)->objectId(); },
        [this] { return Settings::getRootSettingsNode(&drawing, true); },
        [this] { return settings(u"North"); },
        [this] { return settings(u"North\\Hill"); },
        [this] { return settings(u"South\\Hill"); },
        [this] { return settings(u"RoadSigns"); },
        [this] { return settings(u"VyreAlignment"); },
        [this] { return classNode(); },
        [this] { return folders(); },
        [this] { return styles(); },
        [this] { return RoadSignStyle::standardOf(&drawing); },
    };
    // Returns one of those objects that users may rename or move.
    OxDbObjectId anyOnDemand() {
        // Building the array asks for all four objects, so those that are missing are created even
        // if another one is chosen.
        const OxDbObjectId ids[] = {RoadSignStyle::standardOf(&drawing), settings(u"North"), settings(u"North\\Hill"),
                                    settings(u"South\\Hill")};
        return ids[below(std::size(ids))];
    }

    // --- what users do ---
    template <class T>
    void append(T* entity) {
        OxDbObjectId id;
        EXPECT_EQ(transAddToModelSpace(id, entity, &drawing), Quarn::eOk);
        entity->close();
    }
    // Calls `act` with the object, open for write. Does nothing if there is no such object.
    template <class T>
    static void change(OxDbObjectId id, const std::function<void(T&)>& act) {
        // The object stays open until `act` returns, also during a nested `change`. `T` is deduced
        // if `act` is a `std::function`, as in `toSign`; for a lambda it has to be written out.
        if (const SmartObject<T> object(id, OxDb::kForWrite); object) act(*object);
    }
    std::function<void()> toSign(std::function<void(VyreDbRoadSign&)> act) {
        // Chooses the sign when the step runs, not when the table is built, so each run may get
        // another one.
        return [this, act] { change(anySign(), act); };
    }
    std::function<void()> toClass(std::function<void(VyreDbClassNode&)> act) {
        return [this, act] { change(classNode(), act); };
    }
    std::function<void()> toFolder(std::function<void(Folder&)> act) {
        return [this, act] { change(anyNode(folders()), act); };
    }
    std::function<void()> toParentOfFolder(std::function<void(Folder&, VyreAtom)> act) {
        return [this, act] {
            // Reads the key before the parent is opened for write, because the parent's methods
            // identify the child by key or name.
            const OxDbObjectId folder = anyNode(folders());
            const VyreAtom key = getTreeNodeKey(folder);
            change<Folder>(getTreeParentId(folder), [&](auto& above) { act(above, key); });
        };
    }
    std::function<void()> toStyle(std::function<void(VyreDbStyle&)> act) {
        return [this, act] { change(anyNode(styles()), act); };
    }

    // The name is more than a label: `WALK_SKIP` refers to it, and `walk` runs steps whose name
    // begins with "new " several times at its start.
    struct Step {
        const char* name;
        std::function<void()> act;
    };
    // The arguments are random, so many calls may be refused, and their results are ignored.
    // `EXPECT_EQ` stands only where a step has to succeed whatever was chosen.
    const std::vector<Step> steps = {
        {"new line",
         [this] {
             append(new OxDbLine({length(), 0, 0}, {length(), 100, 0}));
         }},
        {"new sign",
         [this] {
             append(new VyreDbRoadSign(word(), RoadSignKind(below(3)), {length(), 3, 0}));
         }},
        {"attributes", toSign([this](auto& sign) {
             sign.setString(kSignText, word());
             // The added half keeps the height above zero: it ranges from 0.5 to 125.375.
             sign.setDouble(kBoardHeight, 0.5 + length());
             sign.setDescription(word());
         })},
        {"name", toSign([this](auto& sign) { sign.setName(key()); })},
        {"place", toSign([this](auto& sign) {
             sign.setLocation({length(), length(), 0});
             sign.setRotation(length());
         })},
        {"move sign", toSign([this](auto& sign) {
             sign.transformBy(OxGeMatrix3d().setToTranslation({length(), 1, 0}));
         })},
        {"move line",
         [this] {
             change<OxDbLine>(anyLine(), [this](auto& line) {
                 line.transformBy(OxGeMatrix3d().setToTranslation({length(), 1, 0}));
             });
         }},
        {"erase", [this] { change<OxDbEntity>(anyEntity(), [](auto& entity) { entity.erase(); }); }},
        {"swap ids", toSign([this](auto& sign) { sign.swapIdWith(anyEntity()); })},
        {"replace a line",
         [this] {
             OxDbObject* former = nullptr;
             // Without a line the id is null and opening fails, so the step ends before it creates
             // a replacement.
             if (oxdbOpenObject(former, anyLine(), OxDb::kForWrite)) return;
             auto* const line = new OxDbLine({length(), 0, 0}, {length(), 50, 0});
             // This status means that the new line has taken the place of the former one in the
             // drawing. The former object then belongs to the caller, who deletes it below.
             EXPECT_EQ(former->handOverTo(line), Quarn::eObjectToBeDeleted);
             line->close();
             delete former;
         }},

        {"anchor", toSign([this](auto& sign) {
             auto* const anchor = new KivObjectAnchor;
             anchor->addReference(anyEntity(), 0);
             // The sign owns the anchor only if the call succeeds. Deleting it in other cases
             // would destroy an object that the sign still uses.
             if ((below(2) ? sign.setAnchor(anchor) : sign.attachAnchor(anchor)) != Quarn::eOk) delete anchor;
         })},
        {"release anchor", toSign([](auto& sign) { sign.releaseAnchor(); })},
        {"new follower",
         [this] {
             if (const OxDbObjectId id = anySign(); !id.isNull()) WidthFollower::follow(id, anySign());
         }},
        {"evaluate", [this] { VyreDbAssocManager::evaluateTopLevelNetwork({}, &drawing, nullptr, {}); }},

        {"new attribute", toClass([this](auto& node) {
             const VyreAttributeTypeInfoString info;
             const auto made = node.createUserDefinedAttribute(VyreAtom(VyreAttribute::kSTRING), word(), {}, &info);
             // The list only grows. After an undo or a removal it still contains the attribute, so
             // later steps also try attributes that no longer exist.
             if (made) attributes.push_back(made);
         })},
        {"class value", toClass([this](auto& node) {
             below(2) ? node.setString(any(attributes), word()) : node.setDouble(kBoardHeight, length());
         })},
        {"value of a user's attribute", toSign([this](auto& sign) { sign.setString(any(attributes), word()); })},
        {"remove an attribute", toClass([this](auto& node) { node.removeUserDefinedAttribute(any(attributes)); })},
        {"classify", toClass([this](auto& node) {
             change<VyreDbTreeNode>(node.getClassification(key()),
                                    [&](auto& target) { node.moveUserDefinedAttribute(any(attributes), &target); });
         })},

        {"new folder", toFolder([this](auto& folder) { folder.createSubFolder(word()); })},
        {"into a folder", toSign([this](auto& sign) { sign.setParentFolderId(anyNode(folders())); })},
        {"move folder", toParentOfFolder([this](auto& above, VyreAtom key) {
             // The destination may be the folder itself or one below it, so `moveSubFolder` also
             // gets moves that can't be carried out.
             change<Folder>(anyNode(folders()), [&](auto& to) { above.moveSubFolder(key, to, below(2)); });
         })},
        {"delete folder",
         toParentOfFolder([](auto& above, VyreAtom key) { above.deleteSubFolder(VyreAtom(key).name(true)); })},
        {"remove folder", toParentOfFolder([this](auto& above, VyreAtom key) {
             above.removeSubFolder(VyreAtom(key).name(true), below(2));
         })},
        {"rename folder", toFolder([this](auto& folder) { folder.renameFolder(word()); })},

        {"new style",
         [this] { VyreDbTreeNode::addNewChildById(anyNode(styles()), std::make_unique<VyreDbStyle>(key())); }},
        {"component", toStyle([this](auto& style) {
             style.addComponentA(below(4), below(4));
             // The indices are drawn anew in each call, so this is often not the component that
             // was just added, and there may be none at that place.
             if (auto* const component = style.getComponentA(below(4), below(4))) component->color = below(9);
             if (below(2)) style.removeComponentA(below(4), below(4));
         })},
        {"style of a sign", toSign([this](auto& sign) { sign.setObjectId(kSignStyle, anyNode(styles())); })},
        {"copy style", toStyle([this](auto& style) { style.copyAsSibling(key(), false); })},
        {"erase style", [this] { VyreDbStyle::eraseStyle(anyNode(styles())); }},

        {"setting",
         [this] {
             change<Settings>(any(onDemand)(), [this](auto& node) {
                 node.setDouble(kGeneralDouble, length());
                 node.setEntryFlag(kGeneralDouble, below(2));
                 if (below(3) == 0) node.removeAttribute(kGeneralDouble);
             });
         }},
        {"erase settings",
         [this] {
             // Does nothing in two of three cases, so that settings live long enough for other
             // steps to change them.
             if (below(3) == 0) change<OxDbObject>(any(onDemand)(), [](auto& node) { node.erase(); });
         }},
        {"ask for settings", [this] { any(onDemand)(); }},
        {"rename an object created on demand", [this] { setTreeNodeKey(anyOnDemand(), key()); }},
        {"move an object created on demand",
         [this] {
             const OxDbObjectId id = anyOnDemand();
             change<VyreDbTreeNode>(getTreeParentId(id), [&](auto& above) {
                 change<VyreDbTreeNode>(getTreeParentId(anyOnDemand()),
                                        [&](auto& to) { above.moveChildTo(getTreeNodeKey(id), &to); });
             });
         }},
        {"erase an object created on demand",
         [this] { change<OxDbObject>(anyOnDemand(), [](auto& node) { node.erase(); }); }},
        {"purge",
         [this] {
             if (below(4) == 0) VyreDataPurger().purgeDrawing(&drawing, 0, false);
         }},

        {"new property set",
         [this] {
             const OxDbObjectId id = anyEntity();
             if (id.isNull()) return;
             VyrePropertySetDefSpec set{.name = word()};
             // `below` is called once, so this adds one to three properties: a 2 gives the rounds
             // 2, 1 and 0. Their names may be equal.
             for (int i = below(3); i >= 0; --i) set.addTextProperty(word(), word());
             set.writePropertySet(id);
         }},
        {"more properties",
         [this] {
             OxDbObjectId definition;
             UpdatePropertySetDefinition(&drawing, definition, word(), {{word(), true, 0}, {word(), true, 0}}, {}, 0,
                                         below(2));
         }},

        {"new reference",
         [this] {
             auto* const sign = new VyreDbRoadSign(word(), RoadSignKind::Information, {length(), 5, 0});
             VyreDataShortcutKey key;
             key.shortcutFile = CString(sourceFile) + u":" + word();
             key.objectType = u"VyreDbRoadSign";
             // The handle identifies one of the two signs in the source file. The name in the key
             // above is random and needn't match that sign.
             key.handle = published[below(2)].handle();
             key.sourceDrawing = sourceFile;
             sign->setDataReferenceFlags(true, false, false);
             sign->setDataShortcutKey(key, below(2));
             append(sign);
         }},
        {"clear reference", toSign([](auto& sign) { sign.clearDataReference(); })},

        {"copy",
         [this] {
             OxDbIdMapping map;
             EXPECT_EQ(drawing.deepCloneObjects(someEntities(), drawing.modelSpaceId(), map), Quarn::eOk);
         }},
        {"copy there and back",
         [this] {
             OxDbIdMapping map;
             OxDbDatabase other(true, true);
             EXPECT_EQ(drawing.wblockCloneObjects(someEntities(), other.modelSpaceId(), map, OxDb::kKeepPresent),
                       Quarn::eOk);
             // Checks the copy before it is inserted, so that an error from the first half of the
             // trip isn't blamed on the second.
             expectSound(other);
             EXPECT_EQ(drawing.insert(OxGeMatrix3d().setToTranslation({1, 0, 0}), &other, below(2),
                                      below(2) ? OxDb::kKeepPresent : OxDb::kReplacePresent),
                       Quarn::eOk);
         }},
        {"wblock and insert",
         [this] {
             const auto other = written();
             OxDbObjectId block;
             EXPECT_EQ(below(2) ? drawing.insert(block, newName(), other.get())
                                : drawing.insert(OxGeMatrix3d::kIdentity, other.get()),
                       Quarn::eOk);
         }},
        {"bind",
         [this] {
             // An external reference needs a file, which each run of this step overwrites. The
             // reference is bound within the same step, so the drawing doesn't depend on the
             // former contents of the file.
             EXPECT_EQ(written()->saveAs(siteFile), Quarn::eOk);
             OxDbObjectId block;
             EXPECT_EQ(drawing.attachXref(siteFile, newName(), block), Quarn::eOk);
             EXPECT_EQ(drawing.bindXref(block, below(2)), Quarn::eOk);
         }},
    };
    CString newName() {
        CString name;
        // The counter isn't reset by undo or by a new walk, so a name is never used twice: "Site
        // 1", "Site 2" and so on.
        name.Format(u"Site %d", ++sites);
        return name;
    }
    // Returns a new drawing that contains everything from this one, or some of its entities.
    std::unique_ptr<OxDbDatabase> written() {
        // `wblock` creates the drawing and leaves it to the caller, so it is handed on in a
        // `unique_ptr`.
        OxDbDatabase* made = nullptr;
        EXPECT_EQ(below(2) ? drawing.wblock(made) : drawing.wblock(made, someEntities(), {1, 1, 0}), Quarn::eOk);
        expectSound(*made);
        return std::unique_ptr<OxDbDatabase>(made);
    }
    std::string act() {
        static const char* const skipped = std::getenv("WALK_SKIP");
        const Step& step = any(steps);
        // The commas on both sides allow only whole names to match: ",copy," doesn't leave out
        // "copy style". A step that is left out has still used the random number that chose it.
        if (skipped && std::string(skipped).find("," + std::string(step.name) + ",") != std::string::npos) return {};
        // One step in eight runs in a transaction of its own, which is ended or aborted with equal
        // chance. Within the "aborted" case of `walk`, that transaction is nested.
        const bool isInner = below(8) == 0;
        if (isInner) drawing.transactions().startTransaction();
        step.act();
        if (isInner) below(2) ? drawing.transactions().endTransaction() : drawing.transactions().abortTransaction();
        return std::string(isInner ? " (in a transaction) " : " ") + step.name + ",";
    }
    // Performs several random steps. Afterwards, the data references must have the data of their sources, whatever
    // happened to them.
    std::string acts(int most) {
        std::string done;
        for (int i = below(most); i >= 0; --i) done += act();
        // Synchronizes while the caller's undo step or transaction is still open. The changes thus
        // belong to it, and the next `content` finds the references up to date.
        VyreDataShortcuts::synchronizeReferences(&drawing);
        for (const OxDbObjectId id : references())
            change<VyreDbRoadSign>(id, [](auto& sign) {
                // Sets the flag by hand, so that an update is applied to each reference even if
                // synchronizing has left nothing to do.
                sign.setDataReferenceUpdatePending(true);
                EXPECT_TRUE(sign.applyPendingDataReferenceUpdate());
            });
        return done;
    }
    std::vector<OxDbObjectId> references() {
        std::vector<OxDbObjectId> ids = kivObjectsOfClass(&drawing, VyreDbRoadSign::desc());
        std::erase_if(ids, [](OxDbObjectId id) { return !SmartObject<VyreDbRoadSign>(id)->isDataReference(); });
        return ids;
    }
    // Called separately, because each edit in the palette is an undo step of its own.
    void editInPalette() {
        const OxDbObjectId id = anySign(), other = anySign();
        PropertyPalette palette;
        // Leaves out data references, because synchronizing would replace the edited values with
        // those of the source. Both ids come from the same list, so `other` is null only if `id`
        // is.
        if (id.isNull() || std::ranges::count(references(), id) || std::ranges::count(references(), other)) return;
        palette.select(std::vector{id, other});
        if (palette.rows().empty()) return;
        // Counts the successful edits. The text "2.5" is also a number, so it suits rows that
        // don't accept a word.
        edits +=
            palette.edit(palette.rows()[below(palette.rows().size())], below(2) ? word() : CString(u"2.5")) == S_OK;
    }
    // Gives the source signs new texts and saves them, which makes existing references out of
    // date. The first call comes from the constructor, before any seed is set, and so uses the
    // same numbers in every run.
    void publish() {
        for (const OxDbObjectId id : published)
            change<VyreDbRoadSign>(id, [this](auto& sign) { sign.setString(kSignText, word()); });
        EXPECT_EQ(source.saveAs(sourceFile), Quarn::eOk);
    }

    // --- the content of the drawing ---
    // Returns the content after creating all objects that are created on demand, and synchronizing the data references.
    DrawingContent content() {
        // `walk` takes a changed position as a new undo step. If looking at the content moved it,
        // the recorded states would no longer match the undo steps.
        const std::size_t position = drawing.undoLog().position();
        for (const auto& ask : onDemand) ask();
        VyreDataShortcuts::synchronizeReferences(&drawing);
        EXPECT_EQ(drawing.undoLog().position(), position);
        return contentOf(drawing);
    }
    void expectFiled() {
        const auto again = savedAndRead();
        // Both sides are written with the file filer, so that the comparison covers only data that
        // a file is meant to keep.
        expectSame(contentOf(*again, OxDbDwgFiler::kFileFiler), contentOf(drawing, OxDbDwgFiler::kFileFiler), "read");
        expectSound(*again);
    }
    void walk(unsigned seed, int length);

    static constexpr char16_t sourceFile[] = u"C:\\Job\\source.dwg", siteFile[] = u"C:\\Job\\site.dwg";
    OxDbDatabase source{true, true};
    OxDbObjectId published[2];
    std::mt19937 random;
    std::vector<std::uint32_t> attributes;
    int sites = 0, edits = 0;
};

// `states[at]` is the expected content now. The entries before it can be reached by undo, those
// after it by redo.
void RandomWalkTest::walk(unsigned seed, int length) {
    random.seed(seed);
    // Only tests whether the variable exists, so `WALK_TELL=0` also prints.
    const bool tells = std::getenv("WALK_TELL");
    std::vector<DrawingContent> states;  // content after each undo step
    std::size_t at = 0, first = 0;
    // Begins a new history with the current content as its only state. Undo steps up to `first`
    // are out of reach from then on.
    const auto start = [&] {
        undoMark(&drawing);
        states = {content()};
        at = 0;
        first = drawing.undoLog().position();
    };
    // Calls the steps directly, so neither `WALK_SKIP` nor the random transactions apply here.
    // Each "new" step runs four times, which gives the other steps something to work on.
    for (const auto& [name, make] : steps)
        for (int i = 0; i < 4 && std::string_view(name).starts_with("new "); ++i) make();
    editInPalette();
    savedAndRead();  // this and the palette create settings that other modules expect
    start();
    std::string story;
    for (int step = 0; step < length && !HasFailure(); ++step) {
        // 0 and 1 undo, 2 redoes, 3 aborts, 4 saves, 5 publishes, 6 uses the palette, and 7 to 12
        // perform steps. If the condition of a case isn't met, such as a redo without a later
        // state, the last branch performs steps instead.
        const int what = below(13);
        const std::size_t before = drawing.undoLog().position();
        std::string done;
        if (what < 2 && before > first && at > 0) {
            done = "undo";
            EXPECT_TRUE(undo(&drawing));
            expectSame(content(), states[--at], done);
        } else if (what == 2 && at + 1 < states.size()) {
            done = "redo";
            EXPECT_TRUE(redo(&drawing));
            expectSame(content(), states[++at], done);
        } else if (what == 3) {
            // The steps may start and end transactions of their own. Aborting this outer one must
            // take back those as well.
            drawing.transactions().startTransaction();
            done = "aborted:" + acts(4);
            drawing.transactions().abortTransaction();
            expectSame(content(), states[at], done);
        } else if (what == 4 && step % 3 == 0) {
            done = "save";
            expectFiled();
            expectSame(content(), states[at], "the drawing after the save");
        } else if (what == 5 && step % 3 == 0) {
            done = "publish";
            publish();
            // The earlier states contain the former texts of the references, and synchronizing
            // would now bring in the new ones even after an undo. The history therefore starts
            // again.
            start();
        } else {
            if (what == 6)
                done = "palette", editInPalette();
            else
                done = acts(3);
            undoMark(&drawing);
            if (drawing.undoLog().position() != before) {
                // Drops the states that could be redone. With five states and `at` 2, `at` becomes
                // 3, the states 0 to 2 remain, and the new content becomes `states[3]`.
                states.resize(++at);
                states.push_back(content());
            } else
                expectSame(content(), states[at], "no undo step");
        }
        // `std::endl` flushes, so if a later step crashes, the output still shows all steps before
        // it.
        if (tells) std::cerr << seed << '.' << step << ' ' << done << std::endl;
        expectSound(drawing);
        story += "\n  " + done;
    }
    // Goes back to the last `start`, which is the beginning of the walk or the latest publishing.
    // This also covers the steps that the random undos never reached.
    while (!HasFailure() && at > 0) {
        EXPECT_TRUE(undo(&drawing));
        expectSame(content(), states[--at], "undo of all steps");
    }
    if (HasFailure()) std::cerr << "seed " << seed << story << '\n';
}

}  // namespace

TEST_F(RandomWalkTest, RestoresTheDrawingExactlyByUndoAndFiles) {
    runWalks(4, 60, [this](unsigned seed, int length) { walk(seed, length); });
    // The count covers all walks of this test. With `WALK_SEED` the chosen walk may contain no
    // successful edit, so none is demanded.
    EXPECT_TRUE(edits || std::getenv("WALK_SEED")) << "no edit in the palette succeeded";
}
