/*
 * Runs animations over time. The functions at the end create a tween and add it to the runner of
 * the current world. New tweens wait in `_added` and move to `_tweens` at the end of a step, so
 * they first advance in the following one. `Tween::Seek` turns a time into a loop and a position
 * within it, hands the position to the virtual `Apply` and calls the callbacks. `Sequence::Apply`
 * in turn seeks its parts, each with a time relative to its start, so sequences can be nested.
 */
#include "engine/core/Tween.h"

#include <cmath>

#include "engine/core/World.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

void Call(const std::function<void()>& callback) {
    if (callback) callback();
}

/// Calls `step`. If it throws an exception, sets `killed`, so that the tween doesn't stop the
/// others.
template <class F>
void Guard(bool& killed, F step) {
    try {
        step();
    } catch (...) {
        Log::Exception(std::current_exception(), "Tween");
        killed = true;
    }
}

// Either reads its start value through `_get` when it begins, or receives it in the constructor
// and leaves `_get` empty, which is how the methods tell the two apart.
template <class T>
class ValueTween final : public Tween {
public:
    ValueTween(std::function<T()> get, std::function<void(T)> set, T to, float duration)
        : _get(std::move(get)), _set(std::move(set)), _to(to), _duration(duration) {}
    ValueTween(T from, std::function<void(T)> set, T to, float duration)
        : _set(std::move(set)), _from(from), _to(to), _duration(duration) {}

    float Duration() const override { return _duration; }

private:
    void Begin() override {
        if (_get) _from = _get();
    }
    void ApplyStart(bool) override {
        // With a getter there is nothing to apply, because the target already has its start value.
        if (!_get) _set(_from);
    }
    void Apply(float position) override {
        // The first case also covers a duration of 0, which can't be divided by.
        const float share =
            position >= _duration ? Evaluate(Ease, 1) : Evaluate(Ease, position / _duration);
        if constexpr (std::is_same_v<T, int>) {
            // The difference is taken in double because it may not fit an int, as from -2000000000
            // to 2000000000. The result is rounded: from 0 to 10, a share of 0.26 gives 3.
            const double way = static_cast<double>(_to) - _from;
            _set(static_cast<int>(std::nearbyint(_from + way * share)));
        } else {
            // Sets the exact end value, which interpolation might miss by rounding.
            _set(share == 1 ? _to : LerpUnclamped(_from, _to, share));
        }
    }

    std::function<T()> _get;  // empty if the start value is given
    std::function<void(T)> _set;
    T _from{}, _to;
    float _duration;
};

// `Begin` draws a path of random offsets around the original value, and `Apply` walks along it,
// easing each swing by itself. Further loops repeat the same path.
class ShakeTween final : public Tween {
public:
    ShakeTween(std::function<Vector3()> get, std::function<void(Vector3)> set, float duration,
               const ShakeSettings& settings)
        : _get(std::move(get)), _set(std::move(set)), _settings(settings), _duration(duration) {}

    float Duration() const override { return _duration; }

private:
    void Begin() override {
        _origin = _get();
        // With 10 shakes there are 11 points: zero, nine offsets that fade from 0.9 to 0.1 of the
        // strength, and zero again. Fewer than 2 shakes would leave no offset between the zeros.
        const int count = std::max(2, _settings.Vibrato);
        float angle = Random::Range(0.f, 360.f);
        _offsets = {Vector3::Zero};
        for (int i = 1; i < count; ++i) {
            const float strength =
                _settings.FadeOut ? 1 - static_cast<float>(i) / static_cast<float>(count) : 1;
            const float radians = angle * DegToRad;
            Vector3 way{std::cos(radians), std::sin(radians), 0};
            if (!_settings.IgnoreZ)
                way = Quaternion::AngleAxis(Random::Range(-90.f, 90.f), Vector3::Up) * way;
            _offsets.push_back(Scale(way, _settings.Strength) * strength);
            // Swings to roughly the opposite side: with a randomness of 90, by 90 to 270 degrees.
            angle += 180 + Random::Range(-_settings.Randomness, _settings.Randomness);
        }
        _offsets.push_back(Vector3::Zero);
    }
    void Apply(float position) override {
        const auto shakes = static_cast<float>(_offsets.size() - 1);
        const float at = _duration > 0 ? Clamp01(position / _duration) * shakes : shakes;
        // At the end, `at` equals the number of shakes, say 10 for 11 points. Limiting the index
        // to 9 keeps `i + 1` in range, and the share is then 1.
        const size_t i = std::min(static_cast<size_t>(at), _offsets.size() - 2);
        const float share = Evaluate(Ease, at - static_cast<float>(i));
        _set(_origin + Lerp(_offsets[i], _offsets[i + 1], share));
    }

    std::function<Vector3()> _get;
    std::function<void(Vector3)> _set;
    ShakeSettings _settings;
    float _duration;
    Vector3 _origin;
    std::vector<Vector3> _offsets;
};

