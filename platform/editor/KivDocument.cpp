/*
 * Keeps the open documents, which of them is current, and a stack of running command names in
 * each. `RunningCommandScope` pushes a name onto the stack of the current document and pops it at
 * the end of the scope, and `commandName` and `isCommandActive` read that stack. Documents are
 * looked up by the address of their drawing.
 */
#include "editor/KivDocument.h"

#include <algorithm>

Quarn::ErrorStatus KivDocument::commandName(CString& name) const {
    if (commandFailure) return commandFailure;
    name = commands_.empty() ? CString() : commands_.back();
    return Quarn::eOk;
}

bool KivDocument::isCommandActive(const CString& name) const {
    return std::ranges::any_of(commands_, [&](const CString& command) { return command.CompareNoCase(name) == 0; });
}

KivDocument* KivAppServices::currentDocument() const {
    return KivDocumentManager::only().currentDocument();
}

KivDocumentManager& KivDocumentManager::only() {
    static auto& manager = *new KivDocumentManager;
    return manager;
}

KivDocumentManager* KivDocumentManager::instance() {
    return only().hidden ? nullptr : &only();
}

KivDocument& KivDocumentManager::open(OxDbDatabase* drawing) {
    current_ = documents_.emplace_back(std::make_unique<KivDocument>(drawing)).get();
    return *current_;
}

void KivDocumentManager::close(const OxDbDatabase* drawing) {
    const bool wasCurrent = current_ && current_->database() == drawing;
    // This destroys the document, so pointers to it that callers still hold become invalid.
    // `wasCurrent` must be computed before, because it reads the document through `current_`.
    std::erase_if(documents_, [&](const auto& document) { return document->database() == drawing; });
    if (wasCurrent) current_ = documents_.empty() ? nullptr : documents_.back().get();
}

KivDocument* KivDocumentManager::documentOf(const OxDbDatabase* drawing) const {
    for (const auto& document : documents_)
        if (document->database() == drawing) return document.get();
    return nullptr;
}

RunningCommandScope::RunningCommandScope(const CString& name) {
    KivDocument* document = KivDocumentManager::only().currentDocument();
    if (!document) return;
    document->beginCommand(name);
    // Keeps the drawing and not the document, so that the destructor can look the document up
    // again. Without a current document this stays null, and the destructor does nothing.
    drawing_ = document->database();
}

RunningCommandScope::~RunningCommandScope() {
    // The document may have been closed while the command was running.
    if (KivDocument* document = drawing_ ? KivDocumentManager::only().documentOf(drawing_) : nullptr)
        document->endCommand();
}
