#pragma once

#include <span>

#include "text/CString.h"

// What the user is doing, by the name of the command that runs in the current document. Names compare without case.

using CommandNames = std::span<const char16_t* const>;

// Empty while none runs, and without a document.
CString getCurrentCommandName();
struct VyreCommandNameSnapshot {
    const CString name = getCurrentCommandName();
};

// False for no name and the empty one, whatever the list holds.
bool isNameInList(const char16_t* name, CommandNames names);
// The commands that isolate or hide objects and show them again; undo and redo.
bool isIsolateCommand(const char16_t* name);
bool isUndoCommand(const char16_t* name);

bool isCurrentCommandIn(CommandNames names);
// Also of one that has started others.
bool isRunningCommandIn(CommandNames names);
bool isIsolateCommandActive();
bool isUndoCommandActive();
