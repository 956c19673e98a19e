#pragma once

#include <functional>

#include "database/OxDbObject.h"
#include "filers/FieldFiler.h"

// An object like those of product modules. For a change of its number, the whole object is saved for undo, and for a
// change of its text only the text. Tests can set functions that its virtual functions call.
class Sample : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(Sample);

    std::int32_t number() const {
        assertReadEnabled();
        return number_;
    }
    void setNumber(std::int32_t number) {
        assertWriteEnabled();
        number_ = number;
    }
    const CString& text() const {
        assertReadEnabled();
        return text_;
    }
    void setText(const CString& text) {
        assertWriteEnabled(false);
        recordText();
        text_ = text;
    }

    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override {
        OxDbObject::dwgOutFields(filer);
        filer->writeInt32(number_);
        return filer->writeText(text_);
    }
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override {
        OxDbObject::dwgInFields(filer);
        filer->readInt32(number_);
        CString text;  // reading it may run out of memory after the number has been read
        const Quarn::ErrorStatus status = filer->readText(text);
        text_ = std::move(text);
        return status;
    }
    Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) override {
        if (recorder != desc()) return OxDbObject::applyPartialUndo(filer, recorder);
        if (onUndo) onUndo();
        recordText();
        return filer->readText(text_);
    }

    Quarn::ErrorStatus subClose() override { return onClose ? onClose(*this) : Quarn::eOk; }
    Quarn::ErrorStatus subErase(bool erasing) override { return onErase ? onErase(erasing) : Quarn::eOk; }

    Quarn::ErrorStatus swapReferences(OxDbIdMapping& places) override {
        if (onSwap) onSwap(places);
        return Quarn::eOk;
    }
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override { return onAudit ? onAudit(*info) : Quarn::eOk; }

    std::function<void(OxDbIdMapping&)> onSwap;
    std::function<Quarn::ErrorStatus(OxDbAuditInfo&)> onAudit;
    std::function<Quarn::ErrorStatus(Sample&)> onClose;
    std::function<Quarn::ErrorStatus(bool)> onErase;
    std::function<void()> onUndo;

private:
    void recordText() {
        OxDbDwgFiler* undo = undoFiler();
        if (!undo) return;
        undo->writeAddress(desc());
        undo->writeText(text_);
    }

    std::int32_t number_ = 0;
    CString text_;
};

// Adds a sample to the drawing and closes it.
OxDbObjectId addSample(OxDbDatabase& drawing, std::int32_t number = 0);
