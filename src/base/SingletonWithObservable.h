#pragma once

#include "base/Exception.h"
#include "base/Observable.h"

namespace base {

/// A base class for singletons that are created at a defined time, can be disposed and created
/// again, and can be observed. `Klass` is the derived class and `Args` are the types of its
/// creation arguments. Main thread only.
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

    /// Yields each instance, and null after an instance is disposed. Yields nothing before the
    /// first instance.
    static Observable<std::shared_ptr<Klass>> AsObservable() {
        return Current().subject.Where([](const auto&) { return Current().hasBeen; });
    }

    static Klass& Initialize() requires(sizeof...(Args) == 0) {
        return Publish(std::make_shared<Klass>());
    }

    static Klass& Initialize(Args... args, const std::function<std::shared_ptr<Klass>(Args...)>&
                                               creator) requires(sizeof...(Args) > 0) {
        return Publish(creator(std::move(args)...));
    }

    /// Returns the instance. Creates it on the first call.
    static Klass& Get() requires(sizeof...(Args) == 0) {
        return IsInitialized() ? Instance() : Initialize();
    }

    /// Disposes this instance. It is destroyed immediately unless someone else holds a reference.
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

    /// Override it to release the instance's resources.
    virtual void OnDispose() {}

private:
    struct State {
        BehaviorSubject<std::shared_ptr<Klass>> subject;
        bool hasBeen = false;
    };

    /// Never destroyed, because static objects are destroyed in an unspecified order.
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
