#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Input.h"
#include "engine/core/Node.h"
#include "engine/core/Scene.h"
#include "engine/core/Tween.h"

namespace engine {

/// All that lives: the clock, the frame loop, the scenes with their nodes, and the tweens. There is
/// one at a time, made by `main` or by a test. Main thread only.
class World {
public:
    World();
    World(const World&) = delete;
    ~World();

    /// Throws `InvalidOperationError` when there is none.
    static World& Current();

    engine::Clock Clock;
    FrameLoop Loop;
    TweenRunner Tweens;
    engine::Input Input;

    /// Frames per second at most; 0 for as many as there can be.
    int TargetFrameRate = 0;

    /// Runs one frame.
    void Step() { Loop.RunFrame(); }

    // Scenes, in the order in which they were loaded.
    Scene& CreateScene(std::string name, std::string path = {});
    const std::vector<std::unique_ptr<Scene>>& Scenes() const { return _scenes; }
    /// Makes a scene that has the node's name and its children as roots, and wakes them. Unless
    /// `additive`, all other scenes are unloaded first and this one becomes the active one.
    Scene& EnterScene(std::unique_ptr<Node> content, std::string path, bool additive = false);
    Scene* FindScene(std::string_view nameOrPath) const;
    /// Throws `InvalidOperationError` when there is none: while the world ends.
    Scene& ActiveScene() const;
    void SetActiveScene(Scene& scene) { _activeScene = &scene; }
    /// Destroys what it holds. Where it was the active scene, the first one left takes its place.
    void UnloadScene(Scene& scene);
    /// Makes the node a root that outlives all scenes.
    void KeepAcrossLoads(Node& node);

    // Look-ups in all scenes, depth first.
    template <class T>
    T* Find(bool includeInactive = false) const {
        T* found = nullptr;
        ForEachRoot([&](const Node& root) {
            if (!found) found = root.GetComponentInChildren<T>(includeInactive);
        });
        return found;
    }
    template <class T>
    std::vector<T*> FindAll(bool includeInactive = false) const {
        std::vector<T*> found;
        ForEachRoot([&](const Node& root) { root.CollectInChildren(found, includeInactive); });
        return found;
    }
    /// The first active node with that tag.
    Node* FindWithTag(std::string_view tag) const;

    /// Tells every running component, and the device record.
    void SetFocus(bool focused);
    void Quit();
    bool HasQuit() const { return _hasQuit; }

private:
    friend class Node;
    friend class Component;
    friend class Scene;
    friend void Destroy(Node& node);
    friend void Destroy(Component& component);
    friend void DestroyNow(Node& node);
    friend void DestroyNow(Component& component);

    struct RunningRoutine {
        RoutineId Id;
        Ref<Component> Owner;
        Routine Steps;
        bool Stopped = false;
    };

    template <class F>
    void ForEachRoot(F&& visit) const {
        for (const auto& scene : _scenes) {
            for (const auto& root : scene->_roots) visit(*root);
        }
        for (const auto& root : _kept->_roots) visit(*root);
    }

    void AdvanceClock();
    void WaitForNextFrame() const;
    void StartAndUpdate();
    void StepRoutines();
    void StepRoutine(RunningRoutine& routine);
    void DestroyRoots(Scene& scene);
    void DestroyDoomed();
    void DestroyNode(Node& node);
    void DestroyComponent(Component& component);

    void Enlist(Component& component);
    void Delist(Component& component);
    template <class Hook>
    void CallRunning(Hook&& hook);

    std::vector<std::unique_ptr<Scene>> _scenes;
    std::unique_ptr<Scene> _kept;
    Scene* _activeScene = nullptr;

    std::vector<Component*> _running;  // in enabling order; null where one has left
    std::vector<Ref<Component>> _unstarted;
    int _iterating = 0;
    bool _hasGaps = false;
    std::vector<std::unique_ptr<RunningRoutine>> _routines;
    RoutineId _lastRoutine = 0;
    std::vector<Ref<Object>> _doomed;
    std::vector<std::unique_ptr<Object>>
        _graveyard;  // destroyed; hooks of theirs may still be running

    double _lastRealtime = 0;
    double _time = 0;
    double _unscaledTime = 0;
    bool _hasQuit = false;
};

/// The clock of the current world.
inline const Clock& Time() { return World::Current().Clock; }

/// Destroys a node with all below it, or a component, at the end of the frame.
void Destroy(Node& node);
void Destroy(Component& component);
/// Destroys it before returning. Its memory lasts until the frame ends.
void DestroyNow(Node& node);
void DestroyNow(Component& component);

}  // namespace engine
