#include "frame/base/VyreServiceImp.h"

#include <ranges>
#include <vector>

static std::vector<VyreServiceImpIniter*>& initers() {
    static std::vector<VyreServiceImpIniter*> all;
    return all;
}

VyreServiceImpIniter::VyreServiceImpIniter(std::unique_ptr<VyreServiceImp> (*make)()) : make_(make) {
    initers().push_back(this);
}

VyreServiceImpIniter::~VyreServiceImpIniter() {
    std::erase(initers(), this);
}

void VyreServiceImpIniter::createService() {
    service_ = make_();
    service_->start();
}

void VyreServiceImpIniter::destroyService() {
    if (!service_) return;
    service_->stop();
    service_.reset();
}

void VyreServiceImpIniter::createServices() {
    for (VyreServiceImpIniter* initer : initers()) initer->createService();
}

void VyreServiceImpIniter::destroyServices() {
    for (VyreServiceImpIniter* initer : std::views::reverse(initers())) initer->destroyService();
}
