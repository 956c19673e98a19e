// Builds expression trees for tests without the parser.
#pragma once

#include "expressions/ExpressionTree.h"

using Tree = std::unique_ptr<VyreBinaryTreeNode>;

template <class T>
std::unique_ptr<T> node(Tree left = nullptr, Tree right = nullptr) {
    auto made = std::make_unique<T>();
    made->setChild(VyreBinaryTreeNode::Left, std::move(left));
    made->setChild(VyreBinaryTreeNode::Right, std::move(right));
    return made;
}
