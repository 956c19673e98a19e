#pragma once

#include <initializer_list>

#include "runtime/OxRxClass.h"

// Describes one of the host's own classes.
struct HostClass {
    const char16_t* name;
    const char16_t* parent;
    OxRxCreator creator = nullptr;
    const char16_t* dxfName = nullptr;
};

// Registers classes of the host, in any order. They are created each time the runtime starts. Define such an object at
// file scope, next to the code of the classes:
//
//     static const HostClasses classes{
//         {u"OxDbCurve", u"OxDbEntity"},
//         {u"OxDbLine", u"OxDbCurve", oxrxCreate<OxDbLine>, u"LINE"},
//     };
//
// Modules call `newOxRxClass` to register their classes instead.
class HostClasses {
public:
    HostClasses(std::initializer_list<HostClass> classes);
};

// Starts the runtime: adds the host's entries to the system registry and creates all host classes. The first call of
// `oxrxSysRegistry` also does this.
void startRuntime();
// Clears all registries. Objects that are still registered aren't deleted. The runtime can be started again: for the
// life of the process, dictionaries and classes keep their addresses, and names keep their ids.
void endRuntime();

// For tests: makes `oxrxSysRegistry` return null.
void hideSysRegistry(bool hidden);
