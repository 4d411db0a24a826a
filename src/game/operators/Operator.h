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

/// Options for the handler of messages of class `T`.
template <class T>
struct HandlerOptions {
    /// Starts the handler on the main thread, where it can access the game's state, or else on a
    /// worker thread.
    bool OnMainThread = true;
    /// Handles the messages immediately, in parallel to the queue, and without affecting
    /// `IsProcessing`. Intended for handlers that wait for the player, and for work that nobody
    /// waits for.
    bool BesideQueue = false;
    /// Selects the messages to be handled beside the queue, if that applies only to some of them.
    std::function<bool(const T&)> IsBesideQueue;
    // Called on the main thread before the sender's callbacks.
    std::function<void(const T&)> OnComplete, OnError;
    std::optional<game::RateLimit> RateLimit;
    /// Messages with different keys are limited separately.
    std::function<std::string(const T&)> RateLimitKey;
};

/// Returns an `OnComplete` or `OnError` function that passes `succeeded` to the message's
/// `Callback`.
inline auto TellCallback(bool succeeded) {
    return [succeeded](const auto& message) {
        if (message.Callback) message.Callback(succeeded);
    };
}

/// The message bus. It passes each message to the one handler registered for exactly its class.
/// Messages, including their callbacks, are handled one after the other, without blocking the
/// senders. Some handlers run beside this queue, and a handler that takes longer than a minute no
/// longer blocks it. Must be created with `std::make_shared`. Thread-safe.
class Operator : public std::enable_shared_from_this<Operator> {
public:
    /// Called for each message that failed, before the sender's callbacks.
    using ErrorHandler =
        std::function<base::Task<>(const ui::UIMessagePtr&, const std::exception_ptr&)>;

    explicit Operator(ErrorHandler onError) : _onError(std::move(onError)) {}

    /// Registers the handler for a class of messages. It returns nothing or a task; if it is a
    /// coroutine, it must take the message by value. If the class already has a handler, an error
    /// is logged and the new one is ignored.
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

    /// Declares that messages of class `T` need no handler, because subscribers process them.
    template <class T>
    void LeaveToListeners() {
        Register(typeid(T), std::make_shared<Entry>());
    }

    /// Queues a message. If it has no handler, a warning is logged and the sender's callbacks
    /// aren't called.
    void Enqueue(ui::UICommand command);
    /// Handles a message immediately, without the queue and the rate limits. Handlers use it for
    /// follow-up messages. Returns true if the message has a handler and that has succeeded.
    base::Task<bool> Process(ui::UICommand command);

    /// Tells the queue that the handler of the current message has asked the player a question. The
    /// queue then also waits for `answer`, and up to a minute after it.
    void WaitFor(base::Task<> answer);

    /// True while messages are queued or being handled. Emitted on worker threads.
    base::Observable<bool> IsProcessing() const { return _isProcessing.DistinctUntilChanged(); }

    /// Drops all queued messages without calling the sender's callbacks. Used at logout.
    void DropWaiting();
    /// Drops all queued messages and ignores new ones.
    void Dispose();

private:
    struct Entry {
        // Empty for messages that are left to listeners.
        std::function<base::Task<>(const ui::IUIMessage&)> Handle;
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
    /// Handles queued messages until the queue is empty.
    static base::Task<> Pump(std::shared_ptr<Operator> self);
    static base::Task<> HandleBesideQueue(Queued queued, ErrorHandler onError);
    static base::Task<> HandleQueued(Queued queued, ErrorHandler onError);
    /// Returns true if the handler has succeeded.
    static base::Task<bool> Handle(EntryPtr entry, ui::UICommand command, ErrorHandler onError);

    const ErrorHandler _onError;
    base::ConcurrentMap<std::type_index, EntryPtr> _handlers;
    const base::BehaviorSubject<bool> _isProcessing;
    std::mutex _mutex;  // guards the members below
    std::deque<Queued> _queue;
    base::Task<> _answer;
    bool _isPumping = false;
    bool _isDisposed = false;
};

}  // namespace game
