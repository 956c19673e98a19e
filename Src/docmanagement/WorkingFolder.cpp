#include "docmanagement/WorkingFolder.h"

#include "docmanagement/DocumentUtilities.h"
#include "docmanagement/StovraProjects.h"
#include "docmanagement/VyreStovraManager.h"
#include "formats/Xml.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "machine/Registry.h"

namespace {

constexpr char16_t fallbackProjectFolder[] = u"C:\\Geoforma Projects";

// Initialises COM while an XML document is in use.
struct ComScope {
    const HRESULT result = CoInitialize();
    ~ComScope() {
        if (result == S_OK) CoUninitialize();
    }
};

CString hostValue(RegistryRoot root, const char16_t* name) {
    const auto* const services = oxdbHostApplicationServices();
    if (!services) return {};
    return Machine::current().registry.text(root, services->userRegistryProductRootKey, name).value_or(CString());
}

VyreFilename fileOnDisk() {
    return VyreFilename(getRoamingAppDataFolder()).append(VyreStovraManager::getWorkingFoldersFile());
}

// Loads the user's file of working folders. If there is no such file, returns an empty document. If the file is
// damaged, it is renamed, so that the user's settings aren't overwritten by the next change.
XmlDocument loadWorkingFolders(const VyreFilename& file) {
    XmlDocument document = XmlDocument::create();
    if (!document || !file.exists()) return document;
    if (document.load(file) && document.selectSingleNode(u"//WorkingFolders")) return document;
    if (!replaceFile(file, file.text() + u".damaged")) throw _com_error(E_FAIL);
    return XmlDocument::create();
}

VyreFilename defaultFolder() {
    const VyreFilename folder = getDefaultProjectFolder();
    return folder.isEmpty() ? VyreFilename(fallbackProjectFolder) : folder;
}

XmlNode childOf(XmlDocument& document, XmlNode& parent, const char16_t* name) {
    const XmlNode child = parent.selectSingleNode(name);
    return child ? child : addXmlElement(document, parent, name);
}

// Returns an empty path if there is no file, or if the file contains no working folder.
VyreFilename readWorkingFolder() {
    const ComScope com;
    const XmlDocument document = loadWorkingFolders(fileOnDisk());
    XmlNode node = document ? document.selectSingleNode(u"//WorkingFolders") : XmlNode();
    for (const char16_t* child : {u"Folder", u"PhysicalPath"})
        if (node) node = node.selectSingleNode(child);
    if (!node) return {};

    VyreFilename folder = VyreFilename(node.text()).normalised();
    if (folder.isEmpty()) folder = defaultFolder();
    folder.createFolderTree();
    return folder;
}

// Returns false and writes nothing if XML documents aren't available.
bool writeWorkingFolder(const VyreFilename& folder) {
    const VyreFilename file = fileOnDisk();
    XmlDocument document = loadWorkingFolders(file);
    if (!document) return false;
    XmlNode folders = document.selectSingleNode(u"//WorkingFolders");
    if (!folders) folders = addXmlElement(document, document, u"WorkingFolders");
    XmlNode entry = childOf(document, folders, u"Folder");
    if (!entry.selectSingleNode(u"VirtualPath")) addXmlElement(document, entry, u"VirtualPath").setText(u"$");
    childOf(document, entry, u"PhysicalPath").setText(folder);

    workingFolderState().workingFolder = folder;
    file.folder().createFolderTree();
    document.save(file);
    return true;
}

// Calls `work`, and ignores errors of XML documents and the exception VyreEllipsis.
template <class Work>
void attempt(Work&& work) {
    try {
        work();
    } catch (const _com_error&) {
    } catch (const VyreEllipsis&) {
    }
}

StovraProjects* projects = nullptr;

}  // namespace

StovraProjects* stovraProjects() {
    return projects;
}

void setStovraProjects(StovraProjects* list) {
    projects = list;
}

WorkingFolderState& workingFolderState() {
    static WorkingFolderState state;
    return state;
}

CString replaceWorkingFolderByDollar(CString text, const VyreFilename& folder) {
    if (folder.isEmpty()) return text;
    const CString path = VyreFilename(folder).removeTrailingBackslash().text();
    if (text == path) return u"$";
    // Replace the folder only before a separator, because "C:\Work" is also the beginning of "C:\Work 2".
    for (const char16_t* separator : {u"\\", u"/"}) text.Replace(path + separator, CString(u"$") + separator);
    return text;
}

