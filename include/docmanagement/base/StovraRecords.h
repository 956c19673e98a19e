#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "machine/FolderOrder.h"

// Records that the document server's add-in and its callers exchange.
//
// The add-in writes directly into these records, so their memory layout must not change. An id of -1 means that there
// is no object. Members with numbers instead of names have a meaning only for the add-in; this module passes them on
// unchanged.

// A version of a file on the server.
struct StovraEntityRecord {
    std::int64_t id = -1;
    std::u16string name;
    std::u16string text2, text3, text4, text5;
    std::int64_t masterFileId = -1;  // the same for all versions
    std::int32_t number1 = 0;
    std::int32_t status = 0;
    std::array<std::uint32_t, 4> block1 = {}, block2 = {};
    std::int32_t number3 = 0;
    std::uint32_t value4Low = 0, value4High = 0;  // halves of a 64-bit value, which isn't aligned to 8 bytes
    std::int64_t value5 = 0;
    std::int32_t number6 = 0;
    std::int64_t value7 = 0, value8 = 0;
    bool flag1 = false;  // checked out: the last of several versions is still being changed
    std::int64_t value9 = -1, value10 = -1, value11 = 0;
    bool flag2 = false, flag3 = false, flag4 = false, flag5 = true;
    std::int64_t value12 = -1;
    std::int32_t number13 = -1;
    std::int64_t value14 = -1;
    std::u16string text6;
    std::int64_t value15 = -1, value16 = -1, value17 = 0, value18 = -1;
    float number19 = -1;
    std::int64_t value20 = -1, value21 = -1;
    std::u16string text7;
    bool flag6 = false;
    std::int64_t value22 = 0;
    std::u16string text8;
    std::int64_t value23 = -1, value24 = -1;
};
static_assert(sizeof(StovraEntityRecord) == 512);
static_assert(offsetof(StovraEntityRecord, masterFileId) == 168);
static_assert(offsetof(StovraEntityRecord, value4Low) == 220);
static_assert(offsetof(StovraEntityRecord, value5) == 232);
static_assert(offsetof(StovraEntityRecord, flag1) == 264);
static_assert(offsetof(StovraEntityRecord, flag2) == 296);
static_assert(offsetof(StovraEntityRecord, text6) == 328);
static_assert(offsetof(StovraEntityRecord, number19) == 392);
static_assert(offsetof(StovraEntityRecord, text8) == 464);

// A folder on the server. Definitions of properties use the same record, with the property's name in `text4`.
struct StovraFolderRecord {
    std::int64_t id = -1;
    std::u16string name;
    std::u16string path;  // "$/A/B"
    std::u16string text3, text4;
    std::int64_t secondId = -1;
    std::array<std::uint32_t, 4> block1 = {}, block2 = {};
    std::int32_t number1 = 0;
    std::int64_t modified = 0;  // seconds since 1970
    bool flag1 = false;         // if set, the folder isn't listed as a local project
    bool flag2 = false;
    std::int32_t number3 = 0;
    bool flag3 = false;
};
static_assert(sizeof(StovraFolderRecord) == 208);
static_assert(offsetof(StovraFolderRecord, secondId) == 136);
static_assert(offsetof(StovraFolderRecord, modified) == 184);
static_assert(offsetof(StovraFolderRecord, number3) == 196);

using StovraPropertyDefinition = StovraFolderRecord;

// An entry in the list of projects.
struct StovraProjectEntry {
    StovraFolderRecord folder;
    CString description;
    CString dateText;
    std::int64_t modified = 0;
    std::int32_t state = -1;  // 1: only local; 2: managed on the server
};
static_assert(sizeof(StovraProjectEntry) == 240);
static_assert(offsetof(StovraProjectEntry, state) == 232);

// A connection between two files, one of which uses the other.
struct StovraAssociation {
    std::int64_t value = 0;
    StovraEntityRecord nearEnd, farEnd;
    std::int32_t kind = 0;
    std::array<std::uint32_t, 19> rest = {};
};
static_assert(sizeof(StovraAssociation) == 1112);

// When a file is sent to the server, it can be associated with another file. This record identifies the other file.
struct VyreStovraAssociationItem {
    std::int64_t masterFileId = -1;
    std::int64_t id = -1;
    VyreFilename path;
    CString text;
};
static_assert(sizeof(VyreStovraAssociationItem) == 40);

struct StovraSearchCondition {
    std::int64_t propertyId = -1;
    std::u16string text;
    std::int64_t operation = 3;
    std::int32_t rule = 0;
};
static_assert(sizeof(StovraSearchCondition) == 56);

struct StovraPropertyRecord {
    std::array<std::u16string, 5> texts;
    std::vector<std::pair<std::u16string, std::u16string>> pairs;
};

using StovraIds = std::vector<std::int64_t>;
using StovraPaths = std::vector<VyreFilename>;
using StovraTexts = std::vector<std::u16string>;
using StovraProperties = std::map<CString, CString>;
using StovraFolders = std::vector<StovraFolderRecord>;
using StovraEntities = std::vector<StovraEntityRecord>;
using StovraAssociationItems = std::vector<VyreStovraAssociationItem>;
// Files with their document paths.
using StovraCandidates = std::vector<std::pair<StovraEntityRecord, std::u16string>>;
// Files that another file depends on, each with a label such as "parent alignment".
using StovraDependencies = std::vector<std::pair<VyreFilename, CString>>;

// Properties that the server stores for a file or a folder. The file may be a published object, for example.
struct StovraFolderEntry {
    VyreFilename path;
    std::vector<VyreFilename> fileNames;
    StovraProperties properties;
};

// The manager's caches, which the add-in fills. The keys are local paths.
using StovraEntityCache = std::map<VyreFilename, StovraEntityRecord>;
using StovraFolderCache = std::map<VyreFilename, std::vector<StovraFolderEntry>, FolderOrder>;

// The folders of a project, by kind (StovraNames.h). Kind 0 is the project's own folder.
struct StovraKindFolder {
    VyreFilename name;
    std::int64_t id = -1;
};
using StovraKindFolders = std::array<StovraKindFolder, 17>;

// A file of a project. Usually it is a shortcut to an object that a drawing publishes.
struct VyreProjectFileProperties {
    bool visible = true;
    CString name;  // the file's path
    CString parentXmlFile;
    CString internalId;
    CString sourceDrawing;
    CString typeTag;
    CString objectName;
    std::int32_t status = 0;
    CString text8;
    std::int32_t number9 = 0, number10 = -1;
    CString text11;
    std::uint32_t handleLow = 0, handleHigh = 0;
    std::int64_t masterFileId = -1;  // id of the drawing that contains the object
    std::int32_t number14 = 0, number15 = 0;
    CString description;
    std::int64_t secondId = -1;
    std::int32_t number18 = 0, number19 = 0;
    std::vector<CString> dependentFiles;
};

struct VyreProjectInfo {
    // Everything that the server knows about a project.
    struct VyreProjectDetail {
        CString projectName;
        CString folderPath;  // local path of the folder that contains the project's folder
        std::vector<VyreProjectFileProperties> files;
        StovraKindFolders folders;
        CString description;
        std::int32_t state = 0;
        bool flag = false;  // if false, the project isn't listed
    };
};
