#pragma once

// Puts the product's out-of-memory chain before the process's new-handler, and the former handler back.
void installOutOfMemoryHandler();
void restoreOutOfMemoryHandler();
