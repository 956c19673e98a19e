/*
 * Checks the exact order in which a host and its drawings send notifications while drawings are
 * made, opened, saved, attached and closed. The recorder joins the application-wide event first
 * and each new drawing when that is announced, turns every call into a word of one string, and
 * marks the word if the drawing was the working one. A test performs a step through the host
 * session or directly on a drawing, then takes the string and compares it. Taking also empties it,
 * so each comparison covers only the steps since the last one.
 */
#include <gtest/gtest.h>

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxTransactionManager.h"
#include "editor/KivDocument.h"
#include "host/HostSession.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Files.h"
#include "machine/TestMachine.h"
#include "runtime/OxRxEvent.h"

namespace {

// Records all notifications. `~` means that the drawing was the working drawing at that moment.
class Recorder : public OxRxEventReactor, public OxDbDatabaseReactor {
public:
    // The recorder joins the drawing here, as soon as it is announced, so that it also receives
    // what the drawing itself reports later. It leaves again in `goodbye`.
    void drawingMade(OxDbDatabase* drawing) override {
        note(u"made", drawing);
        drawing->addReactor(this);
    }
    void dwgFileOpened(OxDbDatabase* drawing, const char16_t*) override { note(u"opened", drawing); }
    void initialDwgFileOpenComplete(OxDbDatabase* drawing) override { note(u"complete", drawing); }
    void dwgFileOpenFailed(OxDbDatabase* drawing) override { note(u"failed", drawing); }
    // Writes the current file name, the target and the running command, separated by spaces. An
    // empty part leaves its space behind, which is why a first save reads `[ C:\a.dwg SAVEAS]`.
    void beginSave(OxDbDatabase* drawing, const char16_t* target) override {
        CString name, command;
        drawing->getFilename(name);
        // A drawing without a document has no command, so `command` then stays empty.
        if (const KivDocument* document = KivDocumentManager::only().documentOf(drawing))
            document->commandName(command);
        note(u"beginSave[" + name + u" " + target + u" " + command + u"]", drawing);
        // Thrown after the note, so that the list shows the beginning of the save that is then
        // aborted.
        if (throwsAtSave) throw 1;
    }
    void saveComplete(OxDbDatabase* drawing, const char16_t*) override { note(u"saved", drawing); }
    void abortSave(OxDbDatabase* drawing) override { note(u"aborted", drawing); }
    // Two drawings take part: the receiving one must be the working drawing, while the note, and
    // so a possible `~`, is about the attached one.
    void beginAttach(OxDbDatabase* to, const char16_t* path, OxDbDatabase* attached) override {
        EXPECT_EQ(oxdbHostApplicationServices()->workingDatabase(), to);
        note(CString(u"attach[") + path + u"]", attached);
    }
    void drawingClosing(OxDbDatabase* drawing) override { note(u"closing", drawing); }
    void goodbye(const OxDbDatabase* drawing) override {
        note(u"goodbye", drawing);
        // The notification passes a const drawing, but leaving it changes its list of reactors.
        const_cast<OxDbDatabase*>(drawing)->removeReactor(this);
    }

    CString take() { return std::exchange(calls_, CString()); }

    bool throwsAtSave = false;

private:
    void note(const CString& call, const OxDbDatabase* drawing) {
        if (!calls_.IsEmpty()) calls_ += u' ';
        // Compared during the call itself, because the working drawing can change between two
        // notifications of one operation.
        if (oxdbHostApplicationServices()->workingDatabase() == drawing) calls_ += u'~';
        calls_ += call;
    }
    CString calls_;
};

class EventOrder : public testing::Test {
protected:
    // Runs after all members are constructed, so nothing that happens while the host starts is
    // recorded.
    EventOrder() { oxrxEvent()->addReactor(&recorder); }

    // Members are destroyed in reverse order, so the machine outlives both the recorder and the
    // host.
    TestMachine machine;
    Recorder recorder;  // declared first, because it is still notified when the host ends
    HostSession host;
};

}  // namespace

