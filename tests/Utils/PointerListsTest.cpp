#include "Utils/PointerLists.h"

#include <gtest/gtest.h>

#include <sstream>
#include <string>

namespace {

// Each letter stands for a pointer, and "." stands for null.
void* pointer(char letter) {
    static int objects[128];
    return letter == '.' ? nullptr : &objects[static_cast<int>(letter)];
}
char letter(void* pointerOfLetter) {
    for (char c = 'a'; c <= 'z'; ++c)
        if (pointer(c) == pointerOfLetter) return c;
    return '.';
}

KivPointerList listOf(const std::string& letters) {
    KivPointerList list;
    for (const char c : letters) list.add_tail(pointer(c));
    return list;
}
std::string text(const KivPointerList& list) {
    std::string letters;
    for (auto* node = list.getHead(); node; node = node->getNext())
        letters += letter(static_cast<KivPointerList::Node*>(node)->value);
    EXPECT_EQ(letters.size(), list.get_count());
    return letters;
}

}  // namespace

TEST(KivSimpleList, StoresNodesOfTheCaller) {
    KivSimpleListNode a, b, c, stranger;
    KivSimpleList list;
    EXPECT_EQ(list.removeTailNode(), nullptr);
    list.addNodeTail(&b);
    list.addNodeTail(&c);
    list.addNodeHead(&a);
    EXPECT_EQ(list.removeNode(&stranger), nullptr);
    EXPECT_EQ(list.removeNode(&b), &b);
    EXPECT_EQ(b.getNext(), nullptr);
    EXPECT_EQ(list.removeTailNode(), &c);
    EXPECT_EQ(list.getTail(), &a);
    EXPECT_EQ(list.removeNode(&a), &a);
    EXPECT_EQ(list.getHead(), nullptr);
    EXPECT_EQ(list.getTail(), nullptr);
    EXPECT_EQ(list.get_count(), 0u);
}

TEST(KivPointerList, ReturnsPointersAtItsCursor) {
    const KivPointerList list = listOf("a.c");
    int atEnd = -1;
    std::uint32_t position = 9;
    EXPECT_EQ(list.get_first(&atEnd), pointer('a'));
    EXPECT_EQ(list.get_next(&atEnd), nullptr);
    EXPECT_EQ(atEnd, 0);
    KivPointerList::Node* place;
    list.save_cursor(place);
    EXPECT_EQ(list.found(pointer('x'), &position), 0);
    EXPECT_EQ(list.get_cur(&atEnd), nullptr);
    EXPECT_EQ(atEnd, 1);
    list.restore_cursor(place);
    EXPECT_EQ(list.get_next(), pointer('c'));
    EXPECT_EQ(list.found(pointer('c'), &position), 1);
    EXPECT_EQ(position, 2u);
    EXPECT_EQ(list.get_by_index(3, &atEnd), nullptr);
    EXPECT_EQ(atEnd, 1);
}

TEST(KivPointerList, InsertsNextToPointersAndPositions) {
    KivPointerList list = listOf("a.c");
    EXPECT_EQ(list.add_after_index(1, pointer('x')), 0);  // the anchor is null
    EXPECT_EQ(list.add_before_index(3, pointer('x')), 0);
    EXPECT_EQ(list.add_before_value(pointer('y'), pointer('x')), 0);
    EXPECT_EQ(list.add_unique(pointer('c')), 0);
    EXPECT_EQ(text(list), "a.c");
    EXPECT_EQ(list.add_after_index(2, pointer('d')), 1);
    EXPECT_EQ(list.add_before_index(0, pointer('z')), 1);
    EXPECT_EQ(list.add_after_value(pointer('a'), pointer('b')), 1);
    EXPECT_EQ(list.add_before_value(pointer('d'), pointer('e')), 1);
    EXPECT_EQ(text(list), "zab.ced");
    list.append(list);
    EXPECT_EQ(text(list), "zab.cedzab.ced");
}

