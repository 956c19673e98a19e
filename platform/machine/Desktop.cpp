#include "machine/Desktop.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <future>
#include <thread>

#include "machine/Files.h"
#include "machine/Machine.h"
#include "machine/Paths.h"
#include "machine/VyreFilename.h"
#include "text/Encodings.h"

namespace {

// Starts a program and waits at most `waitAtMost` ms for its end. A thread collects the exit status, so that no zombie
// process is left behind.
bool start(std::vector<std::string> command, const std::string& folder, int waitAtMost) {
    std::vector<char*> arguments;
    for (std::string& argument : command) arguments.push_back(argument.data());
    arguments.push_back(nullptr);

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    if (!folder.empty()) posix_spawn_file_actions_addchdir_np(&actions, folder.c_str());
    pid_t process = 0;
    const int error = posix_spawnp(&process, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    if (error) return false;

    std::promise<void> ended;
    const std::future<void> end = ended.get_future();
    std::thread([process, ended = std::move(ended)]() mutable {
        waitpid(process, nullptr, 0);
        ended.set_value();
    }).detach();
    if (waitAtMost > 0) end.wait_for(std::chrono::milliseconds(waitAtMost));
    return true;
}

bool isFullPath(const CString& text) {
    return text.GetLength() > 2 && text[1] == u':' && VyreFilename(text).form() == VyreFilename::Form::Absolute;
}

}  // namespace

int Desktop::messageBox(TextView text, TextView caption, std::uint32_t buttons) {
    shown.push_back({CString(text), CString(caption), buttons});
    Answer answer;
    if (!answers.empty()) {
        answer = answers.front();
        answers.pop_front();
    }
    shiftDown_ = answer.shiftDown;
    return answer.button;
}

bool Desktop::open(TextView file, TextView workingFolder) {
    started.push_back({.program = {}, .arguments = {CString(file)}, .folder = CString(workingFolder)});
    if (!startsPrograms) return true;
    if (!exists(file)) return false;
    return start({"xdg-open", toMachinePath(file)}, toMachinePath(workingFolder), 0);
}

bool Desktop::run(TextView program, std::span<const CString> arguments, bool hidden, int waitAtMost) {
    started.push_back({.program = CString(program),
                       .arguments = {arguments.begin(), arguments.end()},
                       .folder = {},
                       .hidden = hidden,
                       .waitAtMost = waitAtMost});
    if (!startsPrograms) return true;

    std::vector<std::string> command;
    if (exists(program))
        command.push_back(toMachinePath(program));
    else if (VyreFilename(program).fileName().CompareNoCase(u"dot.exe") == 0)
        command.push_back("dot");
    else
        return false;
    for (const CString& argument : arguments)
        command.push_back(isFullPath(argument) ? toMachinePath(argument) : utf8Of(argument));
    return start(std::move(command), {}, waitAtMost);
}

void Desktop::writeDebug(TextView text) {
    if (debugOutput.size() == 10000) debugOutput.pop_front();
    debugOutput.push_back(CString(text));
}

int DllMessageBox(const void*, TextView text, TextView caption, std::uint32_t buttons) {
    return Machine::current().desktop.messageBox(text, caption, buttons);
}

void writeDebugOutput(TextView text) {
    Machine::current().desktop.writeDebug(text);
}
