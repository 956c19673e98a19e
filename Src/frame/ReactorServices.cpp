/*
 * Passes calls to two receivers and gives a neutral answer when the receiver isn't available. Work
 * for the end of a command goes through `forward`, which looks up the manager for each call.
 * Registrations of database reactors go through `changeRegistration`, which looks up the
 * dispatcher of the drawing. Apart from an empty list, nothing is stored here, so neither receiver
 * is kept between calls.
 */
#include "frame/VyreBaseServicesImp.h"
#include "frame/VyreDbDatabaseReactor_Dispatcher.h"
#include "frame/base/VyreCommandEndedCallbackMgr.h"

// Functions of the base services that only forward calls: to the manager of work for the end of a command, or to the
// reactor dispatcher of a drawing.

using Manager = VyreCommandEndedCallbackMgr;

// Parameters and arguments are deduced separately, because they may differ in form: an operation
// may take a reference where the argument is deduced as a plain type. The arguments are passed on
// by reference and aren't copied here.
template <class Result, class... Parameter, class... Argument>
static Result forward(Result (Manager::*operation)(Parameter...), const Argument&... arguments) {
    Manager* const manager = getCommandEndedCallbackMgr();
    // Without a manager, the result is `false` for a `bool` and 0 for an `int`. For `void`,
    // `Result()` is a valid expression that does nothing, so the phase functions can use this
    // template too.
    return manager ? (manager->*operation)(arguments...) : Result();
}

bool VyreBaseServicesImp::queryFlag0(OxDbDatabase* drawing) {
    return forward(&Manager::queryFlag0, drawing);
}

bool VyreBaseServicesImp::queryFlag1(OxDbDatabase* drawing) {
    return forward(&Manager::queryFlag1, drawing);
}

bool VyreBaseServicesImp::isCommandEndedStateBusy(OxDbDatabase* drawing) {
    // Without a drawing the state counts as 0, which is outside the range below, so the answer is
    // `false`. A missing manager leads to the same result, because `queryState` then returns 0.
    const int state = drawing ? queryState(drawing) : 0;
    // Both limits belong to the range: 39 and 42 are busy, 38 and 43 aren't.
    return state >= 39 && state <= 42;
}

bool VyreBaseServicesImp::queryFlag2() {
    return forward(&Manager::queryFlag2);
}

int VyreBaseServicesImp::queryState(OxDbDatabase* drawing) {
    return forward(&Manager::queryState, drawing);
}

// For this and the other functions that add or remove something, `false` can also mean that there
// is no manager. The callback then hasn't been registered.
bool VyreBaseServicesImp::addUpdateCallback(OxDbDatabase* drawing, VyreCommandEndedUpdateCallback* callback) {
    return forward(&Manager::addUpdateCallback, drawing, callback);
}

bool VyreBaseServicesImp::addUpdateObject(const OxDbObjectId& object, std::uint64_t value) {
    return forward(&Manager::addUpdateObject, object, value);
}

bool VyreBaseServicesImp::removeUpdateCallback(OxDbDatabase* drawing, VyreCommandEndedUpdateCallback* callback) {
    return forward(&Manager::removeUpdateCallback, drawing, callback);
}

bool VyreBaseServicesImp::addNotifyValue(const OxDbObjectId& object, std::uint64_t value) {
    return forward(&Manager::addNotifyValue, object, value);
}

bool VyreBaseServicesImp::addNotifyCallback(OxDbDatabase* drawing, VyreCommandEndedNotifyCallback* callback) {
    return forward(&Manager::addNotifyCallback, drawing, callback);
}

bool VyreBaseServicesImp::removeNotifyCallback(OxDbDatabase* drawing, VyreCommandEndedNotifyCallback* callback) {
    return forward(&Manager::removeNotifyCallback, drawing, callback);
}

// This can't use `forward`, because the result is a reference and there is no default value for a
// reference type.
const std::vector<std::uint64_t>& VyreBaseServicesImp::getNotifyValues(const OxDbObjectId& object) {
    // Static, so that the returned reference stays valid after the call. All calls without a
    // manager share this list.
    static const std::vector<std::uint64_t> none;
    Manager* const manager = getCommandEndedCallbackMgr();
    return manager ? manager->getNotifyValues(object) : none;
}

bool VyreBaseServicesImp::addFinalCallback(OxDbDatabase* drawing, VyreCommandEndedFinalCallback* callback) {
    return forward(&Manager::addFinalCallback, drawing, callback);
}

bool VyreBaseServicesImp::addFinalObject(const OxDbObjectId& object, std::uint64_t value) {
    return forward(&Manager::addFinalObject, object, value);
}

bool VyreBaseServicesImp::removeFinalCallback(OxDbDatabase* drawing, VyreCommandEndedFinalCallback* callback) {
    return forward(&Manager::removeFinalCallback, drawing, callback);
}

// Without a manager the phase is skipped, and the caller isn't told. The same holds for the two
// other phases.
void VyreBaseServicesImp::runUpdatePhase(OxDbDatabase* drawing, const std::uint64_t& context) {
    forward(&Manager::runUpdatePhase, drawing, context);
}

void VyreBaseServicesImp::runNotifyPhase(OxDbDatabase* drawing) {
    forward(&Manager::runNotifyPhase, drawing);
}

void VyreBaseServicesImp::runFinalPhase(OxDbDatabase* drawing, const std::uint64_t& context) {
    forward(&Manager::runFinalPhase, drawing, context);
}

// --- notifications about a drawing ---

using Dispatcher = VyreDbDatabaseReactor_Dispatcher;

// Shared by the four functions below. The reactor is always the first argument of the operation,
// and the class follows if there is one.
template <class... Parameter, class... Argument>
static bool changeRegistration(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing,
                               void (Dispatcher::*operation)(Parameter...), Argument... arguments) {
    // Without a reactor, the dispatcher isn't even requested.
    Dispatcher* const dispatcher = reactor ? getDatabaseReactorDispatcher(drawing, true) : nullptr;
    if (dispatcher) (dispatcher->*operation)(reactor, arguments...);
    // The pointer becomes a `bool`. `true` means that the operation was called, not that it
    // changed anything: the operations return nothing, so removing a reactor that was never added
    // isn't reported here.
    return dispatcher;
}

bool VyreBaseServicesImp::addClassReactor(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing,
                                          const OxRxClass* oxClass) {
    return changeRegistration(reactor, drawing, &Dispatcher::addClassReactor, oxClass);
}

bool VyreBaseServicesImp::removeClassReactor(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing,
                                             const OxRxClass* oxClass) {
    return changeRegistration(reactor, drawing, &Dispatcher::removeClassReactor, oxClass);
}

bool VyreBaseServicesImp::addClassReactorAll(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing) {
    return changeRegistration(reactor, drawing, &Dispatcher::addClassReactorAll);
}

bool VyreBaseServicesImp::removeClassReactorAll(OxDbDatabaseReactor* reactor, OxDbDatabase* drawing) {
    return changeRegistration(reactor, drawing, &Dispatcher::removeClassReactorAll);
}
