#include "Utils/VyreDbCommand.h"

#include <new>

#include "palette/Variant.h"
#include "text/Encodings.h"

namespace {

// What a type code means for its parameter: the declared size, the variant type of its default value, and the variant
// type of the value that is bound. With `VT_EMPTY`, no value is bound.
struct ParameterType {
    std::int32_t size = 0;
    VARTYPE declared = VT_EMPTY;
    VARTYPE bound = VT_EMPTY;
};
constexpr ParameterType parameterTypes[] = {
    {1, VT_BSTR, VT_BSTR},  // 0 text in the ANSI page
    {1, VT_I1, VT_UI1},     // 1 binary
    {1, VT_I1, VT_UI1},     // 2 byte
    {1, VT_I1, VT_UI1},     // 3 yes or no
    {8, VT_R8, VT_R8},      // 4 currency
    {8, VT_DATE, VT_DATE},  // 5 date
    {8, VT_DATE, VT_DATE},  // 6 date and time
    {4, VT_I4, VT_I4},      // 7 decimal
    {8, VT_R8, VT_R8},      // 8 double
    {16, VT_EMPTY},         // 9 GUID
    {2, VT_I2, VT_I2},      // 10 16-bit integer
    {4, VT_I4, VT_I4},      // 11 32-bit integer
    {8, VT_I4, VT_I4},      // 12 64-bit integer
    {0, VT_EMPTY},          // 13 object
    {1, VT_I1, VT_UI1},     // 14 signed byte
    {4, VT_R4, VT_R4},      // 15 single
    {1, VT_BSTR, VT_BSTR},  // 16 text
    {8, VT_DATE, VT_DATE},  // 17 time
    {2, VT_I1, VT_UI2},     // 18 unsigned 16-bit integer
    {4, VT_I2, VT_UI4},     // 19 unsigned 32-bit integer
    {8, VT_UI4, VT_UI4},    // 20 unsigned 64-bit integer
    {4, VT_UI4, VT_I4},     // 21 number of any size
    {1, VT_BSTR, VT_BSTR},  // 22 text of fixed length in the ANSI page
    {2, VT_BSTR, VT_BSTR},  // 23 text of fixed length
    {0, VT_EMPTY},          // 24 not in use
    {0, VT_BSTR},           // 25 XML
    {8, VT_DATE, VT_DATE},  // 26 date and time of higher precision
    {0, VT_DATE},           // 27 date and time with its zone
};

ParameterType parameterType(std::uint32_t code) {
    return code < std::size(parameterTypes) ? parameterTypes[code] : ParameterType{};
}

// Thrown to end an execution. `execute` then returns E_FAIL.
struct ExecutionFailure {};

template <class T>
T& existing(const std::shared_ptr<T>& object) {
    if (!object) throw ExecutionFailure();
    return *object;
}

CString textOf(const FormatArgument& argument) {
    switch (argument.kind) {
        case FormatArgument::Kind::WideText:
            return argument.wide;
        case FormatArgument::Kind::NarrowText:
            return textOfUtf8(argument.narrow);
        case FormatArgument::Kind::NullText:
            return {};
        default:
            throw ExecutionFailure();
    }
}

std::int64_t integerOf(const FormatArgument& argument) {
    if (argument.kind != FormatArgument::Kind::Integer) throw ExecutionFailure();
    return argument.integer;
}

// Returns whether an integer keeps its value in this type. Signed types also accept unsigned numbers of their width,
// because ids of users' attributes have the highest bit set.
bool fits(std::int64_t integer, VARTYPE type) {
    const int bits = type == VT_UI1 ? 8 : type == VT_I2 || type == VT_UI2 ? 16 : 32;
    return integer >= -(1LL << (bits - 1)) && integer < 1LL << bits;
}

double realOf(const FormatArgument& argument) {
    return argument.kind == FormatArgument::Kind::Double ? argument.real : static_cast<double>(integerOf(argument));
}

// A variant that is cleared by the destructor.
class Value {
public:
    // Creates the default value of a type: 0, or an empty string.
    explicit Value(VARTYPE type) : value_{} {
        value_.vt = type;
        if (type == VT_BSTR) setText({});
    }
    Value(VARTYPE type, const FormatArgument& argument) : value_{} {
        value_.vt = type;
        switch (type) {
            case VT_BSTR:
                setText(textOf(argument));
                break;
            case VT_R8:
            case VT_DATE:
                value_.dblVal = realOf(argument);
                break;
            case VT_R4:
                value_.fltVal = static_cast<float>(realOf(argument));
                break;
            default:
                value_.llVal = integerOf(argument);  // a shorter integer uses the low bytes of this field
                if (!fits(value_.llVal, type)) throw ExecutionFailure();
        }
    }
    ~Value() { VariantClear(&value_); }
    Value(const Value&) = delete;
    Value& operator=(const Value&) = delete;

    operator const VARIANT&() const { return value_; }

private:
    void setText(const CString& text) {
        value_.bstrVal = SysAllocStringLen(text, static_cast<std::uint32_t>(text.GetLength()));
        if (!value_.bstrVal) throw std::bad_alloc();
    }

    VARIANT value_;
};

}  // namespace

VyreDbCommand::VyreDbCommand(const CString& text, std::uint32_t parameterCount,
                             std::initializer_list<std::uint32_t> types)
    : text_(text), parameterTypes_(types) {
    if (parameterCount < types.size()) parameterTypes_.resize(parameterCount);
    if (parameterCount > types.size()) status_ = E_FAIL;
}

HRESULT VyreDbCommand::execute(DataConnection* connection, std::shared_ptr<DataReader>* reader, Arguments arguments) {
    status_ = S_OK;
    try {
        if (!connection) throw ExecutionFailure();
        command_ = connection->newCommand();
        existing(command_).setType(commandType_);
        command_->setText(text_);
        declareParameters();
        bind(arguments);
        command_->prepare();
        result_ = 0;
        if (reader) {
            *reader = command_->executeReader();
            result_ = existing(*reader).count();
        } else {
            result_ = command_->execute();
        }
    } catch (...) {
        status_ = E_FAIL;
    }
    return status_;
}

void VyreDbCommand::declareParameters() {
    const auto parameters = command_->parameters();
    for (const std::uint32_t code : parameterTypes_) {
        const ParameterType type = parameterType(code);
        const auto parameter = command_->newParameter();
        existing(parameter).setType(code);
        parameter->setDirection(DataParameter::input);
        parameter->setValue(Value(type.declared));
        parameter->setSize(type.size);
        existing(parameters).add(parameter);
    }
}

void VyreDbCommand::bind(Arguments arguments) {
    const auto parameters = command_->parameters();
    const FormatArgument* next = arguments.begin();
    for (std::size_t i = 0; i < parameterTypes_.size(); ++i) {
        const auto parameter = existing(parameters).at(static_cast<std::int32_t>(i));
        const VARTYPE type = parameterType(existing(parameter).type()).bound;
        if (type == VT_EMPTY) continue;
        if (next == arguments.end()) throw ExecutionFailure();
        parameter->setValue(Value(type, *next++));
    }
}
