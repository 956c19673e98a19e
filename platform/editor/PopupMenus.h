#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <vector>

#include "text/CString.h"

// The content of a menu.
struct PopupMenu {
    enum Flag : std::uint32_t { kPopup = 0x10, kSeparator = 0x800 };
    struct Item {
        std::uint32_t flags = 0, command = 0;
        CString text = {};
        std::unique_ptr<PopupMenu> submenu = nullptr;
    };
    std::vector<Item> items;
};

// Pop-up menus, and the hidden windows that own them. As there is no screen and no user here, tests set which item is
// picked, either by its text or by its command.
class PopupMenus {
public:
    using Window = std::uint64_t;  // 0: none
    enum TrackFlag : std::uint32_t { kNoNotify = 0x80, kReturnCommand = 0x100 };

    // Returns null if the menu can't be created.
    std::unique_ptr<PopupMenu> make();
    bool cursorPosition(int& x, int& y) const;
    // Returns the command of the picked item, or 0 if none is picked.
    std::uint32_t track(const PopupMenu& menu, std::uint32_t flags, int x, int y, Window owner);

    // `registerClass` returns false if the name is in use, and `unregisterClass` returns false if it is unknown.
    bool registerClass(const CString& name) { return classes.insert(name).second; }
    bool unregisterClass(const CString& name) { return classes.erase(name) != 0; }
    Window makeWindow(const CString& className);
    void destroyWindow(Window window) { windows.erase(window); }

    // Tests set these variables.
    CString pickedText;
    std::uint32_t pickedCommand = 0;
    int menusToFail = 0;  // number of future calls of `make` that return null
    bool hasCursor = true;
    // Tests read these variables.
    std::set<CString> classes;
    std::map<Window, CString> windows;
    std::vector<Window> owners;  // the owner windows of all menus that were shown

private:
    std::uint32_t pickedOf(const PopupMenu& menu) const;
};

PopupMenus& popupMenus();
