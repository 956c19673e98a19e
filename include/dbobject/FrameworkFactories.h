#pragma once

#include <cstdint>

class KivDbEntityProxy;
class OxDbEntity;
struct KivStandInA;
struct KivStandInB;

// Create objects of two framework classes for other modules. There are two variants of each class, 4 and 5. The caller
// owns the returned object. If memory runs out, the functions return null.
KivStandInA* createStandInA5(std::int64_t argument);
KivStandInA* createStandInA4(std::int64_t argument);
KivStandInB* createStandInB5(std::int64_t argument);
KivStandInB* createStandInB4(std::int64_t argument);
// Sets `proxy` to a new object that represents `entity` in code that accepts only entities of the framework. If
// `entity` is null, the proxy represents no entity. If memory runs out, `proxy` is set to null.
void createEntityProxy(KivDbEntityProxy*& proxy, const OxDbEntity* entity);
