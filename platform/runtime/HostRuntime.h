#pragma once

#include <initializer_list>

#include "runtime/OxRxClass.h"

// One of the host's own classes.
struct HostClass {
    const char16_t* name;
    const char16_t* parent;
    OxRxCreator creator = nullptr;
    const char16_t* dxfName = nullptr;
};

// The classes that a component of the host brings. They are made at each start of the runtime, in any order:
//
//     static const HostClasses classes{
//         {u"OxDbCurve", u"OxDbEntity"},
//         {u"OxDbLine", u"OxDbCurve", oxrxCreate<OxDbLine>, u"LINE"},
//     };
//
// at file scope, next to the classes' code. Modules register theirs with `newOxRxClass` instead.
class HostClasses {
public:
    HostClasses(std::initializer_list<HostClass> classes);
};

// Fills the system registry with its host entries and all host classes. Asking for the registry does it too.
void startRuntime();
// Empties all registries. What is still entered is forgotten, not deleted. The runtime can start again: dictionaries,
// classes and ids keep their places for the life of the process.
void endRuntime();

// For tests: a host without a system registry.
void hideSysRegistry(bool hidden);
