#pragma once

#include <memory>

// A service that this module provides. It is created at the beginning of the module's second phase and deleted at its
// end. To define one:
//
//     class RoadServiceImp : public RoadService, public VyreServiceImp { … };
//     static VyreServiceImpIniter roadService(vyreMakeService<RoadServiceImp>);
class VyreServiceImp {
public:
    virtual ~VyreServiceImp() = default;
    // `start` is called after the service has been created, and registers it. `stop` is called before it is deleted,
    // and unregisters it.
    virtual void start() {}
    virtual void stop() {}
};

// Creates and deletes a service. Each object of this class is static and registers itself during static initialisation.
class VyreServiceImpIniter {
public:
    explicit VyreServiceImpIniter(std::unique_ptr<VyreServiceImp> (*make)());
    ~VyreServiceImpIniter();
    VyreServiceImpIniter(const VyreServiceImpIniter&) = delete;
    VyreServiceImpIniter& operator=(const VyreServiceImpIniter&) = delete;

    void createService();
    void destroyService();

    // Create all services of the module, and delete them in reverse order.
    static void createServices();
    static void destroyServices();

private:
    std::unique_ptr<VyreServiceImp> (*const make_)();
    std::unique_ptr<VyreServiceImp> service_;
};

template <class Service>
std::unique_ptr<VyreServiceImp> vyreMakeService() {
    return std::make_unique<Service>();
}
