// Collections of shortcuts: how they are sorted, searched and read.

#include "ShortcutTest.h"
#include "formats/Xml.h"
#include "machine/Environment.h"
#include "machine/Registry.h"

namespace {

class ShortcutCollectionTest : public ShortcutTest {
protected:
    using Names = std::vector<CString>;
    // Keeps the order of the entries, so comparing the result checks the sorting as well as the
    // contents.
    static Names names(const VyreDataShortcuts& shortcuts) {
        Names names;
        for (const auto& [key, value] : shortcuts.entries()) names.push_back(value.objectName());
        return names;
    }
    Quarn::ErrorStatus load(VyreDataShortcuts& into) {
        return into.loadProjectFile(VyreFilename(u"C:\\Projects"), u"P1");
    }

    VyreDataShortcuts shortcuts;
};

// The tests depend on details of this text. "Bare" has no Object element, so its name is empty,
// and it sorts before Road. The first match of name="Road is the object's name, not the shortcut's
// path, so tests that replace those 10 characters rename the object and leave its file alone.
const char projectFile[] = R"(<ProjectInfo><ProjectDesc>Alder Hill</ProjectDesc><Shortcuts>
<Shortcut name="$/P1/Road.xml"><DwgRelPath path="..\%PLANS%\a.dwg"/><Criteria>
  <File name="$\P1\a.dwg"/>
  <Object type="VyreDbAlignment" useType="true" name="Road" useName="true" version="3" useVersion="false"
    handleHigh="1" handleLow="4294967295" useHandle="true" visable="false" parentAlignmentGeometryHandleLow="5"/>
  <Stovra sourceDrawingMasterFileId="12345678901"/>
</Criteria></Shortcut>
<Shortcut name="Bare"><Criteria/></Shortcut>
</Shortcuts></ProjectInfo>)";

}  // namespace

TEST_F(ShortcutCollectionTest, FindsByPathThenByMasterFile) {
    const OxDbHandle handle(0x1F), ofValue(0x2F);
    EXPECT_TRUE(shortcuts.addShortcut(key(u"$\\b.xml", u"T", 7, handle), value(u"b")));
    EXPECT_TRUE(shortcuts.addShortcut(key(u"$\\a.xml", u"T", 7), value(u"a")));
    EXPECT_TRUE(shortcuts.addShortcut(key(u"$\\A.xml", u"T"), value(u"A"))) << "upper and lower case differ";
    // The key of "a" has no handle of its own; only its value gets 0x2F. This separates a match by
    // the key's handle from a match by the value's handle.
    shortcuts.findValue(key(u"$\\a.xml", u"T"), false)->setHandle(ofValue);

    const auto found = [&](const VyreDataShortcutKey& key) {
        const VyreDataShortcutValue* const value = shortcuts.findValue(key, false);
        return value ? value->objectName() : CString(u"-");
    };
    // The path decides here: $ stands for the working folder C:\Work, and the differing master
    // file id 99 does not matter.
    EXPECT_EQ(found(key(u"C:\\Work\\b.xml", u"T", 99)), u"b");
    // Neither path nor type fits from here on, so master file id and handle must match together.
    // 0x1F is in the key of "b", and 0x2F is found only in the value of "a".
    EXPECT_EQ(found(key(u"other", u"X", 7, handle)), u"b");
    EXPECT_EQ(found(key(u"other", u"X", 7, ofValue)), u"a");
    EXPECT_EQ(found(key(u"other", u"X", 7, OxDbHandle(1))), u"-");
    // The handle is that of "b", but a handle alone is not enough without the master file id 7.
    EXPECT_EQ(found(key(u"other", u"X", -1, handle)), u"-");

    // Has the same master file id and handle as "b", but its path sorts first.
    shortcuts.addShortcut(key(u"$\\0.xml", u"T", 7, handle), value(u"0"));
    EXPECT_EQ(found(key(u"other", u"X", 7, handle)), u"0") << "the first match in the sorted collection";
    EXPECT_EQ(names(shortcuts), (Names{u"0", u"A", u"a", u"b"}));
}

