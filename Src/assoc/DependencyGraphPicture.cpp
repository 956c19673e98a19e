// Exports the dependency graph as a GraphViz file, and as a picture that GraphViz makes from it.

#include <filesystem>
#include <map>
#include <random>

#include "assoc/DependencyGraphContent.h"
#include "machine/Desktop.h"
#include "machine/Environment.h"
#include "machine/Files.h"
#include "machine/Machine.h"
#include "machine/ModuleTable.h"
#include "machine/Paths.h"
#include "machine/VyreFilename.h"
#include "text/Encodings.h"

using Graph = VyreDependencyGraph;

namespace {

std::string randomColor(std::mt19937& random) {
    char text[8];
    std::snprintf(text, sizeof text, "#%06x", static_cast<unsigned>(random() & 0xFFFFFF));
    return text;
}

// All objects of a class have the same colour. The colours are random, so they differ from picture to picture.
void setLabels(Graph::Impl::Graph& graph) {
    std::mt19937 random{std::random_device{}()};
    std::map<const OxRxClass*, std::string> colors;
    for (const auto vertex : boost::make_iterator_range(vertices(graph))) {
        auto& data = graph[vertex];
        data.label = utf8Of(Graph::describeObject(data.id, true));
        std::string& color = colors[data.id.objectClass()];
        if (color.empty()) color = randomColor(random);
        data.color = color;
    }
    for (const auto edge : boost::make_iterator_range(edges(graph))) {
        auto& data = graph[edge];
        data.label.clear();
        for (const std::int32_t kind : data.kinds)
            data.label += (data.label.empty() ? "" : ";") + Graph::relationKindName(kind);
    }
}

// `describeObject` has already escaped the special characters in the labels.
std::string dotText(const Graph::Impl::Graph& graph) {
    std::string text = "digraph G {\n";
    for (const auto vertex : boost::make_iterator_range(vertices(graph)))
        text += std::to_string(vertex) + " [color=\"" + graph[vertex].color + "\", label=\"" + graph[vertex].label +
                "\"];\n";
    for (const auto edge : boost::make_iterator_range(edges(graph)))
        text += std::to_string(source(edge, graph)) + "->" + std::to_string(target(edge, graph)) + " [label=\"" +
                graph[edge].label + "\"];\n";
    return text + "}\n";
}

// Returns the folder of a module's file. If the path is a symbolic link, returns the folder of the file that it leads
// to.
CString folderOf(const CString& module) {
    std::filesystem::path file = toMachinePath(module);
    std::error_code isNoLink;
    if (const auto target = std::filesystem::read_symlink(file, isNoLink); !isNoLink)
        file = file.parent_path() / target;
    return VyreFilename(isNoLink ? module : fromMachinePath(file.string())).folder().text();
}

// Returns the path of the `dot` program that is installed with the product, or an empty string if the product's folder
// is unknown.
CString productDotProgram() {
    constexpr int longestFolder = 260;
    const Machine& machine = Machine::current();
    CString folder = machine.environment.get(u"VyreBinDir").value_or(CString());
    if (folder.GetLength() > longestFolder) folder.Empty();
    if (folder.IsEmpty())
        if (const ModuleHandle handle = machine.modules.find(u"VyreUiLand.plg"))
            folder = folderOf(machine.modules.module(handle)->path);
    return folder.IsEmpty() ? folder : folder + u"\\..\\..\\..\\..\\3rdParty\\GraphViz\\graphviz\\bin\\dot.exe";
}

}  // namespace

void Graph::exportGraphViz(const CString& dotProgram, const CString& dotFile, const CString& pictureFile) {
    constexpr char16_t temporary[] = u"VyreDependencyGraph";
    setLabels(content_->graph);
    const CString dotPath = dotFile.IsEmpty() ? newTemporaryFile(temporary) : dotFile;
    if (!writeWholeFile(dotPath, dotText(content_->graph))) return;
    const CString program = dotProgram.IsEmpty() ? productDotProgram() : dotProgram;
    if (program.IsEmpty()) return;

    // The picture needs the extension ".png", which tells the system which viewer to open. The temporary file only
    // reserves the name.
    const CString reserved = pictureFile.IsEmpty() ? newTemporaryFile(temporary) : CString();
    const CString picture = pictureFile.IsEmpty() ? reserved + u".png" : pictureFile;
    deleteFile(picture);
    constexpr int timeoutInMilliseconds = 5000;
    const CString arguments[] = {u"-Tpng", dotPath, u"-o", picture};
    Desktop& desktop = Machine::current().desktop;
    desktop.run(program, arguments, true, timeoutInMilliseconds);
    if (dotFile.IsEmpty()) deleteFile(dotPath);
    if (!reserved.IsEmpty()) deleteFile(reserved);
    desktop.open(picture);
}
