#pragma once

#include "machine/VyreFilename.h"

// Gives the document management access to the user's projects. The list of projects registers itself with
// `setStovraProjects`. Before that, `stovraProjects` returns null.

class StovraProject {
public:
    virtual CString projectName() const = 0;
    // Returns the project's local folder.
    virtual VyreFilename projectPath() const = 0;
    // Returns the document path of the project's folder, such as "$/P1".
    virtual VyreFilename relativeProjectPath() const = 0;
    // Also changes the description on the server.
    virtual void updateDescription(const CString& description) = 0;

protected:
    ~StovraProject() = default;
};

class StovraProjects {
public:
    // Returns null if there is no such project.
    virtual StovraProject* projectWithId(std::int64_t folderId) = 0;
    // Returns the project that contains the given document path, or null. If projects are nested, returns the innermost
    // one.
    virtual StovraProject* projectOfRelativePath(const VyreFilename& path) = 0;
    // Called after the working folder has changed.
    virtual void refreshProjects() = 0;

protected:
    ~StovraProjects() = default;
};

StovraProjects* stovraProjects();
void setStovraProjects(StovraProjects* projects);