TEST_F(ShortcutCollectionTest, IsUpdatedWhenTheWorkingFolderChanges) {
    shortcuts.addShortcut(key(u"$\\b.xml"), value(u"b"));
    shortcuts.addShortcut(key(u"D:\\a.xml"), value(u"a"));
    VyreDataShortcutValue* const b = shortcuts.findValue(key(u"C:\\Work\\b.xml"), false);
    // Paths that start with $ now resolve differently, which changes the order: C:\Work\b.xml came
    // before D:\a.xml, but E:\Work\b.xml comes after it. The collection has to be sorted again, or
    // searches would miss entries.
    VyreStovraManager::setWorkingFolder(VyreFilename(u"E:\\Work"));
    // The value keeps its address, as callers may hold pointers to it across the change.
    EXPECT_EQ(shortcuts.findValue(key(u"E:\\Work\\b.xml"), false), b);
    EXPECT_EQ(shortcuts.findValue(key(u"C:\\Work\\b.xml"), false), nullptr);
    EXPECT_EQ(names(shortcuts), (Names{u"a", u"b"}));
}

TEST_F(ShortcutCollectionTest, CreatesAValueFromAKey) {
    write(u"C:\\there.dwg");
    // Each row holds the path, the source drawing, and the expected file and name. Without a
    // source drawing, the part of the path before the second colon is the file. An existing source
    // drawing takes precedence over it. In the last row the source drawing does not exist but is
    // still used, because the path names an XML file and offers no other drawing.
    for (const auto& [path, source, file, name] : {std::tuple{u"C:\\a.dwg:Road", u"", u"C:\\a.dwg", u"Road"},
                                                   {u"C:\\a.dwg:Road", u"C:\\there.dwg", u"C:\\there.dwg", u"Road"},
                                                   {u"C:\\P\\Road.xml", u"C:\\gone.dwg", u"C:\\gone.dwg", u"Road"}}) {
        shortcuts.clear();
        VyreDataShortcutKey reference = key(path, u"T", -1, OxDbHandle(9));
        reference.sourceDrawing = source;
        // With false, a search must not add anything; only true creates a value.
        EXPECT_EQ(shortcuts.findValue(reference, false), nullptr);
        const VyreDataShortcutValue* const made = shortcuts.findValue(reference, true);
        ASSERT_NE(made, nullptr);
        EXPECT_EQ(made->sourceFile(), file);
        EXPECT_EQ(made->objectName(), name);
        EXPECT_TRUE(made->uses(made->kMadeFromKey) && made->uses(made->kUseHandle));
        EXPECT_EQ(made->handle(), reference.handle);
        // The value made above is stored, so a plain search now returns the same object.
        EXPECT_EQ(shortcuts.findValue(reference, false), made);
    }

    // The source drawing's file may be created or deleted while a drawing is open.
    VyreDataShortcutKey moved = key(u"C:\\a.dwg:Road", u"T", -1, OxDbHandle(9));
    moved.sourceDrawing = u"C:\\there.dwg";
    // Asks with the same key each time, so a value made earlier may not simply be returned: it has
    // to follow whether the source drawing exists at that moment. When there.dwg is gone, the
    // drawing in the path, a.dwg, is used instead.
    const auto source = [&] { return shortcuts.findValue(moved, true)->sourceFile(); };
    EXPECT_EQ(source(), u"C:\\there.dwg");
    deleteFile(u"C:\\there.dwg");
    EXPECT_EQ(source(), u"C:\\a.dwg");
    write(u"C:\\there.dwg");
    EXPECT_EQ(source(), u"C:\\there.dwg");
}

TEST_F(ShortcutCollectionTest, CreatesAValueForEachSourceOfAKey) {
    VyreDataShortcutKey retargeted = key(u"C:\\P\\Road.xml", u"T", 7, OxDbHandle(9));
    for (const char16_t* const source : {u"C:\\a.dwg", u"C:\\b.dwg"}) {
        retargeted.sourceDrawing = source;
        // The two keys differ only in their source drawing. Returning the value made for a.dwg
        // again would leave a retargeted reference on its old drawing.
        EXPECT_EQ(shortcuts.findValue(retargeted, true)->sourceFile(), source);
    }
    VyreDataShortcutKey renamed = key(u"C:\\P\\Street.xml", u"T", 7, OxDbHandle(9));
    for (const char16_t* const source : {u"C:\\a.dwg", u""}) {
        renamed.sourceDrawing = source;
        // Street.xml was never added. Master file id 7 and handle 9 lead to the values made for
        // Road.xml, whichever source drawing the key names, even none.
        EXPECT_TRUE(shortcuts.findValue(renamed, false)) << "the object is the same";
    }
}

