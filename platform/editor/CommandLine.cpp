#include "editor/CommandLine.h"

#include <cstdio>
#include <utility>

#include "text/Encodings.h"

static void toStandardOutput(const CString& text) {
    const std::string bytes = utf8Of(text);
    std::fwrite(bytes.data(), 1, bytes.size(), stdout);
}

static CommandLineSink sink = toStandardOutput;

void oxutPrint(const CString& text) {
    sink(text);
}

CommandLineSink setCommandLineSink(CommandLineSink next) {
    return std::exchange(sink, next ? next : toStandardOutput);
}
