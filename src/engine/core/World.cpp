/*
 * Runs the game: the constructor binds the phases of a frame to methods of the world, and each
 * `Step` then runs them through `Loop`. Components enter `_running` when enabled and wait in
 * `_unstarted` for their first `OnStart`. Hooks may change nearly everything while it is being
 * iterated over, so loops go by index, disabled components leave null slots, and destruction has
 * two stages. Hooks run and references are invalidated first, then the object moves to
 * `_graveyard`, whose memory `DestroyDoomed` frees at the end of the frame.
 */
#include "engine/core/World.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "base/Exception.h"
#include "base/MainThread.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

// Set by the constructor and cleared at the end of the destructor, which is what limits the
// program to one world at a time.
World* current = nullptr;

// Counts from the first call, on a clock that never goes backwards, so differences between two
// results are never negative.
double SecondsNow() {
    static const auto start = std::chrono::steady_clock::now();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

}  // namespace

World::World() : _kept(std::make_unique<Scene>("Kept", "")) {
    // Thrown before `current` changes, so a failed second world leaves the first one in place. The
    // destructor does not run in that case.
    if (current) throw base::InvalidOperationError("A world already exists");
    current = this;
    CreateScene("Empty");
    // Makes the first frame measure the time since this point, not since the first call of
    // `SecondsNow`.
    _lastRealtime = SecondsNow();
    Loop.Set(FrameLoop::Clock, [this] { AdvanceClock(); });
    Loop.Set(FrameLoop::Events, [this] { Input.Dispatch(); });
    Loop.Set(FrameLoop::MainThread, &base::MainThread::Pump);
    Loop.Set(FrameLoop::Update, [this] { StartAndUpdate(); });
    Loop.Set(FrameLoop::Routines, [this] {
        base::MainThread::RunFrame();
        StepRoutines();
    });
    Loop.Set(FrameLoop::Tweens, [this] { Tweens.Step(Clock.delta, Clock.unscaledDelta); });
    Loop.Set(FrameLoop::LateUpdate, [this] { CallRunning([](Component& c) { c.LateUpdate(); }); });
    Loop.Set(FrameLoop::Destruction, [this] { DestroyDoomed(); });
    Loop.Set(FrameLoop::FrameCap, [this] { WaitForNextFrame(); });
}

World::~World() {
    while (!_scenes.empty()) UnloadScene(*_scenes.back());
    // The kept nodes go after all scenes. `current` is cleared last, because the hooks that run
    // here may still ask for the current world.
    DestroyRoots(*_kept);
    DestroyDoomed();
    current = nullptr;
}

World& World::Current() {
    if (!current) throw base::InvalidOperationError("No world exists");
    return *current;
}

void World::AdvanceClock() {
    const double now = SecondsNow();
    const double passed = Clock.fixedDelta > 0 ? Clock.fixedDelta : now - _lastRealtime;
    // Updated in fixed mode too, so that a switch back to measured time does not produce one huge
    // frame.
    _lastRealtime = now;
    // With a fixed step, the real time is simulated as well and grows by exactly that step.
    Clock.realtime = Clock.fixedDelta > 0 ? Clock.realtime + passed : now;
    Clock.unscaledDelta = static_cast<float>(passed);
    // The limit applies before the scale, so at a `timeScale` of 2 a frame can still last twice
    // `maxDelta`.
    Clock.delta = std::min(Clock.unscaledDelta, Clock.maxDelta) * Clock.timeScale;
    // Moves a fifth of the way to the new value: from 0.1 with a frame of 0.2 it becomes 0.12. The
    // first frame is taken over whole, which needs `frame` to be incremented only at the end.
    Clock.smoothDelta += (Clock.delta - Clock.smoothDelta) * (Clock.frame == 0 ? 1 : 0.2f);
    // Accumulated in double precision: within hours, a float would become too coarse for single
    // frames.
    Clock.time = static_cast<float>(_time += Clock.delta);
    Clock.unscaledTime = static_cast<float>(_unscaledTime += passed);
    ++Clock.frame;
}

void World::WaitForNextFrame() const {
    if (TargetFrameRate <= 0 || Clock.fixedDelta > 0) return;
    // Measured from the start of the frame, so work already done counts: at 60 frames per second,
    // a frame that took 10 ms sleeps about 6.7 ms. A late frame does not wait.
    const double due = _lastRealtime + 1.0 / TargetFrameRate;
    if (const double wait = due - SecondsNow(); wait > 0) {
        std::this_thread::sleep_for(std::chrono::duration<double>(wait));
    }
}

