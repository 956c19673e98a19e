#pragma once

#include <initializer_list>
#include <vector>

#include "palette/ComBase.h"
#include "utilities/DataAccess.h"

// An SQL statement with parameters. It can be executed any number of times, on a database connection of the caller.
//
//     VyreDbCommand find(u"select * from parcel where owner = ? and area > ?", 2, 16, 8);
//     if (find.executeReader(reader, connection, owner, area) == S_OK) …
//
// The constructor expects the number of parameters and then a type code for each: 11 is a 32-bit integer, 8 a double,
// 16 a string. VyreDbCommand.cpp lists all codes. Values can't be bound to parameters of the types 9, 13, 24, 25 and 27
// or of unknown types. Don't pass an argument for such a parameter. Integers have at most 32 bits.
//
// All failures are returned as E_FAIL; exceptions are never thrown. It is also a failure if an argument is missing, has
// the wrong type for its parameter or is too large for it.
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

    // The outcome of the last execution: the number of records that the reader or the database reported, and the
    // status.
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
