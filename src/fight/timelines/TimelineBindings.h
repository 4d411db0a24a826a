#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "engine/core/Node.h"

namespace fight {

/// The nodes that a timeline controls, by the names that its tracks use.
class TimelineBindingTable {
public:
    static constexpr std::array<std::string_view, 6> Ids = {
        "MainActor", "Opponent", "Environment_Root", "Defender", "Bench", "OpponentBench"};

    /// Throws `ArgumentError` if the name isn't one of `Ids`.
    void Set(std::string_view id, engine::Node* node);
    /// Returns null for unknown names, too.
    engine::Node* Find(std::string_view id) const;
    /// Returns the component that a track controls, which is on the node of that name or below it.
    /// Without a name, the character's node is searched.
    template <class T>
    T* FindComponent(std::string_view id, const engine::Node* character) const {
        const engine::Node* const node = id.empty() ? character : Find(id);
        return node ? node->GetComponentInChildren<T>(true) : nullptr;
    }

    bool operator==(const TimelineBindingTable&) const = default;

private:
    std::array<engine::Ref<engine::Node>, Ids.size()> _bindings;
};

/// Identifies one run of a timeline. Zero stands for none.
struct TimelineInstanceID {
    std::int32_t ControllerID = 0;  ///< ID of the controller for which the timeline plays
    std::int32_t InstanceID = 0;

    /// Returns a new, unique ID for a run of the controller.
    static TimelineInstanceID GetNext(std::int32_t controller);

    explicit operator bool() const { return InstanceID != 0; }
    bool operator==(const TimelineInstanceID&) const = default;
};

}  // namespace fight
