#include "framework/KivPurge.h"

#include <algorithm>

#include "framework/KivAppMox.h"
#include "framework/KivEntryPoint.h"

Quarn::ErrorStatus KivPurgeManager::add(KivDataPurger* purger) {
    if (!purger) return Quarn::eInvalidInput;
    if (!holds(purger)) purgers_.push_back({purger, kivCalledApplication()});
    return Quarn::eOk;
}

bool KivPurgeManager::holds(const KivDataPurger* purger) const {
    return std::ranges::find(purgers_, purger, &Entry::purger) != purgers_.end();
}

void KivPurgeManager::remove(KivDataPurger* purger) {
    std::erase_if(purgers_, [&](const Entry& entry) { return entry.purger == purger; });
}

Quarn::ErrorStatus KivPurgeManager::purge(OxDbDatabase* drawing, bool verbose) {
    for (const auto& [purger, application] : std::vector(purgers_)) {
        const int content = purger->findBlockingContent(drawing, 0, verbose);
        if ((content == 1 || content == 2) && !purger->confirmPurge(drawing, content)) continue;
        if (const Quarn::ErrorStatus status = purger->purgeDrawing(drawing, 0, verbose)) return status;
    }
    return Quarn::eOk;
}

static KivPurgeManager& onlyManager() {
    static KivPurgeManager& only = *new KivPurgeManager;
    return only;
}

KivPurgeManager* kivPurgeManager() {
    return kivServicesAvailable() ? &onlyManager() : nullptr;
}

void kivRemovePurgersOf(const KivAppMox& application) {
    std::erase_if(onlyManager().purgers_, [&](const auto& entry) { return entry.application == &application; });
}
