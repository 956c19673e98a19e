// The functions of VyreStovraManager that prepare arguments for the add-in or convert its results.

#include <algorithm>
#include <array>

#include "Utils/ModuleText.h"
#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/OxCStdioFile.h"
#include "docmanagement/StovraNames.h"
#include "docmanagement/StovraProjects.h"
#include "docmanagement/VyreStovraManager.h"
#include "frame/base/VyreBaseServices.h"
#include "machine/Files.h"
#include "machine/Machine.h"

// --- functions of the add-in that are only known by number ---

bool VyreStovraManager::callSlot4809(const CString& text, void* a2, std::int32_t a3, void* a4) const {
    return stovraSlots.stovraSlot4809.orElse(false, text, a2, a3, a4);
}

std::int64_t VyreStovraManager::callSlot4887() const {
    return resultOrStovraFailure<std::int64_t>(0, 0, [] { return stovraSlots.stovraSlot4887.orElse(0); });
}

std::int64_t VyreStovraManager::callSlot4889() const {
    return resultOrEllipsisFailure<std::int64_t>(0, [] { return stovraSlots.stovraSlot4889.orElse(0); });
}

std::int64_t VyreStovraManager::callSlot4890(void* a1) const {
    return resultOrEllipsisFailure<std::int64_t>(0, [&] { return stovraSlots.stovraSlot4890.orElse(0, a1); });
}

// --- local files ---

void VyreStovraManager::refreshFiles(const VyreFilename& path) const {
    refreshFolder(StovraPaths{path});
}

bool VyreStovraManager::getFileInfo(const char16_t* path, StovraEntityRecord& record, void* a3, void* a4) const {
    // Without a connection the slot is not called and `record` stays as it was.
    return connected_ && stovraSlots.getFileInfoSlot.orElse(false, path, record, a3, a4);
}

std::int32_t VyreStovraManager::getFileNumber(const VyreFilename& path) const {
    return stovraSlots.fileNumberSlot.orElse(-1, path.text());
}

// Returns 0 if the file does not exist, 1 if its number differs from `number` and 2 if they are
// equal. `getFileNumber` uses -1 as its fallback, so passing -1 gives 2 for an existing file when
// that fallback applies.
int VyreStovraManager::compareFileNumber(const VyreFilename& path, std::int32_t number) const {
    if (!path.exists()) return 0;
    return getFileNumber(path) == number ? 2 : 1;
}

// Looks up the file's status in the table and tests only the first letter of its code. Status 13
// has the code "NO" and gives true; status 12 with "OO" and status 70 with "LC" give false. A
// status that is not in the table also gives false.
bool VyreStovraManager::isFileStatusMOrN(const VyreFilename& file) {
    static constexpr struct {
        std::int32_t status;
        const char16_t* code;
    } codes[] = {{11, u"MO"}, {12, u"OO"}, {13, u"NO"}, {14, u"MN"}, {15, u"ON"}, {16, u"NN"}, {17, u"MC"}, {18, u"OC"},
                 {19, u"NC"}, {62, u"NC"}, {64, u"MC"}, {66, u"MN"}, {69, u"NX"}, {70, u"LC"}, {71, u"LX"}};
    if (!getInstance()) return false;
    // Starts with 0, which is not in the table, so the result is false if the slot does not write
    // a status. The slot's own return value is not used.
    std::int32_t status = 0;
    CString text;
    stovraSlots.getFileStatusSlot.orElse(0, file, status, text);
    return std::ranges::any_of(codes, [&](const auto& entry) {
        return entry.status == status && (*entry.code == u'M' || *entry.code == u'N');
    });
}

bool VyreStovraManager::addDependentFiles(const VyreFilename& path, const VyreFilename& normalisedPath,
                                          const VyreFilename& source, const CString& file) const {
    StovraDependencies files;
    // An empty `file` is allowed: the project call is still made, with an empty list of
    // dependencies.
    if (!file.IsEmpty()) files.emplace_back(file, getParentAlignmentLabel());
    return addFileToProject(path, normalisedPath, source, files);
}

bool VyreStovraManager::callWithFileList(int kind, const VyreFilename& path, const CString& text) const {
    CArray<VyreFilename> files;
    files.Add(path);
    return callWithFileArray(kind, files, text);
}

bool VyreStovraManager::callWithFileArray(int kind, const CArray<VyreFilename>& files, const CString& text) const {
    // An empty list counts as done and returns true without a call to the add-in.
    // `callWithFileList` passes exactly one path, so this shortcut does not apply to it.
    return files.IsEmpty() || stovraSlots.fileListOperationSlot.orElse(false, kind, files, text);
}

