#pragma once

#include <algorithm>
#include <string>
#include <tuple>
#include <vector>

#include "base/Text.h"

namespace base {

/// The creation functions of a family of classes, sorted by `Order` and then by name, ignoring
/// case.
template <class Fn>
class Factory {
public:
    struct Entry {
        std::string Name;
        Fn Create;
        int32_t Order = 0;
    };

    explicit Factory(std::vector<Entry> entries) : _registered(std::move(entries)) {
        std::sort(_registered.begin(), _registered.end(), [](const Entry& a, const Entry& b) {
            return std::tuple(a.Order, ToLower(a.Name)) < std::tuple(b.Order, ToLower(b.Name));
        });
    }

    const std::vector<Entry>& Registered() const { return _registered; }

private:
    std::vector<Entry> _registered;
};

}  // namespace base
