#include "frame/base/ClassRegistration.h"

void* moduleInstanceHandle = nullptr;
