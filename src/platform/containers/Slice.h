#pragma once

#include <optional>

namespace platform::Slice {

/// Appends an entry to an optional list, which is created if necessary. Ignores a null entry.
template <class List>
void Append(std::optional<List>& slice, typename List::value_type entry) {
    if constexpr (requires { entry == nullptr; }) {
        if (entry == nullptr) {
            return;
        }
    }
    if (!slice) {
        slice.emplace();
    }
    slice->push_back(std::move(entry));
}

template <class List>
size_t Len(const std::optional<List>& slice) {
    return slice ? slice->size() : 0;
}

}  // namespace platform::Slice
