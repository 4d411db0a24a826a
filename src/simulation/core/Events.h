#pragma once

#include <cstdint>

#include "base/Fields.h"

namespace simulation {

/// Identifies an event, so that the same event can be recognized when its tick is simulated again.
struct EventKey {
    int32_t Tick = 0;
    int32_t Id = 0;
    uint64_t Hash = 0;  // of the event's fields

    friend auto operator<=>(const EventKey&, const EventKey&) = default;
};

/// Tells the presentation, after a tick, what happened in it. An event class that can be raised
/// declares its fixed ID, whether only final ticks raise it, and its fields:
///
///     struct EventDeathEvent : EventBase {
///         EntityRef Attacker, Target;
///         EVENT_FIELDS(EventDeathEvent, EventBase, 13, true, Attacker, Target)
///     };
///
/// A class that only serves as a base for other events uses FIELDS_DERIVED instead.
class EventBase {
public:
    virtual ~EventBase() = default;
    virtual int Id() const = 0;
    virtual const base::TypeInfo& Class() const = 0;
    FIELDS(EventBase)

    EventKey Key() const { return {Tick, Id(), base::HashOf(Class(), this)}; }

    int32_t Tick = 0;
    bool IsVerified = false;  // raised in a final tick
};

#define EVENT_FIELDS(Self, Parent, id, finalOnly, ...)             \
    [[maybe_unused]] static constexpr int kId = id;                \
    [[maybe_unused]] static constexpr bool kFinalOnly = finalOnly; \
    int Id() const override { return kId; }                        \
    OBJECT_FIELDS(Self, Parent, __VA_ARGS__)

}  // namespace simulation
