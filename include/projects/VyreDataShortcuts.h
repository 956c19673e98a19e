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

// A key in a collection. It also stores its local path, so that the path isn't computed for each comparison.
struct VyreStoredShortcutKey : VyreDataShortcutKey {
    CString localPath;
};

// Sorts keys by local path, then by type and, if `comparesHandles` is set, by handle. Upper and lower case differ.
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

// The data shortcuts of a drawing or a project.
//
// A data shortcut makes an object of one drawing available in other drawings: the first drawing publishes the object,
// and the others can show it in a data reference. A shortcut consists of a key, which identifies the object, and a
// value, which describes it.
//
//     if (VyreDataShortcuts* shortcuts = VyreDataShortcuts::getDataShortcuts(drawing))
//         if (VyreDataShortcutValue* value = shortcuts->findValue(key, true)) …
//
// Pointers to keys and values are valid until the collection is cleared. Collections that have read the same version of
// a project file usually share their contents.
class VyreDataShortcuts {
public:
    using Map = std::map<VyreStoredShortcutKey, VyreDataShortcutValue, VyreDataShortcutKeyCompare>;
    using Position = Map::iterator;

    VyreDataShortcuts();
    virtual ~VyreDataShortcuts();
    VyreDataShortcuts(const VyreDataShortcuts&) = delete;
    VyreDataShortcuts& operator=(const VyreDataShortcuts&) = delete;

    // Returns the shortcuts of the drawing's project or, if it has no project, the drawing's own. If `drawing` is null,
    // uses the working drawing. Returns null if the drawing has no data of this module.
    static VyreDataShortcuts* getDataShortcuts(OxDbDatabase* drawing = nullptr);

    const Map& entries() const;
    Position begin();
    Position end();

    // Adds a shortcut. If it already exists, returns false and leaves the existing one unchanged. But if the existing
    // shortcut wasn't read from a file, it gets the new key and value.
    bool addShortcut(VyreDataShortcutKey key, VyreDataShortcutValue value);
    // Other collections that share the contents keep them.
    void clear();
    // The current contents exist as long as the caller keeps the returned pointer, even if the collection is cleared.
    std::shared_ptr<const void> hold() const { return contents_; }

    // --- finding shortcuts ---
    Position find(const VyreDataShortcutKey& key);
    // Finds a value by the key's path and type, or else by its master file and handle. If there is none and `create` is
    // set, creates a value from the data in the key and marks it as `kMadeFromKey`. Such a value is only found by keys
    // with the same source.
    VyreDataShortcutValue* findValue(const VyreDataShortcutKey& key, bool create);
    // Searches the working drawing's shortcuts, then the project that contains the shortcut's file, and then a project
    // that shares objects of the key's master file. A project's value replaces a value that was only created from a
    // key. Applications that work with projects call this function in their `DatabaseHooks::setDatabaseResolverHook`.
    static bool findValueInProjects(const VyreDataShortcutKey& key, VyreDataShortcutValue*& value,
                                    VyreDataShortcuts** shortcuts = nullptr);
    // Finds a key by its local path. For every kind of alignment, `objectType` must be "VyreDbAlignment".
    const VyreDataShortcutKey* findKey(const CString& path, const CString& objectType);
    // Appends the working drawing's shortcuts of this type. For alignments, see `findKey`.
    static void listShortcutsOfType(const CString& objectType, std::vector<Position>& positions);

    // Finds the shortcut that publishes an object. For a reference, finds the shortcut that it shows, but only if
    // `acceptReference` is set. If no shortcut has the object's handle, the last one with its name is used.
    static bool findShortcutOfObject(const VyreDbEntity* entity, const VyreDataShortcutKey*& key,
                                     VyreDataShortcutValue*& value, bool acceptReference);
    static bool findShortcutOfObjectId(OxDbObjectId id, const VyreDataShortcutKey*& key, VyreDataShortcutValue*& value,
                                       bool acceptReference);
    // Finds the shortcut that publishes an object by its handle. Searches the shortcuts of another drawing.
    static bool findShortcutOfObjectInDatabase(OxDbObjectId id, OxDbDatabase* drawing, const VyreDataShortcutKey*& key,
                                               VyreDataShortcutValue*& value);
    // Finds the entity that shows a shortcut. `hasParent` tells whether it belongs to another entity. If `report` is
    // set, the user is warned that the shortcut may be the wrong one.
    static bool findReferenceOfShortcut(const VyreDataShortcutKey& key, OxDbObjectId& reference, OxDbDatabase* drawing,
                                        bool& hasParent, bool report);

