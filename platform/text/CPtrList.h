#pragma once

#include <cstddef>
#include <vector>

// A place in a walk; 0 is the end.
using POSITION = std::size_t;

// Pointers in the order of adding; none is owned. Adding during a walk is safe.
class CPtrList {
public:
    explicit CPtrList(int /*blockSize*/ = 10) {}

    int GetCount() const { return static_cast<int>(pointers_.size()); }
    bool IsEmpty() const { return pointers_.empty(); }
    POSITION AddTail(void* pointer) {
        pointers_.push_back(pointer);
        return pointers_.size();
    }
    void RemoveAll() { pointers_.clear(); }

    POSITION GetHeadPosition() const { return pointers_.empty() ? 0 : 1; }
    // The pointer at the position, which moves on.
    void* GetNext(POSITION& position) const {
        void* pointer = pointers_.at(position - 1);
        position = position < pointers_.size() ? position + 1 : 0;
        return pointer;
    }

private:
    std::vector<void*> pointers_;
};
