#pragma once

#include <algorithm>
#include <vector>

#include "fight/core/Frames.h"

namespace fight {

class VisualEntityManager;
class VisualFighter;

/// Shows cues that last as long as the simulation keeps a component of a certain class. There is
/// one player for each such class, listed in `VisualCuesManager.cpp`.
class IVisualCuesPlayer {
public:
    explicit IVisualCuesPlayer(VisualEntityManager& entities) : _entities(entities) {}
    virtual ~IVisualCuesPlayer() = default;

    /// Called once a frame, from the second tick on.
    virtual void Update(const Frames& frames) = 0;
    /// Returns the name of the component and a line for each active cue, for developers.
    virtual std::string GetDebugString() const = 0;

protected:
    VisualEntityManager& EntityManager() const { return _entities; }
    /// Returns null if no fighter is shown for `target`, and logs that the first time.
    VisualFighter* FindTarget(EntityRef target, const char* player);
    /// Describes which asset is shown on which entity.
    std::string Describe(EntityRef target, simulation::AssetGuid asset) const;

    /// A component in the two frames between which the image is interpolated. `Prev` is the one to
    /// show. `Curr` is the same if the later frame doesn't have the component.
    template <class T>
    struct Between {
        const T& Prev;
        const T& Curr;
    };
    /// Calls `visit` for each entity that has a `T` in the shown frame.
    template <class T, class F>
    static void ForEach(const Frames& frames, F&& visit) {
        const bool isBetween = frames.Prev && frames.T > 0 && frames.T < 1;
        for (const auto& [entity, component] : frames.Shown().Filter<T>()) {
            const T* const later = isBetween ? frames.Curr->TryGet<T>(entity) : nullptr;
            visit(entity, Between<T>{component, later ? *later : component});
        }
    }

private:
    VisualEntityManager& _entities;
    std::vector<EntityRef> _missingTargets;
};

/// Shows a separate cue for each entity that has a `T`.
template <class T>
class VisualCuesPlayer : public IVisualCuesPlayer {
public:
    using IVisualCuesPlayer::IVisualCuesPlayer;

    void Update(const Frames& frames) final {
        for (Cue& cue : _activeCues) cue.IsSeen = false;
        ForEach<T>(frames, [&](EntityRef entity, const Between<T>&) {
            const auto cue = std::ranges::find(_activeCues, entity, &Cue::Entity);
            if (cue != _activeCues.end()) cue->IsSeen = true;
        });
        // Stop the ended cues before showing new ones, since both may affect the same thing.
        std::erase_if(_activeCues, [this](const Cue& cue) {
            if (!cue.IsSeen) Stop(cue.Entity, cue.Component);
            return !cue.IsSeen;
        });
        ForEach<T>(frames, [&](EntityRef entity, const Between<T>& now) {
            auto cue = std::ranges::find(_activeCues, entity, &Cue::Entity);
            if (cue == _activeCues.end()) cue = _activeCues.insert(cue, {entity});
            cue->Component = now.Prev;
            Show(entity, frames, now);
        });
    }
    std::string GetDebugString() const final {
        std::string text = std::string(base::TypeOf<T>->Name) + "\n";
        for (const Cue& cue : _activeCues) text += base::TextOf(cue.Entity) + "\n";
        return text;
    }

protected:
    using Now = typename IVisualCuesPlayer::template Between<T>;

    /// Called in every frame that has the component; `entity` carries it.
    virtual void Show(EntityRef entity, const Frames& frames, const Now& now) = 0;
    /// Called in the first frame without the component, with its last value.
    virtual void Stop(EntityRef, const T&) {}

private:
    struct Cue {
        EntityRef Entity;
        T Component{};
        bool IsSeen = false;
    };
    std::vector<Cue> _activeCues;
};

/// Shows a single cue for all components that request the same thing, as long as there is at least
/// one. The cue follows the latest request.
template <class T>
class RefCountedVisualCuePlayer : public IVisualCuesPlayer {
public:
    using IVisualCuesPlayer::IVisualCuesPlayer;

    void Update(const Frames& frames) final {
        for (Request& request : _requests) request.IsSeen = false;
        ForEach<T>(frames, [&](EntityRef entity, const Between<T>& now) {
            const Key key = GetKey(now.Prev);
            auto request = std::ranges::find(_requests, entity, &Request::Entity);
            // If the key changes, this is a new request.
            if (request != _requests.end() && request->What != key) {
                _requests.erase(request);
                request = _requests.end();
            }
            if (request == _requests.end()) request = _requests.insert(request, {entity, key});
            request->Prev = now.Prev;
            request->Curr = now.Curr;
            request->IsSeen = true;
        });
        std::erase_if(_requests, [](const Request& request) { return !request.IsSeen; });

        // Stop the ended cues before playing new ones.
        std::erase_if(_cues, [&](const Cue& cue) {
            if (Latest(cue.What)) return false;
            Stop(frames, cue.Played);
            return true;
        });
        for (const Request& request : _requests) {
            if (std::ranges::find(_cues, request.What, &Cue::What) == _cues.end()) {
                _cues.push_back({request.What});
            }
        }
        for (Cue& cue : _cues) {
            const Request& latest = *Latest(cue.What);
            const Now now{latest.Prev, latest.Curr};
            if (cue.Entity == latest.Entity) {
                Follow(frames, now);
                continue;
            }
            if (cue.Entity) Stop(frames, cue.Played);
            cue.Entity = latest.Entity;
            cue.Played = latest.Prev;
            Play(frames, now);
        }
    }
    std::string GetDebugString() const final {
        std::string text = std::string(base::TypeOf<T>->Name) + "\n";
        for (const Cue& cue : _cues) {
            const auto count = std::ranges::count(_requests, cue.What, &Request::What);
            text += Describe(cue.What.Entity, cue.What.ID) + " [" + base::TextOf(cue.Entity) +
                    ", C:" + std::to_string(count) + "]\n";
        }
        return text;
    }

protected:
    using Now = typename IVisualCuesPlayer::template Between<T>;
    /// What a component requests, and for which entity.
    struct Key {
        EntityRef Entity;
        simulation::AssetGuid ID;
        bool operator==(const Key&) const = default;
    };

    virtual Key GetKey(const T& component) const = 0;
    virtual void Play(const Frames& frames, const Now& now) = 0;
    /// Called in each frame after the first.
    virtual void Follow(const Frames& frames, const Now& now) = 0;
    /// Called at the end, with the value that the cue was played with.
    virtual void Stop(const Frames& frames, const T& component) = 0;

private:
    struct Request {
        EntityRef Entity;
        Key What;
        T Prev{}, Curr{};
        bool IsSeen = false;
    };
    struct Cue {
        Key What;
        // The source of the request that the cue follows, or none before the cue is played.
        EntityRef Entity;
        T Played{};
    };
    const Request* Latest(const Key& key) const {
        const auto found = std::find_if(_requests.rbegin(), _requests.rend(),
                                        [&](const Request& one) { return one.What == key; });
        return found == _requests.rend() ? nullptr : &*found;
    }

    std::vector<Request> _requests;  // oldest first
    std::vector<Cue> _cues;
};

}  // namespace fight
