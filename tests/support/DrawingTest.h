// The tests of each room run inside the host, on a new simulated machine in a temporary folder. The module is loaded
// once. `DrawingTest` creates a new document for each test. All objects must be closed at the end of a test.
//
//     class RoadTest : public DrawingTest {};
//
//     const OxDbObjectId id = add(new Road);
//     const auto again = savedAndRead();
#pragma once

#include <gtest/gtest.h>

#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"
#include "host/HostSession.h"

// Returns the running host.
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

    // Saves the drawing and returns a second one that was read from the file.
    std::unique_ptr<OxDbDatabase> savedAndRead() {
        const char16_t* const path = u"C:\\drawing.dwg";
        EXPECT_EQ(drawing.saveAs(path), Quarn::eOk);
        auto again = std::make_unique<OxDbDatabase>(false);
        EXPECT_EQ(again->readDwgFile(path), Quarn::eOk);
        return again;
    }
    // Returns the id of the same object in another drawing.
    static OxDbObjectId in(const OxDbDatabase& other, OxDbObjectId id) {
        OxDbObjectId there;
        EXPECT_EQ(other.getOxDbObjectId(there, false, id.handle()), Quarn::eOk);
        return there;
    }

    OxDbDatabase& drawing = *host().newDocument();
};
