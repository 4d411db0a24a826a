#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "engine/core/Node.h"

namespace fight {

/// Whom and what a timeline moves and shows, by the names that its tracks use.
class TimelineBindingTable {
public:
    static constexpr std::array<std::string_view, 6> Ids = {
        "MainActor", "Opponent", "Environment_Root", "Defender", "Bench", "OpponentBench"};

    /// An error for a name that isn't among them.
    void Set(std::string_view id, engine::Node* node);
    /// Null for an unknown name too.
    engine::Node* Find(std::string_view id) const;
    /// The component that a track moves: on the node of that name or below it; without a name, on
    /// the character's.
    template <class T>
    T* FindComponent(std::string_view id, const engine::Node* character) const {
        const engine::Node* const node = id.empty() ? character : Find(id);
        return node ? node->GetComponentInChildren<T>(true) : nullptr;
    }

    bool operator==(const TimelineBindingTable&) const = default;

private:
    std::array<engine::Ref<engine::Node>, Ids.size()> _bindings;
};

/// One run of a timeline. Zero is none.
struct TimelineInstanceID {
    std::int32_t ControllerID = 0;  ///< of the controller that it plays for
    std::int32_t InstanceID = 0;

    /// An id for the controller's next run, another one each time.
    static TimelineInstanceID GetNext(std::int32_t controller);

    explicit operator bool() const { return InstanceID != 0; }
    bool operator==(const TimelineInstanceID&) const = default;
};

}  // namespace fight
