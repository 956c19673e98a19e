#pragma once

#include <string_view>

// The sizes of the digit groups in a pattern such as "3;2;0", from right to left.
class GroupSizes {
public:
    explicit GroupSizes(std::u16string_view pattern) : pattern_(pattern) {}

    // Returns 0 if there are no more groups.
    int next() {
        for (; !pattern_.empty() && pattern_[0] != u'0'; pattern_.remove_prefix(1))
            if (pattern_[0] >= u'1' && pattern_[0] <= u'9') {
                last_ = pattern_[0] - u'0';
                pattern_.remove_prefix(1);
                return last_;
            }
        return pattern_.empty() ? 0 : last_;
    }

private:
    std::u16string_view pattern_;
    int last_ = 0;
};
