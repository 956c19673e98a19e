#pragma once

#include "runtime/resbuf.h"

// Settings of the running host by name, without case. Those that are saved with a drawing belong to the drawing.
//
// Modules don't link to `oxedGetVar`: they look it up in the host's core library, "oxcore.dll", in the folder that the
// registry names.

namespace OxEd {

enum VariableType : std::int16_t {
    kReal = 5001,
    kInt16 = 5003,
    kInt32 = 5010,
    kText = 5020,
    kPointer = 5030,  // an integer as wide as a pointer
    kInt64 = 5031,
};
inline constexpr int kRead = 5100;  // any other answer of `oxedGetVar` is a failure

}  // namespace OxEd

// A text in the record is a copy that the reader frees.
int oxedGetVar(const char16_t* name, resbuf* value);
using OxedGetVar = decltype(&oxedGetVar);

void oxedPutVar(TextView name, ResbufChain value);
template <class T>
void oxedSetVar(TextView name, OxEd::VariableType type, const T& value) {
    oxedPutVar(name, ResbufChain(resbufNew(type, value)));
}
void oxedRemoveVar(TextView name);

// The host starts with its core library loaded. Of its variables there are those that modules here read, as they are
// after installation.
void startCoreLibrary();