TEST_F(EventOrder, OfADocument) {
    OxDbDatabase* drawing = host.newDocument();
    EXPECT_EQ(recorder.take(), u"made");
    // No file of this name was created, yet the answer isn't `eFileNotFound`: an open document
    // already rules out loading.
    EXPECT_EQ(host.loadModule(u"C:\\any.mox"), Quarn::eInvalidContext);

    // A new document has no file name to save to. The refusal comes before any notification, as
    // the next list shows.
    EXPECT_EQ(host.saveDocument(drawing), Quarn::eInvalidInput);
    EXPECT_EQ(host.saveDocumentAs(drawing, u"C:\\a.dwg"), Quarn::eOk);
    EXPECT_EQ(recorder.take(), u"~beginSave[ C:\\a.dwg SAVEAS] ~saved");
    EXPECT_EQ(host.saveDocument(drawing), Quarn::eOk);
    EXPECT_EQ(recorder.take(), u"~beginSave[C:\\a.dwg C:\\a.dwg QSAVE] ~saved");
    // Saving through the drawing rather than the host involves no command, so the third part is
    // empty. The drawing also keeps its name: the next save still starts from `C:\a.dwg`.
    EXPECT_EQ(drawing->saveAs(u"C:\\a.sv$", true), Quarn::eOk);
    // `C:\a.dwg` is a file and can't serve as a folder, so writing fails after `beginSave` and the
    // drawing is told of the abort.
    EXPECT_EQ(host.saveDocumentAs(drawing, u"C:\\a.dwg\\b.dwg"), Quarn::eFileNotWritten);
    EXPECT_EQ(recorder.take(),
              u"~beginSave[C:\\a.dwg C:\\a.sv$ ] ~saved ~beginSave[C:\\a.dwg C:\\a.dwg\\b.dwg SAVEAS] ~aborted");

    recorder.throwsAtSave = true;
    // The reactor's exception reaches the caller of the save, but `abortSave` is still sent before
    // that.
    EXPECT_THROW(static_cast<void>(host.saveDocument(drawing)), int);
    EXPECT_EQ(recorder.take(), u"~beginSave[C:\\a.dwg C:\\a.dwg QSAVE] ~aborted");

    // A transaction that is still open doesn't keep the document from closing.
    drawing->transactionManager()->startTransaction();
    host.closeDocument(drawing);
    EXPECT_EQ(recorder.take(), u"closing goodbye");

    // The path differs from the saved one in case and slash, and still finds the file. The drawing
    // becomes the working one only between `opened` and `complete`.
    ASSERT_EQ(host.openDocument(u"c:/A.dwg", drawing), Quarn::eOk);
    EXPECT_EQ(recorder.take(), u"made opened ~complete");
}

TEST_F(EventOrder, OfASideDrawingAndOfAFailedOpening) {
    OxDbDatabase* document = host.newDocument();
    ASSERT_EQ(host.saveDocumentAs(document, u"C:\\a.dwg"), Quarn::eOk);
    recorder.take();
    {
        // A drawing outside any document: it never becomes the working one, so its list has no
        // `~`, and its destructor sends the last two calls.
        OxDbDatabase side(false, true);
        EXPECT_EQ(side.readDwgFile(u"C:\\a.dwg"), Quarn::eOk);
    }
    EXPECT_EQ(recorder.take(), u"made opened complete closing goodbye");
    EXPECT_EQ(oxdbHostApplicationServices()->workingDatabase(), document);

    ASSERT_TRUE(writeWholeFile(u"C:\\bad.dwg", "no drawing"));
    // Starts as a valid pointer, so that the null check below proves that a failed opening resets
    // it.
    OxDbDatabase* bad = document;
    EXPECT_EQ(host.openDocument(u"C:\\bad.dwg", bad), Quarn::eFileInternalErr);
    EXPECT_EQ(bad, nullptr);
    // The drawing is made before its contents are read, so a failure still has to end with its
    // destruction.
    EXPECT_EQ(recorder.take(), u"made opened failed closing goodbye");
    EXPECT_EQ(host.openDocument(u"C:\\none.dwg", bad), Quarn::eFileNotFound);
    EXPECT_EQ(oxdbHostApplicationServices()->workingDatabase(), document);
}

