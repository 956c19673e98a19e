#pragma once

#include "runtime/resbuf.h"

// System variables of the host, by name. Case is ignored. Variables that are saved with a drawing aren't here, but in
// the drawing.
//
// Modules don't link to `oxedGetVar`. They look it up in the host's core library, "oxcore.dll", which is in the folder
// that the registry names.

namespace OxEd {

enum VariableType : std::int16_t {
    kReal = 5001,
    kInt16 = 5003,
    kInt32 = 5010,
    kText = 5020,
    kPointer = 5030,  // an integer as wide as a pointer
    kInt64 = 5031,
};
inline constexpr int kRead = 5100;  // any other result of `oxedGetVar` is a failure

}  // namespace OxEd

// If the value is a string, it is a copy that the caller must free.
int oxedGetVar(const char16_t* name, resbuf* value);
using OxedGetVar = decltype(&oxedGetVar);

void oxedPutVar(TextView name, ResbufChain value);
template <class T>
void oxedSetVar(TextView name, OxEd::VariableType type, const T& value) {
    oxedPutVar(name, ResbufChain(resbufNew(type, value)));
}
void oxedRemoveVar(TextView name);

// Loads the host's core library and creates the system variables that the product's modules read. They have the values
// that they have after installation.
void startCoreLibrary();
