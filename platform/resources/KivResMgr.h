#pragma once

#include <cstdint>
#include <filesystem>
#include <initializer_list>

#include "text/CString.h"

struct Bitmap;
using ModuleHandle = void*;

// The resource manager: returns strings by module and id.
//
// The strings of a module are in a table, `<module>.strings`, in the resource folder or next to a loaded module's file.
// A table is read on first use and then kept in memory. It needn't be opened or registered before, because modules load
// the names of classes and data types while they are being loaded themselves.
//
// Module names ignore case. If the module or the id is unknown, the result is an empty string.
class KivResMgr {
public:
    // Returns whether the module has a table.
    static bool has(TextView module);
    static CString load(TextView module, std::uint32_t id);
    // Uses the module with this handle. A null handle means the host program.
    static CString load(ModuleHandle module, std::uint32_t id);
    // Uses the table next to this module file. The module itself is never opened.
    static CString loadFromFile(TextView path, std::uint32_t id);

    // Loads a format string and fills in the arguments. Translators may use either kind of format: a string that
    // contains `%1!` to `%9!` has numbered inserts (see `formatInserts`), any other string is formatted as by `printf`
    // (see `formatText`).
    template <class... T>
    static CString format(TextView module, std::uint32_t id, const T&... arguments) {
        return fill(load(module, id), {FormatArgument(arguments)...});
    }

    // Returns an image from the file `<module>.<id>.ppm` next to the module's table. It is empty if the module or the
    // id is unknown.
    static Bitmap bitmap(TextView module, std::uint32_t id);

    // The folder that contains the tables. Setting it discards all tables in memory and all strings set by `setText`.
    // An empty path means the resource folder of the build.
    static void setFolder(const std::filesystem::path& folder);
    static const std::filesystem::path& folder();

    // For tests: replaces a string until `setFolder` is called.
    static void setText(TextView module, std::uint32_t id, const CString& text);

private:
    static CString fill(const CString& text, std::initializer_list<FormatArgument> arguments);
};

// Some functions create this object to switch to their own module's resources for a while. It does nothing, because
// strings are always loaded by module here.
class KivResourceState {
public:
    explicit KivResourceState(TextView) {}
    ~KivResourceState() {}
};