TEST_F(EventOrder, OfAnAttachedDrawing) {
    OxDbDatabase* document = host.newDocument();
    ASSERT_EQ(host.saveDocumentAs(document, u"C:\\a.dwg"), Quarn::eOk);
    recorder.take();
    OxDbObjectId first, second;
    // The document attaches its own file, twice. Each attachment gets a separate database, hence
    // two complete sequences below.
    ASSERT_EQ(document->attachXref(u"C:\\a.dwg", u"Site", first), Quarn::eOk);
    ASSERT_EQ(document->attachXref(u"C:\\a.dwg", u"Other", second), Quarn::eOk);
    EXPECT_EQ(recorder.take(), u"made opened complete attach[C:\\a.dwg] made opened complete attach[C:\\a.dwg]");
    const OxDbDatabase* attached = OpenedObject<OxDbBlockTableRecord>(first)->xrefDatabase();
    EXPECT_EQ(CString(oxdbOriginalXrefFullPathFor(attached)), u"C:\\a.dwg");
    EXPECT_EQ(oxdbOriginalXrefFullPathFor(document), nullptr);
    // Detaching erases the block and destroys its database. The refused attempt on the model space
    // adds nothing to the list.
    EXPECT_EQ(document->detachXref(first), Quarn::eOk);
    EXPECT_TRUE(first.isErased());
    EXPECT_EQ(document->detachXref(document->modelSpaceId()), Quarn::eInvalidInput);
    EXPECT_EQ(recorder.take(), u"closing goodbye");
    host.closeDocument(document);
    // One pair of calls is for the document and one for the drawing that was still attached.
    EXPECT_EQ(recorder.take(), u"closing goodbye closing goodbye");
}

TEST_F(EventOrder, OfReloadingAttachedDrawings) {
    OxDbDatabase* document = host.newDocument();
    ASSERT_EQ(document->saveAs(u"C:\\site.dwg"), Quarn::eOk);
    OxDbObjectId there, gone, detached;
    ASSERT_EQ(document->attachXref(u"C:\\site.dwg", u"Site", there), Quarn::eOk);
    ASSERT_EQ(document->attachXref(u"C:\\site.dwg", u"Detached", detached), Quarn::eOk);
    ASSERT_EQ(document->detachXref(detached), Quarn::eOk);
    ASSERT_EQ(document->saveAs(u"C:\\gone.dwg"), Quarn::eOk);
    ASSERT_EQ(document->attachXref(u"C:\\gone.dwg", u"Gone", gone), Quarn::eOk);
    ASSERT_EQ(document->saveAs(u"C:\\host.dwg"), Quarn::eOk);
    // Object ids belong to the open drawing, while handles are stored with it, so handles are what
    // finds the blocks again after reopening.
    const OxDbHandle handles[] = {there.handle(), gone.handle()};
    host.closeDocument(document);
    ASSERT_TRUE(deleteFile(u"C:\\gone.dwg"));
    recorder.take();

    for (int time = 0; time < 2; ++time) {  // a drawing that can't be found remains attached
        ASSERT_EQ(host.openDocument(u"C:\\host.dwg", document), Quarn::eOk);
        // `Site` is loaded after the document is complete. For `Gone` a database is made and
        // destroyed without being opened, and `Detached` doesn't come back at all.
        EXPECT_EQ(recorder.take(),
                  u"made opened ~complete made opened complete attach[C:\\site.dwg] made closing goodbye");
        document->getOxDbObjectId(there, false, handles[0]);
        document->getOxDbObjectId(gone, false, handles[1]);
        const OxDbDatabase* const site = OpenedObject<OxDbBlockTableRecord>(there)->xrefDatabase();
        EXPECT_EQ(CString(oxdbOriginalXrefFullPathFor(site)), u"C:\\site.dwg");
        EXPECT_EQ(OpenedObject<OxDbBlockTableRecord>(gone)->xrefDatabase(), nullptr);
        // Writes the drawing while one attachment is unresolved. The second round opens this file
        // and must find the same state.
        ASSERT_EQ(host.saveDocument(document), Quarn::eOk);
        host.closeDocument(document);
        recorder.take();
    }
}
