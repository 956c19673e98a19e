#pragma once

#include "machine/VyreFilename.h"

// Paths that are kept in drawings and settings may lead into the host's installation or into the product's content.
// They are stored with "%INSTALL_DIR%" or "%VYRECONTENT_DIR%" in place of the folder, so that they hold on other
// machines.

// Where the content folder is looked up.
enum class ContentFolder : std::uint8_t {
    OfUser = 0,     // the user's setting, then as below
    OfMachine = 1,  // the variable VYRECONTENT_DIR, else "C:"
};

// Puts folders in place of placeholders, or placeholders in place of folders; one, at its first occurrence. `result`
// gets the path in any case, with "\" for "/"; the answer is whether something was replaced.
bool substituteContentFolders(TextView path, bool expand, ContentFolder content, CString& result);
// The same for paths alone: false, and no result, for a URL or null.
bool expandContentPath(const char16_t* path, bool expand, ContentFolder content, CString& result);

// The content folder of the machine: looked up once, never empty.
const CString& getContentRootDirectory();
// The data folder of the framework; empty when it isn't installed.
const CString& getKivDataDirectory();
// The user's own content folder; mostly empty.
CString getToolContentRoot();

// "http://" and "ftp://".
bool isUrlPath(TextView path);
