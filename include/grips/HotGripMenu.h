#pragma once

#include <memory>

#include "editor/PopupMenus.h"
#include "graphics/OxGsView.h"
#include "machine/ModuleTable.h"
#include "runtime/OxRxObject.h"

// One line of a menu. A table ends with a text id of 0.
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
    std::uint32_t flags = 0;  // as PopupMenu has them
};

// Offers commands on a hot grip. Lines whose text the module doesn't have are left out.
class VyreHotGripContextMenu {
public:
    // Without a module or a table there is no menu.
    VyreHotGripContextMenu(ModuleHandle resources, const VyreMenuItem* items);
    virtual ~VyreHotGripContextMenu() = default;

    // Shows it at the cursor. The picked command, or 0.
    std::uint32_t track() const;

private:
    std::unique_ptr<PopupMenu> menu_;
};

// What lies under the cursor isn't highlighted while this lives.
class VyreDisableHoverHighlight {
public:
    explicit VyreDisableHoverHighlight(OxGsView* view) : view_(view) { disableHighlight(); }
    // The view that a KivView carries; anything else changes nothing.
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
