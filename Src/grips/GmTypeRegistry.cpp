#include "grips/GmTypeRegistry.h"

// Initialised at compile time, because types are registered by the constructors of static objects in other files.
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
