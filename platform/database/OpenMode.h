#pragma once

#include <memory>
#include <new>

#include "runtime/OxDbObjectId.h"

namespace OxDb {

enum OpenMode { kForRead = 0, kForWrite = 1, kForNotify = 2 };

}  // namespace OxDb

// Opens an object of a drawing. All other ways to open an object use this function. After a failure, `object` is null.
// The caller must close the object; the scope objects below do so automatically.
[[nodiscard]] Quarn::ErrorStatus oxdbOpenObject(OxDbObject*& object, OxDbObjectId id, OxDb::OpenMode mode,
                                                bool openErased = false);

namespace OxDb {

// What a scope object did to get access. It is reversed at the end of the scope.
enum class AccessChange : std::uint8_t { None, Opened, AddedReadAccess, AddedWriteAccess };

// The common part of the scope objects. It doesn't depend on the object's class, which keeps the templates small.
class OpenedBase {
public:
    OpenedBase(const OpenedBase&) = delete;
    OpenedBase& operator=(const OpenedBase&) = delete;

    // Returns the status of the opening. If the object isn't of the expected class, the status is
    // `eNotAllowedForThisProxy` for a proxy and `eWrongObjectType` for other objects.
    Quarn::ErrorStatus status() const { return status_; }
    void close();

protected:
    OpenedBase() = default;
    ~OpenedBase() { close(); }
    void open(OxDbObjectId id, OpenMode mode, bool openErased, const OxRxClass* expected);
    // Returns whether the object is of the expected class. If not, sets the status.
    bool isA(const OxDbObject& object, const OxRxClass* expected);

    OxDbObject* object_ = nullptr;
    Quarn::ErrorStatus status_ = Quarn::eOk;
    AccessChange change_ = AccessChange::None;
};

// Opens an object, and closes it at the end of the scope. Fails if the object is already open in a mode that doesn't
// allow this. Use it where callers rely on that failure (`eWasOpenForWrite` or `eWasOpenForUndo`).
class PlainOpen : public OpenedBase {
protected:
    PlainOpen(OxDbObjectId id, OpenMode mode, bool openErased, const OxRxClass* expected) {
        open(id, mode, openErased, expected);
    }
};

// Gives access to an object even if it is already open in any mode, or if it is in no drawing. At the end of the scope,
// the object is open in the same way as before. Use this wherever a caller may already have opened the object.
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
    // Returns null if all classes are accepted.
    static const OxRxClass* expected() { return std::same_as<T, OxDbObject> ? nullptr : T::desc(); }
    // Tests the C++ type too, because a class can be registered as derived from T without being derived from it in C++.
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

// Removes an object from its drawing, if it is in one, and deletes it. Needs no memory and never throws.
struct RemoveNewObject {
    void operator()(OxDbObject* object) const noexcept;
};

}  // namespace OxDb

// Adds a new object to a drawing:
//
//     NewObject made(std::make_unique<OxDbXrecord>());
//     if (const auto status = dictionary->setAt(name, made.get(), id)) return status;
//     made->setData(data.get());
//     return made.keep();
//
// If the scope ends before `keep`, because of a failure or an exception, the object is removed and deleted. A
// dictionary or table then treats the object's entry as erased. If a transaction may be aborted together with the new
// object, start the transaction first.
template <class T>
class NewObject {
public:
    explicit NewObject(std::unique_ptr<T> object) : object_(object.release()) {}

    T* get() const { return object_.get(); }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }

    // Gives the object to the drawing and closes it. If a transaction holds the object, it remains open.
    Quarn::ErrorStatus keep() { return release()->close(); }
    // Gives the object to the drawing and leaves it open.
    T* release() { return object_.release(); }

private:
    std::unique_ptr<T, OxDb::RemoveNewObject> object_;
};

// Forces write access, even if the object is open for read or on a locked layer. `revert` restores the former mode, and
// so does the end of the scope.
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
