#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "text/CString.h"

// A menu as it was put together.
struct PopupMenu {
    enum Flag : std::uint32_t { kPopup = 0x10, kSeparator = 0x800 };
    struct Item {
        std::uint32_t flags = 0, command = 0;
        CString text = {};
        std::unique_ptr<PopupMenu> submenu = nullptr;
    };
    std::vector<Item> items;
};

// Menus at the cursor, and the hidden windows that own them. Nobody sits in front of this machine: a test says what is
// picked, by text or command.
class PopupMenus {
public:
    using Window = std::uint64_t;  // 0: none
    enum TrackFlag : std::uint32_t { kNoNotify = 0x80, kReturnCommand = 0x100 };

    // Null when there is no menu to be had.
    std::unique_ptr<PopupMenu> make();
    bool cursorPosition(int& x, int& y) const;
    // The picked command, 0 for none.
    std::uint32_t track(const PopupMenu& menu, std::uint32_t flags, int x, int y, Window owner);

    // False for a name that is taken, or unknown.
    bool registerClass(const CString& name) { return classes.insert(name).second; }
    bool unregisterClass(const CString& name) { return classes.erase(name) != 0; }
    Window makeWindow(const CString& className);
    void destroyWindow(Window window) { windows.erase(window); }

    // What a test lays out.
    CString pickedText;
    std::uint32_t pickedCommand = 0;
    int menusToFail = 0;  // the next ones
    bool hasCursor = true;
    // What it sees.
    std::set<CString> classes;
    std::map<Window, CString> windows;
    std::vector<Window> owners;  // of the menus that were shown

private:
    std::uint32_t pickedOf(const PopupMenu& menu) const;
};

PopupMenus& popupMenus();
