#include "grips/GmTypeRegistry.h"

// The first entry in the linked list of all types. It is initialised at compile time, because the constructors of
// static objects in other files already use the list.
static constinit VyreGmType* firstType = nullptr;

VyreGmType::VyreGmType(const char* name, VyreGmType* parent, std::uint32_t id, Creator creator)
    : name_(name), parent_(parent), id_(id), creator_(creator), next_(firstType) {
    firstType = this;
}

VyreGmType::~VyreGmType() {
    VyreGmType** link = &firstType;
    while (*link != this) link = &(*link)->next_;
    *link = next_;
}

const VyreGmType* findGmType(std::uint32_t id) {
    const VyreGmType* type = firstType;
    while (type && type->id_ != id) type = type->next_;
    return type;
}
