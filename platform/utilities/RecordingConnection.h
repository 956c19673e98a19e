#pragma once

#include <vector>

#include "utilities/DataAccess.h"

// A connection for tests that needs no database. It records each call as a line, such as "value 8 Road" for a value of
// type 8.
class RecordingConnection final : public DataConnection {
public:
    std::shared_ptr<DataCommand> newCommand() override;

    std::vector<CString> calls;
    std::int32_t count = 0;  // returned by readers and by `execute`
    int failAt = 0;          // the n-th call from now throws; 0 for none

    void note(const CString& call);
};
