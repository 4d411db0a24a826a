#pragma once

#include "simulation/core/Frame.h"

namespace simulation {

/// One step of every tick. A simulation creates its systems once, in the order of the game's list,
/// and calls them in that order. A system that handles signals also derives from their interfaces.
///
/// State that affects the simulation must be kept in the frame, because the members of a system
/// don't roll back.
class System {
public:
    virtual ~System() = default;
    virtual void OnInit(Frame&) {}
    virtual void Update(Frame&) {}
    /// Called after the frame has returned to an earlier tick. Discard everything that was
    /// remembered about entities.
    virtual void OnRollback(Frame&) {}
};

/// A system that updates every entity that has the given components, in order of their index.
template <class... Cs>
class FilterSystem : public System {
public:
    void Update(Frame& f) final {
        for (auto entry : f.Filter<Cs...>()) {
            std::apply(
                [&](EntityRef entity, Cs&... components) { Update(f, entity, components...); },
                entry);
        }
    }
    virtual void Update(Frame& f, EntityRef entity, Cs&... components) = 0;
};

struct IOnPlayerAdded {
    virtual void OnPlayerAdded(Frame& f, PlayerRef player, bool firstTime) = 0;
};
struct IOnPlayerDisconnected {
    virtual void OnPlayerDisconnected(Frame& f, PlayerRef player) = 0;
};
struct IOnMapChanged {
    virtual void OnMapChanged(Frame& f, AssetRef<Map> previousMap) = 0;
};

template <class S>
int FrameContext::SystemIndex() const {
    for (size_t i = 0; i < _systems.size(); ++i) {
        if (dynamic_cast<const S*>(_systems[i].get())) return static_cast<int>(i);
    }
    return -1;
}

template <class C>
ComponentInfo Component() {
    static_assert(
        FrameValue<C>,
        "A component is plain data without hidden padding: use 32-bit fields, QBoolean for flags");
    constexpr bool allocates = requires { C::kAllocates; };
    ComponentInfo info{.Type = base::TypeOf<C>,
                       .Number = &ComponentNumber<C>,
                       .Size = std::is_empty_v<C> ? 0 : sizeof(C),
                       .Allocates = allocates};
    info.RaiseAdded = [](Frame& f, EntityRef entity, void* component) {
        f.Signal(&IOnComponentAdded<C>::OnAdded, entity, *static_cast<C*>(component));
    };
    info.RaiseRemoved = [](Frame& f, EntityRef entity, void* component) {
        f.Signal(&IOnComponentRemoved<C>::OnRemoved, entity, *static_cast<C*>(component));
    };
    return info;
}

}  // namespace simulation
