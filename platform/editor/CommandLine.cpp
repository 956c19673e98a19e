/*
 * Sends printed text to one replaceable sink function, which starts out as a writer of UTF-8 bytes
 * to standard output.
 */
#include "editor/CommandLine.h"

#include <cstdio>

#include "runtime/UnloadingModule.h"
#include "text/Encodings.h"

static void toStandardOutput(const CString& text) {
    const std::string bytes = utf8Of(text);
    std::fwrite(bytes.data(), 1, bytes.size(), stdout);
}

static ModuleHook<CommandLineSink>& sink() {
    // Never deleted, so printing still works while static objects are destroyed at exit.
    static auto& only = *new ModuleHook<CommandLineSink>(toStandardOutput);
    return only;
}

void oxutPrint(const CString& text) {
    sink()(text);
}

CommandLineSink setCommandLineSink(CommandLineSink next) {
    const CommandLineSink former = sink();
    sink() = next ? next : toStandardOutput;
    return former;
}
