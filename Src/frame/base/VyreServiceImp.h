#pragma once

#include <memory>

// A service that the module publishes. It is made when the module's second phase begins and deleted when that ends.
//
//     class RoadServiceImp : public RoadService, public VyreServiceImp { … };
//     static VyreServiceImpIniter roadService(vyreMakeService<RoadServiceImp>);
class VyreServiceImp {
public:
    virtual ~VyreServiceImp() = default;
    // Registers the service, and takes it out again.
    virtual void start() {}
    virtual void stop() {}
};

// Files itself during static initialisation.
class VyreServiceImpIniter {
public:
    explicit VyreServiceImpIniter(std::unique_ptr<VyreServiceImp> (*make)());
    ~VyreServiceImpIniter();
    VyreServiceImpIniter(const VyreServiceImpIniter&) = delete;
    VyreServiceImpIniter& operator=(const VyreServiceImpIniter&) = delete;

    void createService();
    void destroyService();

    // All services of the module, and back in reverse order.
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
