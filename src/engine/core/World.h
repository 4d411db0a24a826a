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

/// The running game: the clock, the frame loop, the scenes with their nodes, and the tweens. `main`
/// or a test creates it, and only one can exist at a time. Main thread only.
class World {
public:
    World();
    World(const World&) = delete;
    ~World();

    /// Throws `InvalidOperationError` if there is no world.
    static World& Current();

    engine::Clock Clock;
    FrameLoop Loop;
    TweenRunner Tweens;
    engine::Input Input;

    /// Maximum number of frames per second, or 0 for no limit.
    int TargetFrameRate = 0;

    /// Runs one frame.
    void Step() { Loop.RunFrame(); }

    // Scenes, in the order in which they were loaded.
    Scene& CreateScene(std::string name, std::string path = {});
    const std::vector<std::unique_ptr<Scene>>& Scenes() const { return _scenes; }
    /// Creates a scene that has the name of `content` and its children as roots, and runs their
    /// hooks. Unless `additive` is set, all other scenes are unloaded first, and the new one
    /// becomes the active scene.
    Scene& EnterScene(std::unique_ptr<Node> content, std::string path, bool additive = false);
    Scene* FindScene(std::string_view nameOrPath) const;
    /// Throws `InvalidOperationError` if there is none, which happens while the world is being
    /// destroyed.
    Scene& ActiveScene() const;
    void SetActiveScene(Scene& scene) { _activeScene = &scene; }
    /// Destroys the scene with its nodes. If it was the active scene, the first remaining one takes
    /// its place.
    void UnloadScene(Scene& scene);
    /// Makes the node a root that outlives all scenes.
    void KeepAcrossLoads(Node& node);

    // Searches all scenes, depth first.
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
    /// Returns the first active node with that tag, or null.
    Node* FindWithTag(std::string_view tag) const;

    /// Notifies all running components and updates `Device::HasFocus`.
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

    std::vector<Component*> _running;  // in the order of enabling; null where one has been disabled
    std::vector<Ref<Component>> _unstarted;
    int _iterating = 0;
    bool _hasGaps = false;
    std::vector<std::unique_ptr<RunningRoutine>> _routines;
    RoutineId _lastRoutine = 0;
    std::vector<Ref<Object>> _doomed;
    // Destroyed objects, kept until the end of the frame because their hooks may still be running.
    std::vector<std::unique_ptr<Object>> _graveyard;

    double _lastRealtime = 0;
    double _time = 0;
    double _unscaledTime = 0;
    bool _hasQuit = false;
};

/// The clock of the current world.
inline const Clock& Time() { return World::Current().Clock; }

/// Destroys a component, or a node with all its descendants, at the end of the frame.
void Destroy(Node& node);
void Destroy(Component& component);
/// Destroys the object before returning. Its memory is freed at the end of the frame.
void DestroyNow(Node& node);
void DestroyNow(Component& component);

}  // namespace engine