VyreFilename workingFolderOrDefault() {
    VyreFilename folder;
    VyreStovraManager::getWorkingFolder(folder);
    return folder;
}

// --- location of the user's file ---

CString getRoamingAppDataFolder() {
    return Machine::current().roamingFolder.value_or(CString());
}

VyreFilename getDefaultProjectFolder() {
    const auto* const services = oxdbHostApplicationServices();
    if (!services) return {};
    const CString key = services->machineRegistryProductRootKey + u"\\KIV\\Directories";
    return VyreFilename(Machine::current().registry.text(HKEY_LOCAL_MACHINE, key, u"ProjDir").value_or(CString()));
}

void VyreStovraManager::ensureProjectManagementFolder() {
    VyreFilename& managementFolder = workingFolderState().managementFolder;
    if (VyreFilename folder(hostValue(HKEY_CURRENT_USER, u"RoamableRootFolder")); !folder.isEmpty()) {
        folder.append(u"Project Management").ensureTrailingBackslash().createFolderTree();
        const CString roaming = VyreFilename(getRoamingAppDataFolder()).ensureTrailingBackslash().text();
        if (folder.exists() && folder.text().Left(roaming.GetLength()) == roaming) {
            managementFolder = VyreFilename(folder.text().Mid(roaming.GetLength()));
            return;
        }
    }
    CString folder;
    folder.Format(u"Vantoro\\%s\\%s\\Project Management\\", hostValue(HKEY_LOCAL_MACHINE, u"ProductNameShort"),
                  hostValue(HKEY_LOCAL_MACHINE, u"LangAbbrev"));
    managementFolder = VyreFilename(folder);
}

static CString managementFile(const char16_t* name) {
    if (workingFolderState().managementFolder.isEmpty()) VyreStovraManager::ensureProjectManagementFolder();
    return workingFolderState().managementFolder.text() + name;
}

CString VyreStovraManager::getWorkingFoldersFile() {
    return managementFile(u"WorkingFolders.xml");
}

CString VyreStovraManager::getProjectsSelectInfoPath() {
    return managementFile(u"ProjectsSelectInfo.xml");
}

// --- working folder ---

// Stores the working folder and passes it to the add-in. Returns false if XML documents aren't available.
static bool storeWorkingFolder(const VyreFilename& folder) {
    folder.normalised().createFolderTree();  // projects can't be created without this folder
    bool hasDocument = true;
    attempt([&] {
        hasDocument = writeWorkingFolder(folder.normalised());
        if (hasDocument) VyreStovraManager::setWorkingFolderInStovra(folder);
    });
    return hasDocument;
}

// This function must not refresh the list of projects, because a project may be calling it.
bool VyreStovraManager::getWorkingFolder(VyreFilename& folder) {
    VyreFilename& known = workingFolderState().workingFolder;
    if (known.isEmpty()) attempt([&] { known = readWorkingFolder(); });
    if (!known.isEmpty()) {
        folder = known;
        return true;
    }
    folder = known = defaultFolder();
    storeWorkingFolder(folder);
    return false;
}

void VyreStovraManager::setWorkingFolder(const VyreFilename& folder) {
    const VyreFilename given = folder;  // a copy, because `folder` may refer to the stored path
    if (storeWorkingFolder(given) && projects) projects->refreshProjects();
}

bool VyreStovraManager::setWorkingFolderInStovra(const VyreFilename& folder) {
    try {
        return stovraSlots.setWorkingFolderSlot && (stovraSlots.setWorkingFolderSlot(folder.text()), true);
    } catch (...) {
        return false;
    }
}

bool VyreStovraManager::isServerWorkingFolder() {
    return workingFolderState().isFromServer;
}

bool VyreStovraManager::queryServerText(bool* flag, VyreFilename& path) {
    try {
        const VyreStovraManager* const manager = getInstance();
        if (!manager || !manager->connected_ || !stovraSlots.getServerFolderTextSlot) return false;
        path = VyreFilename(CString(stovraSlots.getServerFolderTextSlot(flag)));
        return true;
    } catch (...) {
        return false;
    }
}

bool VyreStovraManager::fetchServerWorkingFolder(VyreFilename& folder) {
    bool flag = false;
    VyreFilename fromServer;
    if (!connected_ || !queryServerText(&flag, fromServer)) return false;
    fromServer = fromServer.normalised();
    if (!fromServer.isEmpty()) {
        workingFolderState().isFromServer = true;
        folder = fromServer;
    }
    return !folder.isEmpty();
}
