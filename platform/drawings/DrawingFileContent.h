#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "drawings/DrawingFileFormat.h"
#include "filers/FiledClass.h"

// The bytes of a drawing file, taken apart before any object is made.
//
// Nothing in it is trusted. Whatever is wrong counts as damage; what is left is what a recovering read can use. The
// objects stand in the order of their handles, which are good handles, each used once, and their owners form no ring.
class DrawingFileContent {
public:
    struct Class {
        std::shared_ptr<const FiledClass> filed;
        OxRxClass* loaded = nullptr;  // null: its objects become proxies
    };
    struct Object {
        std::uint64_t handle = 0;
        std::span<std::byte> record;
        std::uint32_t classNumber = 0;
        bool staysProxy = false;  // it was damaged before the file was written
        bool isWhole = true;
        bool isTaken = false;  // read, or being read
    };

    explicit DrawingFileContent(std::string&& bytes);
    DrawingFileContent(const DrawingFileContent&) = delete;

    std::span<const std::byte> info;
    std::vector<Class> classes;
    std::vector<Object> objects;
    int damages = 0;

    // The place in `objects`, or their number when there is none.
    std::size_t find(std::uint64_t handle) const;

private:
    // A section's content, which may be cut, with the checksum of what it should be.
    struct Content {
        std::span<std::byte> bytes;
        std::uint32_t checksum;
    };

    void readSections(std::span<std::byte> rest);
    void readClasses(const Content& content);
    void readObjects(const Content& content);
    void enter(const Object& object);
    void cutOwnerRings();

    std::string&& bytes_;
};