template <class T, class... Args>
std::shared_ptr<T> Start(Args&&... args) {
    auto tween = std::make_shared<T>(std::forward<Args>(args)...);
    World::Current().Tweens.Add(tween);
    return tween;
}

}  // namespace

Tween::Tween() : IgnoreTimeScale(World::Current().Tweens.IgnoreTimeScale) {}

float Tween::TotalDuration() const {
    return Delay + Duration() * static_cast<float>(std::max(1, Loops));
}

void Tween::Seek(float time) {
    if (_killed) return;
    if (time < Delay) {
        if (_started) {  // rewound to before its start
            Apply(0);
            // Lets `Begin` and `OnStart` run again once the delay has passed.
            _started = _complete = false;
            _loop = 0;
        }
        return;
    }
    if (!_started) {
        // Set first, so that a `Goto` in `OnStart` doesn't begin the tween again.
        _started = true;
        Begin();
        Call(OnStart);
    }

    const float duration = Duration();
    // Without a duration, even an endless tween has just one loop.
    const int loops = Loops == 0 || duration <= 0 ? 1 : Loops;
    const float position = time - Delay;
    int loop = duration <= 0 ? 1 : static_cast<int>(position / duration);
    // Compare with the total duration: after subtracting the delay, `position` may be rounded down
    // and never reach the end.
    if (loops > 0) loop = time >= TotalDuration() ? loops : std::min(loop, loops);
    // A sequence goes on seeking parts that are over; this keeps their callbacks from running
    // again.
    if (_complete && loop == loops) return;

    // The position at which a loop ends: with `BackAndForth`, every second loop runs backwards to
    // 0.
    const auto endOf = [&](int i) {
        return LoopType == LoopType::BackAndForth && i % 2 == 1 ? 0 : duration;
    };
    // Finishes each loop that this jump passes, so a long frame still applies their end values and
    // calls `OnStepComplete` for each, unless a callback kills the tween. After a jump backwards
    // there is nothing to finish.
    while (_loop < loop && !_killed) {
        Apply(endOf(_loop));
        ++_loop;
        // For a sequence, this rewinds the parts so that they can play again.
        if (_loop != loops && LoopType == LoopType::Restart) Apply(0);
        Call(OnStepComplete);
    }
    _loop = loop;
    if (_killed) return;
    _complete = _loop == loops;
    if (!_complete) {
        const float inLoop = position - static_cast<float>(_loop) * duration;
        // Gives `inLoop` in a forward loop and `duration - inLoop` in a backward one: 0.5 seconds
        // into a backward loop of 2 seconds is position 1.5.
        Apply(std::abs((duration - endOf(_loop)) - inLoop));
    }
    Call(OnUpdate);
    if (_complete) Call(OnComplete);
}

void Tween::Prepare(bool all) {
    all |= FillsBackwards;
    if (IsPlaying() && !_started && (all || Delay <= 0)) ApplyStart(all);
}

// `Step` adds to `_elapsed`, so it has to follow the jump.
void Tween::Goto(float time) { Seek(_elapsed = time); }

void Tween::Complete() {
    if (_killed || _complete || Loops < 0) return;
    Goto(TotalDuration());
    // A part stays alive, because its sequence may play it again.
    if (AutoRelease && !_isPart) Kill();
}

void Tween::Kill(bool complete) {
    if (complete) Complete();
    // `Complete` may have killed the tween already, and `OnKill` must run only once.
    if (_killed) return;
    _killed = true;
    KillParts();
    Call(OnKill);
}

// The end is computed here, so the part's delay and loops have to be set before. `_isPart` makes
// the runner drop the tween. `upper_bound` places it behind parts with the same start, which keeps
// them in the order of insertion.
void Sequence::Insert(float at, TweenPtr part) {
    part->_isPart = true;
    _lastStart = at;
    const float end = at + part->TotalDuration();
    _duration = std::max(_duration, end);
    const auto after = std::upper_bound(_parts.begin(), _parts.end(), at,
                                        [](float start, const Part& p) { return start < p.Start; });
    _parts.insert(after, {at, end, std::move(part)});
}

void Sequence::AppendInterval(float seconds) {
    // A `Join` after this starts together with the interval, an `Append` after its end.
    _lastStart = _duration;
    _duration += seconds;
}

void Sequence::InsertCallback(float at, std::function<void()> callback) {
    // Has no duration, so it completes as soon as the sequence reaches its start.
    auto part = std::make_shared<Tween>();
    part->OnComplete = std::move(callback);
    Insert(at, std::move(part));
}

void Sequence::Seek(const Part& part, float position) {
    // Copy the pointer, because a callback may add parts or kill the sequence.
    const TweenPtr content = part.Content;
    const float time = position - part.Start;
    // Past its end, a part gets at least its total duration. The subtraction may be rounded to
    // just below that, and the part would then never complete.
    content->Seek(position < part.End ? time : std::max(time, content->TotalDuration()));
}

