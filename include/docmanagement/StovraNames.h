#pragma once

#include <cstdint>

// Names that the product and the document server have agreed on.

// Properties of files and folders.
inline constexpr char16_t stovraTypeTag[] = u"TypeTag";
inline constexpr char16_t stovraDescription[] = u"Description";
inline constexpr char16_t stovraFormat[] = u"VyreFormat";          // always "2"
inline constexpr char16_t stovraVisibility[] = u"VyreVisibility";  // of a folder: "True" or "False"
inline constexpr char16_t stovraInternalId[] = u"VyreInternalId";
inline constexpr char16_t stovraObjectHandle[] = u"VyreObjectHandle";  // hexadecimal digits
inline constexpr char16_t stovraSourceDrawing[] = u"VyreSourceDrawing";
inline constexpr char16_t stovraParentXmlFile[] = u"VyreObjectParentXMLFile";
inline constexpr char16_t stovraVisable[] = u"VyreVisable";  // of a published object; the server uses this spelling

// Files in a project's folder.
inline constexpr char16_t stovraPointsGeometry[] = u"PointsGeometry.db";
inline constexpr char16_t stovraPointsStatus[] = u"PointsStatus.db";
inline constexpr char16_t stovraSurvey[] = u"Survey.sqlite";
inline constexpr char16_t stovraSurveyInfo[] = u"Survey.sqlite.Info";
inline constexpr char16_t stovraSurveyCompanion[] = u"Survey.sdxx";

// Each project has a folder for each kind of object that it publishes. The kind is the index in the table below; kind 0
// is the project's own folder.
struct StovraFolderKind {
    const char16_t* typeTag;  // identifies the kind on the server
    int parent;
    std::uint32_t nameId;  // string id of the folder's name for users
};
inline constexpr StovraFolderKind stovraFolderKinds[] = {
    {u"VyreFolderProject", -1, 0},
    {u"VyreFolderLandvistaData", 0, 21240},
    {u"VyreFolderPoints", 1, 21241},
    {u"VyreFolderSurveyDatabase", 1, 21251},
    {u"VyreFolderAlignments", 1, 21242},
    {u"VyreFolderAlignmentsCenterLine", 4, 21243},
    {u"VyreFolderAlignmentsOffset", 4, 21244},
    {u"VyreFolderAlignmentsCurbReturn", 4, 21245},
    {u"VyreFolderAlignmentsMiscellaneous", 4, 21246},
    {u"VyreFolderAlignmentsRail", 4, 21289},
    {u"VyreFolderProfiles", 1, 21247},
    {u"VyreFolderSurfaces", 1, 21248},
    {u"VyreFolderPipeNetworks", 1, 21249},
    {u"VyreFolderPressurePipeNetworks", 1, 21332},
    {u"VyreFolderViewFrameGroups", 1, 21250},
    {u"VyreFolderCorridors", 1, 21338},
    {u"VyreFolderSampleLineGroups", 1, 21364},
};
// The order in which the folders are created and looked up: parents come first.
inline constexpr int stovraFolderOrder[] = {1, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 3, 2, 15, 16};
