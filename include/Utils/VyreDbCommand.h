#pragma once

#include <initializer_list>
#include <vector>

#include "palette/ComBase.h"
#include "utilities/DataAccess.h"

// A statement with parameters, for a database that the caller is connected to. It can be run any number of times.
//
//     VyreDbCommand find(u"select * from parcel where owner = ? and area > ?", 2, 16, 8);
//     if (find.executeReader(reader, connection, owner, area) == S_OK) …
//
// Parameters have the type codes of the database bridge: 11 is a 32-bit integer, 8 a double, 16 a text. Types that
// can't be bound (9, 13, 24, 25, 27 and unknown ones) take no argument: the next parameter gets it. Integers are bound
// with 32 bits at most.
//
// Failures are answered as E_FAIL, also when an argument is missing, isn't of its parameter's kind or is too large for
// it. Nothing is thrown.
class VyreDbCommand {
public:
    template <class... Types>
    VyreDbCommand(const CString& text, std::uint32_t parameterCount, Types... types)
        : VyreDbCommand(text, parameterCount, {static_cast<std::uint32_t>(types)...}) {}

    void setCommandType(const std::int32_t& type) { commandType_ = type; }

    template <class... T>
    HRESULT executeReader(std::shared_ptr<DataReader>& reader, std::shared_ptr<DataConnection> connection,
                          const T&... arguments) {
        return execute(connection.get(), &reader, {FormatArgument(arguments)...});
    }
    template <class... T>
    HRESULT executeNonQuery(std::shared_ptr<DataConnection> connection, const T&... arguments) {
        return execute(connection.get(), nullptr, {FormatArgument(arguments)...});
    }

    // Of the last execution: the count that the reader or the database told, and the answer.
    std::int32_t result() const { return result_; }
    HRESULT status() const { return status_; }

private:
    using Arguments = std::initializer_list<FormatArgument>;

    VyreDbCommand(const CString& text, std::uint32_t parameterCount, std::initializer_list<std::uint32_t> types);

    HRESULT execute(DataConnection* connection, std::shared_ptr<DataReader>* reader, Arguments arguments);
    void declareParameters();
    void bind(Arguments arguments);

    std::shared_ptr<DataCommand> command_;
    CString text_;
    std::vector<std::uint32_t> parameterTypes_;
    std::int32_t commandType_ = 1;
    std::int32_t result_ = 0;
    HRESULT status_ = S_OK;
};

// Its older name.
using VyreNamedIdList = VyreDbCommand;
