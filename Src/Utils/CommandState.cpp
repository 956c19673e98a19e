#include "Utils/CommandState.h"

#include <algorithm>

#include "Utils/ModuleText.h"
#include "editor/KivDocument.h"
#include "framework/KivAppMox.h"

static constexpr const char16_t* isolateCommands[] = {u"KIVISOLATEOBJECTS", u"ISOLATEOBJECTS", u"KIVUNISOLATEOBJECTS",
                                                      u"UNISOLATEOBJECTS",  u"KIVHIDEOBJECTS", u"HIDEOBJECTS"};
static constexpr const char16_t* undoCommands[] = {u"U", u"UNDO", u"REDO", u"MREDO"};

static const KivDocument* currentDocument() {
    const KivAppMox* application = KivAppMox::find(vyreResourceModule);
    const KivAppServices* services = application ? application->appServices() : nullptr;
    return services ? services->currentDocument() : nullptr;
}

CString getCurrentCommandName() {
    CString name;
    if (const KivDocument* const document = currentDocument()) document->commandName(name);
    return name;
}

bool isNameInList(const char16_t* name, CommandNames names) {
    const TextView wanted = name;
    return !wanted.empty() && std::ranges::any_of(names, [&](const char16_t* entry) {
        return compareTextNoCase(wanted, TextView(entry)) == 0;
    });
}

bool isIsolateCommand(const char16_t* name) {
    return isNameInList(name, isolateCommands);
}

bool isUndoCommand(const char16_t* name) {
    return isNameInList(name, undoCommands);
}

bool isCurrentCommandIn(CommandNames names) {
    return isNameInList(getCurrentCommandName(), names);
}

bool isRunningCommandIn(CommandNames names) {
    const KivDocument* const document = currentDocument();
    return document &&
           std::ranges::any_of(names, [&](const char16_t* name) { return document->isCommandActive(name); });
}

bool isIsolateCommandActive() {
    return isCurrentCommandIn(isolateCommands);
}

bool isUndoCommandActive() {
    return isCurrentCommandIn(undoCommands);
}
