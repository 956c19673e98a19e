/*
 * Gives shortcut tests a machine of their own with a fixed working folder, and short helpers that
 * make keys, values and files. The list of search folders is global, so it is emptied before and
 * after each test.
 */
#pragma once

#include <gtest/gtest.h>

#include "docmanagement/VyreStovraManager.h"
#include "machine/Files.h"
#include "machine/TestMachine.h"
#include "projects/SearchFolders.h"
#include "projects/VyreDataShortcuts.h"
#include "support/PrintText.h"

// A user who has the working folder "C:\Work" and no document server.
class ShortcutTest : public testing::Test {
protected:
    ShortcutTest() {
        VyreStovraManager::setWorkingFolder(VyreFilename(u"C:\\Work"));
        searchFolders() = {};
    }
    ~ShortcutTest() override { searchFolders() = {}; }

    // With the default id -1, a key counts as a file that isn't on the server, and its path isn't
    // converted.
    static VyreDataShortcutKey key(const char16_t* path, const char16_t* type = u"VyreDbAlignment",
                                   std::int64_t masterFileId = -1, OxDbHandle handle = {}) {
        VyreDataShortcutKey key;
        key.shortcutFile = path;
        key.objectType = type;
        key.masterFileId = masterFileId;
        key.handle = handle;
        return key;
    }
    static VyreDataShortcutValue value(const char16_t* name, const char16_t* file = u"") {
        VyreDataShortcutValue value;
        value.setObjectName(name);
        value.setSourceFileName(file);
        return value;
    }
    static void write(const char16_t* path, std::string_view content = "x") {
        EXPECT_TRUE(VyreFilename(path).prepareForWriting() && writeWholeFile(path, content));
    }

    // As a member, the machine exists before the constructor's body sets the working folder, and
    // it outlives the destructor's body.
    TestMachine machine;
};
