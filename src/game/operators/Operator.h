#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <typeindex>

#include "base/ConcurrentMap.h"
#include "base/Observable.h"
#include "base/Task.h"
#include "game/operators/RateLimit.h"
#include "ui/core/store/GameUIManager.h"

namespace game {

/// How an operator handles the messages of class `T`.
template <class T>
struct HandlerOptions {
    /// Where the handler begins: where the game's state is, or on a worker.
    bool OnMainThread = true;
    /// Begins at once, whatever else is being handled, and doesn't count as processing: for what
    /// waits for the player, and for what nobody waits for.
    bool BesideQueue = false;
    /// Where only some messages do: which ones.
    std::function<bool(const T&)> IsBesideQueue;
    // These run before those of the sender, on the main thread.
    std::function<void(const T&)> OnComplete, OnError;
    std::optional<game::RateLimit> RateLimit;
    /// Messages with different keys don't limit each other.
    std::function<std::string(const T&)> RateLimitKey;
};

/// An `OnComplete` or `OnError` that tells the message's `Callback` whether it has succeeded.
inline auto TellCallback(bool succeeded) {
    return [succeeded](const auto& message) {
        if (message.Callback) message.Callback(succeeded);
    };
}

/// The message bus: brings each message to the one handler for exactly its class. It handles one
/// message after the other, callbacks included, while the senders go on; only some handlers run
/// beside that queue, and one that takes a minute lets the others pass. Lives by
/// `std::make_shared`. Any thread.
class Operator : public std::enable_shared_from_this<Operator> {
public:
    /// Learns of each message that failed, before those who sent it.
    using ErrorHandler =
        std::function<base::Task<>(const ui::UIMessagePtr&, const std::exception_ptr&)>;

    explicit Operator(ErrorHandler onError) : _onError(std::move(onError)) {}

    /// The handler returns nothing or a task; one that is a coroutine takes its message by value. A
    /// second handler for a class is logged and ignored.
    template <class T, class F>
    void On(F handler, HandlerOptions<T> options = {}) {
        auto entry = std::make_shared<Entry>();
        entry->Handle = [handler = std::move(handler)](const ui::IUIMessage& message) {
            const T& typed = static_cast<const T&>(message);
            if constexpr (std::is_void_v<std::invoke_result_t<const F&, const T&>>) {
                handler(typed);
                return base::Task<>::FromResult();
            } else {
                return handler(typed);
            }
        };
        entry->OnMainThread = options.OnMainThread;
        entry->BesideQueue = options.BesideQueue;
        entry->IsBesideQueue = Untyped(std::move(options.IsBesideQueue));
        entry->OnComplete = Untyped(std::move(options.OnComplete));
        entry->OnError = Untyped(std::move(options.OnError));
        if (options.RateLimit) entry->Limiter = std::make_shared<RateLimiter>(*options.RateLimit);
        entry->Key = Untyped(std::move(options.RateLimitKey));
        Register(typeid(T), std::move(entry));
    }

    /// Messages of class `T` are for those who listen to them by themselves.
    template <class T>
    void LeaveToListeners() {
        Register(typeid(T), std::make_shared<Entry>());
    }

    /// A message without a handler is logged; nobody calls its sender back.
    void Enqueue(ui::UICommand command);
    /// At once, past the queue and the limits, as handlers do with what follows from their message.
    /// Whether there is a handler and it has succeeded.
    base::Task<bool> Process(ui::UICommand command);

    /// The player was asked about what is being handled: the others wait for his answer too, and a
    /// minute after it.
    void WaitFor(base::Task<> answer);

    /// Whether messages wait or are being handled. Published by workers.
    base::Observable<bool> IsProcessing() const { return _isProcessing.DistinctUntilChanged(); }

    /// What waits now is never handled, and nobody calls its sender back: the player who wanted it
    /// has logged out.
    void DropWaiting();
    /// Nothing that still waits is handled.
    void Dispose();

private:
    struct Entry {
        std::function<base::Task<>(const ui::IUIMessage&)> Handle;  // none for listeners' messages
        bool OnMainThread = true, BesideQueue = false;
        std::function<bool(const ui::IUIMessage&)> IsBesideQueue;
        std::function<void(const ui::IUIMessage&)> OnComplete, OnError;
        std::shared_ptr<RateLimiter> Limiter;
        std::function<std::string(const ui::IUIMessage&)> Key;
    };
    using EntryPtr = std::shared_ptr<const Entry>;
    struct Queued {
        EntryPtr Handler;
        ui::UICommand Command;
        std::string Key;
    };

    template <class T, class R>
    static std::function<R(const ui::IUIMessage&)> Untyped(std::function<R(const T&)> typed) {
        if (!typed) return {};
        return [typed = std::move(typed)](const ui::IUIMessage& message) {
            return typed(static_cast<const T&>(message));
        };
    }

    void Register(const std::type_info& type, EntryPtr entry);
    EntryPtr FindHandler(const ui::IUIMessage& message) const;
    void Push(Queued queued);
    std::optional<Queued> Pop();
    base::Task<> TakeAnswer();
    /// Runs while there is something in the queue.
    static base::Task<> Pump(std::shared_ptr<Operator> self);
    static base::Task<> HandleBesideQueue(Queued queued, ErrorHandler onError);
    static base::Task<> HandleQueued(Queued queued, ErrorHandler onError);
    /// Whether the handler has succeeded.
    static base::Task<bool> Handle(EntryPtr entry, ui::UICommand command, ErrorHandler onError);

    const ErrorHandler _onError;
    base::ConcurrentMap<std::type_index, EntryPtr> _handlers;
    const base::BehaviorSubject<bool> _isProcessing;
    std::mutex _mutex;  // guards what follows
    std::deque<Queued> _queue;
    base::Task<> _answer;
    bool _isPumping = false;
    bool _isDisposed = false;
};

}  // namespace game
