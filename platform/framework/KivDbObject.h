#pragma once

#include "framework/KivDatabaseHalf.h"

// Base class of the framework's non-graphical objects.
class KivDbObject : public KivImplementationOwner<OxDbObject> {
    OXRX_DECLARE_MEMBERS(KivDbObject);

    KivDbObject() = default;
    explicit KivDbObject(bool /*flag*/) {}
    KivDbObject(std::int64_t, std::int64_t, std::int64_t) {}
};
