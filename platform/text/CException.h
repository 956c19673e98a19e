#pragma once

#include <cstdint>
#include <exception>

// Base class of the class library's exceptions. They are thrown by value and caught by reference.
class CException : public std::exception {
public:
    const char* what() const noexcept override { return "exception of the class library"; }
};

class CMemoryException : public CException {
public:
    const char* what() const noexcept override { return "out of memory"; }
};

class CFileException : public CException {
public:
    const char* what() const noexcept override { return "file error"; }
};

// A bad index or argument.
class CInvalidArgException : public CException {
public:
    const char* what() const noexcept override { return "invalid argument"; }
};

[[noreturn]] inline void AfxThrowInvalidArgException() {
    throw CInvalidArgException();
}

// Carries an HRESULT.
class COleException : public CException {
public:
    explicit COleException(std::int32_t code) : code(code) {}
    const char* what() const noexcept override { return "automation error"; }

    std::int32_t code;
};

[[noreturn]] inline void AfxThrowOleException(std::int32_t code) {
    throw COleException(code);
}