TEST_F(ShortcutCollectionTest, PrefersValuesFromFiles) {
    VyreDataShortcutValue ofFile = value(u"from file");
    // A value with an xmlFilePath counts as read from a file, which gives it precedence over
    // values without one, whether those were added earlier or later.
    ofFile.xmlFilePath = u"project.xml";
    EXPECT_TRUE(shortcuts.addShortcut(key(u"a", u"VyreDbAlignment", 7), value(u"item")));
    EXPECT_TRUE(shortcuts.addShortcut(key(u"a"), ofFile));
    // The value from the file has replaced "item", yet the master file id 7 that came with "item"
    // still leads to an entry under another path.
    EXPECT_NE(shortcuts.findValue(key(u"renamed", u"VyreDbAlignment", 7), false), nullptr);
    // The path and type are taken by the value from the file, so this one is refused and
    // addShortcut returns false.
    EXPECT_FALSE(shortcuts.addShortcut(key(u"a", u"VyreDbAlignment", 3, OxDbHandle(3)), value(u"late")));
    EXPECT_EQ(names(shortcuts), Names{u"from file"});

    shortcuts.addShortcut(key(u"b", u"VyreDbAlignmentOffset"), value(u"offset"));
    const VyreDataShortcutKey* const found = shortcuts.findKey(u"b", u"VyreDbAlignment");
    ASSERT_NE(found, nullptr);
    // A search for VyreDbAlignment also accepts this related type. Callers that need the exact
    // type must look at the key they get back. The path, in contrast, has to match in case.
    EXPECT_EQ(found->objectType, u"VyreDbAlignmentOffset");
    EXPECT_EQ(shortcuts.findKey(u"B", u"VyreDbAlignment"), nullptr);
}

TEST_F(ShortcutCollectionTest, ReadsAProjectFileOnlyOnce) {
    machine->environment.set(u"PLANS", u"Plans");
    EXPECT_EQ(load(shortcuts), Quarn::eOk) << "no file, no shortcuts";
    // A reference needs a value before the file can be reached.
    const VyreDataShortcutValue* const made = shortcuts.findValue(key(u"C:\\Projects\\P1\\Road.xml"), true);
    write(u"C:\\Projects\\P1\\project.xml", projectFile);
    // The earlier attempt found no file, which must not stop this one from reading it. The value
    // made meanwhile is filled in place, so there are two entries and not three.
    EXPECT_EQ(load(shortcuts), Quarn::eOk);
    ASSERT_EQ(names(shortcuts), (Names{u"", u"Road"}));

    // Road sorts last, after the shortcut named Bare.
    const auto& [road, value] = *std::prev(shortcuts.end());
    EXPECT_EQ(&value, made) << "pointers must remain valid";
    // For a project file, $ stands for the projects folder passed to loadProjectFile, here
    // C:\Projects, and slashes become backslashes.
    EXPECT_EQ(road.shortcutFile, u"C:\\Projects\\P1\\Road.xml");
    EXPECT_EQ(road.project, u"Alder Hill");
    EXPECT_EQ(road.relativeDrawing, u"..\\Plans\\a.dwg");
    EXPECT_EQ(road.sourceDrawing, u"C:\\Projects\\P1\\a.dwg");
    // Needs more than 32 bits, as the largest 32-bit number is 4294967295.
    EXPECT_EQ(road.masterFileId, 12345678901);
    // The low half comes first in the constructor, then the high half.
    EXPECT_EQ(road.handle, OxDbHandle(0xFFFFFFFF, 1));
    EXPECT_EQ(road.version, 3);
    using Value = VyreDataShortcutValue;
    // The version is read into the key although useVersion is false; the attribute only keeps its
    // bit out of the mask. kUseFile is set without any attribute asking for it.
    EXPECT_EQ(value.useMask(), Value::kUseFile | Value::kUseType | Value::kUseName | Value::kUseHandle);
    EXPECT_FALSE(value.isVisible);
    EXPECT_TRUE(value.lastValidateResult);
    EXPECT_EQ(value.xmlFilePath, u"C:\\Projects\\P1\\project.xml");
    EXPECT_TRUE(value.parentAlignmentGeometryHandle.isNull()) << "the handle is ignored if the file name is missing";
    EXPECT_EQ(shortcuts.begin()->second.useMask(), Value::kUseFile) << "the element is empty";

    // A second collection shares the contents of the first one, and keeps them when the first one is destroyed.
    auto first = std::make_unique<VyreDataShortcuts>(), second = std::make_unique<VyreDataShortcuts>();
    EXPECT_EQ(load(*first), Quarn::eOk);
    EXPECT_EQ(load(*second), Quarn::eOk);
    // The helper needs its class name here because the local variable named value hides it.
    first->addShortcut(key(u"new"), ShortcutTest::value(u"new"));
    first.reset();
    EXPECT_EQ(names(*second), (Names{u"", u"Road", u"new"}));

    // After the project file has changed, the next collection reads it again, and later collections share the new
    // contents.
    std::string changed = projectFile;
    // The search text and its replacement both have 10 characters, so only the object's name
    // changes.
    write(u"C:\\Projects\\P1\\project.xml", changed.replace(changed.find("name=\"Road"), 10, "name=\"Lane"));
    VyreDataShortcuts later, latest;
    EXPECT_EQ(load(later), Quarn::eOk);
    // "new" is not in the file, so finding it in the latest collection proves that the contents
    // are shared and were not read a second time.
    later.addShortcut(key(u"new"), ShortcutTest::value(u"new"));
    EXPECT_EQ(load(latest), Quarn::eOk);
    EXPECT_EQ(names(latest), (Names{u"", u"Lane", u"new"}));

    // Clearing one collection only detaches it. The others that share the contents keep all three
    // entries.
    second->clear();
    EXPECT_EQ(names(shortcuts).size(), 3u);
}