Scene& World::CreateScene(std::string name, std::string path) {
    _scenes.push_back(std::make_unique<Scene>(std::move(name), std::move(path)));
    // `EnterScene` relies on this: once it has unloaded all scenes, the active one is null and the
    // new scene takes its place.
    if (!_activeScene) _activeScene = _scenes.back().get();
    return *_scenes.back();
}

Scene& World::EnterScene(std::unique_ptr<Node> content, std::string path, bool additive) {
    while (!additive && !_scenes.empty()) UnloadScene(*_scenes.back());
    Scene& scene = CreateScene(content->Name(), std::move(path));
    // `content` dies when this method returns, and the parent pointers would then dangle.
    for (auto& root : content->_children) root->_parent = nullptr;
    scene.Adopt(std::move(content->_children));
    return scene;
}

Scene& World::ActiveScene() const {
    if (!_activeScene) throw base::InvalidOperationError("There is no scene");
    return *_activeScene;
}

Scene* World::FindScene(std::string_view nameOrPath) const {
    for (const auto& scene : _scenes) {
        if (scene->Name() == nameOrPath || scene->Path() == nameOrPath) return scene.get();
    }
    return nullptr;
}

// Also destroys nodes that hooks add meanwhile. Skips nodes whose destruction is already under way
// further up the call stack.
void World::DestroyRoots(Scene& scene) {
    for (;;) {
        const auto next = std::find_if(scene._roots.rbegin(), scene._roots.rend(),
                                       [](const auto& root) { return !root->_dying; });
        if (next == scene._roots.rend()) return;
        DestroyNode(**next);
    }
}

void World::UnloadScene(Scene& scene) {
    DestroyRoots(scene);
    // Looked up only now, because hooks run by `DestroyRoots` may have changed `_scenes`.
    const auto place = std::find_if(_scenes.begin(), _scenes.end(),
                                    [&](const auto& s) { return s.get() == &scene; });
    if (place == _scenes.end()) return;  // a hook has already unloaded the scene
    _graveyard.push_back(std::move(*place));
    _scenes.erase(place);
    if (_activeScene == &scene) _activeScene = _scenes.empty() ? nullptr : _scenes.front().get();
}

void World::KeepAcrossLoads(Node& node) {
    if (node._scene == _kept.get() && !node._parent) return;
    // A node older than its scene was loaded with it and needs its assets, so these must stay
    // loaded. A node created in the scene later has its assets from elsewhere.
    const Scene* const scene = node._scene;
    if (scene && node.InstanceId() < scene->InstanceId()) {
        // The function does nothing. Its capture shares ownership of the scene's `Subs`, which
        // thus live on after the scene is gone.
        _kept->Subs->Add(base::Subscription([subs = scene->Subs] {}));
    }
    node.SetParent(nullptr);
    _kept->Adopt(node.Detach());
}

Node* World::FindWithTag(std::string_view tag) const {
    const auto search = [&](const Node& node, const auto& self) -> Node* {
        // Everything below an inactive node is inactive too, so the whole branch can be skipped.
        if (!node._activeInHierarchy) return nullptr;
        if (node.Tag == tag) return const_cast<Node*>(&node);
        for (const auto& child : node._children) {
            if (Node* found = self(*child, self)) return found;
        }
        return nullptr;
    };
    Node* found = nullptr;
    ForEachRoot([&](const Node& root) {
        if (!found) found = search(root, search);
    });
    return found;
}

void World::Enlist(Component& component) {
    component._runningIndex = _running.size();
    _running.push_back(&component);
    // A component that is enabled, disabled and enabled again before its start is listed twice.
    // `StartAndUpdate` skips the second entry.
    if (!component._started) _unstarted.emplace_back(component);
}

void World::Delist(Component& component) {
    // Erasing the slot would shift the components that a surrounding `CallRunning` has yet to
    // visit. It closes the gaps afterwards.
    _running[component._runningIndex] = nullptr;
    _hasGaps = true;
}

template <class Hook>
void World::CallRunning(Hook&& hook) {
    // Hooks can cause a nested call, for example through `SetFocus`. Only the outermost one may
    // compact the list, since the others would move slots under its index.
    ++_iterating;
    // Components enabled meanwhile get their first call in the next round.
    const size_t count = _running.size();
    for (size_t i = 0; i < count; ++i) {
        Component* component = _running[i];
        if (!component || !component->_started) continue;
        try {
            hook(*component);
        } catch (...) {
            // The slot is read again because the hook may have disabled or destroyed its component
            // before it threw.
            Log::Exception(std::current_exception(), _running[i] ? component->Name() : "Component");
        }
    }
    if (--_iterating == 0 && _hasGaps) {
        _hasGaps = false;
        std::erase(_running, nullptr);
        // `Delist` finds slots by these indices: after [A, null, C] is compacted, C must change
        // from 2 to 1.
        for (size_t i = 0; i < _running.size(); ++i) _running[i]->_runningIndex = i;
    }
}

