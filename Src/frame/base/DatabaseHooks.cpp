#include "frame/base/DatabaseHooks.h"

#include <memory>

#include "runtime/UnloadingModule.h"
#include "text/CString.h"

namespace {

template <class Function>
class Hook {
public:
    void set(Function function) { function_ = function ? std::make_shared<Function>(std::move(function)) : nullptr; }
    bool isSet() const { return function_ != nullptr; }

    template <class Answer, class... Arguments>
    Answer callOr(Answer absent, Arguments&&... arguments) const {
        // Don't copy the function object, because its result may point into it. Keep it alive during the call, because
        // it may replace itself.
        const std::shared_ptr<Function> running = function_;
        return running ? (*running)(arguments...) : absent;
    }

private:
    std::shared_ptr<Function> function_;
    const OnModuleUnload forget_{[this](const UnloadingModule& module) {
        if (function_ && module.has(*function_)) function_.reset();
    }};
};

Hook<std::function<bool(OxDbDatabase*)>> workingDatabase;
Hook<std::function<bool(std::uint64_t)>> object;
Hook<std::function<std::int64_t(const std::int64_t&)>> singleArgument;
Hook<std::function<DatabaseHooks::DatabaseResolver>> databaseResolver;
Hook<std::function<DatabaseHooks::Reference>> reference;
ModuleHook<DatabaseHooks::ObjectAccessHook> objectAccess;
Hook<DatabaseHooks::FiveArgumentHook> fiveArgument;
Hook<DatabaseHooks::FiveArgumentHook2> fiveArgument2;

}  // namespace

void DatabaseHooks::setWorkingDatabaseHook(std::function<bool(OxDbDatabase*)> hook) {
    workingDatabase.set(std::move(hook));
}
bool DatabaseHooks::callWorkingDatabaseHook(OxDbDatabase* drawing) {
    return workingDatabase.callOr(false, drawing);
}

void DatabaseHooks::setObjectHook(std::function<bool(std::uint64_t)> hook) {
    object.set(std::move(hook));
}
bool DatabaseHooks::callObjectHook(std::uint64_t value) {
    return object.callOr(false, value);
}

void DatabaseHooks::setSingleArgumentHook(std::function<std::int64_t(const std::int64_t&)> hook) {
    singleArgument.set(std::move(hook));
}
std::int64_t DatabaseHooks::callSingleArgumentHook(const std::int64_t& argument) {
    return singleArgument.callOr(std::int64_t{0}, argument);
}

void DatabaseHooks::setDatabaseResolverHook(std::function<DatabaseResolver> hook) {
    databaseResolver.set(std::move(hook));
}
bool DatabaseHooks::hasDatabaseResolverHook() {
    return databaseResolver.isSet();
}
VyreDataShortcutValue* DatabaseHooks::callDatabaseResolverHook(const VyreDataShortcutKey& key, const CString& name) {
    return databaseResolver.callOr(static_cast<VyreDataShortcutValue*>(nullptr), key, name);
}

void DatabaseHooks::setReferenceHook(std::function<Reference> hook) {
    reference.set(std::move(hook));
}
VyreDataShortcutKey* DatabaseHooks::callReferenceHook(const VyreDataShortcutKey& key, VyreDataShortcutKey* changedKey,
                                                      VyreDataShortcutValue* changedValue) {
    return reference.callOr(changedKey, key, changedKey, changedValue);
}

void DatabaseHooks::setObjectAccessHook(ObjectAccessHook hook) {
    objectAccess = hook;
}
void DatabaseHooks::callObjectAccessHook(OxDbObjectId entity, bool removed, const CString& sourceFile) {
    if (objectAccess) objectAccess(entity, removed, sourceFile);
}

void DatabaseHooks::setFiveArgumentHook(FiveArgumentHook hook) {
    fiveArgument.set(hook);
}
int DatabaseHooks::callFiveArgumentHook(std::uint32_t a, std::int64_t b, std::int64_t c, std::uint32_t d, bool e) {
    return fiveArgument.callOr(-1, a, b, c, d, e);
}

void DatabaseHooks::setFiveArgumentHook2(FiveArgumentHook2 hook) {
    fiveArgument2.set(hook);
}
int DatabaseHooks::callFiveArgumentHook2(std::uint64_t a, std::int64_t b, std::int64_t c, std::uint32_t d, bool e) {
    return fiveArgument2.callOr(-1, a, b, c, d, e);
}
