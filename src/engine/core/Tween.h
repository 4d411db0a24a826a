#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Ease.h"
#include "engine/math/Math.h"

namespace engine {

enum class LoopType { Restart, BackAndForth };

/// An animation of a value over time. Create tweens with the functions below: they start by
/// themselves in the next frame, and are released when they complete. Keep the pointer to stop one
/// earlier. Main thread only.
///
/// A tween with a given start value already applies it before the current frame is drawn.
/// Otherwise the screen would show the final state for a frame before the animation.
class Tween {
public:
    Tween();
    virtual ~Tween() = default;

    // Settings, to be made before the tween starts.
    engine::Ease Ease = engine::Ease::OutQuad;
    float Delay = 0;
    int Loops = 1;  ///< -1 repeats without end; 0 counts as 1
    engine::LoopType LoopType = LoopType::Restart;
    float TimeScale = 1;
    bool IgnoreTimeScale;     ///< of the game; defaults to `TweenRunner::IgnoreTimeScale`
    bool AutoRelease = true;  ///< once the tween has completed
    /// Applies given start values at once, and not only after the delay. In a sequence, this
    /// concerns all its parts: set it if elements appear one after the other.
    bool FillsBackwards = false;
    const void* Target = nullptr;  ///< a tag for `TweenRunner::KillTarget`

    std::function<void()> OnStart, OnUpdate, OnStepComplete, OnComplete, OnKill;

    /// The duration of one loop in seconds, without the delay.
    virtual float Duration() const { return 0; }

    /// Stops the tween where it is, or, if `complete` is set, after a jump to its end.
    void Kill(bool complete = false);
    /// Jumps to the end and calls `OnComplete`. Has no effect on an endless tween.
    void Complete();
    void Pause() { _paused = true; }
    void Play() { _paused = false; }
    /// Jumps to a time in seconds since the start, including the delay.
    void Goto(float time);

    bool IsActive() const { return !_killed; }
    bool IsPlaying() const { return !_killed && !_paused && !_complete; }
    bool IsComplete() const { return _complete; }

protected:
    friend class Sequence;
    friend class TweenRunner;

    virtual void Begin() {}
    /// Applies the value at `position`, a time from 0 to `Duration()` within the current loop.
    virtual void Apply(float position) {}
    virtual void KillParts() {}
    /// Applies the start value, if it is given. For a sequence, `all` includes the parts whose turn
    /// comes later.
    virtual void ApplyStart(bool all) {}

private:
    void Prepare(bool all);
    float TotalDuration() const;  // with delay and loops; an endless tween counts as one loop
    void Seek(float time);

    float _elapsed = 0;
    int _loop = 0;
    bool _started = false;
    bool _complete = false;
    bool _paused = false;
    bool _killed = false;
    bool _isPart = false;  // belongs to a sequence, which drives it
};

using TweenPtr = std::shared_ptr<Tween>;

/// A timeline of tweens, sequences and callbacks. It drives the parts that are added to it.
class Sequence final : public Tween {
public:
    void Insert(float at, TweenPtr part);
    void Append(TweenPtr part) { Insert(_duration, std::move(part)); }
    /// Starts the part at the same time as the one added last.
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
    void ApplyStart(bool all) override;

private:
    struct Part {
        float Start, End;
        TweenPtr Content;
    };
    static void Seek(const Part& part, float position);

    std::vector<Part> _parts;  // sorted by start, then in the order in which they were added
    float _duration = 0;
    float _lastStart = 0;
    float _position = 0;
};

/// Advances all tweens once per frame.
class TweenRunner {
public:
    /// The default of `IgnoreTimeScale` for new tweens.
    bool IgnoreTimeScale = false;

    void Add(TweenPtr tween) { _added.push_back(std::move(tween)); }
    void KillTarget(const void* target, bool complete = false);
    void Step(float delta, float unscaledDelta);
    /// Applies the start values of tweens that were created since the last step. Returns false if
    /// there are none. `Step` does this, too.
    bool ApplyStartValues();

private:
    std::vector<TweenPtr> _tweens;
    std::vector<TweenPtr> _added;  // start with the next step
};

/// Creates a tween from the value that `get` returns at the start to `to`. `T` is float, int,
/// Vector2 or Vector3.
template <class T>
TweenPtr TweenTo(std::function<T()> get, std::function<void(T)> set, std::type_identity_t<T> to,
                 float duration);
extern template TweenPtr TweenTo(std::function<float()>, std::function<void(float)>, float, float);
extern template TweenPtr TweenTo(std::function<int()>, std::function<void(int)>, int, float);
extern template TweenPtr TweenTo(std::function<Vector2()>, std::function<void(Vector2)>, Vector2,
                                 float);
extern template TweenPtr TweenTo(std::function<Vector3()>, std::function<void(Vector3)>, Vector3,
                                 float);

/// Creates a tween from `from` to `to`.
template <class T>
TweenPtr TweenFromTo(T from, std::function<void(T)> set, std::type_identity_t<T> to,
                     float duration);
extern template TweenPtr TweenFromTo(float, std::function<void(float)>, float, float);
extern template TweenPtr TweenFromTo(Vector2, std::function<void(Vector2)>, Vector2, float);
extern template TweenPtr TweenFromTo(Vector3, std::function<void(Vector3)>, Vector3, float);

struct ShakeSettings {
    Vector3 Strength{1, 1, 1};
    int Vibrato = 10;       ///< total number of shakes
    float Randomness = 90;  ///< degrees
    bool FadeOut = true;
    bool IgnoreZ = true;
};
/// Creates a tween that shakes a vector and returns it to its original value.
TweenPtr TweenShake(std::function<Vector3()> get, std::function<void(Vector3)> set, float duration,
                    const ShakeSettings& settings = {});

std::shared_ptr<Sequence> TweenSequence();
TweenPtr DelayedCall(float delay, std::function<void()> call, bool ignoreTimeScale = true);

}  // namespace engine
