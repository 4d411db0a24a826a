#pragma once

namespace heroes {

/// What belongs together under one key.
template <class TKey, class TElements>
struct Grouping {
    TKey Key;
    TElements Elements;

    auto begin() const { return Elements.begin(); }
    auto end() const { return Elements.end(); }
};

}  // namespace heroes
