/*
 * Implements a JSON value on top of nlohmann::ordered_json, which stays hidden behind a pointer so
 * that the header doesn't need the library. `at` and `member` return copies, so a change to a
 * nested value must be written back with `set`. The typed readers check the type first, because
 * the library throws if it is wrong.
 */
#include "formats/Json.h"

#include <nlohmann/json.hpp>

namespace zel {

using Json = nlohmann::ordered_json;

struct Dom::Value {
    Json json;
};

Dom::Dom(Value value) : value_(std::make_unique<Value>(std::move(value))) {}
Dom::Dom() : Dom(Value{}) {}
Dom::Dom(bool value) : Dom(Value{Json(value)}) {}
Dom::Dom(std::int64_t value) : Dom(Value{Json(value)}) {}
Dom::Dom(double value) : Dom(Value{Json(value)}) {}
Dom::Dom(std::string_view text) : Dom(Value{Json(text)}) {}
Dom::Dom(const Dom& other) : Dom(Value(*other.value_)) {}
Dom::Dom(Dom&& other) noexcept = default;
Dom::~Dom() = default;

// The parameter is already a copy or a moved value, so the swap can't fail. The old content is
// destroyed with the parameter.
Dom& Dom::operator=(Dom other) noexcept {
    value_.swap(other.value_);
    return *this;
}

Dom Dom::array() {
    return Dom(Value{Json::array()});
}

Dom Dom::object() {
    return Dom(Value{Json::object()});
}

void Dom::append(const Dom& element) {
    const Json copy = element.value_->json;  // `element` may be this object
    if (!value_->json.is_array()) value_->json = Json::array();
    value_->json.push_back(copy);
}

void Dom::set(std::string_view member, const Dom& value) {
    const Json copy = value.value_->json;
    if (!value_->json.is_object()) value_->json = Json::object();
    // A member that already exists keeps its place and only gets the new value.
    value_->json[std::string(member)] = copy;
}

Dom::Kind Dom::kind() const {
    const Json& json = value_->json;
    if (json.is_boolean()) return Kind::Bool;
    // Must come before `is_number`, which is also true for integers.
    if (json.is_number_integer()) return Kind::Integer;
    if (json.is_number()) return Kind::Double;
    if (json.is_string()) return Kind::Text;
    if (json.is_array()) return Kind::Array;
    return json.is_object() ? Kind::Object : Kind::Null;
}

std::size_t Dom::size() const {
    return value_->json.is_structured() ? value_->json.size() : 0;
}

Dom Dom::at(std::size_t index) const {
    const Json& json = value_->json;
    return json.is_array() && index < json.size() ? Dom(Value{json[index]}) : Dom();
}

Dom Dom::member(std::string_view name) const {
    const Json& json = value_->json;
    const auto found = json.find(std::string(name));
    return json.is_object() && found != json.end() ? Dom(Value{*found}) : Dom();
}

bool Dom::boolean() const {
    return value_->json.is_boolean() && value_->json.get<bool>();
}

// Real numbers aren't converted: 2.5 gives 0. In contrast, `real` also accepts integers.
std::int64_t Dom::integer() const {
    return value_->json.is_number_integer() ? value_->json.get<std::int64_t>() : 0;
}

double Dom::real() const {
    return value_->json.is_number() ? value_->json.get<double>() : 0;
}

std::string Dom::text() const {
    return value_->json.is_string() ? value_->json.get<std::string>() : std::string();
}

// Writes everything on one line. Invalid UTF-8 is replaced instead of causing an exception.
std::string Dom::toText() const {
    return value_->json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

bool Dom::parse(std::string_view text) {
    // With `false`, the parser reports an error as a discarded value instead of throwing.
    Json parsed = Json::parse(text, nullptr, false);
    if (parsed.is_discarded()) return false;
    value_->json = std::move(parsed);
    return true;
}

bool operator==(const Dom& a, const Dom& b) {
    return a.value_->json == b.value_->json;
}

}  // namespace zel
