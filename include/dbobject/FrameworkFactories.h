#pragma once

#include <cstdint>

class KivDbEntityProxy;
class OxDbEntity;
struct KivStandInA;
struct KivStandInB;

// Create objects of the framework for other modules, in the two variants that these modules need. The caller owns the
// object. It is null if memory runs out.
KivStandInA* createStandInA5(std::int64_t argument);
KivStandInA* createStandInA4(std::int64_t argument);
KivStandInB* createStandInB5(std::int64_t argument);
KivStandInB* createStandInB4(std::int64_t argument);
// Creates a proxy that stands for `entity`. `entity` may be null.
void createEntityProxy(KivDbEntityProxy*& proxy, const OxDbEntity* entity);
