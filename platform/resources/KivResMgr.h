#pragma once

#include <cstdint>
#include <filesystem>
#include <initializer_list>

#include "text/CString.h"

struct Bitmap;
using ModuleHandle = void*;

// The resource manager: texts by module and id.
//
// A resource module's texts are one table, `<module>.strings`, in the resource folder or beside a loaded module. It is
// read at its first use and kept; what is handed out shares its buffer. Nothing needs to be opened or registered
// before: names of classes and data kinds are loaded while the module itself still loads.
//
// Module names ignore case. An unknown module or id gives the empty text, never a failure.
class KivResMgr {
public:
    // Whether there is a table of that name.
    static bool has(TextView module);
    static CString load(TextView module, std::uint32_t id);
    // No handle means the host program.
    static CString load(ModuleHandle module, std::uint32_t id);
    // From the table beside a module's file. The module itself is never opened.
    static CString loadFromFile(TextView path, std::uint32_t id);

    // The text with its inserts filled in. A text that holds `%1!` … `%9!` is of the insert language, any other of the
    // printf-like one, so a translator may choose.
    template <class... T>
    static CString format(TextView module, std::uint32_t id, const T&... arguments) {
        return fill(load(module, id), {FormatArgument(arguments)...});
    }

    // Pictures lie beside the tables, as `<module>.<id>.ppm`. An empty one for an unknown module or id.
    static Bitmap bitmap(TextView module, std::uint32_t id);

    // Where the tables lie. Setting it forgets all tables and single texts; an empty path means the build's own folder.
    static void setFolder(const std::filesystem::path& folder);
    static const std::filesystem::path& folder();

    // For tests: one text, until the folder is set again.
    static void setText(TextView module, std::uint32_t id, const CString& text);

private:
    static CString fill(const CString& text, std::initializer_list<FormatArgument> arguments);
};

// Some operations switch to their module's own resources for a while. Texts are always asked for by module here, so
// there is nothing to switch.
class KivResourceState {
public:
    explicit KivResourceState(TextView) {}
    ~KivResourceState() {}
};
