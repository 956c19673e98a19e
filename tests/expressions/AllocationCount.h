#pragma once

// How often the program, the module included, has asked for a block of the heap. Always 0 in sanitized builds.
long allocationCount();
