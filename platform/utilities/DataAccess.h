#pragma once

#include <cstdint>
#include <exception>
#include <memory>

#include "text/CString.h"

struct VARIANT;

// What the bridge to the product's managed side throws. Any call below may throw it, or anything else.
class VyreMgdException : public std::exception {
public:
    const char* what() const noexcept override { return "managed exception"; }
};

// Access to a database of the caller's choice.
//
// A statement's text is fixed; values only ever travel as parameters. The order of calls: a new command, its type and
// text; its parameters, each with type, direction, default value and size; the values; `prepare`; then one execution.

class DataParameter {
public:
    static constexpr std::int32_t input = 1;

    virtual ~DataParameter() = default;
    virtual std::uint32_t type() = 0;
    virtual void setType(std::uint32_t type) = 0;
    virtual void setDirection(std::int32_t direction) = 0;
    // The caller clears its value afterwards.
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
