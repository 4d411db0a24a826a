/*
 * Validates, splits and compares dotted keys and patterns, which are stored as plain strings. The
 * constructors check the whole text, while `Parent`, `Child` and `AsKey` fill `_value` directly,
 * because they build on text that was checked before. Matching a key and overlapping two patterns
 * are the same operation, done by `Fit` one segment at a time.
 */
#include "engagement/reddots/RedDotKey.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "base/Text.h"

namespace engagement {

namespace {

constexpr std::string_view Wildcard = "*";

void ValidateSegment(std::string_view segment, std::string_view text, bool allowWildcards) {
    const auto fail = [&](std::string_view why) {
        throw base::ArgumentError(base::CompositeFormat("red dot key \"{0}\" {1}", text, why));
    };
    if (segment == Wildcard) {
        if (!allowWildcards) fail("may not contain wildcards");
        return;
    }
    // `all_of` is true for an empty segment, so callers have to reject that case first, as
    // `Validate` and `Child` do.
    const bool isValid = std::ranges::all_of(segment, [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '-' || c == '_';
    });
    if (isValid) return;
    fail(std::string("has an invalid segment: segments must match [a-z0-9_-]+") +
         (allowWildcards ? " or be \"*\"" : ""));
}

void Validate(std::string_view text, bool allowWildcards) {
    if (text.empty()) throw base::ArgumentError("red dot key may not be empty");
    // Segments are checked from left to right and the first bad one decides the error: "a.B..c"
    // fails because of "B", not because of the empty segment.
    for (const std::string_view segment : base::Split(text, '.')) {
        if (segment.empty()) {
            throw base::ArgumentError(
                base::CompositeFormat("red dot key \"{0}\" has an empty segment", text));
        }
        ValidateSegment(segment, text, allowWildcards);
    }
}

std::string_view TakeSegment(std::string_view& rest) {
    const size_t end = rest.find('.');
    const std::string_view segment = rest.substr(0, end);
    // "a.b" yields "a" and leaves "b", and the next call leaves nothing. The last segment needs
    // its own case: `npos + 1` wraps to 0, so `rest` would stay the same and the loop in `Fit`
    // would not end.
    rest = end == std::string_view::npos ? std::string_view() : rest.substr(end + 1);
    return segment;
}

/// Compares two patterns. A wildcard on either side matches any segment. Avoids copies, since this
/// runs for every dot.
bool Fit(std::string_view a, std::string_view b) {
    // Without this check, two empty texts would count as a match.
    if (a.empty() || b.empty()) return false;
    while (!a.empty() && !b.empty()) {
        const std::string_view one = TakeSegment(a), other = TakeSegment(b);
        if (one != other && one != Wildcard && other != Wildcard) return false;
    }
    // Both sides must run out together, so "a.*" doesn't fit "a.b.c".
    return a.empty() && b.empty();
}

}  // namespace

RedDotKey::RedDotKey(std::string value) : _value(std::move(value)) { Validate(_value, false); }

size_t RedDotKey::SegmentCount() const {
    return IsEmpty() ? 0 : std::ranges::count(_value, '.') + 1;
}

std::string RedDotKey::Segment(size_t index) const {
    if (IsEmpty()) throw base::ArgumentError("the empty red dot key has no segments");
    const auto segments = base::Split(_value, '.');
    if (index < segments.size()) return std::string(segments[index]);
    throw base::ArgumentError(
        base::CompositeFormat("red dot key \"{0}\" has {1} segments", _value, segments.size()));
}

// Without a period, `npos + 1` wraps to 0 and the whole key is returned.
std::string RedDotKey::LastSegment() const { return _value.substr(_value.rfind('.') + 1); }

RedDotKey RedDotKey::Parent() const {
    RedDotKey parent;
    const size_t end = _value.rfind('.');
    if (end != std::string::npos) parent._value = _value.substr(0, end);
    return parent;
}

RedDotKey RedDotKey::Child(std::string_view segment) const {
    if (segment.empty()) throw base::ArgumentError("red dot key segment may not be empty");
    // A period fails this check too, so a child is exactly one level below its parent.
    ValidateSegment(segment, segment, false);
    RedDotKey child;
    child._value = IsEmpty() ? std::string(segment) : _value + "." + std::string(segment);
    return child;
}

bool RedDotKey::IsDescendantOf(const RedDotKey& ancestor) const {
    const size_t length = ancestor._value.size();
    // The size is compared first, so that the index is in range. The period is required because
    // "inboxes" starts with "inbox" but doesn't lie below it.
    return length > 0 && _value.size() > length && _value[length] == '.' &&
           _value.starts_with(ancestor._value);
}

RedDotKeyPattern::RedDotKeyPattern(std::string value) : _value(std::move(value)) {
    Validate(_value, true);
}

RedDotKey RedDotKeyPattern::AsKey() const {
    if (HasWildcards()) {
        throw base::InvalidOperationError(base::CompositeFormat(
            "red dot pattern \"{0}\" has wildcards and is not a concrete key", _value));
    }
    // Without wildcards, the pattern has passed the same checks as a key, so it isn't validated
    // again.
    RedDotKey key;
    key._value = _value;
    return key;
}

bool RedDotKeyPattern::TryMatch(const RedDotKey& key) const { return Fit(_value, key.Value()); }

bool RedDotKeyPattern::Overlaps(const RedDotKeyPattern& other) const {
    // Each position can be decided separately, so agreement in all of them means that a common key
    // exists: "a.*" and "*.b" share "a.b".
    return Fit(_value, other._value);
}

}  // namespace engagement
