#pragma once

#include <memory>

#include "editor/PopupMenus.h"
#include "graphics/OxGsView.h"
#include "machine/ModuleTable.h"
#include "runtime/OxRxObject.h"

// One item of a menu. A menu is defined by an array of items, which ends with an item without a text id:
//
//     constexpr VyreMenuItem items[] = {{.textId = 301, .command = 1},
//                                       {.textId = VyreMenuItem::separator},
//                                       {.textId = 302, .submenu = moreItems},
//                                       {}};
struct VyreMenuItem {
    static constexpr std::uint32_t separator = 0xFFFFFFFF;

    std::uint32_t textId = 0;
    std::uint32_t command = 0;
    const VyreMenuItem* submenu = nullptr;
    std::uint32_t flags = 0;  // flags of `PopupMenu::Item`
};

// A menu of commands for a grip that the user has picked. Items whose text can't be found are left out.
class VyreHotGripContextMenu {
public:
    // `resources` is the module that has the texts of the items. If `resources` or `items` is null, there is no menu,
    // and `track` returns 0.
    VyreHotGripContextMenu(ModuleHandle resources, const VyreMenuItem* items);
    virtual ~VyreHotGripContextMenu() = default;

    // Shows the menu at the cursor. Returns the command that the user picks, or 0 if the user picks none.
    std::uint32_t track() const;

private:
    std::unique_ptr<PopupMenu> menu_;
};

// Turns off the highlighting of entities under the cursor, as long as this object exists.
class VyreDisableHoverHighlight {
public:
    explicit VyreDisableHoverHighlight(OxGsView* view) : view_(view) { disableHighlight(); }
    // Uses the graphics view of a `KivView`. Does nothing if `view` is an object of another class.
    explicit VyreDisableHoverHighlight(const OxRxObject* view);
    virtual ~VyreDisableHoverHighlight() { enableHighlight(); }
    VyreDisableHoverHighlight(const VyreDisableHoverHighlight&) = delete;
    VyreDisableHoverHighlight& operator=(const VyreDisableHoverHighlight&) = delete;

    void disableHighlight() const { send(OxGsView::HighlightController::kOff); }
    void enableHighlight() const { send(OxGsView::HighlightController::kOn); }

private:
    void send(std::uint32_t code) const {
        if (view_) view_->highlightController().send(code);
    }

    OxGsView* const view_;
};