TEST_F(ShortcutCollectionTest, SharesTheContentsOfAnEmptyProjectFile) {
    VyreDataShortcuts other;
    write(u"C:\\Projects\\P1\\project.xml", "<ProjectInfo/>");
    EXPECT_EQ(load(shortcuts), Quarn::eOk);
    EXPECT_EQ(load(other), Quarn::eOk);
    write(u"C:\\Projects\\P1\\project.xml", projectFile);
    // Only the other collection loads the changed file, yet both show the new shortcuts. Contents
    // without entries are shared like any others, and reading again updates them for every
    // collection attached.
    EXPECT_EQ(load(other), Quarn::eOk);
    EXPECT_EQ(names(shortcuts), (Names{u"", u"Road"}));
}

// A user may move a drawing to another project. The drawing's collection must then contain the shortcuts of that
// project.
TEST_F(ShortcutCollectionTest, IsReadAgainForAnotherProject) {
    std::string other = projectFile;
    write(u"C:\\Projects\\P1\\project.xml", projectFile);
    write(u"C:\\Projects\\P2\\project.xml", other.replace(other.find("name=\"Road"), 10, "name=\"Lane"));
    EXPECT_EQ(load(shortcuts), Quarn::eOk);
    // Loading another project replaces the entries of P1 instead of adding to them.
    EXPECT_EQ(shortcuts.loadProjectFile(VyreFilename(u"C:\\Projects"), u"P2"), Quarn::eOk);
    EXPECT_EQ(names(shortcuts), (Names{u"", u"Lane"}));
    // P3 has no project file. That is no error, but the shortcuts of P2 still have to go.
    EXPECT_EQ(shortcuts.loadProjectFile(VyreFilename(u"C:\\Projects"), u"P3"), Quarn::eOk);
    EXPECT_EQ(names(shortcuts), Names{}) << "the project has no shortcuts";
    // This value is made while the collection belongs to P3, so it must not be carried over into
    // P1.
    shortcuts.findValue(key(u"own"), true);
    EXPECT_EQ(load(shortcuts), Quarn::eOk);
    EXPECT_EQ(names(shortcuts), (Names{u"", u"Road"}));
}

