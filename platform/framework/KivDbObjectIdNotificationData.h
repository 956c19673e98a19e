#pragma once

#include <map>
#include <memory>

#include "framework/KivImpObj.h"
#include "framework/KivReferences.h"

// Stores an object's id for an owner object, together with the ids of the blocks that lead to the object. All ids are
// filed as pointers, so that they are translated when the owner is copied.
class KivDbObjectIdNotificationData : public KivImpObj {
public:
    OXRX_DECLARE_MEMBERS(KivDbObjectIdNotificationData);

    // If `notify` is set, calls `changeNotice` first.
    void set(OxDbObjectId id, const std::vector<OxDbObjectId>& furtherIds, OxDbDatabase* drawing, bool notify);
    OxDbObjectId id() const { return id_; }
    void setRawId(OxDbObjectId id) { id_ = id; }
    const std::vector<OxDbObjectId>& furtherIds() const { return furtherIds_; }
    KivObjectReference reference() const { return KivObjectReference(id_, furtherIds_); }
    // Identifies this record in a `KivDbRefPlaceholderContext`.
    const OxDbObjectId* idAddress() const { return &id_; }

    virtual bool firstFlag() const { return firstFlag_; }
    virtual void setFirstFlag(bool flag) { firstFlag_ = flag; }
    virtual bool secondFlag() const { return secondFlag_; }
    virtual void setSecondFlag(bool flag) { secondFlag_ = flag; }

    virtual void changeNotice() {}
    // The first step of an audit of the id. A status above 1 ends the audit.
    virtual Quarn::ErrorStatus auditStep(OxDbAuditInfo*, OxDb::OpenMode) { return Quarn::eOk; }
    // Appends this record's ids to the further ids of `other`.
    void addTo(KivDbObjectIdNotificationData& other) const;

    OxDbDatabase* database() const override;
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    OxDbObjectId id_;
    std::vector<OxDbObjectId> furtherIds_;
    bool firstFlag_ = false, secondFlag_ = false;
    OxDbDatabase* drawing_ = nullptr;
};

// Exists while references get new ids. Contexts may be nested. `current` returns the innermost one, or null if there is
// none.
class KivDbRefRestoreContext {
public:
    explicit KivDbRefRestoreContext(int kind = 0) : kind(kind), outer_(current_) { current_ = this; }
    virtual ~KivDbRefRestoreContext() { current_ = outer_; }
    KivDbRefRestoreContext(const KivDbRefRestoreContext&) = delete;
    KivDbRefRestoreContext& operator=(const KivDbRefRestoreContext&) = delete;

    static KivDbRefRestoreContext* current() { return current_; }

    const int kind;

private:
    KivDbRefRestoreContext* const outer_;
    static KivDbRefRestoreContext* current_;
};

// Holds a placeholder object for each id that can't be restored yet, by the address of the id. When a record with such
// an id is destroyed, it removes its placeholder.
class KivDbRefPlaceholderContext : public KivDbRefRestoreContext {
public:
    static constexpr int placeholders = 8;

    KivDbRefPlaceholderContext() : KivDbRefRestoreContext(placeholders) {}

    std::map<const OxDbObjectId*, std::unique_ptr<OxRxObject>> objects;
};
