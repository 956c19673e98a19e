/*
 * Finds an integer record by its code in a chain of extended data, stepping over the values of
 * other records.
 */
#include "dbobject/base/ExtendedDataRecords.h"

static constexpr int applicationGroup = 1001, integerGroup = 1070;

bool getXDataValueCount(int code, std::uint32_t& count) {
    if (code < 2 || code > 8) return false;
    count = code == 3 ? 2 : 1;
    return true;
}

resbuf* findXDataRecord(int code, resbuf* groups) {
    if (groups && groups->restype == applicationGroup) groups = groups->rbnext;
    while (groups && groups->restype == integerGroup) {
        if (groups->resval.rint == code) return groups;
        std::uint32_t values = 0;
        if (!getXDataValueCount(groups->resval.rint, values)) return nullptr;
        // The increment includes the code's own group: code 3 has two values, so three groups are
        // skipped.
        for (++values; groups && values; --values) groups = groups->rbnext;
    }
    return nullptr;
}
