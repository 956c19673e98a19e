#pragma once

#include <map>
#include <memory>

#include "framework/KivImpObj.h"
#include "framework/KivReferences.h"

// Files a single object id for its owner, with ids that lead to it, and follows it where ids are replaced.
class KivDbObjectIdNotificationData : public KivImpObj {
public:
    OXRX_DECLARE_MEMBERS(KivDbObjectIdNotificationData);

    // With `notify`, `changeNotice` is called first.
    void set(OxDbObjectId id, const std::vector<OxDbObjectId>& furtherIds, OxDbDatabase* drawing, bool notify);
    OxDbObjectId id() const { return id_; }
    void setRawId(OxDbObjectId id) { id_ = id; }
    const std::vector<OxDbObjectId>& furtherIds() const { return furtherIds_; }
    KivObjectReference reference() const { return KivObjectReference(id_, furtherIds_); }
    // Names the id while ids are being restored (KivDbRefPlaceholderContext).
    const OxDbObjectId* idAddress() const { return &id_; }

    virtual bool firstFlag() const { return firstFlag_; }
    virtual void setFirstFlag(bool flag) { firstFlag_ = flag; }
    virtual bool secondFlag() const { return secondFlag_; }
    virtual void setSecondFlag(bool flag) { secondFlag_ = flag; }

    virtual void changeNotice() {}
    // A status above 1 ends the audit of the id.
    virtual Quarn::ErrorStatus auditStep(OxDbAuditInfo*, OxDb::OpenMode) { return Quarn::eOk; }
    // This record's ids become further ids of the other.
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

// Under way while references are given new ids; normally there is none.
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

// Keeps an object in place of each id that can't be restored yet. A record that ends takes its own out.
class KivDbRefPlaceholderContext : public KivDbRefRestoreContext {
public:
    static constexpr int placeholders = 8;

    KivDbRefPlaceholderContext() : KivDbRefRestoreContext(placeholders) {}

    std::map<const OxDbObjectId*, std::unique_ptr<OxRxObject>> objects;
};
