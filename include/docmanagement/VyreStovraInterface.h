#pragma once

#include "docmanagement/base/StovraSlots.h"

// Calls the functions of the document server's add-in. There is one function for each `service` in StovraSlots.def. It
// throws `stovraNotAvailable` if the add-in doesn't provide the function. Exceptions of the add-in are passed on.
//
// VyreStovraManager has more convenient functions, which also handle failures.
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
