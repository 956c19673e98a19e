#include "utilities/OutOfMemory.h"

#include <atomic>
#include <new>
#include <vector>

#include "runtime/UnloadingModule.h"

namespace {

std::vector<OutOfMemoryHandler>& chain() {
    static std::vector<OutOfMemoryHandler> handlers;
    return handlers;
}

const OnModuleUnload forget([&handlers = chain()](const UnloadingModule& module) {
    std::erase_if(handlers, [&](OutOfMemoryHandler handler) { return module.has(handler); });
});

std::atomic<OutOfMemoryHandler> installed = nullptr;
std::atomic<std::new_handler> plain = nullptr;

void callInstalled() {
    const OutOfMemoryHandler handler = installed;
    if (!handler || handler(0) == 0) throw std::bad_alloc();
}

// Calls the C++ new-handler that was installed before ours. If it returns, it has freed memory.
int callPlain(std::size_t) {
    plain.load()();
    return 1;
}

}  // namespace

int OutOfMemoryChain::run() const {
    for (std::size_t i = 0; i < chain().size(); ++i)
        if (const int answer = chain()[i](size_)) return answer;
    return 0;
}

void OutOfMemoryChain::add(OutOfMemoryHandler handler) {
    chain().push_back(handler);
}

void OutOfMemoryChain::remove(OutOfMemoryHandler handler) {
    std::erase(chain(), handler);
}

OutOfMemoryHandler installNewHandler(OutOfMemoryHandler handler) {
    const std::new_handler current = std::get_new_handler();
    OutOfMemoryHandler before = nullptr;
    if (current == callInstalled)
        before = installed;
    else if (current) {
        plain = current;
        before = callPlain;
    }
    installed = handler;
    std::set_new_handler(!handler ? nullptr : handler == callPlain ? plain.load() : callInstalled);
    return before;
}
