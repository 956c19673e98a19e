#include "utilities/RecordingConnection.h"

#include "palette/Variant.h"

namespace {

// These objects refer to the connection, so they must not outlive it.

class Parameter final : public DataParameter {
public:
    explicit Parameter(RecordingConnection& connection) : connection_(connection) {}

    std::uint32_t type() override { return type_; }
    void setType(std::uint32_t type) override {
        type_ = type;
        note(u"parameter type %u", type);
    }
    void setDirection(std::int32_t direction) override { note(u"direction %d", direction); }
    void setValue(const VARIANT& value) override {
        VARIANT converted{};
        VariantChangeType(&converted, &value, 0, VT_BSTR);
        const CString text = converted.vt == VT_BSTR ? viewOfBstr(converted.bstrVal) : u"";
        VariantClear(&converted);
        note(u"value %u %s", value.vt, text);
    }
    void setSize(std::int32_t size) override { note(u"size %d", size); }

private:
    template <class... T>
    void note(const char16_t* format, const T&... arguments) {
        CString call;
        call.Format(format, arguments...);
        connection_.note(call);
    }

    RecordingConnection& connection_;
    std::uint32_t type_ = 0;
};

class Reader final : public DataReader {
public:
    explicit Reader(std::int32_t count) : count_(count) {}
    std::int32_t count() override { return count_; }

private:
    const std::int32_t count_;
};

class Command final : public DataCommand, public DataParameters, public std::enable_shared_from_this<Command> {
public:
    explicit Command(RecordingConnection& connection) : connection_(connection) {}

    void setType(std::int32_t type) override {
        CString call;
        call.Format(u"type %d", type);
        connection_.note(call);
    }
    void setText(const CString& text) override { connection_.note(u"text " + text); }
    std::shared_ptr<DataParameters> parameters() override { return shared_from_this(); }
    std::shared_ptr<DataParameter> newParameter() override { return std::make_shared<Parameter>(connection_); }
    void prepare() override { connection_.note(u"prepare"); }
    std::shared_ptr<DataReader> executeReader() override {
        connection_.note(u"read");
        return std::make_shared<Reader>(connection_.count);
    }
    std::int32_t execute() override {
        connection_.note(u"execute");
        return connection_.count;
    }

    void add(std::shared_ptr<DataParameter> parameter) override {
        connection_.note(u"add");
        parameters_.push_back(std::move(parameter));
    }
    std::shared_ptr<DataParameter> at(std::int32_t index) override { return parameters_.at(index); }

private:
    RecordingConnection& connection_;
    std::vector<std::shared_ptr<DataParameter>> parameters_;
};

}  // namespace

std::shared_ptr<DataCommand> RecordingConnection::newCommand() {
    note(u"command");
    return std::make_shared<Command>(*this);
}

void RecordingConnection::note(const CString& call) {
    if (failAt && !--failAt) throw VyreMgdException();
    calls.push_back(call);
}
