#pragma once

#include <cstddef>
#include <vector>

// A position while iterating; 0 means the end.
using POSITION = std::size_t;

// A list of pointers in the order in which they were added. It doesn't own the objects. Adding pointers while iterating
// is safe.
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
    // Returns the pointer at the position, and moves the position to the next pointer.
    void* GetNext(POSITION& position) const {
        void* pointer = pointers_.at(position - 1);
        position = position < pointers_.size() ? position + 1 : 0;
        return pointer;
    }

private:
    std::vector<void*> pointers_;
};
