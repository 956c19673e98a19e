#pragma once

#include <cstdint>

class KivDbEntityProxy;
class OxDbEntity;
struct KivStandInA;
struct KivStandInB;

// Make objects of the framework for other modules, in the two ways in which these need them. The caller owns the
// object; null when there is no memory left.
KivStandInA* createStandInA5(std::int64_t argument);
KivStandInA* createStandInA4(std::int64_t argument);
KivStandInB* createStandInB5(std::int64_t argument);
KivStandInB* createStandInB4(std::int64_t argument);
// Stands for the entity, which may be null.
void createEntityProxy(KivDbEntityProxy*& proxy, const OxDbEntity* entity);
