#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "text/CString.h"

// A document server in memory: folders, and files with all their versions.
//
// Paths begin with "$". "/" and "\" count alike, so do small and capital letters, and a separator at the end means
// nothing; the store hands out "$/A/B". Below the working folder each document has its local place: with "C:\Work",
// "$/A/b.dwg" lies at "C:\Work\A\b.dwg".
//
// All ids come from one row, so a file's id is never that of a version or a folder. Folders and files stay where they
// are as long as the store lives.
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
        std::vector<Id> uses;  // files that this one refers to
    };
    struct File {
        Id id = none;
        Id folder = none;
        CString name;
        CString path;
        Properties properties;
        std::vector<Version> versions;  // the oldest first, never empty

        const Version& latest() const { return versions.back(); }
    };

    explicit DocumentStore(const CString& workingFolder);

    // May be set to another one; files that were fetched stay where they are.
    CString workingFolder;

    const Folder& root() const { return folders_.begin()->second; }
    // Null for what isn't there; so everywhere below.
    Folder* folder(Id id);
    Folder* folder(TextView path);
    // By the file's own id or that of any version.
    File* file(Id id);
    File* file(TextView path);

    // In the order of their making.
    std::vector<Folder*> folders(Id parent, bool allLevels);
    std::vector<File*> files(Id folder, bool allLevels);
    std::vector<File*> filesNamed(TextView name);
    std::vector<File*> filesUsing(Id file);

    // Refused without a parent, for a name that is taken there, and for one that isn't a plain name.
    Folder* makeFolder(Id parent, const CString& name);
    // With every folder above it.
    Folder* makeFolderTree(TextView path);
    File* addFile(Id folder, const CString& name, Version version);
    const Version* checkIn(Id file, Version version);

    // Enters the properties of the file or folder at a path; a folder that isn't there is made.
    bool setProperties(TextView path, const Properties& properties);

    // Empty for what lies outside the working folder, or isn't a document path.
    CString documentPath(TextView localPath) const;
    CString localPath(TextView documentPath) const;
    // Writes the latest version to its local place.
    bool fetch(const File& file) const;

private:
    Id newId() { return ++lastId_; }
    bool isFree(const Folder& parent, const CString& name) const;

    std::map<Id, Folder> folders_;
    std::map<Id, File> files_;
    std::map<Id, Id> fileOfVersion_;
    std::map<CString, Id, IgnoreCase> idOfPath_;  // of folders and files
    Id lastId_ = 0;
};
