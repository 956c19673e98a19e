#pragma once

#include <gtest/gtest.h>

#include "docmanagement/StovraProjects.h"
#include "docmanagement/VyreStovraManager.h"
#include "machine/Files.h"
#include "machine/TestMachine.h"
#include "modules/DocumentServer/InMemoryDocumentServer.h"

// A user with the working folder "C:\Work", connected to a document server.
class DocumentServerTest : public testing::Test {
protected:
    using Fault = InMemoryDocumentServer::Fault;
    static constexpr Fault faults[] = {Fault::Proxy, Fault::Ellipsis, Fault::Other};

    DocumentServerTest() {
        EXPECT_TRUE(server.connect());
        VyreStovraManager::setWorkingFolder(VyreFilename(u"C:\\Work"));
    }
    ~DocumentServerTest() override {
        // The manager stays, and the next test finds it as new.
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
    // What comes out when a function of the add-in fails: the answer, or who passes ("long" without the function).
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

    // Lets the server fail at each call in turn, by each exception that it may throw. `round` does its work through
    // what it gets, which answers whether that came to an end without an exception; all rounds need work of their own.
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
                    bool isThrough = false;
                    try {
                        work();
                        isThrough = true;
                    } catch (const VyreProxy::Exception&) {
                    } catch (const VyreEllipsis&) {
                    }
                    server.inEachCall = nullptr;
                    return isThrough;
                });
            }
        }
    }

    TestMachine machine;
    DocumentStore store{u"C:\\Work"};
    InMemoryDocumentServer server{store};
    VyreStovraManager& manager = *VyreStovraManager::getInstance();
};
