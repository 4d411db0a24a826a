#pragma once

namespace heroes {

/// Elements that share a key.
template <class TKey, class TElements>
struct Grouping {
    TKey Key;
    TElements Elements;

    auto begin() const { return Elements.begin(); }
    auto end() const { return Elements.end(); }
};

}  // namespace heroes
