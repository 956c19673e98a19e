#pragma once

#include "database/OxDbObjectId.h"

namespace OxDb {

enum OpenMode { kForRead = 0, kForWrite = 1, kForNotify = 2 };

}  // namespace OxDb

// The one way to an object of a drawing. On failure `object` is null. Whoever opened an object closes it; the scope
// objects below do so on every path.
[[nodiscard]] Quarn::ErrorStatus oxdbOpenObject(OxDbObject*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                                bool openErased = false);

namespace OxDb {

// What both scope objects share: opening by class-blind code, so that the templates stay thin.
class OpenedBase {
public:
    OpenedBase(const OpenedBase&) = delete;
    OpenedBase& operator=(const OpenedBase&) = delete;

    Quarn::ErrorStatus status() const { return status_; }

protected:
    OpenedBase() = default;
    // The object of `expected` or null; `status_` becomes 303 for a proxy and 34 for another class.
    OxDbObject* checked(OxDbObject* object, const OxRxClass* expected);

    Quarn::ErrorStatus status_ = Quarn::eNullObjectId;
};

// Opens by the table of states, closes at the end. Use it where callers expect 83 or 84.
class PlainOpen : public OpenedBase {
public:
    PlainOpen(OxDbObjectId id, OpenMode mode, bool openErased, const OxRxClass* expected);
    ~PlainOpen() { close(); }
    void close();

protected:
    OxDbObject* object_ = nullptr;
};

// Serves an object that is already open, in any mode, and leaves it in the state in which it found it. Also takes an
// object that is in no drawing. Use it wherever code may meet an object that its caller holds.
class SmartOpen : public OpenedBase {
public:
    SmartOpen(OxDbObjectId id, OpenMode mode, bool openErased, const OxRxClass* expected);
    SmartOpen(OxDbObject* object, OpenMode mode, const OxRxClass* expected);
    ~SmartOpen() { close(); }
    void close();

protected:
    OxDbObject* object_ = nullptr;

private:
    void take(OxDbObject* object, OpenMode mode, const OxRxClass* expected);
    int former_ = 0;  // the state to go back to
};

}  // namespace OxDb

template <class T, class Scope>
class OxDbOpened : public Scope {
public:
    explicit OxDbOpened(OxDbObjectId id, OxDb::OpenMode mode = OxDb::kForRead, bool openErased = false)
        : Scope(id, mode, openErased, T::desc()), typed_(dynamic_cast<T*>(this->object_)) {}
    explicit OxDbOpened(OxDbObject* object,
                        OxDb::OpenMode mode = OxDb::kForRead) requires std::same_as<Scope, OxDb::SmartOpen>
        : Scope(object, mode, T::desc()), typed_(dynamic_cast<T*>(this->object_)) {}

    T* get() const { return this->object_ ? typed_ : nullptr; }
    T* operator->() const { return typed_; }
    T& operator*() const { return *typed_; }
    explicit operator bool() const { return get() != nullptr; }

private:
    T* typed_;
};

template <class T>
using OpenedObject = OxDbOpened<T, OxDb::PlainOpen>;
template <class T>
using SmartObject = OxDbOpened<T, OxDb::SmartOpen>;

// Forced write access: works with readers present and on a locked layer. `revert` puts the former mode back; so does
// the end of the scope.
class accessOxDbObjectForWrite {
public:
    explicit accessOxDbObjectForWrite(OxDbObject* object);
    ~accessOxDbObjectForWrite() { revert(); }
    accessOxDbObjectForWrite(const accessOxDbObjectForWrite&) = delete;
    accessOxDbObjectForWrite& operator=(const accessOxDbObjectForWrite&) = delete;

    Quarn::ErrorStatus status() const { return status_; }
    void revert();

private:
    OxDbObject* object_;
    Quarn::ErrorStatus status_;
    int former_ = 0;
};
