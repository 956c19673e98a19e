#pragma once

#include <functional>
#include <map>

#include "docmanagement/base/StovraSlots.h"
#include "utilities/DocumentStore.h"

// A document server's add-in over a store in memory: fills in all functions while it lives, and empties them.
//
//     DocumentStore store(u"C:\\Work");
//     InMemoryDocumentServer server(store);
//     server.connect();
//     server.faults[u"getRootFolderSlot"] = InMemoryDocumentServer::Fault::Proxy;
//
// There can be one at a time.
class InMemoryDocumentServer {
public:
    enum class Fault { None, Proxy, Ellipsis, Other };

    explicit InMemoryDocumentServer(DocumentStore& store);
    ~InMemoryDocumentServer();
    InMemoryDocumentServer(const InMemoryDocumentServer&) = delete;
    InMemoryDocumentServer& operator=(const InMemoryDocumentServer&) = delete;

    // Logs in, as a user would.
    bool connect();

    // How often a function was called.
    int count(TextView slot) const;

    DocumentStore& store;
    // What functions throw, by name.
    std::map<CString, Fault> faults;
    // Called in each function; may throw.
    std::function<void()> inEachCall;
    // Each with its arguments: "createFolderSlot(Data, 1, 0)". Lists and records aren't written out.
    std::vector<CString> calls;
    // Of the add-in's answers to come.
    bool isLoggedIn = true;
    std::u16string serverWorkingFolder;
    std::int32_t fileStatus = 0;

private:
    void answerConnection();
    void answerFolders();
    void answerFiles();
    void answerProjects();
    void answerCaches();
};
