#pragma once

#include "VyreDbRoadSign.h"
#include "database/OxDbDatabase.h"
#include "host/HostSession.h"

// A sequence of steps that use functions of all rooms in one drawing, as a user would. Each step can be repeated, even
// if it has failed before. It returns whether it was successful.
class Story {
public:
    struct Step {
        const char* name;
        bool (Story::*take)();
        bool isUndone = true;  // false if undo doesn't restore everything, such as objects created on demand
    };
    static const std::vector<Step> steps;

    Story();
    ~Story();
    Story(const Story&) = delete;
    Story& operator=(const Story&) = delete;

    // The folder in which the steps save their files.
    CString folder = u"C:\\Story\\";
    OxDbDatabase* drawing;

private:
    bool openDocuments();
    bool askForSettings();
    bool addSigns();
    bool defineAttributes();
    bool makeStyles();
    bool anchorSign();
    bool followWidth();
    bool writePropertySets();
    bool editInPalette();
    bool dragGrip();
    bool showReference();
    bool synchronize();
    bool copy();
    bool takeThereAndBack();
    bool insertBlock();
    bool attachAndBind();
    bool changeValues();
    bool tradePlaces();
    bool arrangeFolders();
    bool replaceLayer();
    bool endCommand();
    // Performs the change, undoes it, and redoes it.
    template <bool (Story::*change)()>
    bool withUndoAndRedo() {
        undoMark(drawing);
        if (!(this->*change)()) return false;
        undoMark(drawing);
        return undo(drawing) && redo(drawing);
    }
    bool abort();
    bool save();
    bool read();
    bool purge();

    OxDbObjectId road, sign, other, shown;
    OxDbHandle published;
    int names = 0;
};
