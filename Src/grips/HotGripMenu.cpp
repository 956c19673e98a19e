#include "grips/HotGripMenu.h"

#include "framework/KivView.h"
#include "machine/Machine.h"
#include "resources/KivResMgr.h"

namespace {

// The invisible window that owns all menus. It is created when a menu is first shown, and destroyed when the module is
// unloaded.
class HiddenWindow {
public:
    HiddenWindow() {
        className_.Format(u"__HiddenPopWindow%x", Machine::current().modules.host().handle);
        popupMenus().registerClass(className_);
        window_ = popupMenus().makeWindow(className_);
    }
    ~HiddenWindow() {
        popupMenus().destroyWindow(window_);
        popupMenus().unregisterClass(className_);
    }
    HiddenWindow(const HiddenWindow&) = delete;
    HiddenWindow& operator=(const HiddenWindow&) = delete;

    PopupMenus::Window get() const { return window_; }

private:
    CString className_;
    PopupMenus::Window window_;
};

std::unique_ptr<PopupMenu> makeMenu(ModuleHandle resources, const VyreMenuItem* items) {
    std::unique_ptr<PopupMenu> menu = popupMenus().make();
    for (const VyreMenuItem* item = items; menu && item->textId; ++item) {
        if (item->textId == VyreMenuItem::separator) {
            menu->items.push_back({.flags = PopupMenu::kSeparator});
            continue;
        }
        const CString text = KivResMgr::load(resources, item->textId);
        if (text.IsEmpty()) continue;
        if (!item->submenu)
            menu->items.push_back({item->flags, item->command, text});
        else if (auto submenu = makeMenu(resources, item->submenu))
            menu->items.push_back({item->flags | PopupMenu::kPopup, 0, text, std::move(submenu)});
    }
    return menu;
}

}  // namespace

VyreHotGripContextMenu::VyreHotGripContextMenu(ModuleHandle resources, const VyreMenuItem* items) {
    if (resources && items) menu_ = makeMenu(resources, items);
}

std::uint32_t VyreHotGripContextMenu::track() const {
    int x = 0, y = 0;
    if (!menu_ || !popupMenus().cursorPosition(x, y)) return 0;
    static const HiddenWindow owner;
    return popupMenus().track(*menu_, PopupMenus::kReturnCommand | PopupMenus::kNoNotify, x, y, owner.get());
}

static OxGsView* graphicsViewOf(const OxRxObject* object) {
    const auto* const view = oxrxCast<KivView>(object);
    return view ? view->graphicsView() : nullptr;
}

VyreDisableHoverHighlight::VyreDisableHoverHighlight(const OxRxObject* view)
    : VyreDisableHoverHighlight(graphicsViewOf(view)) {}
