#pragma once

#include <memory>
#include <vector>

#include "palette/ComBase.h"
#include "text/CString.h"

// A named list of attribute ids. Only other modules use it.
//
//     VyreNamedIdList road(u"Road", 2, kWidth, kLength);
struct VyreNamedIdList {
    template <class... Id>
    VyreNamedIdList(const CString& name, std::int32_t count, Id... id) : name(name), count(count) {
        try {
            (ids.push_back(id), ...);
        } catch (const std::bad_alloc&) {
            status = E_FAIL;
        }
    }

    std::shared_ptr<void> shared;
    CString name;
    std::int32_t count;
    std::vector<std::uint32_t> ids;
    std::int64_t mark = 1;
    HRESULT status = S_OK;
};
