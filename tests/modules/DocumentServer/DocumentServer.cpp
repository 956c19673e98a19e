#include <optional>

#include "frame/ModuleEntry.h"
#include "frame/VyreAppMox.h"
#include "modules/DocumentServer/InMemoryDocumentServer.h"

// When the host loads this module, the add-in connects to an empty server.
class DocumentServerApp : public VyreAppMox {
public:
    DocumentServerApp(void* moduleHandle, void* extensionState)
        : VyreAppMox(u"DocumentServer130", moduleHandle, extensionState, u"DocumentServer") {}

    Quarn::ErrorStatus init() override {
        if (const auto status = VyreAppMox::init()) return status;
        server_.emplace(store_);
        return server_->connect() ? Quarn::eOk : Quarn::eInvalidContext;
    }
    Quarn::ErrorStatus unload() override {
        server_.reset();
        return VyreAppMox::unload();
    }

private:
    DocumentStore store_{u"C:\\Geoforma Projects"};
    std::optional<InMemoryDocumentServer> server_;
};

VYRE_DEFINE_MODULE(DocumentServerApp)
