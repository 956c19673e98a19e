// Changes data references and their sources at random: publishes sources, retargets references, undoes steps, saves the
// drawing and attaches others. After each synchronization, every reference must have the data that its source has now.
// One source, the steady one, never changes. The reference to it must always be up to date, and must keep everything
// that users have added to it.

#include "OwnerProperty.h"
#include "RandomWalk.h"
#include "ReferenceTest.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbIdMapping.h"
#include "database/OxTransactionManager.h"
#include "filers/DwgRecorder.h"
#include "framework/KivObjectLists.h"

namespace {

// Keeps a model beside the drawing: targets says which source sign each reference should show, and
// the actions change the drawing and targets together. The expect methods compare the two. Undo
// and redo take the matching targets from the states that walk records.
class ReferenceWalkTest : public RandomWalkTest {
protected:
    static void SetUpTestSuite() { loadRoadSigns(); }
    ReferenceWalkTest() {
        for (const char16_t* const folder : {u"C:\\Job", u"C:\\Moved\\Far"}) createFolderTree(folder);
        for (Source& source : sources) {
            for (OxDbObjectId& id : source.signs) id = addSign(source.drawing, {});
            publish(source);
        }
    }
    ~ReferenceWalkTest() override {
        if (drawing) host().closeDocument(drawing);
        for (const char16_t* file : {sources[0].file, sources[1].file, sources[2].file, planFile, siteFile})
            deleteFile(file);
    }

    // Drawings whose signs have the same handles. The last drawing never changes.
    struct Source {
        const char16_t* file;
        OxDbDatabase drawing{true, true};
        // Added in the same order to each drawing, so an index stands for the same handle in all
        // three. Retargeting can therefore keep the index.
        OxDbObjectId signs[3] = {};
    };
    Source sources[3] = {{u"C:\\Job\\north.dwg"}, {u"C:\\Job\\south.dwg"}, {u"C:\\Job\\steady.dwg"}};
    void publish(Source& source) {
        // One sign gets a new text and the others keep theirs. The version number also goes up for
        // the skipped signs, so no number is used twice. After the constructor it is 9. If the
        // first source is published next and index 1 is chosen, 10 and 12 are skipped and the sign
        // reads 11.
        const OxDbObjectId changed = source.signs[below(3)];
        for (const OxDbObjectId id : source.signs) {
            const SmartObject<VyreDbRoadSign> sign(id, OxDb::kForWrite);
            CString text;
            text.Format(u"%d", ++version);
            if (id != changed && !sign->getString(kSignText).IsEmpty()) continue;
            sign->setString(kSignText, text);
            sign->setBinaryData(u"NOTE", &version, sizeof version);
        }
        EXPECT_EQ(source.drawing.saveAs(source.file), Quarn::eOk);
    }

    // The source that each reference should have, by the reference's handle. `source` and `sign` are indexes.
    struct Target {
        int source, sign;
    };
    using Targets = std::map<std::uint64_t, Target>;
    using Content = std::map<std::uint64_t, DwgRecord>;
    struct State {
        Targets targets;
        Content content;
        int silentChanges;  // number of synchronizations so far; undo doesn't reverse them
    };

    // Makes the reference show a random sign. None of the signs is published. All of them have the same name or no
    // name, so the name doesn't identify the sign.
    Target showAny(VyreDbRoadSign& sign) {
        // below(2) leaves out index 2, so the steady source gets no references in this way.
        const Target target{below(2), below(3)};
        const CString file = sources[target.source].file;
        const CString names[] = {file + u":Main", file + u":", u"C:\\Job\\Main.xml"};
        const std::uint64_t shown = sources[target.source].signs[target.sign].handle().value();
        sign.setDataShortcutKey(signKey(names[below(3)], {file, shown}), below(2));
        return target;
    }

