#pragma once

#include "docmanagement/base/StovraSlots.h"

// The document server's services for those who must know whether they are there: each operation asks the add-in's
// function of StovraSlots.def and throws `stovraNotAvailable` while there is none. Nothing is caught.
//
// `VyreStovraManager` has the forms that users of projects want.
class VyreStovraInterface {
public:
    virtual ~VyreStovraInterface() = default;

    class UserService {
    public:
        virtual ~UserService() = default;
    };
    class DocumentService {
    public:
        virtual ~DocumentService() = default;
    };
    class JobService {
    public:
        virtual ~JobService() = default;
    };

#define slot(...)
#define service(number, name, operation, ...)                           \
    template <class... A>                                               \
    static auto operation(A&&... arguments) {                           \
        return stovraSlots.name.orThrow(std::forward<A>(arguments)...); \
    }
#include "docmanagement/base/StovraSlots.def"
};