void Sequence::Apply(float position) {
    const bool back = position < _position;
    _position = position;
    if (back) {
        for (size_t i = _parts.size(); i-- > 0;) {
            // At 0, each part gets a time before its start, which resets it; one that starts at 0
            // would otherwise remain started. Going from last to first lets the earliest of
            // several parts with the same value prevail.
            Seek(_parts[i], position > 0 ? position : _parts[i].Start - 1);
        }
    } else {
        for (size_t i = 0; i < _parts.size() && _parts[i].Start <= position; ++i) {
            Seek(_parts[i], position);
        }
    }
}

// Begins with the last part, so that the first of several tweens of the same value prevails.
void Sequence::ApplyStart(bool all) {
    for (size_t i = _parts.size(); i-- > 0;) {
        if (all || _parts[i].Start <= 0) _parts[i].Content->Prepare(all);
    }
}

void Sequence::KillParts() {
    for (const Part& part : _parts) part.Content->Kill();
}

void TweenRunner::KillTarget(const void* target, bool complete) {
    const auto killIn = [&](const std::vector<TweenPtr>& tweens) {
        // Callbacks may add tweens and so reallocate `_added`, hence the index and the copied
        // pointer.
        for (size_t i = 0; i < tweens.size(); ++i) {
            const TweenPtr tween = tweens[i];
            if (tween->Target == target && !tween->_isPart) tween->Kill(complete);
        }
    };
    killIn(_tweens);
    killIn(_added);
}

void TweenRunner::Step(float delta, float unscaledDelta) {
    for (size_t i = 0; i < _tweens.size(); ++i) {
        const TweenPtr tween = _tweens[i];
        if (tween->_isPart || !tween->IsPlaying()) continue;
        Guard(tween->_killed, [&] {
            tween->_elapsed += (tween->IgnoreTimeScale ? unscaledDelta : delta) * tween->TimeScale;
            tween->Seek(tween->_elapsed);
            if (tween->_complete && tween->AutoRelease) tween->Kill();
        });
    }
    // A completed tween without `AutoRelease` stays as long as someone else holds a pointer to it,
    // so it can be rewound.
    std::erase_if(_tweens, [](const TweenPtr& t) {
        return t->_isPart || t->_killed || (t->_complete && t.use_count() == 1);
    });
    ApplyStartValues();
    for (TweenPtr& tween : _added) _tweens.push_back(std::move(tween));
    _added.clear();
}

bool TweenRunner::ApplyStartValues() {
    for (size_t i = 0; i < _added.size(); ++i) {
        const TweenPtr tween = _added[i];
        if (!tween->_isPart) Guard(tween->_killed, [&] { tween->Prepare(false); });
    }
    return !_added.empty();
}

// `T` is deduced from `get` alone, so `to` may have another type that converts to it. The body is
// visible only in this file, hence the explicit instantiations.
template <class T>
TweenPtr TweenTo(std::function<T()> get, std::function<void(T)> set, std::type_identity_t<T> to,
                 float duration) {
    return Start<ValueTween<T>>(std::move(get), std::move(set), to, duration);
}
template TweenPtr TweenTo(std::function<float()>, std::function<void(float)>, float, float);
template TweenPtr TweenTo(std::function<int()>, std::function<void(int)>, int, float);
template TweenPtr TweenTo(std::function<Vector2()>, std::function<void(Vector2)>, Vector2, float);
template TweenPtr TweenTo(std::function<Vector3()>, std::function<void(Vector3)>, Vector3, float);

template <class T>
TweenPtr TweenFromTo(T from, std::function<void(T)> set, std::type_identity_t<T> to,
                     float duration) {
    return Start<ValueTween<T>>(from, std::move(set), to, duration);
}
template TweenPtr TweenFromTo(float, std::function<void(float)>, float, float);
template TweenPtr TweenFromTo(int, std::function<void(int)>, int, float);
template TweenPtr TweenFromTo(Vector2, std::function<void(Vector2)>, Vector2, float);
template TweenPtr TweenFromTo(Vector3, std::function<void(Vector3)>, Vector3, float);

TweenPtr TweenShake(std::function<Vector3()> get, std::function<void(Vector3)> set, float duration,
                    const ShakeSettings& settings) {
    return Start<ShakeTween>(std::move(get), std::move(set), duration, settings);
}

std::shared_ptr<Sequence> TweenSequence() { return Start<Sequence>(); }

TweenPtr DelayedCall(float delay, std::function<void()> call, bool ignoreTimeScale) {
    // A tween without a duration completes when its delay is over. `Start` only queues it, so
    // there is still time to make the settings.
    auto tween = Start<Tween>();
    tween->Delay = delay;
    tween->IgnoreTimeScale = ignoreTimeScale;
    tween->OnComplete = std::move(call);
    return tween;
}

}  // namespace engine
