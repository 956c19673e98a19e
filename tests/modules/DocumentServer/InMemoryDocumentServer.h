#pragma once

#include <functional>
#include <map>

#include "docmanagement/base/StovraSlots.h"
#include "utilities/DocumentStore.h"

// A replacement for the document server's add-in that stores everything in memory. The constructor sets all functions
// of the add-in, and the destructor removes them:
//
//     DocumentStore store(u"C:\\Work");
//     InMemoryDocumentServer server(store);
//     server.connect();
//     server.faults[u"getRootFolderSlot"] = InMemoryDocumentServer::Fault::Proxy;
//
// Only one server can exist at a time.
class InMemoryDocumentServer {
public:
    enum class Fault { None, Proxy, Ellipsis, Other };

    explicit InMemoryDocumentServer(DocumentStore& store);
    ~InMemoryDocumentServer();
    InMemoryDocumentServer(const InMemoryDocumentServer&) = delete;
    InMemoryDocumentServer& operator=(const InMemoryDocumentServer&) = delete;

    // Logs in, as a user would do.
    bool connect();

    // Returns how often a function was called.
    int count(TextView slot) const;

    DocumentStore& store;
    // The exceptions that functions throw, by the name of the function.
    std::map<CString, Fault> faults;
    // Called by each function. May throw an exception.
    std::function<void()> inEachCall;
    // All calls with their arguments, such as "createFolderSlot(Data, 1, 0)". For lists and records, there is only "…".
    std::vector<CString> calls;
    // Results that the add-in returns from now on.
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
