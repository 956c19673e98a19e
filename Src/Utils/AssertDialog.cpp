#include "Utils/AssertDialog.h"

#include <set>

#include "machine/Desktop.h"
#include "machine/Machine.h"

int showAssertDialog(const char16_t*, const char16_t* message, const char16_t*, const char16_t* file,
                     std::uint32_t line) {
    constexpr int ok = 1;
    constexpr std::uint32_t okAndCancel = 1;

    static std::set<CString> silenced;
    CString place;
    place.Format(u"%s#%d", file, line);
    if (silenced.contains(place)) return ok;

    CString text;
    text.Format(u"\n\tMessage: \t%s\n\n", message);
    const int answer =
        DllMessageBox(nullptr, text, u"ErrorInfo. Press Cancel to debug, or Shift+OK to disable", okAndCancel);
    if (answer == ok && Machine::current().desktop.isShiftDown()) silenced.insert(place);
    return answer;
}
