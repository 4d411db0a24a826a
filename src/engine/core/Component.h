#pragma once

#include <functional>

#include "base/Fields.h"
#include "engine/core/FieldTypes.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"

namespace engine {

class Node;
class World;

/// A behaviour of a node, which owns it. Classes derive from it and fill the hooks that they need;
/// an error that escapes a hook is logged.
class Component : public Object {
public:
    /// The hooks, in their order of life. On an active node the first three run before
    /// `AddComponent` or `Instantiate` returns; on an inactive one `OnCreate` waits for the first
    /// activation.
    virtual void AfterLoad() {}
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}  ///< once, before the first `Update`
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    virtual void OnFocus(bool focused) {}
    virtual void OnQuit() {}

    /// The fields that content sets and `Instantiate` copies. Classes that have some say
    /// OBJECT_FIELDS(Self, Parent, ...), and so do those without any that content names.
    virtual const base::TypeInfo& Class() const { return *base::TypeOf<Component>; }
    FIELDS(Component)

    Node& SceneNode() const { return *_node; }
    /// A component has the name of its node.
    const std::string& Name() const override;
    void SetName(std::string name) override;

    bool Enabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    /// Between `OnEnable` and `OnDisable`.
    bool IsRunning() const { return _running; }

    /// Steps the routine now and then once per frame, until it ends or the component is destroyed
    /// or its node deactivated.
    RoutineId StartRoutine(Routine routine);
    void StopRoutine(RoutineId routine);
    void StopAllRoutines();

    /// Calls `call` after `delay` seconds of game time, and then every `interval` seconds if that
    /// is above 0.
    RoutineId Invoke(std::function<void()> call, float delay, float interval = 0);

private:
    friend class Node;
    friend class World;
    friend class TreeBuilder;

    void Load();
    // Runs the hooks that lead from the present state to the one that the flags ask for.
    void Reconcile();
    void Disable();
    void Die();

    Node* _node = nullptr;
    size_t _runningIndex = 0;  // in the world's list
    bool _enabled = true;
    bool _loaded = false;
    bool _created = false;
    bool _running = false;
    bool _started = false;
    bool _dying = false;
};

}  // namespace engine
