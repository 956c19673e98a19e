#pragma once

#include <memory>
#include <new>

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

    // That of the open; then `eNotAllowedForThisProxy` for a proxy and `eWrongObjectType` for an object of another
    // class.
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

namespace OxDb {

// Takes an object out of its drawing, if it is in one, and deletes it. Needs no memory and throws nothing.
struct TakeBackNew {
    void operator()(OxDbObject* object) const noexcept;
};

}  // namespace OxDb

// A new object on its way into a drawing:
//
//     NewObject made(std::make_unique<OxDbXrecord>());
//     if (const auto status = dictionary->setAt(name, made.get(), id)) return status;
//     made->setData(data.get());
//     return made.keep();
//
// Where the scope ends before `keep`, by a refusal or because a listener or an allocation threw, nothing is left of the
// object. An entry of a dictionary or table that leads to it counts as erased. A transaction that may be aborted with
// it starts before it.
template <class T>
class NewObject {
public:
    explicit NewObject(std::unique_ptr<T> object) : object_(object.release()) {}

    T* get() const { return object_.get(); }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }

    // The drawing's from now on, and closed, unless a transaction holds it.
    Quarn::ErrorStatus keep() { return release()->close(); }
    // The drawing's, and still open.
    T* release() { return object_.release(); }

private:
    std::unique_ptr<T, OxDb::TakeBackNew> object_;
};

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
