#pragma once

#include <cstdint>
#include <deque>
#include <span>
#include <vector>

#include "text/CString.h"

// Message boxes, started programs and debug output.
//
// No user sits at this machine. A message box returns the next of the `answers` that a test has provided, or OK if
// there are none. Programs are only started if `startsPrograms` is set. Everything that was shown, started or written
// is recorded.
class Desktop {
public:
    struct MessageBox {
        CString text, caption;
        std::uint32_t buttons = 0;
    };
    struct Answer {
        int button = 1;  // 1 OK, 2 Cancel
        bool shiftDown = false;
    };
    struct Start {
        CString program;  // if empty, the program that usually opens the file
        std::vector<CString> arguments;
        CString folder;
        bool hidden = false;
        int waitAtMost = 0;  // ms
    };

    int messageBox(TextView text, TextView caption, std::uint32_t buttons);
    // Returns whether the Shift key was held down when the last message box was answered.
    bool isShiftDown() const { return shiftDown_; }

    // Opens a file with the program that usually opens files of its type.
    bool open(TextView file, TextView workingFolder = {});
    // Starts a program. Arguments are passed on without a shell. Full paths among them are converted to machine paths
    // (see machine/Paths.h), all other arguments are left unchanged. If `program` is a missing "…\dot.exe", the `dot`
    // that is installed on the machine is started instead.
    bool run(TextView program, std::span<const CString> arguments, bool hidden = false, int waitAtMost = 0);

    void writeDebug(TextView text);

    std::deque<Answer> answers;
    bool startsPrograms = false;

    std::vector<MessageBox> shown;
    std::vector<Start> started;
    std::deque<CString> debugOutput;  // the last 10,000 strings

private:
    bool shiftDown_ = false;
};

// Shows a message box on the current machine's desktop. Returns 1 for OK and 2 for Cancel.
int DllMessageBox(const void* owner, TextView text, TextView caption, std::uint32_t buttons);
// Writes a string to the debug output of the current machine's desktop.
void writeDebugOutput(TextView text);
