#pragma once

#include <gtest/gtest.h>

#include "docmanagement/StovraProjects.h"
#include "docmanagement/VyreStovraManager.h"
#include "machine/Files.h"
#include "machine/TestMachine.h"
#include "modules/DocumentServer/InMemoryDocumentServer.h"

// A user who has the working folder "C:\Work" and is connected to a document server.
class DocumentServerTest : public testing::Test {
protected:
    using Fault = InMemoryDocumentServer::Fault;
    static constexpr Fault faults[] = {Fault::Proxy, Fault::Ellipsis, Fault::Other};

    DocumentServerTest() {
        EXPECT_TRUE(server.connect());
        VyreStovraManager::setWorkingFolder(VyreFilename(u"C:\\Work"));
    }
    ~DocumentServerTest() override {
        // The manager exists until the end of the process, so reset it for the next test.
        manager.resetConnection();
        manager.clearFolderKindTable();
        server.faults.clear();
        manager.releaseAll({VyreFilename(u"C:\\None")}, true, true, false);
        setStovraProjects(nullptr);
    }

    static VyreFilename write(const char16_t* path, std::string_view content) {
        const VyreFilename file(path);
        EXPECT_TRUE(file.prepareForWriting() && writeWholeFile(file, content));
        return file;
    }
    // Calls `work` while a function of the add-in throws. Returns the result of `work` or, if `work` throws too, the
    // name of the exception.
    template <class Work>
    std::string with(const char16_t* slot, Fault fault, Work&& work) {
        server.faults = {{slot, fault}};
        std::string result;
        try {
            result = std::to_string(work());
        } catch (const VyreProxy::Exception&) {
            result = "proxy";
        } catch (const VyreEllipsis&) {
            result = "ellipsis";
        } catch (const std::exception&) {
            result = "other";
        }
        server.faults.clear();
        const VyreStovraManager::Interaction& interaction = manager.interaction();
        EXPECT_TRUE(interaction.first && interaction.second && interaction.latestFile);
        return result;
    }
    template <class Work>
    std::string withEachFault(const char16_t* slot, Work&& work) {
        std::string results;
        for (const Fault fault : faults) results += (results.empty() ? "" : " ") + with(slot, fault, work);
        return results;
    }

    // Calls `round` repeatedly. The first time, the first call of the server throws, the second time, the second call,
    // and so on, until `round` ends before that call is reached. This is done for both exceptions of the add-in.
    // `round` receives a function that runs its work and returns whether the work has ended without an exception. Every
    // round must use new names, because earlier rounds may have changed the server.
    template <class Round>
    void failAtEachCall(Round&& round) {
        for (const Fault fault : {Fault::Proxy, Fault::Ellipsis}) {
            bool hasFailed = true;
            for (int call = 1; hasFailed && !HasFatalFailure(); ++call) {
                SCOPED_TRACE(testing::Message() << "call " << call << ", fault " << int(fault));
                hasFailed = false;
                round([&](auto&& work) {
                    server.inEachCall = [&, left = call]() mutable {
                        if (--left) return;
                        hasFailed = true;
                        if (fault == Fault::Proxy) throw VyreProxy::Exception();
                        throw VyreEllipsis();
                    };
                    bool hasCompleted = false;
                    try {
                        work();
                        hasCompleted = true;
                    } catch (const VyreProxy::Exception&) {
                    } catch (const VyreEllipsis&) {
                    }
                    server.inEachCall = nullptr;
                    return hasCompleted;
                });
            }
        }
    }

    TestMachine machine;
    DocumentStore store{u"C:\\Work"};
    InMemoryDocumentServer server{store};
    VyreStovraManager& manager = *VyreStovraManager::getInstance();
};
