#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Ease.h"
#include "engine/math/Math.h"

namespace engine {

enum class LoopType { Restart, BackAndForth };

/// Something that changes over time. Made by the functions below, it plays by itself from the next
/// frame on and is released once it has completed; whoever wants to stop it keeps the pointer. Main
/// thread only.
class Tween {
public:
    Tween();
    virtual ~Tween() = default;

    // Settings, until it starts.
    engine::Ease Ease = engine::Ease::OutQuad;
    float Delay = 0;
    int Loops = 1;  ///< -1 without end; 0 counts as 1
    engine::LoopType LoopType = LoopType::Restart;
    float TimeScale = 1;
    bool IgnoreTimeScale;          ///< of the game; `TweenRunner` has the default
    bool AutoRelease = true;       ///< when complete
    const void* Target = nullptr;  ///< a tag for `TweenRunner::KillTarget`

    std::function<void()> OnStart, OnUpdate, OnStepComplete, OnComplete, OnKill;

    /// How long one loop takes, without the delay.
    virtual float Duration() const { return 0; }

    /// Ends it where it is. `complete` takes it to its end first.
    void Kill(bool complete = false);
    /// Jumps to the end and runs `OnComplete`. An endless one stays as it is.
    void Complete();
    void Pause() { _paused = true; }
    void Play() { _paused = false; }
    /// Jumps to a time since its start, the delay included.
    void Goto(float time);

    bool IsActive() const { return !_killed; }
    bool IsPlaying() const { return !_killed && !_paused && !_complete; }
    bool IsComplete() const { return _complete; }

protected:
    friend class Sequence;
    friend class TweenRunner;

    virtual void Begin() {}
    /// Shows the state at a time between 0 and `Duration()` of the current loop.
    virtual void Apply(float position) {}
    virtual void KillParts() {}

private:
    float TotalDuration() const;  // delay and loops included; endless ones count once
    void Seek(float time);

    float _elapsed = 0;
    int _loop = 0;
    bool _started = false;
    bool _complete = false;
    bool _paused = false;
    bool _killed = false;
    bool _isPart = false;  // of a sequence, which drives it
};

using TweenPtr = std::shared_ptr<Tween>;

/// A timeline of tweens, sequences and callbacks, which belong to it from then on.
class Sequence final : public Tween {
public:
    void Insert(float at, TweenPtr part);
    void Append(TweenPtr part) { Insert(_duration, std::move(part)); }
    /// Starts together with the part that was added last.
    void Join(TweenPtr part) { Insert(_lastStart, std::move(part)); }
    void AppendInterval(float seconds);
    void InsertCallback(float at, std::function<void()> callback);
    void AppendCallback(std::function<void()> callback) {
        InsertCallback(_duration, std::move(callback));
    }
    float Duration() const override { return _duration; }

protected:
    void Apply(float position) override;
    void KillParts() override;

private:
    struct Part {
        float Start, End;
        TweenPtr Content;
    };
    static void Seek(const Part& part, float position);

    std::vector<Part> _parts;  // by start, then in the order in which they were added
    float _duration = 0;
    float _lastStart = 0;
    float _position = 0;
};

/// Steps every tween once per frame.
class TweenRunner {
public:
    /// What new tweens take for `IgnoreTimeScale`.
    bool IgnoreTimeScale = false;

    void Add(TweenPtr tween) { _added.push_back(std::move(tween)); }
    void KillTarget(const void* target, bool complete = false);
    void Step(float delta, float unscaledDelta);

private:
    std::vector<TweenPtr> _tweens;
    std::vector<TweenPtr> _added;  // play from the next step on
};

/// Changes a value to `to`, beginning with what `get` returns when the tween starts. `T` is float,
/// int, Vector2 or Vector3.
template <class T>
TweenPtr TweenTo(std::function<T()> get, std::function<void(T)> set, std::type_identity_t<T> to,
                 float duration);
extern template TweenPtr TweenTo(std::function<float()>, std::function<void(float)>, float, float);
extern template TweenPtr TweenTo(std::function<int()>, std::function<void(int)>, int, float);
extern template TweenPtr TweenTo(std::function<Vector2()>, std::function<void(Vector2)>, Vector2,
                                 float);
extern template TweenPtr TweenTo(std::function<Vector3()>, std::function<void(Vector3)>, Vector3,
                                 float);

struct ShakeSettings {
    Vector3 Strength{1, 1, 1};
    int Vibrato = 10;       ///< shakes in all
    float Randomness = 90;  ///< degrees
    bool FadeOut = true;
    bool IgnoreZ = true;
};
/// Shakes a vector away from its value and back to it.
TweenPtr TweenShake(std::function<Vector3()> get, std::function<void(Vector3)> set, float duration,
                    const ShakeSettings& settings = {});

std::shared_ptr<Sequence> TweenSequence();
TweenPtr DelayedCall(float delay, std::function<void()> call, bool ignoreTimeScale = true);

}  // namespace engine
