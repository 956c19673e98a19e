#pragma once

#include <string_view>

// The sizes of digit groups that a pattern such as "3;2;0" lists, from the right.
class GroupSizes {
public:
    explicit GroupSizes(std::u16string_view pattern) : pattern_(pattern) {}

    // 0 where no group follows.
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
