#include "frame/VyreBaseEventReactor.h"

#include <memory>

VYRE_DEFINE_CLASS(VyreBaseEventReactor, OxRxEventReactor)

static std::unique_ptr<VyreBaseEventReactor> only;

VyreBaseEventReactor::VyreBaseEventReactor() {
    oxrxEvent()->addReactor(this);
}

VyreBaseEventReactor::~VyreBaseEventReactor() {
    oxrxEvent()->removeReactor(this);
}

bool addBaseEventReactor() {
    if (!only) only = std::make_unique<VyreBaseEventReactor>();
    return true;
}

int removeBaseEventReactor() {
    only.reset();
    return 1;
}
