#pragma once

// `installOutOfMemoryHandler` sets a new-handler that first asks the product's modules to free memory, and then calls
// the former handler. `restoreOutOfMemoryHandler` restores the former handler.
void installOutOfMemoryHandler();
void restoreOutOfMemoryHandler();
