/*
 * Attaches byte strings to an object under names and reads them back. Setting a name twice keeps
 * the later bytes, an empty string is stored rather than treated as missing, and undo and redo
 * cover the whole change.
 */
#include <gtest/gtest.h>

#include "SampleObject.h"
#include "database/OxDbDatabase.h"

using namespace Quarn;
using namespace OxDb;

TEST(AttachedData, BytesAreStoredByNameInTheExtensionDictionary) {
    OxDbDatabase drawing(false);
    const OxDbObjectId id = addSample(drawing);
    undoMark(&drawing);
    OpenedObject<Sample> object(id, kForWrite);
    const auto read = [&](const char16_t* name) {
        void* bytes = nullptr;
        // The length starts at 9 so that a failed or empty read must set it to 0. Otherwise the
        // string below would read nine bytes from a null pointer.
        std::size_t length = 9;
        const ErrorStatus status = object->getBinaryData(name, bytes, length);
        std::string text(static_cast<char*>(bytes), length);
        oxHeapFree(bytes);
        return std::pair(status, text);
    };
    EXPECT_EQ(read(u"a"), std::pair(eKeyNotFound, std::string()));
    EXPECT_EQ(object->setBinaryData(u"a", "12", 2), eOk);
    EXPECT_EQ(object->setBinaryData(u"b", nullptr, 0), eOk);
    EXPECT_EQ(object->setBinaryData(u"a", "345", 3), eOk);
    EXPECT_EQ(read(u"a"), std::pair(eOk, std::string("345")));
    EXPECT_EQ(read(u"b"), std::pair(eOk, std::string()));
    // The first setBinaryData() call already created the dictionary, so a second creation is
    // refused.
    EXPECT_EQ(object->createExtensionDictionary(), eAlreadyInDb);
    EXPECT_EQ(Sample().createExtensionDictionary(), eNoDatabase);

    object.close();
    EXPECT_EQ(openObjectCount(&drawing), 0);
    undo(&drawing);
    EXPECT_TRUE(OpenedObject<Sample>(id)->extensionDictionary().isNull());
    redo(&drawing);
    void* bytes = nullptr;
    std::size_t length = 0;
    EXPECT_EQ(OpenedObject<Sample>(id)->getBinaryData(u"a", bytes, length), eOk);
    EXPECT_EQ(length, 3u);
    oxHeapFree(bytes);
}