TEST_F(ShortcutCollectionTest, IsEmptyAfterReadingADamagedFile) {
    std::string damaged = projectFile;
    // The damage is in the second shortcut, where "perhaps" is not a truth value. Road comes
    // before it and is intact, but it may not remain either: a file is taken completely or not at
    // all.
    damaged.replace(damaged.find("<Criteria/>"), 11, "<Criteria><Object visable=\"perhaps\"/></Criteria>");
    write(u"C:\\Projects\\P1\\project.xml", damaged);
    EXPECT_EQ(load(shortcuts), Quarn::eFileInternalErr);
    EXPECT_EQ(names(shortcuts), Names{});
    write(u"C:\\Projects\\P1\\project.xml", "<ProjectInfo><Shortcuts>");  // the end is missing
    EXPECT_EQ(load(shortcuts), Quarn::eFileInternalErr);
    write(u"C:\\Projects\\P1\\project.xml", projectFile);
    // The failures above are not remembered, so the repaired file is read normally.
    EXPECT_EQ(load(shortcuts), Quarn::eOk);
    EXPECT_EQ(names(shortcuts).size(), 2u);

    // A missing document is reported through the status, whereas readShortcut throws for a missing
    // element. Code that calls readShortcut directly has to catch _com_error.
    EXPECT_EQ(shortcuts.readProjectXml({}, u"", u""), Quarn::eInvalidInput);
    VyreDataShortcutKey key;
    VyreDataShortcutValue value;
    EXPECT_THROW(VyreDataShortcuts::readShortcut({}, u"", u"", u"", key, value), _com_error);
}