    // Returns the data that the sign has copied from its source.
    static std::pair<CString, int> dataOf(const VyreDbRoadSign& sign) {
        void* note = nullptr;
        std::size_t length = 0;
        // Gives 0 for a missing note or one of another size. Version numbers start at 1, so 0
        // can't match a published sign.
        if (sign.getBinaryData(u"NOTE", note, length) || length != sizeof(int)) return {sign.getString(kSignText), 0};
        const std::unique_ptr<void, void (*)(void*)> freed(note, oxHeapFree);
        return {sign.getString(kSignText), *static_cast<const int*>(note)};
    }
    // Checks each reference that says it is up to date: it must have the data of its source.
    void expectReportedStatusIsCorrect(const char* when) {
        // Used after undo, redo and abort, when sources may have been published in the meantime. A
        // reference may then be outdated, but it must not claim to be current. References that are
        // erased, or whose shortcut the drawing doesn't know, are skipped.
        for (const auto& [handle, target] : targets) {
            if (isGone(handle)) continue;
            const SmartObject<VyreDbRoadSign> sign = signOf(*drawing, handle);
            const SmartObject<VyreDbRoadSign> published(sources[target.source].signs[target.sign]);
            const bool isKnown =
                VyreDataShortcuts::getDataShortcuts(drawing)->findValue(*sign->dataShortcutKey(), false);
            if (!isKnown || sign->refreshDataReferenceStatus()) continue;
            EXPECT_EQ(dataOf(*sign), dataOf(*published)) << when << ' ' << handle;
        }
    }
    // Records the fields that each sign writes for a drawing file, by handle. Comparing two such
    // maps shows whether undo, redo or abort brought back more than the data from the source.
    Content content() const {
        Content all;
        for (const OxDbObjectId id : kivObjectsOfClass(drawing, VyreDbRoadSign::desc())) {
            const SmartObject<VyreDbRoadSign> sign(id);
            DwgRecord& record = all[sign->handle().value()];
            DwgRecorder recorder(record, OxDbDwgFiler::kFileFiler, drawing);
            EXPECT_EQ(sign->dwgOutFields(&recorder), Quarn::eOk);
        }
        return all;
    }
    void expectCurrent(OxDbDatabase& in, const Targets& shown, const char* when) {
        EXPECT_EQ(openObjectCount(&in), 0);
        const auto& listed = DrawingReferences::of(&in)->project.references();
        for (const auto& [handle, target] : shown) {
            const SmartObject<VyreDbRoadSign> sign = signOf(in, handle);
            if (!sign) continue;  // the reference was erased
            const Source& source = sources[target.source];
            const SmartObject<VyreDbRoadSign> published(source.signs[target.sign]);
            EXPECT_EQ(dataOf(*sign), dataOf(*published)) << when << ' ' << handle;
            EXPECT_EQ(sign->dataReferenceStatus(), 1u) << when << ' ' << handle;
            EXPECT_FALSE(sign->isDataReferenceSourceMissing()) << when;
            EXPECT_TRUE(sign->dataShortcutKey()->sourceDrawing.CompareNoCase(source.file) == 0) << when;
            EXPECT_TRUE(listed.contains(sign->objectId())) << when << ' ' << handle;
            // Several references can have the same key, so the search may find another one than
            // this. It is enough that the object found is a known reference.
            OxDbObjectId found;
            bool hasParent = false;
            VyreDataShortcuts::findReferenceOfShortcut(*sign->dataShortcutKey(), found, &in, hasParent, false);
            EXPECT_TRUE(found == sign->objectId() || shown.contains(found.handle().value())) << when << ' ' << handle;
        }
        for (const auto& [id, key] : listed)
            EXPECT_TRUE(id.isErased() || shown.contains(id.handle().value()))
                << when << ": an object that isn't a reference is listed";
    }

    // Adds the reference to the drawing that never changes.
    void addSteady() {
        const OxDbObjectId id = addSign(*drawing, u"?");
        steady = id.handle().value();
        targets[steady] = {2, 0};
        const SignPlace shown{sources[2].file, sources[2].signs[0].handle().value()};
        // Opens the sign for a single statement, since the temporary closes it at the end. If it
        // stayed open, the count of open objects in expectCurrent wouldn't be zero.
        const auto open = [&] { return SmartObject<VyreDbRoadSign>(id, OxDb::kForWrite); };
        open()->setDataReferenceFlags(false, true, false);
        open()->setDataShortcutKey(signKey(shown.file + u":Main", shown), false);
        synchronize();
        // Set after the first synchronization, so that later ones have the chance to lose it.
        // expectSteady looks for it after each step.
        setOwner(*open(), u"Mine");
    }
    const char* actOnSteady() {
        const SmartObject<VyreDbRoadSign> sign(idOf(*drawing, steady), OxDb::kForWrite);
        if (below(2)) {
            sign->setLocation(OxGePoint3d(below(100), 0, 0));
            return "move the steady one";
        }
        // findEntry returns a status other than zero if the note is missing, so the note is put if
        // it is absent and erased if it is present.
        if (OxDbObjectId note; findEntry(sign->extensionDictionary(), u"OWN", note))
            sign->setBinaryData(u"OWN", "x", 1);
        else
            SmartObject<OxDbObject>(note, OxDb::kForWrite)->erase();
        return "put or remove a note of the steady one";
    }
    void expectSteady() {
        EXPECT_EQ(signOf(*drawing, steady)->dataReferenceStatus(), 1u);
        EXPECT_EQ(ownerOf(idOf(*drawing, steady)), u"Mine");
    }

