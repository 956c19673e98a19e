#pragma once

#include <map>
#include <memory>
#include <vector>

#include "machine/Times.h"
#include "machine/VyreFilename.h"
#include "projects/base/VyreDataShortcutKey.h"
#include "projects/base/VyreDataShortcutValue.h"

class OxDbDatabase;
class VyreDbEntity;
class VyreProjectStore;
class XmlDocument;
class XmlNode;

// A key in a collection, with its local path at hand.
struct VyreStoredShortcutKey : VyreDataShortcutKey {
    CString localPath;
};

// The order of a collection: by local path, type, and if so wanted by handle, exact.
struct VyreDataShortcutKeyCompare {
    using is_transparent = void;
    struct Place {
        std::u16string_view path, type;
        OxDbHandle handle;
        Place(std::u16string_view path, std::u16string_view type, OxDbHandle handle)
            : path(path), type(type), handle(handle) {}
        Place(const VyreStoredShortcutKey& key) : Place(key.localPath, key.objectType, key.handle) {}
    };
    bool operator()(const Place& a, const Place& b) const {
        if (const int order = compareText(a.path, b.path)) return order < 0;
        if (const int order = compareText(a.type, b.type)) return order < 0;
        return comparesHandles && a.handle < b.handle;
    }

    bool comparesHandles = false;
};

// The shortcuts that a drawing or a project knows: which objects other drawings publish, and what is known of them.
//
//     if (VyreDataShortcuts* shortcuts = VyreDataShortcuts::getDataShortcuts(drawing))
//         if (VyreDataShortcutValue* value = shortcuts->findValue(key, true)) …
//
// Pointers to keys and values stay good until the collection is emptied. Collections that read the same project file
// share what they know, unless it was written anew in between.
class VyreDataShortcuts {
public:
    using Map = std::map<VyreStoredShortcutKey, VyreDataShortcutValue, VyreDataShortcutKeyCompare>;
    using Position = Map::iterator;

    VyreDataShortcuts();
    virtual ~VyreDataShortcuts();
    VyreDataShortcuts(const VyreDataShortcuts&) = delete;
    VyreDataShortcuts& operator=(const VyreDataShortcuts&) = delete;

    // The project's when the drawing is in one, else the drawing's own. Null means the working drawing; the answer is
    // null for a drawing without data.
    static VyreDataShortcuts* getDataShortcuts(OxDbDatabase* drawing = nullptr);

    const Map& entries() const;
    Position begin();
    Position end();

    // A shortcut that is there already stays as it is, unless it came from no file: then it gets the new value. False
    // when nothing was taken over.
    bool addShortcut(VyreDataShortcutKey key, VyreDataShortcutValue value);
    // What others share with this collection stays theirs.
    void clear();
    // Keeps alive what is here now, whatever happens to the collection.
    std::shared_ptr<const void> hold() const { return contents_; }

    // --- looking ---
    Position find(const VyreDataShortcutKey& key);
    // By the key's place, else by its drawing's master-file id and its handle. `create`: what the key itself says
    // becomes a value, marked as such. Such a value counts for keys with the same source only.
    VyreDataShortcutValue* findValue(const VyreDataShortcutKey& key, bool create);
    // Among the working drawing's shortcuts, then among those of the project that has the master file. What was only
    // made from a key gives way to what the project knows. References ask here where an application says so in
    // `DatabaseHooks::setDatabaseResolverHook`.
    static bool findValueInProjects(const VyreDataShortcutKey& key, VyreDataShortcutValue*& value,
                                    VyreDataShortcuts** shortcuts = nullptr);
    // By local path; any kind of alignment is a "VyreDbAlignment".
    const VyreDataShortcutKey* findKey(const CString& path, const CString& objectType);
    // Appends those of the working drawing, alignments as above.
    static void listShortcutsOfType(const CString& objectType, std::vector<Position>& positions);

