#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace toolkit {

/// An interned string. The process keeps a single copy of each text, so comparing atoms only
/// compares numbers. Used for the names, classes and types of elements. Main thread only.
class Atom {
public:
    Atom() = default;
    Atom(std::string_view text);
    Atom(const char* text) : Atom(std::string_view(text)) {}
    Atom(const std::string& text) : Atom(std::string_view(text)) {}

    const std::string& Text() const;
    uint32_t Id() const { return _id; }
    bool Empty() const { return _id == 0; }

    friend bool operator==(Atom, Atom) = default;
    friend auto operator<=>(Atom, Atom) = default;

private:
    uint32_t _id = 0;
};

}  // namespace toolkit

template <>
struct std::hash<toolkit::Atom> {
    size_t operator()(toolkit::Atom atom) const { return atom.Id() * 0x9E3779B97F4A7C15ull >> 20; }
};