    // --- filling a collection ---
    // Reads the file parentFolder\projectName\project.xml, unless the collection already contains shortcuts other than
    // those that `findValue` has created. Shortcuts that were read for another project are removed first. If the file
    // is damaged or the server can't be reached, returns `eFileInternalErr`, and the next call tries again.
    Quarn::ErrorStatus loadProjectFile(const VyreFilename& parentFolder, const CString& projectName);
    // Adds all shortcuts of a document. Fails with `eInvalidInput` if there is no document. If a _com_error is thrown,
    // the shortcuts that were read before it remain in the collection.
    Quarn::ErrorStatus readProjectXml(const XmlDocument& document, const CString& xmlPath, const CString& parentFolder);
    // If another collection has read the current version of the file, shares its contents and returns true.
    bool findSharedProjectFileShortcuts(const VyreFilename& file);
    // Add the shortcuts of the objects that a project shares. The second function first clears the collection. Both
    // return 0 if `project` is null.
    int addSharedObjectShortcuts(VyreProjectStore* project);
    int reloadSharedObjectShortcuts(VyreProjectStore* project);
    // Sets the member `isValid` of each value, depending on whether the object can be opened.
    void validateAll();

    // --- a shortcut as XML ---
    // `key` and `value` must be new: members that are missing in the element are left unchanged. Failures are thrown as
    // _com_error.
    static bool readShortcut(const XmlNode& shortcut, const CString& parentFolder, const CString& project,
                             const CString& xmlPath, VyreDataShortcutKey& key, VyreDataShortcutValue& value);
    // If the user is connected to the document server, replaces the path of the source drawing by its local path.
    // Relative paths start at the project's folder.
    void fixUpShortcutSourceDrawing(const CString& xmlPath, const VyreFilename& baseFolder, VyreDataShortcutKey& key,
                                    VyreDataShortcutValue& value);

    // --- updating the references of a drawing (ReferenceSynchronization.h) ---
    // Updates all data references. Each source drawing is read only once. If `drawing` is null, uses the working
    // drawing. If the drawing is being attached to another one, `host` is that drawing, and `path` is the file that is
    // attached. Undo doesn't reverse the update.
    static void synchronizeReferences(OxDbDatabase* drawing, OxDbDatabase* host = nullptr,
                                      const char16_t* path = nullptr);

    // --- location of source drawings ---
    // If the drawing exists in one of the user's two search folders, returns its path there. Otherwise returns `path`.
    static VyreFilename resolveDrawingPath(const VyreFilename& path);
    // Returns false if the user has no search folders.
    static bool readDrawingSearchPaths(CString& outBoxFolder, CString& serverFolder, bool& searchOutBoxFirst);
    // Replaces "$" at the start of the path by the root folder. If `rootFolder` is empty, uses the working folder
    // instead.
    static VyreFilename& resolveShortcutDrawingPath(VyreFilename& resolved, const CString& rootFolder,
                                                    const VyreFilename& path);
    // Returns the key of the user's current profile.
    static const CString& getProfileRegistryKey();

private:
    struct Contents;
    Contents& contents() const;

    std::shared_ptr<Contents> contents_;
    CString projectName_;  // the project for which `loadProjectFile` was last called
    struct ProjectFile {
        VyreFilename path;
        FILETIME lastWrite;
    } projectFile_;  // the project file that was read
};

// Writes a shortcut to a file of its own, in the form that `readShortcut` reads. Returns false if the file can't be
// written.
bool writeShortcutFile(const VyreFilename& path, const VyreDataShortcutKey& key, const VyreDataShortcutValue& value);

// Replaces %NAME% by the value of the environment variable. If there is no such variable, the text is left unchanged.
CString expandEnvironmentVariables(const CString& text);
