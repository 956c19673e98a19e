#include "resources/KivResMgr.h"

#include <algorithm>
#include <fstream>
#include <optional>
#include <string>
#include <system_error>
#include <vector>

#include "machine/Bitmap.h"
#include "machine/Machine.h"
#include "machine/ModuleTable.h"
#include "machine/Paths.h"
#include "machine/VyreFilename.h"
#include "resources/StringTable.h"

namespace {

struct ResourceModule {
    CString name;
    std::filesystem::path file;
    std::optional<StringTable> table;  // read on first use
};

// Lists the modules that have a table in the resource folder or next to a loaded module's file. Only these tables can
// be opened: the name of a module is compared with the list, but never used to build a path.
class ResourceFolder {
public:
    explicit ResourceFolder(const std::filesystem::path& folder) : path(folder) { list(folder); }

    StringTable* table(TextView name) {
        ResourceModule* module = find(name);
        if (!module) return nullptr;
        if (!module->table) module->table.emplace(module->file);
        return &*module->table;
    }

    ResourceModule* find(TextView name) {
        ResourceModule* const known = findListed(name);
        return known || !listBesideModules() ? known : findListed(name);
    }

    StringTable& add(TextView name) {
        return *modules_.emplace_back(ResourceModule{CString(name), {}, StringTable()}).table;
    }

    std::filesystem::path path;

private:
    ResourceModule* findListed(TextView name) {
        const auto found =
            std::ranges::find_if(modules_, [&](const auto& m) { return m.name.CompareNoCase(name) == 0; });
        return found == modules_.end() ? nullptr : &*found;
    }

    void list(const std::filesystem::path& folder) {
        std::error_code error;
        for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
             entry.increment(error))
            if (entry->path().extension() == ".strings")
                modules_.push_back({CString(entry->path().stem().u16string()), entry->path(), {}});
    }
    // Searches the folders of modules that were loaded since the last call. Returns false if there are no new folders.
    bool listBesideModules() {
        const std::size_t before = listed_.size();
        for (const Module& module : Machine::current().modules.all()) {
            const CString folder = module.path.Left(module.path.ReverseFind(u'\\'));
            if (std::ranges::count(listed_, folder)) continue;
            listed_.push_back(folder);
            list(toMachinePath(folder));
        }
        return listed_.size() > before;
    }

    std::vector<ResourceModule> modules_;
    std::vector<CString> listed_;  // folders of loaded modules
};

// Never destroyed, because modules may load strings until the process ends.
ResourceFolder& resourceFolder() {
    static auto& folder = *new ResourceFolder(VYRE_RESOURCE_FOLDER);
    return folder;
}

bool hasInserts(std::u16string_view text) {
    for (std::size_t i = 0; i + 2 < text.size(); ++i) {
        if (text[i] != u'%') continue;
        if (text[i + 1] >= u'1' && text[i + 1] <= u'9' && text[i + 2] == u'!') return true;
        if (text[i + 1] == u'%') ++i;
    }
    return false;
}

// Reads a pixmap in text form: "P3", width, height, 255, then red, green and blue of each pixel. Returns an empty
// bitmap if the file is invalid.
Bitmap readPicture(const std::filesystem::path& file) {
    std::ifstream stream(file);
    std::string form;
    int width = 0, height = 0, highest = 0;
    stream >> form >> width >> height >> highest;
    constexpr int largest = 1024;
    if (form != "P3" || width < 1 || width > largest || height < 1 || height > largest || highest != 255) return {};

    Bitmap picture{width, height, 24, std::vector<std::uint8_t>(3 * static_cast<std::size_t>(width) * height)};
    for (std::size_t i = 0; i < picture.pixels.size(); i += 3) {
        int red = 0, green = 0, blue = 0;
        if (!(stream >> red >> green >> blue)) return {};
        picture.pixels[i] = static_cast<std::uint8_t>(blue);
        picture.pixels[i + 1] = static_cast<std::uint8_t>(green);
        picture.pixels[i + 2] = static_cast<std::uint8_t>(red);
    }
    return picture;
}

}  // namespace

bool KivResMgr::has(TextView module) {
    return resourceFolder().find(module) != nullptr;
}

CString KivResMgr::load(TextView module, std::uint32_t id) {
    const StringTable* table = resourceFolder().table(module);
    return table ? table->at(id) : CString();
}

CString KivResMgr::load(ModuleHandle handle, std::uint32_t id) {
    const Module* module = Machine::current().modules.module(handle);
    if (!module) return {};
    const CString text = load(VyreFilename(module->path).stem(), id);
    return text.IsEmpty() ? load(module->stringTable, id) : text;
}

CString KivResMgr::loadFromFile(TextView path, std::uint32_t id) {
    return StringTable(toMachinePath(VyreFilename(path).setExtension(u"strings").text())).at(id);
}

Bitmap KivResMgr::bitmap(TextView moduleName, std::uint32_t id) {
    const ResourceModule* module = resourceFolder().find(moduleName);
    if (!module) return {};
    return readPicture(std::filesystem::path(module->file).replace_extension(std::to_string(id) + ".ppm"));
}

void KivResMgr::setFolder(const std::filesystem::path& folder) {
    resourceFolder() = ResourceFolder(folder.empty() ? VYRE_RESOURCE_FOLDER : folder);
}

const std::filesystem::path& KivResMgr::folder() {
    return resourceFolder().path;
}

void KivResMgr::setText(TextView module, std::uint32_t id, const CString& text) {
    StringTable* table = resourceFolder().table(module);
    (table ? *table : resourceFolder().add(module)).set(id, text);
}

CString KivResMgr::fill(const CString& text, std::initializer_list<FormatArgument> arguments) {
    const std::span<const FormatArgument> list(arguments.begin(), arguments.size());
    return hasInserts(text) ? formatInserts(text, list) : formatText(text, list);
}
