#pragma once

#include "VyreDbRoadSign.h"
#include "database/OxDbDatabase.h"
#include "host/HostSession.h"

// What somebody does in a drawing, through all rooms, step by step.
//
// Each step can be taken again, whatever became of it before, and answers whether it is done.
class Story {
public:
    struct Step {
        const char* name;
        bool (Story::*take)();
        bool isUndone = true;  // not so for what is made on demand, and what other drawings change
    };
    static const std::vector<Step> steps;

    Story();
    ~Story();
    Story(const Story&) = delete;
    Story& operator=(const Story&) = delete;

    // Where the steps write their files.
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
    // Undoes what the step changes, and brings it back.
    template <bool (Story::*change)()>
    bool thereAndBack() {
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