TEST_F(ShortcutCollectionTest, IgnoresExternalEntitiesInXmlFiles) {
    write(u"C:\\secret.txt", "secret");
    XmlDocument document = XmlDocument::create();
    // The entity e refers to the file written above, so a parser that resolved it would put the
    // text "secret" into the shortcut's name. The root element is not ProjectInfo, which
    // readProjectXml accepts.
    ASSERT_TRUE(document.loadText(R"(<!DOCTYPE a [<!ENTITY e SYSTEM "file:///C:/secret.txt">]>
        <Other><Shortcuts><Shortcut name="&e;"/></Shortcuts></Other>)"));
    EXPECT_EQ(shortcuts.readProjectXml(document, u"x.xml", u""), Quarn::eOk);
    // The shortcut itself must be read, or the check below would have nothing to look at.
    ASSERT_EQ(names(shortcuts).size(), 1u);
    EXPECT_EQ(shortcuts.begin()->first.shortcutFile.Find(u"secret"), -1);
}

TEST_F(ShortcutCollectionTest, RestoresAShortcutFromItsOwnFile) {
    // The high half of the handle has its top bit set, which would be damaged by a detour through
    // a signed 32-bit number. The version 4000000000 below tests the same, as it is above
    // 2147483647.
    VyreDataShortcutKey written = key(u"C:\\P\\Road.xml", u"VyreDbAlignment", 8, OxDbHandle(5, 0x80000000));
    written.relativeDrawing = u"..\\a & b.dwg";
    // Quotes and angle brackets, like the ampersand in the relative path, have to be escaped in
    // the file and restored on reading.
    VyreDataShortcutValue value = ShortcutTest::value(u"<Road> \"1\"", u"C:\\a.dwg");
    value.setObjectType(written.objectType);
    value.setHandle(written.handle);
    // Turning the use of the handle off must not lose the handle: it is still written, and
    // compared after reading.
    value.setUseHandle(false);
    value.setLayer(u"ROADS");
    // An empty line type has to come back as it is, together with an unchanged use mask.
    value.setLineType(u"");
    value.version = 4000000000;
    value.color = 7;
    // The color is a plain field, so its bit in the use mask is set separately.
    value.setUse(value.kUseColor, true);
    value.lineweight = -3;
    value.sourceDrawingMasterFileId = 8;
    value.parentHandle = OxDbHandle(3);
    value.description = u"Ä";
    value.parentAlignmentGeometryFileName = u"C:\\b.dwg";
    value.parentAlignmentGeometryHandle = OxDbHandle(4);
    value.parentAlignmentShortcutName = u"Parent";
    value.isVisible = value.lastValidateResult = false;
    const VyreFilename file(u"C:\\New\\Road.xml");
    ASSERT_TRUE(writeShortcutFile(file, written, value));
    // This must follow the first write, which has put Road.xml into C:\New and so made that path a
    // folder.
    EXPECT_FALSE(writeShortcutFile(VyreFilename(u"C:\\New"), written, value)) << "the path is that of a folder";

    XmlDocument document = XmlDocument::create();
    ASSERT_TRUE(document.load(file));
    // A file with a single shortcut goes through the same reader as a project file.
    EXPECT_EQ(shortcuts.readProjectXml(document, file.text(), u""), Quarn::eOk);
    ASSERT_EQ(names(shortcuts), Names{value.objectName()});
    const auto& [readKey, read] = *shortcuts.begin();
    EXPECT_TRUE(readKey == written);
    EXPECT_EQ(readKey.relativeDrawing, written.relativeDrawing);
    EXPECT_EQ(read.useMask(), value.useMask());
    // Neither value sorts before the other, so they are equal in the order of values.
    EXPECT_FALSE(read < value || value < read);
    EXPECT_EQ(read.handle(), value.handle());
    EXPECT_EQ(read.lineType(), u"");
    EXPECT_EQ(read.version, value.version);
    EXPECT_EQ(read.lineweight, -3);
    EXPECT_EQ(read.parentHandle, value.parentHandle);
    EXPECT_EQ(read.description, value.description);
    EXPECT_EQ(read.parentAlignmentGeometryFileName, value.parentAlignmentGeometryFileName);
    EXPECT_EQ(read.parentAlignmentGeometryHandle, value.parentAlignmentGeometryHandle);
    EXPECT_EQ(read.parentAlignmentShortcutName, value.parentAlignmentShortcutName);
    EXPECT_FALSE(read.isVisible || read.lastValidateResult);
}

TEST_F(ShortcutCollectionTest, SearchesDrawingsInTheUsersFolders) {
    const CString key = VyreDataShortcuts::getProfileRegistryKey() + u"\\Rondal\\DataShortcut";
    const auto set = [&](const char16_t* name, const char16_t* text) {
        machine->registry.createKey(HKEY_CURRENT_USER, key).setText(name, text);
    };
    CString outBox, server;
    bool outBoxFirst = true;
    // Reads the registry anew on each call and overwrites the three variables, so every check
    // below sees the settings made just before it.
    const auto read = [&] { return VyreDataShortcuts::readDrawingSearchPaths(outBox, server, outBoxFirst); };
    machine->environment.set(u"BOX", u"C:\\Box");
    set(u"OutBoxDrawingSearchPath", u"%BOX%\\Out");
    // One search path alone is not enough; both must be set before the function returns true.
    EXPECT_FALSE(read());
    set(u"ServerDrawingSearchPath", u"C:\\Server");
    // With both paths set, no further settings are needed, and the out box is searched first.
    EXPECT_TRUE(read() && outBoxFirst);
    EXPECT_EQ(outBox, u"C:\\Box\\Out");
    set(u"EnableDatashortRegistryUse", u"1");
    // "1" does not count as true for this setting and turns the search off, while "TRUE" turns it
    // on again.
    EXPECT_FALSE(read());
    set(u"EnableDatashortRegistryUse", u"TRUE");
    set(u"SearchOutBoxFirst", u"no");
    EXPECT_TRUE(read() && !outBoxFirst);

    const auto find = [](const char16_t* path) {
        const VyreFilename found = VyreDataShortcuts::resolveDrawingPath(VyreFilename(path));
        // Resolving a path that has already been resolved must not change it, so callers may do it
        // repeatedly.
        EXPECT_EQ(VyreDataShortcuts::resolveDrawingPath(found), found);
        return found.text();
    };
    write(u"C:\\Box\\Out\\a.dwg");
    write(u"C:\\Box\\Out\\b.dwg");
    write(u"C:\\Server\\b.dwg");
    EXPECT_EQ(find(u"X:\\a.dwg"), u"C:\\Box\\Out\\a.dwg");
    // The drawing exists in both folders. SearchOutBoxFirst is still "no" from above, so the one
    // on the server is taken.
    EXPECT_EQ(find(u"X:\\b.dwg"), u"C:\\Server\\b.dwg");
    // A drawing that is in neither folder keeps the path it was given.
    EXPECT_EQ(find(u"X:\\c.dwg"), u"X:\\c.dwg");
}
