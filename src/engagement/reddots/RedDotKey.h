#pragma once

#include <string>
#include <string_view>

namespace engagement {

/// Where a dot stands: segments of small letters, digits, "-" and "_", joined by dots. What begins
/// with another key and a dot lies below that. Made of a text, which it checks: `ArgumentError`.
class RedDotKey {
public:
    RedDotKey() = default;
    RedDotKey(std::string value);
    RedDotKey(const char* value) : RedDotKey(std::string(value)) {}

    const std::string& Value() const { return _value; }
    bool IsEmpty() const { return _value.empty(); }
    size_t SegmentCount() const;
    std::string Segment(size_t index) const;
    std::string LastSegment() const;
    /// Empty above a single segment.
    RedDotKey Parent() const;
    RedDotKey Child(std::string_view segment) const;
    /// No key is its own descendant.
    bool IsDescendantOf(const RedDotKey& ancestor) const;

    bool operator==(const RedDotKey&) const = default;

private:
    friend class RedDotKeyPattern;

    std::string _value;
};

/// Keys of one length: "*" stands for any one segment.
class RedDotKeyPattern {
public:
    RedDotKeyPattern() = default;
    RedDotKeyPattern(std::string value);
    RedDotKeyPattern(const char* value) : RedDotKeyPattern(std::string(value)) {}
    RedDotKeyPattern(const RedDotKey& key) : RedDotKeyPattern(key.Value()) {}

    const std::string& Value() const { return _value; }
    bool IsEmpty() const { return _value.empty(); }
    bool HasWildcards() const { return _value.find('*') != std::string::npos; }
    /// Throws for one with wildcards.
    RedDotKey AsKey() const;
    bool TryMatch(const RedDotKey& key) const;
    /// Whether a key could match both.
    bool Overlaps(const RedDotKeyPattern& other) const;

    bool operator==(const RedDotKeyPattern&) const = default;

private:
    std::string _value;
};

}  // namespace engagement
