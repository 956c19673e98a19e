#include "utilities/LogLibrary.h"

#include <algorithm>
#include <fstream>

#include "machine/Machine.h"
#include "machine/ModuleTable.h"
#include "machine/Times.h"
#include "machine/VyreFilename.h"
#include "text/Encodings.h"

namespace {

// Replaces control characters, so that each message remains on a single line.
std::string fieldOf(const std::u16string& text) {
    std::string field = utf8Of(text);
    std::ranges::replace_if(
        field, [](unsigned char c) { return c < ' '; }, ' ');
    return field;
}

void writeMessageToFile(std::uint32_t level, const std::u16string& message, const std::u16string& detail) {
    try {
        loggedLines().push_back({level, message, detail});
        if (loggedLines().size() > 1000) loggedLines().pop_front();

        const auto now = localTime(nowSeconds());
        const CString time = now ? formatTime(u"%Y-%m-%d %H:%M:%S", *now) : CString();
        std::ofstream(Machine::current().dataFolder + "/VyreLog.txt", std::ios::app | std::ios::binary)
            << utf8Of(time) << '\t' << level << '\t' << fieldOf(message) << '\t' << fieldOf(detail) << '\n';
    } catch (...) {  // a failure to write the log is ignored
    }
}

}  // namespace

void registerLogLibrary() {
    ModuleTable& modules = Machine::current().modules;
    const CString folder = VyreFilename(modules.host().path).folder().text();
    modules.add({.path = VyreFilename(folder).append(u"VyreLogMgd.dll").text(),
                 .symbols = {{"WriteMessageToFile", reinterpret_cast<void*>(&writeMessageToFile)}},
                 .version = {},
                 .loaded = false});
}

std::deque<LogLine>& loggedLines() {
    static std::deque<LogLine> lines;
    return lines;
}
