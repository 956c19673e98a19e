#pragma once

class OxDbDatabase;

// Changes of the drawing aren't recorded for undo while the scope lasts. Null stands for the working drawing.
class VyreUndoDisabler {
public:
    explicit VyreUndoDisabler(OxDbDatabase* drawing);
    virtual ~VyreUndoDisabler();
    VyreUndoDisabler(const VyreUndoDisabler&) = delete;
    VyreUndoDisabler& operator=(const VyreUndoDisabler&) = delete;

private:
    OxDbDatabase* const drawing_;
    const bool wasRecording_;
};
