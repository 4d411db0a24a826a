#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <typeindex>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "base/SingletonWithObservable.h"
#include "engine/core/GameServices.h"

namespace ui {

/// One kind of toast: where its data comes from, and what is shown of it. `T` is a plain record.
/// A producer passes an event over by giving none.
template <class T>
class IToastHandler {
public:
    using Data = std::shared_ptr<const T>;
    virtual ~IToastHandler() = default;
    virtual std::function<void(const T&)> MakeConsumer() = 0;
    virtual base::Observable<Data> MakeProducer() = 0;
};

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
    void Shutdown() override {}

    bool Silent() const { return _silent; }
    /// Delivers what has waited, or takes away what is on show.
    void SetSilent(bool silent);

    /// None takes it off.
    void SetPresenter(IToastPresenter* presenter) { _presenter = presenter; }

    /// The handler lives as long as the service.
    template <class T>
    void RegisterToastHandlers(std::shared_ptr<IToastHandler<T>> handler) {
        RegisterToastConsumer<T>(handler->MakeConsumer());
        RegisterToastProducer<T>(handler->MakeProducer());
        _handlers.push_back(std::move(handler));
    }
    /// Before the producer of the type yields anything: what nobody consumes is dropped.
    template <class T>
    void RegisterToastConsumer(std::function<void(const T&)> consumer) {
        Consumers& consumers = _consumers[typeid(T)];
        if (!consumers) consumers = std::make_shared<std::vector<Consumer>>();
        consumers->push_back([consumer = std::move(consumer)](const void* data) {
            consumer(*static_cast<const T*>(data));
        });
    }
    template <class T>
    void RegisterToastProducer(const base::Observable<std::shared_ptr<const T>>& producer) {
        _producers.Add(producer.Subscribe(
            [this](const std::shared_ptr<const T>& data) { OnToastProduced(typeid(T), data); }));
    }

protected:
    void OnDispose() override;

private:
    using Consumer = std::function<void(const void*)>;
    using Consumers = std::shared_ptr<std::vector<Consumer>>;

    void OnToastProduced(std::type_index type, std::shared_ptr<const void> data);

    bool _silent = true;
    IToastPresenter* _presenter = nullptr;
    std::map<std::type_index, Consumers> _consumers;
    std::deque<std::function<void()>> _waiting;
    std::vector<std::shared_ptr<void>> _handlers;
    base::DisposableCollection _producers;
};

}  // namespace ui
