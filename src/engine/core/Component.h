#pragma once

#include <functional>

#include "base/Fields.h"
#include "engine/core/FieldTypes.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"

namespace engine {

class Node;
class World;

/// A behavior attached to a node, which owns it. Derived classes override the hooks that they need.
/// An exception that escapes a hook is logged.
class Component : public Object {
public:
    /// Lifecycle hooks, in the order in which they are called. On an active node, `AfterLoad`,
    /// `OnCreate` and `OnEnable` run before `AddComponent` or `Instantiate` returns. On an inactive
    /// node, `OnCreate` is delayed until the node is first activated.
    virtual void AfterLoad() {}
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}  ///< called once, before the first `Update`
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    virtual void OnFocus(bool focused) {}
    virtual void OnQuit() {}

    /// Describes the fields that content can set and `Instantiate` copies. Classes with such fields
    /// declare OBJECT_FIELDS(Self, Parent, ...). Classes without fields do so too if content refers
    /// to them by name.
    virtual const base::TypeInfo& Class() const { return *base::TypeOf<Component>; }
    FIELDS(Component)

    Node& SceneNode() const { return *_node; }
    /// Returns the name of the component's node.
    const std::string& Name() const override;
    void SetName(std::string name) override;

    bool Enabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    /// True between `OnEnable` and `OnDisable`.
    bool IsRunning() const { return _running; }

    /// Runs the routine's first step immediately and then one step per frame, until the routine
    /// ends, the component is destroyed or its node is deactivated.
    RoutineId StartRoutine(Routine routine);
    void StopRoutine(RoutineId routine);
    void StopAllRoutines();

    /// Calls `call` after `delay` seconds of game time, and then every `interval` seconds if
    /// `interval` is above 0.
    RoutineId Invoke(std::function<void()> call, float delay, float interval = 0);

private:
    friend class Node;
    friend class World;
    friend class TreeBuilder;

    void Load();
    // Runs the hooks that are due after a change of `_enabled` or of the node's activation.
    void Reconcile();
    void Disable();
    void Die();

    Node* _node = nullptr;
    size_t _runningIndex = 0;  // index in the world's list of running components
    bool _enabled = true;
    bool _loaded = false;
    bool _created = false;
    bool _running = false;
    bool _started = false;
    bool _dying = false;
};

}  // namespace engine
