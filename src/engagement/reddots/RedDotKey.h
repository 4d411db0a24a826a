#pragma once

#include <string>
#include <string_view>

namespace engagement {

/// The key of a dot: segments of lower-case letters, digits, "-" and "_", joined by periods. Keys
/// form a tree, in which "a.b" lies below "a". The constructors throw an `ArgumentError` if the
/// text isn't a valid key.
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
    /// Empty if the key has only one segment.
    RedDotKey Parent() const;
    RedDotKey Child(std::string_view segment) const;
    /// No key is its own descendant.
    bool IsDescendantOf(const RedDotKey& ancestor) const;

    bool operator==(const RedDotKey&) const = default;

private:
    friend class RedDotKeyPattern;

    std::string _value;
};

/// A pattern for keys with a fixed number of segments. "*" matches any single segment.
class RedDotKeyPattern {
public:
    RedDotKeyPattern() = default;
    RedDotKeyPattern(std::string value);
    RedDotKeyPattern(const char* value) : RedDotKeyPattern(std::string(value)) {}
    RedDotKeyPattern(const RedDotKey& key) : RedDotKeyPattern(key.Value()) {}

    const std::string& Value() const { return _value; }
    bool IsEmpty() const { return _value.empty(); }
    bool HasWildcards() const { return _value.find('*') != std::string::npos; }
    /// Throws if the pattern has wildcards.
    RedDotKey AsKey() const;
    bool TryMatch(const RedDotKey& key) const;
    /// True if there can be a key that matches both patterns.
    bool Overlaps(const RedDotKeyPattern& other) const;

    bool operator==(const RedDotKeyPattern&) const = default;

private:
    std::string _value;
};

}  // namespace engagement
