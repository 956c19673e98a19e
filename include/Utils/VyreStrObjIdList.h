#pragma once

#include "framework/KivObjectLists.h"

// The product's name for the framework's list.
class VyreStrObjIdList : public KivStrObjIdList {
public:
    using KivStrObjIdList::KivStrObjIdList;
};