// --- projects ---

bool VyreStovraManager::getProjectDetail(std::int64_t projectId, const CString& path,
                                         VyreProjectInfo::VyreProjectDetail& detail) const {
    return stovraSlots.getProjectDetailSlot.orElse(false, projectId, path, detail);
}

// Besides the description, this sets three fixed properties, including the type tag of the first
// folder kind. A type tag the file already has is therefore part of what is sent for change.
bool VyreStovraManager::setDescriptionProperties(const VyreFilename& path, const CString& description) const {
    return setFileProperties(path, StovraProperties{{stovraDescription, description},
                                                    {stovraFormat, u"2"},
                                                    {stovraVisibility, u"True"},
                                                    {stovraTypeTag, stovraFolderKinds[0].typeTag}});
}

Quarn::ErrorStatus VyreStovraManager::setTypeTagProperties(const VyreFilename& path, const CString& typeTag,
                                                           bool setVisibility, bool visible) const {
    return resultOrStovraFailure(Quarn::eDelDoesNotExist, Quarn::eInvalidInput, [&] {
        StovraProperties properties{{stovraTypeTag, typeTag}};
        // The visibility is sent only on request. Without `setVisibility` the property is left out
        // altogether and `visible` has no effect. The values are the texts "True" and "False", not
        // numbers.
        if (setVisibility) properties[stovraVisibility] = visible ? u"True" : u"False";
        // The slot reports only success or failure, so a refusal by the add-in becomes
        // `eInvalidInput`.
        return stovraSlots.setPropertiesSlot.orElse(false, path, properties) ? Quarn::eOk : Quarn::eInvalidInput;
    });
}

// Appends the elements of the path and leaves out those that are just "$", the name of the root.
// "$\A\B" adds "A" and "B"; the path "$" alone adds nothing.
void VyreStovraManager::splitStovraPath(const VyreFilename& path, std::vector<VyreFilename>& elements) {
    for (const CString& element : path.split())
        if (element != u"$") elements.emplace_back(element);
}

void VyreStovraManager::getProjectNameOfPath(CString& name, const VyreFilename& documentPath) {
    const StovraProject* const project =
        stovraProjects() ? stovraProjects()->projectOfRelativePath(documentPath) : nullptr;
    // `name` is always overwritten. It becomes empty if there is no project list or if no project
    // contains the path, so a name from an earlier call cannot remain.
    name = project ? project->projectName() : CString();
}

void VyreStovraManager::getProjectNameOfRecord(CString& name, const StovraFolderRecord& record) {
    getProjectNameOfPath(name, VyreFilename(TextView(record.path)));
}

// --- this machine ---

bool VyreStovraManager::isAddInInstalled() {
    const Machine& machine = Machine::current();
    const CString release = getUpiRelease();
    // Both folders and the release must be known, because the file name below is built from them.
    // If one is missing, the answer is false without a look at the disk.
    if (!machine.programDataFolder || !machine.programFilesFolder || release.IsEmpty()) return false;
    // One of the two places is enough. The test looks only for the plug-in's startup file and does
    // not load it, so true does not tell whether the add-in works.
    return std::ranges::any_of(std::array{*machine.programDataFolder, *machine.programFilesFolder},
                               [&](const CString& folder) {
                                   CString file;
                                   file.Format(u"%s\\Vantoro\\ApplicationPlugins\\StovraQuarnix%s.bundle\\Contents\\%s",
                                               folder, release, u"StOx_startupUI.plg");
                                   return exists(file);
                               });
}

bool VyreStovraManager::isFolderWritable(const VyreFilename& folder) {
    // The new GUID as file name matters because `modeCreate` empties a file that already exists. A
    // fixed name could destroy a user's file.
    const VyreFilename probe = VyreFilename(folder).append(newGuidString());
    // Really writes a file instead of reading attributes or permissions, so the answer reflects
    // what the system allows at this moment. Failure to create, write or close the file counts as
    // not writable.
    try {
        OxCStdioFile file(probe, CFile::modeCreate | CFile::modeWrite | CFile::typeText);
        file.unicodeEscapes = true;
        file.WriteString(u"test\n");
        file.Close();
    } catch (const CFileException&) {
        return false;
    }
    // The file is closed before this point, since Windows normally refuses to delete a file that
    // is still open without delete sharing.
    deleteFile(probe);
    return true;
}

// If the base services are not available, the text is dropped and the caller is not told.
void VyreStovraManager::showNotice(const CString& text) {
    // Text 21323: "The document management system sent this message."
    if (VyreBaseServices* const services = getVyreBaseServices()) services->callHook(vyreText(21323), text, 0, 1);
}