    // The shortcut of an object: the one that publishes it; of a reference, when those are accepted, the one that it
    // shows. By handle, else the last one by name.
    static bool findShortcutOfObject(const VyreDbEntity* entity, const VyreDataShortcutKey*& key,
                                     VyreDataShortcutValue*& value, bool acceptReference);
    static bool findShortcutOfObjectId(OxDbObjectId id, const VyreDataShortcutKey*& key, VyreDataShortcutValue*& value,
                                       bool acceptReference);
    // The one that publishes it, by handle, among those of another drawing.
    static bool findShortcutOfObjectInDatabase(OxDbObjectId id, OxDbDatabase* drawing, const VyreDataShortcutKey*& key,
                                               VyreDataShortcutValue*& value);
    // The entity that shows the shortcut. `hasParent`: it belongs to another entity. `report`: tells the user, too.
    static bool findReferenceOfShortcut(const VyreDataShortcutKey& key, OxDbObjectId& reference, OxDbDatabase* drawing,
                                        bool& hasParent, bool report);

    // --- filling ---
    // From parentFolder\projectName\project.xml, once: a collection that has shortcuts stays as it is.
    // `eFileInternalErr`, and an empty collection, for a file that makes no sense and while the server is away.
    Quarn::ErrorStatus loadProjectFile(const VyreFilename& parentFolder, const CString& projectName);
    // Adds all that a document says; `eInvalidInput` for no document. What was read before a failure (_com_error)
    // stays.
    Quarn::ErrorStatus readProjectXml(const XmlDocument& document, const CString& xmlPath, const CString& parentFolder);
    // Takes over the shortcuts of another collection that has read the file as it is now.
    bool findSharedProjectFileShortcuts(const VyreFilename& file);
    // Objects that the project itself shares. 0 without a project.
    int addSharedObjectShortcuts(VyreProjectStore* project);
    int reloadSharedObjectShortcuts(VyreProjectStore* project);
    // Marks each value by whether its object can be opened.
    void validateAll();

    // --- one shortcut as XML ---
    // Key and value are new ones. What the element lacks stays as it is; failures are thrown as _com_error.
    static bool readShortcut(const XmlNode& shortcut, const CString& parentFolder, const CString& project,
                             const CString& xmlPath, VyreDataShortcutKey& key, VyreDataShortcutValue& value);
    // While connected to the document server, a project's shortcuts name drawings below the project.
    void fixUpShortcutSourceDrawing(const CString& xmlPath, const VyreFilename& baseFolder, VyreDataShortcutKey& key,
                                    VyreDataShortcutValue& value);

    // --- the references of a drawing (ReferenceSynchronization.h) ---
    // Brings them up to date, each source drawing being read once. Null means the working drawing. `host`: the drawing
    // that this one is being attached to, from `path`. It can't be undone.
    static void synchronizeReferences(OxDbDatabase* drawing, OxDbDatabase* host = nullptr,
                                      const char16_t* path = nullptr);

    // --- where source drawings are ---
    // In one of the user's two search folders if it's there, else where the path says.
    static VyreFilename resolveDrawingPath(const VyreFilename& path);
    // False when the user has none.
    static bool readDrawingSearchPaths(CString& outBoxFolder, CString& serverFolder, bool& searchOutBoxFirst);
    // "$" at the start stands for the folder; for an empty one, for the document store's.
    static VyreFilename& resolveShortcutDrawingPath(VyreFilename& resolved, const CString& rootFolder,
                                                    const VyreFilename& path);
    // Of the user's present profile.
    static const CString& getProfileRegistryKey();

private:
    struct Contents;
    Contents& contents() const;

    std::shared_ptr<Contents> contents_;
    struct ProjectFile {
        VyreFilename path;
        FILETIME lastWrite;
    } projectFile_;  // that it was read from
};

// Writes a shortcut's own file, which `readShortcut` understands. False when it can't be written.
bool writeShortcutFile(const VyreFilename& path, const VyreDataShortcutKey& key, const VyreDataShortcutValue& value);

// %NAME% becomes the variable's value; without such a variable it stays.
CString expandEnvironmentVariables(const CString& text);
