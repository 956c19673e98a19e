// Every test program of a room runs inside the host: a fresh machine in a temporary folder, the module loaded once.
// `DrawingTest` gives each test a new drawing in front of the user; all objects must be closed when the test ends:
//     class RoadTest : public DrawingTest {};  …  const auto id = add(new Road);  const auto again = savedAndRead();
#pragma once

#include <gtest/gtest.h>

#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"
#include "host/HostSession.h"

// The running host.
HostSession& host();

class DrawingTest : public testing::Test {
protected:
    ~DrawingTest() override {
        EXPECT_EQ(openObjectCount(&drawing), 0);
        host().closeDocument(&drawing);
    }

    // Adds the object without an owner and closes it.
    OxDbObjectId add(OxDbObject* object) { return addTo(drawing, object); }
    static OxDbObjectId addTo(OxDbDatabase& to, OxDbObject* object) {
        OxDbObjectId id;
        EXPECT_EQ(to.addOxDbObject(id, object), Quarn::eOk);
        object->close();
        return id;
    }

    // Saves the drawing and answers what a second one reads from the file.
    std::unique_ptr<OxDbDatabase> savedAndRead() {
        const char16_t* const path = u"C:\\drawing.dwg";
        EXPECT_EQ(drawing.saveAs(path), Quarn::eOk);
        auto again = std::make_unique<OxDbDatabase>(false);
        EXPECT_EQ(again->readDwgFile(path), Quarn::eOk);
        return again;
    }
    // The same object in another drawing.
    static OxDbObjectId in(const OxDbDatabase& other, OxDbObjectId id) {
        OxDbObjectId there;
        EXPECT_EQ(other.getOxDbObjectId(there, false, id.handle()), Quarn::eOk);
        return there;
    }

    OxDbDatabase& drawing = *host().newDocument();
};
