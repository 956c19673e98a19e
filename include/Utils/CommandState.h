#pragma once

#include <span>

#include "text/CString.h"

// Functions that find out what the user is doing, by the names of the commands that run in the current document. The
// case of names is ignored.

using CommandNames = std::span<const char16_t* const>;

// Returns an empty string if there is no document or no command is running.
CString getCurrentCommandName();
struct VyreCommandNameSnapshot {
    const CString name = getCurrentCommandName();
};

// Returns false if the name is null or empty, even if the list contains an empty name.
bool isNameInList(const char16_t* name, CommandNames names);
// Return whether the name is that of a command that isolates or hides objects or shows them again, or that of an undo
// or redo command.
bool isIsolateCommand(const char16_t* name);
bool isUndoCommand(const char16_t* name);

bool isCurrentCommandIn(CommandNames names);
// Also checks the commands that have started the current one.
bool isRunningCommandIn(CommandNames names);
bool isIsolateCommandActive();
bool isUndoCommandActive();
