#pragma once

class OxDbDatabase;

// Switches off the recording of undo data for a drawing until the end of the scope. If `drawing` is null, the working
// drawing is used.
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