    // Returns any sign except the steady reference.
    OxDbObjectId anySign() {
        std::vector<OxDbObjectId> ids;
        for (const OxDbObjectId id : kivObjectsOfClass(drawing, VyreDbRoadSign::desc()))
            if (id.handle().value() != steady) ids.push_back(id);
        return ids.empty() ? OxDbObjectId() : any(ids);
    }
    const char* act();
    const char* useAttached();
    void adoptCopies();
    void synchronize() {
        VyreDataShortcuts::synchronizeReferences(drawing);
        // From here on, goTo no longer compares the content with states recorded earlier.
        ++silentChanges;
        expectCurrent(*drawing, targets, "synchronised");
    }
    void loseASource() {
        deleteFile(sources[0].file);
        // Calls the synchronization directly, because synchronize would expect every source to be
        // present. silentChanges isn't raised here, so the caller has to call synchronize
        // afterwards.
        VyreDataShortcuts::synchronizeReferences(drawing);
        for (const auto& [handle, target] : targets)
            EXPECT_TRUE(isGone(handle) ||
                        signOf(*drawing, handle)->isDataReferenceSourceMissing() == (target.source == 0));
        publish(sources[0]);
    }
    static SmartObject<VyreDbRoadSign> signOf(const OxDbDatabase& in, std::uint64_t handle) {
        return SmartObject<VyreDbRoadSign>(idOf(in, handle));
    }
    // An erased sign may still be found by its handle, or the handle may be unknown after the
    // drawing has been saved and opened again. Both count as gone.
    bool isGone(std::uint64_t handle) const {
        OxDbObjectId id;
        return drawing->getOxDbObjectId(id, false, OxDbHandle(handle)) || id.isEffectivelyErased();
    }
    void openAnew() {
        planFile = below(2) ? u"C:\\Job\\plan.dwg" : u"C:\\Moved\\Far\\plan.dwg";
        // Must happen while the drawing is still open. References that are gone would otherwise
        // stay in targets, and signOf expects each handle to be known.
        std::erase_if(targets, [this](const auto& target) { return isGone(target.first); });
        ASSERT_EQ(host().saveDocumentAs(drawing, planFile), Quarn::eOk);
        host().closeDocument(std::exchange(drawing, nullptr));
        ASSERT_EQ(host().openDocument(planFile, drawing), Quarn::eOk);
    }
    void walk(int length);

