#pragma once

#include "runtime/ScopedValue.h"

// Projects are being read, or changed with the add-in's help, and its functions may ask for projects, too. Until the
// scope ends the list and its extensions stay as they are: a refresh meanwhile does nothing.
class ProjectsInUse : ScopedMark {
public:
    ProjectsInUse() : ScopedMark(mark_) {}
    static bool any() { return mark_; }

private:
    static inline bool mark_ = false;
};
