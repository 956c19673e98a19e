#pragma once

#include "machine/Machine.h"

// A folder on the real machine. It is deleted with everything in it when the scope ends.
class ScopedFolder {
public:
    ScopedFolder();
    ~ScopedFolder();
    ScopedFolder(const ScopedFolder&) = delete;
    ScopedFolder& operator=(const ScopedFolder&) = delete;

    const std::string path;
};

// A fresh machine in a temporary folder. It is the current machine until the scope ends.
//
//     TestMachine machine;
//     machine->clock.fix(1675130167);
//
// Its module table starts as a copy of the previous machine's table, since the process still has the same modules
// loaded.
class TestMachine {
public:
    TestMachine();
    ~TestMachine();
    TestMachine(const TestMachine&) = delete;
    TestMachine& operator=(const TestMachine&) = delete;

    Machine* operator->() { return &machine_; }
    Machine& operator*() { return machine_; }

private:
    ScopedFolder folder_;
    Machine machine_;
    Machine& before_;
};