    static constexpr char16_t siteFile[] = u"C:\\Job\\site.dwg";
    const char16_t* planFile = u"C:\\Job\\plan.dwg";
    OxDbDatabase* drawing = nullptr;
    Targets targets, siteTargets;
    std::uint64_t steady = 0;
    int version = 0, silentChanges = 0;
};

// Performs a random change that a user can make to a reference. Returns its description.
const char* ReferenceWalkTest::act() {
    if (below(5) == 0) return actOnSteady();
    const OxDbObjectId id = anySign();
    // 0 and 1 add a sign, 2 to 10 have a case each and 11 falls to the default. Without a sign to
    // change, adding is all that is left.
    const int what = id.isNull() ? 0 : below(12);
    if (what <= 1) {
        auto* const made = new VyreDbRoadSign(u"?", RoadSignKind::Information, {5, 0, 0});
        // The flags and the key may be set before or after the sign enters the drawing, and the
        // reference must work either way. Its handle is read once both are done.
        const bool byFlag = below(2), addsFirst = below(2);
        OxDbObjectId added;
        if (addsFirst) transAddToModelSpace(added, made, drawing);
        made->setDataReferenceFlags(byFlag, !byFlag, false);
        const Target target = showAny(*made);
        if (!addsFirst) transAddToModelSpace(added, made, drawing);
        targets[made->handle().value()] = target;
        made->close();
        return "add";
    }
    const SmartObject<VyreDbRoadSign> sign(id, OxDb::kForWrite);
    const std::uint64_t handle = sign->handle().value();
    const bool isReference = targets.contains(handle);
    switch (what) {
        case 2:
            if (!isReference) return "nothing";
            // A successful retarget keeps the sign and changes the file. The ! swaps 0 and 1.
            // adoptCopies can also give a reference source 2, which becomes 0.
            if (Target& target = targets[handle]; sign->retargetDataReferenceSource(sources[!target.source].file))
                target.source = !target.source;
            return "retarget";
        case 3:
            if (!isReference) return "nothing";
            sign->setDataReferenceUpdatePending(true);
            sign->applyPendingDataReferenceUpdate();
            return "update";
        case 4:
            // The handle stays in targets, and the checks skip it while the sign is erased.
            sign->erase();
            return "erase";
        case 5:
            sign->clearDataReference();
            targets.erase(handle);
            return "clear";
        case 6:
            // Also works on an ordinary sign, which becomes a reference, so isReference doesn't
            // matter here.
            sign->setDataReferenceFlags(true, below(2), false);
            targets[handle] = showAny(*sign);
            return "show another";
        case 7: {
            OxDbIdMapping map;
            OxArray<OxDbObjectId> ids;
            ids.append(id);
            EXPECT_EQ(drawing->deepCloneObjects(ids, drawing->modelSpaceId(), map), Quarn::eOk);
            adoptCopies();
            return "copy";
        }
        case 8: {
            OxArray<OxDbObjectId> ids;
            ids.append(id);
            OxDbDatabase* block = nullptr;
            // wblock copies the sign to a database of its own, and insert copies it back. That
            // database belongs to this code, which deletes it.
            EXPECT_EQ(drawing->wblock(block, ids, {}), Quarn::eOk);
            EXPECT_EQ(drawing->insert(OxGeMatrix3d(), block), Quarn::eOk);
            delete block;
            adoptCopies();
            return "insert";
        }
        case 9: {
            const OxDbObjectId other = anySign();
            if (other == id || sign->swapIdWith(other)) return "nothing";
            // The signs trade handles, so their targets must trade keys. The loop reads the old
            // map and writes a copy. If 40 shows {0, 1} and 41 shows nothing, 41 gets {0, 1} and
            // 40 is removed. In a single map, the second turn would find the entry just written
            // and keep 40.
            Targets traded = targets;
            for (const auto& [from, to] : {std::pair{handle, other.handle().value()}, {other.handle().value(), handle}})
                if (const auto shown = targets.find(from); shown != targets.end())
                    traded[to] = shown->second;
                else
                    traded.erase(to);
            targets = traded;
            return "swap ids";
        }
        case 10:
            sign->setBinaryData(below(2) ? u"OWN" : u"OTHER", "x", 1);
            return "note";
        default:
            sign->setDouble(kBoardHeight, 1 + below(5));
            if (!isReference) sign->setString(kSignText, u"Own");
            return "change";
    }
}

// A copied reference has the same source as the original.
void ReferenceWalkTest::adoptCopies() {
    for (const OxDbObjectId id : kivObjectsOfClass(drawing, VyreDbRoadSign::desc())) {
        const SmartObject<VyreDbRoadSign> sign(id);
        // Known references keep their targets. What remains are copies with new handles, whose key
        // still tells the source and the sign.
        if (!sign->isDataReference() || targets.contains(id.handle().value())) continue;
        const VyreDataShortcutKey& key = *sign->dataShortcutKey();
        // The second comparison gives 1 for the south drawing and 0 otherwise, which stands for
        // the north one.
        const int source = key.sourceDrawing == sources[2].file ? 2 : key.sourceDrawing == sources[1].file;
        for (int i = 0; i < 3; ++i)
            if (sources[source].signs[i].handle() == key.handle) targets[id.handle().value()] = {source, i};
    }
}

// Attaches, detaches or binds the site, a drawing that contains an earlier state of the plan.
const char* ReferenceWalkTest::useAttached() {
    const std::vector<OxDbObjectId> attached = attachedBlocks(*drawing);
    if (attached.empty()) {
        if (!exists(siteFile)) return "nothing";
        OxDbObjectId block;
        CString name;
        name.Format(u"Site %d", ++version);  // a new name each time, because bound blocks keep their names
        EXPECT_EQ(drawing->attachXref(siteFile, name, block), Quarn::eOk);
        OxDbDatabase* const site = SmartObject<OxDbBlockTableRecord>(block)->xrefDatabase();
        // Sources may have changed since the site was saved, so its references must be up to date
        // once it is attached.
        expectCurrent(*site, siteTargets, "attached");
        return "attach";
    }
    if (below(2)) {
        EXPECT_EQ(drawing->detachXref(attached[0]), Quarn::eOk);
        return "detach";
    }
    drawing->loadXrefs();  // undo doesn't load attached drawings
    EXPECT_EQ(drawing->bindXref(attached[0], below(2)), Quarn::eOk);
    adoptCopies();
    return "bind";
}

void ReferenceWalkTest::walk(int length) {
    // A site from an earlier walk wouldn't match the targets of this one.
    deleteFile(siteFile);
    drawing = host().newDocument();
    ASSERT_EQ(host().saveDocumentAs(drawing, planFile), Quarn::eOk);
    targets.clear();
    addSteady();
    std::vector<State> states;
    std::size_t at = 0, first = 0;
    // Begins a new history, whose first state is the current one. The variable first holds the
    // position in the undo log that undo must not pass.
    const auto start = [&] {
        undoMark(drawing);
        states = {{targets, content(), silentChanges}};
        at = 0;
        first = drawing->undoLog().position();
    };
    const auto goTo = [&](std::size_t step, const char* how) {
        at = step;
        targets = states[at].targets;
        // A synchronization since the state was recorded may have changed the content in a way
        // that undo doesn't reverse, so the contents are compared only without one.
        EXPECT_TRUE(states[at].silentChanges != silentChanges || content() == states[at].content) << how;
        expectReportedStatusIsCorrect(how);
    };
    start();
    runSteps(length, [&] {
        // An undo or redo that isn't possible falls through to publish, since 0 to 2 also satisfy
        // what <= 4. The numbers 11 to 19 perform actions.
        const int what = below(20);
        if (what < 2 && at > 0 && drawing->undoLog().position() > first) {
            tell("undo");
            EXPECT_TRUE(undo(drawing));
            goTo(at - 1, "undo");
        } else if (what == 2 && at + 1 < states.size()) {
            tell("redo");
            EXPECT_TRUE(redo(drawing));
            goTo(at + 1, "redo");
        } else if (what <= 4) {
            tell("publish");
            publish(sources[below(2)]);
        } else if (what <= 6) {
            tell("synchronise");
            if (below(4) == 0) loseASource();
            synchronize();
        } else if (what == 7) {
            tell("open again");
            openAnew();
            expectCurrent(*drawing, targets, "opened");
            start();
        } else if (what == 9) {
            tell("save the site");
            siteTargets = targets;
            std::erase_if(siteTargets, [this](const auto& target) { return isGone(target.first); });
            EXPECT_EQ(host().saveDocumentAs(drawing, planFile), Quarn::eOk);
            EXPECT_TRUE(writeWholeFile(siteFile, readWholeFile(planFile).value()));
        } else if (what == 8) {
            tell("abort:");
            const Targets before = targets;
            const Content then = content();
            drawing->transactions().startTransaction();
            for (int i = below(4); i >= 0; --i) tell(act());
            drawing->transactions().abortTransaction();
            targets = before;
            EXPECT_TRUE(content() == then) << "abort";
            expectReportedStatusIsCorrect("abort");
        } else {
            const std::size_t before = drawing->undoLog().position();
            if (what == 10)
                tell(useAttached());
            else
                for (int i = below(3); i >= 0; --i) tell(act());
            undoMark(drawing);
            // If the actions recorded nothing, there is no step to undo and no state to keep.
            if (drawing->undoLog().position() != before) {
                // Drops the states that redo could have reached. With at 1 and four states, at
                // becomes 2, states 0 and 1 remain and the new one gets index 2.
                states.resize(++at);
                states.push_back({targets, content(), silentChanges});
            }
        }
        expectSteady();
    });
    // The last steps may have left references outdated, and a synchronization must still bring
    // them up to date.
    if (!HasFailure()) synchronize();
    host().closeDocument(std::exchange(drawing, nullptr));
}

}  // namespace

TEST_F(ReferenceWalkTest, KeepsReferencesUpToDateAfterAnyChanges) {
    // The walks share one fixture, so the sources and the version number go on from walk to walk,
    // while each walk gets a new drawing.
    runWalks(8, 40, [this](int length) { walk(length); });
}
