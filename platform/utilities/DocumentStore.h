#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "text/CString.h"

// A document server in memory. It contains folders, and files with all their versions.
//
// Document paths begin with "$". Either separator can be used, case is ignored, and so is a separator at the end. The
// store returns paths in the form "$/A/B". Each document has a corresponding local file in the working folder: if that
// is "C:\Work", the file of "$/A/b.dwg" is "C:\Work\A\b.dwg".
//
// Folders, files and versions never share an id. Pointers to folders and files remain valid as long as the store
// exists.
class DocumentStore {
public:
    using Id = std::int64_t;
    static constexpr Id none = -1;

    struct IgnoreCase {
        bool operator()(const CString& a, const CString& b) const { return a.CompareNoCase(b) < 0; }
    };
    using Properties = std::map<CString, CString, IgnoreCase>;

    struct Folder {
        Id id = none;
        Id parent = none;
        CString name;
        CString path;
        std::int64_t made = 0;  // seconds since 1970
        Properties properties;
    };
    struct Version {
        Id id = none;
        std::int64_t made = 0;
        CString comment;
        std::string content;
        std::vector<Id> uses;  // ids of the files that this version refers to
    };
    struct File {
        Id id = none;
        Id folder = none;
        CString name;
        CString path;
        Properties properties;
        std::vector<Version> versions;  // in order of creation; never empty

        const Version& latest() const { return versions.back(); }
    };

    explicit DocumentStore(const CString& workingFolder);

    // Can be changed at any time. Files that were already fetched aren't moved.
    CString workingFolder;

    const Folder& root() const { return folders_.begin()->second; }
    // Functions that return a pointer return null if there is no such folder or file.
    Folder* folder(Id id);
    Folder* folder(TextView path);
    // Accepts the id of the file or of any of its versions.
    File* file(Id id);
    File* file(TextView path);

    // Return folders or files in the order in which they were created.
    std::vector<Folder*> folders(Id parent, bool allLevels);
    std::vector<File*> files(Id folder, bool allLevels);
    std::vector<File*> filesNamed(TextView name);
    std::vector<File*> filesUsing(Id file);

    // Return null if the parent folder doesn't exist, if the name is already used there, or if it contains separators
    // or is "..".
    Folder* makeFolder(Id parent, const CString& name);
    // Creates the folder and all missing parent folders.
    Folder* makeFolderTree(TextView path);
    File* addFile(Id folder, const CString& name, Version version);
    const Version* checkIn(Id file, Version version);

    // Sets properties of a file or folder. Creates a folder if nothing exists at the path.
    bool setProperties(TextView path, const Properties& properties);

    // Convert between local paths and document paths. Return an empty string if the local path is outside the working
    // folder or the document path is invalid.
    CString documentPath(TextView localPath) const;
    CString localPath(TextView documentPath) const;
    // Writes the latest version to the corresponding local file.
    bool fetch(const File& file) const;

private:
    Id newId() { return ++lastId_; }
    bool isFree(const Folder& parent, const CString& name) const;

    std::map<Id, Folder> folders_;
    std::map<Id, File> files_;
    std::map<Id, Id> fileOfVersion_;
    std::map<CString, Id, IgnoreCase> idOfPath_;  // for folders and files
    Id lastId_ = 0;
};
