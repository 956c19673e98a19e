#pragma once

#include <cstdint>
#include <deque>
#include <span>
#include <vector>

#include "text/CString.h"

// Message boxes, other programs and debug output.
//
// Nobody sits in front of this machine: message boxes are answered from a row that a test lays out, then with OK.
// Programs are only started when `startsPrograms` is on. All that was shown, started or written is kept.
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
        CString program;  // empty for the file's usual one
        std::vector<CString> arguments;
        CString folder;
        bool hidden = false;
        int waitAtMost = 0;  // ms
    };

    int messageBox(TextView text, TextView caption, std::uint32_t buttons);
    // While the last message box was answered.
    bool isShiftDown() const { return shiftDown_; }

    // Opens a file with its usual program.
    bool open(TextView file, TextView workingFolder = {});
    // Arguments reach the program as they are, never through a shell; those that are full paths are mapped. A missing
    // "…\dot.exe" stands for the machine's own `dot`.
    bool run(TextView program, std::span<const CString> arguments, bool hidden = false, int waitAtMost = 0);

    void writeDebug(TextView text);

    std::deque<Answer> answers;
    bool startsPrograms = false;

    std::vector<MessageBox> shown;
    std::vector<Start> started;
    std::deque<CString> debugOutput;  // the last 10,000 texts

private:
    bool shiftDown_ = false;
};

// The message box of the current machine's desktop. 1 is OK, 2 Cancel.
int DllMessageBox(const void* owner, TextView text, TextView caption, std::uint32_t buttons);
// One text for whoever looks over the system's shoulder.
void writeDebugOutput(TextView text);
