#pragma once

#include "runtime/OxDbObjectId.h"

namespace OxDb {

enum OpenMode { kForRead = 0, kForWrite = 1, kForNotify = 2 };

}  // namespace OxDb

// The one way to an object of a drawing. On failure `object` is null. Whoever opened an object closes it; the scope
// objects below do so on every path.
[[nodiscard]] Quarn::ErrorStatus oxdbOpenObject(OxDbObject*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                                bool openErased = false);

namespace OxDb {

// What a scope object did to give access, and takes back at its end.
enum class AccessChange : std::uint8_t { None, Opened, MadeReader, MadeWriter };

// What both scope objects share: opening by class-blind code, so that the templates stay thin.
class OpenedBase {
public:
    OpenedBase(const OpenedBase&) = delete;
    OpenedBase& operator=(const OpenedBase&) = delete;

    // That of the open; then 303 for a proxy and 34 for an object of another class.
    Quarn::ErrorStatus status() const { return status_; }
    void close();

protected:
    OpenedBase() = default;
    ~OpenedBase() { close(); }
    void open(OxDbObjectId id, OpenMode mode, bool openErased, const OxRxClass* expected);
    // Sets the status where the object is of another class.
    bool isA(const OxDbObject& object, const OxRxClass* expected);

    OxDbObject* object_ = nullptr;
    Quarn::ErrorStatus status_ = Quarn::eOk;
    AccessChange change_ = AccessChange::None;
};

// Opens by the table of states, closes at the end. Use it where callers expect 83 or 84.
class PlainOpen : public OpenedBase {
protected:
    PlainOpen(OxDbObjectId id, OpenMode mode, bool openErased, const OxRxClass* expected) {
        open(id, mode, openErased, expected);
    }
};

// Serves an object that is already open, in any mode, and leaves it in the state in which it found it. Also takes an
// object that is in no drawing. Use it wherever code may meet an object that its caller holds.
class SmartOpen : public OpenedBase {
protected:
    SmartOpen(OxDbObjectId id, OpenMode mode, bool openErased, const OxRxClass* expected);
    SmartOpen(OxDbObject* object, OpenMode mode, const OxRxClass* expected);

private:
    void serve(OxDbObject& object, OpenMode mode, const OxRxClass* expected);
};

}  // namespace OxDb

template <class T, class Scope>
class OxDbOpened : public Scope {
public:
    explicit OxDbOpened(OxDbObjectId id, OxDb::OpenMode mode = OxDb::kForRead, bool openErased = false)
        : Scope(id, mode, openErased, expected()) {
        take();
    }
    explicit OxDbOpened(OxDbObject* object,
                        OxDb::OpenMode mode = OxDb::kForRead) requires std::same_as<Scope, OxDb::SmartOpen>
        : Scope(object, mode, expected()) {
        take();
    }

    T* get() const { return this->object_ ? typed_ : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }

private:
    // Null: every object will do.
    static const OxRxClass* expected() { return std::same_as<T, OxDbObject> ? nullptr : T::desc(); }
    // A class may be registered below T without deriving from it.
    void take() {
        typed_ = dynamic_cast<T*>(this->object_);
        if (!this->object_ || typed_) return;
        this->close();
        this->status_ = Quarn::eWrongObjectType;
    }

    T* typed_ = nullptr;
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

    void revert();

private:
    OxDbObject* const object_;
    OxDb::AccessChange change_;
};
