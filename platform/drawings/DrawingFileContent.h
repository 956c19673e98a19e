#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "drawings/DrawingFileFormat.h"
#include "filers/FiledClass.h"

// The classes and object records in a drawing file, before any object is created.
//
// The file is never trusted. Every error is counted in `damages`, and the rest of the data can still be used to recover
// the drawing. The objects are sorted by handle. Their handles are valid and unique, and no objects own each other in a
// ring.
class DrawingFileContent {
public:
    struct Class {
        std::shared_ptr<const FiledClass> filed;
        OxRxClass* loaded = nullptr;  // null if its objects become proxies
    };
    struct Object {
        std::uint64_t handle = 0;
        std::span<std::byte> record;
        std::uint32_t classNumber = 0;
        bool staysProxy = false;  // it was already damaged when the file was written
        bool isWhole = true;
        bool isTaken = false;  // it has been read, or is being read
    };

    explicit DrawingFileContent(std::string&& bytes);
    DrawingFileContent(const DrawingFileContent&) = delete;

    std::span<const std::byte> info;
    std::vector<Class> classes;
    std::vector<Object> objects;
    int damages = 0;

    // Returns the index in `objects`, or the number of objects if none has this handle.
    std::size_t find(std::uint64_t handle) const;

private:
    // The content of a section, which may be incomplete, and the checksum of the complete content.
    struct Content {
        std::span<std::byte> bytes;
        std::uint32_t checksum;
    };

    void readSections(std::span<std::byte> rest);
    void readClasses(const Content& content);
    void readObjects(const Content& content);
    void enter(const Object& object);
    void breakOwnerRings();

    std::string&& bytes_;
};
