#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace zel {

// A JSON value. Each copy is independent. The members of an object keep the order in which they were set. Strings are
// UTF-8.
//
// Reading never fails: if a value is missing or has another type, the result is null, 0 or an empty string.
class Dom {
public:
    enum class Kind { Null, Bool, Integer, Double, Text, Array, Object };

    Dom();  // null
    Dom(bool value);
    Dom(std::int64_t value);
    Dom(int value) : Dom(std::int64_t(value)) {}
    Dom(double value);
    Dom(std::string_view text);
    Dom(const char* text) : Dom(std::string_view(text)) {}
    static Dom array();
    static Dom object();
    Dom(const Dom& other);
    Dom(Dom&& other) noexcept;
    Dom& operator=(Dom other) noexcept;
    ~Dom();

    // If this value isn't an array (for `append`) or an object (for `set`), it first becomes an empty one.
    void append(const Dom& element);
    void set(std::string_view member, const Dom& value);

    Kind kind() const;
    std::size_t size() const;  // of an array or object
    Dom at(std::size_t index) const;
    Dom member(std::string_view name) const;
    bool boolean() const;
    std::int64_t integer() const;
    double real() const;
    std::string text() const;

    std::string toText() const;
    // Returns false and leaves this value unchanged if the text isn't valid JSON.
    bool parse(std::string_view text);

    friend bool operator==(const Dom& a, const Dom& b);

private:
    struct Value;
    explicit Dom(Value value);
    std::unique_ptr<Value> value_;
};

}  // namespace zel
