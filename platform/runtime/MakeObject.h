#pragma once

#include <memory>
#include <new>
#include <utility>

// As std::make_unique, for classes on the host's heaps, whose `operator new` answers null: throws when there is no more
// room.
template <class T, class... Arguments>
std::unique_ptr<T> makeObject(Arguments&&... arguments) {
    auto made = std::make_unique<T>(std::forward<Arguments>(arguments)...);
    if (!made) throw std::bad_alloc();
    return made;
}
