#pragma once

#include <vector>

#include "utilities/DataAccess.h"

// A connection for tests, without a database: it notes each call, in order, as a line such as "value 8 Road", where 8
// is the type of the value.
class RecordingConnection final : public DataConnection {
public:
    std::shared_ptr<DataCommand> newCommand() override;

    std::vector<CString> calls;
    std::int32_t count = 0;  // what readers and executions answer
    int failAt = 0;          // the n-th call from now that throws (0: none)

    void note(const CString& call);
};