void World::StartAndUpdate() {
    // `OnStart` may enable further components, which start in the same frame.
    for (size_t i = 0; i < _unstarted.size(); ++i) {
        // A copy, because `OnStart` may add to `_unstarted` and move its elements.
        const Ref<Component> component = _unstarted[i];
        if (!component || !component->_running || component->_started) continue;
        // Set before the call, so a failing `OnStart` is not repeated and the updates still
        // follow.
        component->_started = true;
        try {
            component->OnStart();
        } catch (...) {
            Log::Exception(std::current_exception(), "OnStart");
        }
    }
    _unstarted.clear();
    CallRunning([](Component& c) { c.Update(); });
}

void World::SetFocus(bool focused) {
    Device::Current().HasFocus.SetValue(focused);
    CallRunning([&](Component& c) { c.OnFocus(focused); });
}

void World::Quit() {
    // Also stops a component that calls `Quit` from its own `OnQuit`.
    if (std::exchange(_hasQuit, true)) return;
    CallRunning([](Component& c) { c.OnQuit(); });
}

void World::StepRoutine(RunningRoutine& routine) {
    try {
        if (routine.Steps.Step()) routine.Stopped = true;
    } catch (...) {
        routine.Stopped = true;
        Log::Exception(std::current_exception(), "Routine");
    }
}

void World::StepRoutines() {
    // Routines started meanwhile wait for the next frame. The reference below survives growth of
    // the vector, which holds only pointers.
    const size_t count = _routines.size();
    for (size_t i = 0; i < count; ++i) {
        RunningRoutine& routine = *_routines[i];
        if (!routine.Owner) routine.Stopped = true;
        if (!routine.Stopped) StepRoutine(routine);
    }
    std::erase_if(_routines, [](const auto& routine) { return routine->Stopped; });
}

void World::DestroyNode(Node& node) {
    if (node._dying) return;
    node.MarkDying(true);
    std::vector<Ref<Component>> components;
    const auto collect = [&](Node& each, const auto& self) -> void {
        for (const auto& component : each._components) {
            if (!component->_dying) components.emplace_back(component.get());
        }
        for (const auto& child : each._children) self(*child, self);
    };
    // Repeat this for components that hooks have added. Nodes that hooks have moved elsewhere
    // survive.
    do {
        components.clear();
        collect(node, collect);
        // All components are disabled before the first one dies, so no `OnDestroy` meets a sibling
        // or child from this pass that is still enabled.
        for (const auto& component : components) {
            if (component && component->_node->_dying) component->Disable();
        }
        for (const auto& component : components) {
            if (component && component->_node->_dying) component->Die();
        }
        // A hook has destroyed the parent, and a hook of the parent has then rescued this node.
        if (!node._dying) return;
    } while (!components.empty());
    const auto invalidate = [](Node& each, const auto& self) -> void {
        for (const auto& component : each._components) component->Invalidate();
        for (const auto& child : each._children) self(*child, self);
        each.Invalidate();
    };
    invalidate(node, invalidate);
    _graveyard.push_back(node.Detach());
}

void World::DestroyComponent(Component& component) {
    if (component._dying) return;
    component.Disable();
    component.Die();
    auto& components = component._node->_components;
    // Searched after the hooks, which may have added or removed components of the node.
    const auto place = std::find_if(components.begin(), components.end(),
                                    [&](const auto& c) { return c.get() == &component; });
    component.Invalidate();
    _graveyard.push_back(std::move(*place));
    components.erase(place);
}

void World::DestroyDoomed() {
    for (size_t i = 0; i < _doomed.size(); ++i) {  // hooks may add more
        // Null if the object has been destroyed since it was queued, which also covers objects
        // queued twice.
        Object* const object = _doomed[i].Get();
        if (auto* node = dynamic_cast<Node*>(object)) {
            DestroyNode(*node);
        } else if (object) {
            DestroyComponent(static_cast<Component&>(*object));
        }
    }
    _doomed.clear();
    // Destroy routines before the components that they work on.
    std::erase_if(_routines, [](const auto& r) { return r->Stopped || !r->Owner; });
    while (!_graveyard.empty()) {
        // Takes the list out first, so destructors that bury more objects append to a fresh
        // vector, which the next round frees.
        const auto dead = std::exchange(_graveyard, {});
    }
}

void Destroy(Node& node) { World::Current()._doomed.emplace_back(node); }
void Destroy(Component& component) { World::Current()._doomed.emplace_back(component); }
void DestroyNow(Node& node) { World::Current().DestroyNode(node); }
void DestroyNow(Component& component) { World::Current().DestroyComponent(component); }

}  // namespace engine
