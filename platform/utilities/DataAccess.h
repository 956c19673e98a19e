#pragma once

#include <cstdint>
#include <exception>
#include <memory>

#include "text/CString.h"

struct VARIANT;

// Thrown by the bridge to the product's managed code. All functions below may throw this or any other exception.
class VyreMgdException : public std::exception {
public:
    const char* what() const noexcept override { return "managed exception"; }
};

// An interface to a database that the caller chooses.
//
// To prevent SQL injection, the text of a statement is fixed and values are only passed as parameters. Call the
// functions in this order:
//
//     1. create a command and set its type and text
//     2. create and add its parameters, each with type, direction, default value and size
//     3. set the values of the parameters
//     4. call `prepare`
//     5. call `execute` or `executeReader` once

class DataParameter {
public:
    static constexpr std::int32_t input = 1;

    virtual ~DataParameter() = default;
    virtual std::uint32_t type() = 0;
    virtual void setType(std::uint32_t type) = 0;
    virtual void setDirection(std::int32_t direction) = 0;
    // Copies the value; the caller must clear its own VARIANT.
    virtual void setValue(const VARIANT& value) = 0;
    virtual void setSize(std::int32_t size) = 0;
};

class DataParameters {
public:
    virtual ~DataParameters() = default;
    virtual void add(std::shared_ptr<DataParameter> parameter) = 0;
    virtual std::shared_ptr<DataParameter> at(std::int32_t index) = 0;
};

class DataReader {
public:
    virtual ~DataReader() = default;
    virtual std::int32_t count() = 0;
};

class DataCommand {
public:
    virtual ~DataCommand() = default;
    virtual void setType(std::int32_t type) = 0;
    virtual void setText(const CString& text) = 0;
    virtual std::shared_ptr<DataParameters> parameters() = 0;
    virtual std::shared_ptr<DataParameter> newParameter() = 0;
    virtual void prepare() = 0;
    virtual std::shared_ptr<DataReader> executeReader() = 0;
    virtual std::int32_t execute() = 0;
};

class DataConnection {
public:
    virtual ~DataConnection() = default;
    virtual std::shared_ptr<DataCommand> newCommand() = 0;
};
