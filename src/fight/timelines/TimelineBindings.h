#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "engine/core/Object.h"

namespace fight {

/// Whom and what a timeline moves and shows, by the names that its tracks use.
class TimelineBindingTable {
public:
    static constexpr std::array<std::string_view, 6> Ids = {
        "MainActor", "Opponent", "Environment_Root", "Defender", "Bench", "OpponentBench"};

    /// An error for a name that isn't among them.
    void Set(std::string_view id, engine::Object* object);
    /// Null for an unknown name too.
    engine::Object* Find(std::string_view id) const;

    bool operator==(const TimelineBindingTable&) const = default;

private:
    std::array<engine::Ref<engine::Object>, Ids.size()> _bindings;
};

/// One run of a timeline. Zero is none.
struct TimelineInstanceID {
    std::int32_t ControllerID = 0;  ///< of the controller that it plays for
    std::int32_t InstanceID = 0;

    explicit operator bool() const { return InstanceID != 0; }
    bool operator==(const TimelineInstanceID&) const = default;
};

}  // namespace fight
