#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace zel {

// One JSON value. Copies are independent; members keep the order in which they were set. Texts are UTF-8.
//
// Reading never fails: what isn't there, or is of another kind, is null, 0 or the empty text.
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

    // A value of another kind becomes an array, or an object, first.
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
    // False, and the value stays, for a text that is no JSON.
    bool parse(std::string_view text);

    friend bool operator==(const Dom& a, const Dom& b);

private:
    struct Value;
    explicit Dom(Value value);
    std::unique_ptr<Value> value_;
};

}  // namespace zel
