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

/// Shows the toasts.
class IToastPresenter {
public:
    virtual ~IToastPresenter() = default;
    /// Removes the visible toasts and discards the waiting ones.
    virtual void CancelAndClear() = 0;
};

/// Passes toasts from the code that produces them to the consumers that show them. While the
/// service is silent, for example until the home screen has appeared, toasts are queued. Main
/// thread.
class ToastService final : public base::SingletonWithObservable<ToastService>,
                           public engine::IGameService {
public:
    static constexpr const char* ServiceName = "ToastService";

    void Initialize(engine::IGameServiceProvider&) override {}
    void Shutdown() override { Dispose(); }

    bool Silent() const { return _silent; }
    /// `false` delivers the queued toasts, `true` removes the visible ones.
    void SetSilent(bool silent);

    /// Removes the visible toasts and discards the queued ones.
    void Clear();

    /// Null removes the presenter.
    void SetPresenter(IToastPresenter* presenter) { _presenter = presenter; }

    /// Registers a consumer for one kind of toast. `T` is a plain struct. Register consumers before
    /// the first toast is produced, since toasts without a consumer are dropped.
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
