/*
 * Simulates pop-up menus in memory: `track` notes the owner window and at once returns the command
 * that `pickedOf` finds.
 */
#include "editor/PopupMenus.h"

PopupMenus& popupMenus() {
    static auto& menus = *new PopupMenus;
    return menus;
}

std::unique_ptr<PopupMenu> PopupMenus::make() {
    // The first test stops the counter at zero: a value of 2 makes two calls fail, and the third
    // succeeds.
    if (menusToFail > 0 && menusToFail--) return nullptr;
    return std::make_unique<PopupMenu>();
}

bool PopupMenus::cursorPosition(int& x, int& y) const {
    if (hasCursor) x = y = 0;
    return hasCursor;
}

std::uint32_t PopupMenus::pickedOf(const PopupMenu& menu) const {
    for (const PopupMenu::Item& item : menu.items) {
        const bool isPicked = item.command && (item.command == pickedCommand || item.text == pickedText);
        // An item with a submenu can't be picked itself. The search is depth-first, and the first
        // match wins.
        if (const std::uint32_t command = item.submenu ? pickedOf(*item.submenu) : isPicked ? item.command : 0)
            return command;
    }
    return 0;
}

std::uint32_t PopupMenus::track(const PopupMenu& menu, std::uint32_t, int, int, Window owner) {
    owners.push_back(owner);
    return pickedOf(menu);
}

PopupMenus::Window PopupMenus::makeWindow(const CString& className) {
    static Window last = 0;
    if (!classes.contains(className)) return 0;
    windows.emplace(++last, className);
    return last;
}
