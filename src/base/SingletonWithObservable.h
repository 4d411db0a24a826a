#pragma once

#include "base/Exception.h"
#include "base/Observable.h"

namespace base {

/// What exists once in the program, is made at a known point, can be torn down and made again, and
/// can be followed meanwhile. A class derives from this with itself as `Klass`, and with the types
/// of the arguments that its making takes. Main thread.
template <class Klass, class... Args>
class SingletonWithObservable {
public:
    class NotInitialized : public Exception {
    public:
        using Base = Exception;
        NotInitialized() : Exception("The instance doesn't exist") {}
    };

    virtual ~SingletonWithObservable() = default;

    static Klass& Instance() {
        const auto instance = Current().subject.Value();
        return instance ? *instance : throw NotInitialized();
    }

    static bool IsInitialized() { return Current().subject.Value() != nullptr; }

    /// Each instance, and null whenever there is none any more; nothing before the first.
    static Observable<std::shared_ptr<Klass>> AsObservable() {
        return Current().subject.Where([](const auto&) { return Current().hasBeen; });
    }

    static Klass& Initialize()
        requires(sizeof...(Args) == 0)
    {
        return Publish(std::make_shared<Klass>());
    }

    static Klass& Initialize(Args... args,
                             const std::function<std::shared_ptr<Klass>(Args...)>& creator)
        requires(sizeof...(Args) > 0)
    {
        return Publish(creator(std::move(args)...));
    }

    /// Made on first use.
    static Klass& Get()
        requires(sizeof...(Args) == 0)
    {
        return IsInitialized() ? Instance() : Initialize();
    }

    /// Ends this instance, which is destroyed here unless somebody else holds it.
    void Dispose() {
        if (std::exchange(_disposed, true)) {
            return;
        }
        const auto current = Current().subject.Value();
        OnDispose();
        if (current.get() == this) {
            Current().subject.OnNext(nullptr);
        }
    }

protected:
    SingletonWithObservable() = default;

    /// Releases what the instance holds.
    virtual void OnDispose() {}

private:
    struct State {
        BehaviorSubject<std::shared_ptr<Klass>> subject;
        bool hasBeen = false;
    };

    /// Never destroyed: the order in which a program's statics end is anybody's guess.
    static State& Current() {
        static State& state = *new State();
        return state;
    }

    static Klass& Publish(std::shared_ptr<Klass> instance) {
        Current().hasBeen = true;
        Current().subject.OnNext(instance);
        return *instance;
    }

    bool _disposed = false;
};

}  // namespace base