TEST(KivPointerList, MovesItsCursorIfAPointerIsRemoved) {
    const struct {
        const char* name;
        char start;  // the cursor's position before the removal
        void (*remove)(KivPointerList&);
        const char* left;
        char current;
        char next;
    } cases[] = {
        {"head under the cursor", 'a', [](KivPointerList& l) { l.rem_cur(); }, "bcd", 'b', 'c'},
        {"inner under the cursor", 'c', [](KivPointerList& l) { l.rem_cur(); }, "abd", 'b', 'd'},
        {"tail under the cursor", 'd', [](KivPointerList& l) { l.rem_cur(); }, "abc", 'c', '.'},
        {"first", 'c', [](KivPointerList& l) { l.rem_head(); }, "bcd", 'b', 'c'},
        {"last", 'a', [](KivPointerList& l) { l.rem_tail(); }, "abc", 'c', '.'},
        {"inner by position", 'a', [](KivPointerList& l) { l.rem_by_index(1); }, "acd", '.', '.'},
        {"last by value", 'a', [](KivPointerList& l) { l.rem_by_value(pointer('d')); }, "abc", 'c', '.'},
        {"absent", 'a', [](KivPointerList& l) { l.rem_by_value(pointer('x')); }, "abcd", '.', '.'},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        KivPointerList list = listOf("abcd");
        list.found(pointer(c.start));
        c.remove(list);
        EXPECT_EQ(text(list), c.left);
        EXPECT_EQ(letter(list.get_cur()), c.current);
        EXPECT_EQ(letter(list.get_next()), c.next);
    }
}

TEST(KivPointerList, ReplacesOrRemovesPointers) {
    KivPointerList list = listOf("abc");
    EXPECT_EQ(list.replace(pointer('x'), pointer('d'), 0), 0);
    EXPECT_EQ(list.replace(pointer('a'), pointer('c'), 1), 1);
    EXPECT_EQ(text(list), "bc");
    EXPECT_EQ(list.replace(pointer('b'), pointer('c'), 0), 1);
    EXPECT_EQ(text(list), "cc");
    EXPECT_EQ(list.replace(pointer('c'), nullptr, 0), 1);
    EXPECT_EQ(text(list), "c");
}

TEST(KivPointerList, CanBeCombinedWithAnotherList) {
    KivPointerList list = listOf("abcab");
    const KivPointerList other = listOf("bxb");
    list.subtract(other);
    EXPECT_EQ(text(list), "aca");
    list.merge(other);
    EXPECT_EQ(text(list), "acabx");
    list.intersect(other);
    EXPECT_EQ(text(list), "bx");
    EXPECT_TRUE(KivPointerList(list) == list);
    EXPECT_TRUE(list != other);
    list.subtract(list);
    EXPECT_EQ(text(list), "");
}

TEST(KivPointerList, PrintsEightPointersInALine) {
    std::ostringstream stream;
    stream << KivPointerList();
    KivPointerList list;
    for (std::uintptr_t i = 8; i < 17; ++i) list.add_tail(reinterpret_cast<void*>(i));
    stream << list << 10;
    EXPECT_EQ(stream.str(), "(empty list)(0x8, 0x9, 0xa, 0xb, 0xc, 0xd, 0xe, 0xf, \n0x10)10");
}

TEST(VyrePairList, StoresPairsOfPointers) {
    VyrePairList list;
    const auto add = [&](char first, char second) { list.add_tail(pointer(first), pointer(second)); };
    add('a', 'x');
    add('a', 'y');
    add('b', 'x');
    VyrePairList rest = list;
    void* second = nullptr;
    EXPECT_EQ(list.found(pointer('b'), pointer('y')), 0);
    EXPECT_EQ(list.found(pointer('a'), pointer('y')), 1);
    EXPECT_EQ(list.rem_cur(second), pointer('a'));
    EXPECT_EQ(second, pointer('y'));
    EXPECT_EQ(list.get_next(second), pointer('b'));
    list.set_cur(pointer('c'), pointer('z'));
    rest.subtract(list);
    EXPECT_EQ(rest.get_count(), 2u);
    EXPECT_EQ(rest.rem_tail(second), pointer('b'));
    add('a', 'x');
    EXPECT_EQ(list.rem_by_value(pointer('a'), &second), 2u);
    EXPECT_EQ(list.rem_by_value(pointer('a')), 0u);
    EXPECT_EQ(list.get_tail(second), pointer('c'));
}
