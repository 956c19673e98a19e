#pragma once

#include "machine/VyreFilename.h"

// What the document management asks of the user's projects. The list of projects enters itself here; without one there
// are no projects.

class StovraProject {
public:
    virtual CString projectName() const = 0;
    // Of the project's folder.
    virtual VyreFilename projectPath() const = 0;
    // The same below the working folder.
    virtual VyreFilename relativeProjectPath() const = 0;
    // Also on the server.
    virtual void updateDescription(const CString& description) = 0;

protected:
    ~StovraProject() = default;
};

class StovraProjects {
public:
    // Null when there is none.
    virtual StovraProject* projectWithId(std::int64_t folderId) = 0;
    // The one with the longest path that begins the given one, a document path.
    virtual StovraProject* projectOfRelativePath(const VyreFilename& path) = 0;
    // The working folder is another one.
    virtual void refreshProjects() = 0;

protected:
    ~StovraProjects() = default;
};

StovraProjects* stovraProjects();
void setStovraProjects(StovraProjects* projects);
