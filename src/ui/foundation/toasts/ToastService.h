#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <typeindex>
#include <vector>

#include "base/SingletonWithObservable.h"
#include "engine/core/GameServices.h"

namespace ui {

/// What shows the toasts.
class IToastPresenter {
public:
    virtual ~IToastPresenter() = default;
    /// Takes away the toasts on show, and forgets the waiting ones.
    virtual void CancelAndClear() = 0;
};

/// Carries toasts from where they arise to what shows them. While it is silent, as before the home
/// screen is there, they wait. Main thread.
class ToastService final : public base::SingletonWithObservable<ToastService>,
                           public engine::IGameService {
public:
    static constexpr const char* ServiceName = "ToastService";

    void Initialize(engine::IGameServiceProvider&) override {}
    void Shutdown() override { Dispose(); }

    bool Silent() const { return _silent; }
    /// Delivers what has waited, or takes away what is on show.
    void SetSilent(bool silent);

    /// Takes away what is on show, and forgets what waits.
    void Clear();

    /// None takes it off.
    void SetPresenter(IToastPresenter* presenter) { _presenter = presenter; }

    /// `T` is a plain record, one for each kind of toast. Before any is produced: what nobody
    /// consumes is dropped.
    template <class T>
    void RegisterToastConsumer(std::function<void(const T&)> consumer) {
        Consumers& consumers = _consumers[typeid(T)];
        if (!consumers) consumers = std::make_shared<std::vector<Consumer>>();
        consumers->push_back([consumer = std::move(consumer)](const void* data) {
            consumer(*static_cast<const T*>(data));
        });
    }
    template <class T>
    void ProduceToast(T data) {
        OnToastProduced(typeid(T), std::make_shared<const T>(std::move(data)));
    }

protected:
    void OnDispose() override { Clear(); }

private:
    using Consumer = std::function<void(const void*)>;
    using Consumers = std::shared_ptr<std::vector<Consumer>>;

    void OnToastProduced(std::type_index type, std::shared_ptr<const void> data);

    bool _silent = true;
    IToastPresenter* _presenter = nullptr;
    std::map<std::type_index, Consumers> _consumers;
    std::deque<std::function<void()>> _waiting;
};

}  // namespace ui
