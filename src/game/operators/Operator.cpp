/*
 * Routes messages to their handlers, through a queue or beside it. `Enqueue` looks up the entry
 * and asks its rate limiter, then `Push` queues the message or starts it at once, and a single
 * `Pump` coroutine takes the queued ones in order. Both ways end in `HandleQueued`, which releases
 * the limiter's key after `Handle` has run the handler and the callbacks. `Process` goes straight
 * to `Handle`. `_mutex` guards the queue, the pending answer and the two flags.
 */
#include "game/operators/Operator.h"

#include "base/Cancellation.h"
#include "base/ClassName.h"
#include "base/Clock.h"
#include "base/MainThread.h"
#include "base/WorkerPool.h"
#include "engine/device/Log.h"

namespace game {

/// Timeout after which the queue no longer waits for a handler. Longer than any call takes.
static constexpr base::Ticks Patience = std::chrono::minutes(1);

void Operator::Register(const std::type_info& type, EntryPtr entry) {
    if (!_handlers.TryAdd(type, std::move(entry))) {
        engine::Log::Error("Handler for type " + base::ClassName(type) + " already registered");
    }
}

Operator::EntryPtr Operator::FindHandler(const ui::IUIMessage& message) const {
    return _handlers.Find(typeid(message)).value_or(nullptr);
}

void Operator::Enqueue(ui::UICommand command) {
    if (!command.Message) return;
    const ui::IUIMessage& message = *command.Message;
    const EntryPtr handler = FindHandler(message);
    if (!handler) {
        engine::Log::Warning("No handler registered for message of type " +
                             base::ClassName(typeid(message)));
        return;
    }
    // Left to listeners: no warning, and the sender's callbacks aren't called.
    if (!handler->Handle) return;
    Queued queued{handler, std::move(command), handler->Key ? handler->Key(message) : ""};
    if (!handler->Limiter) return Push(std::move(queued));
    const std::string key = queued.Key;
    // The operator owns the limiter through its entries, so a strong pointer in a callback that
    // waits there would form a cycle.
    handler->Limiter->Admit(key, [weak = weak_from_this(), queued = std::move(queued)] {
        if (const auto self = weak.lock()) self->Push(queued);
    });
}

void Operator::Push(Queued queued) {
    const Entry& handler = *queued.Handler;
    // Decided before locking, because `IsBesideQueue` is the handler's code: if it enqueued a
    // message itself, it would lock `_mutex` twice.
    const bool isBesideQueue =
        handler.BesideQueue ||
        (handler.IsBesideQueue && handler.IsBesideQueue(*queued.Command.Message));
    {
        const std::lock_guard lock(_mutex);
        if (_isDisposed) return;
        if (!isBesideQueue) {
            _queue.push_back(std::move(queued));
            // The sender that sets the flag starts the pump; later ones just leave their message
            // for it.
            if (std::exchange(_isPumping, true)) return;
        }
    }
    base::FireAndForget(isBesideQueue ? HandleBesideQueue(std::move(queued), _onError)
                                      : Pump(shared_from_this()));
}

std::optional<Operator::Queued> Operator::Pop() {
    const std::lock_guard lock(_mutex);
    if (_queue.empty()) return std::nullopt;
    std::optional next(std::move(_queue.front()));
    _queue.pop_front();
    return next;
}

void Operator::WaitFor(base::Task<> answer) {
    const std::lock_guard lock(_mutex);
    _answer = std::move(answer);
}

base::Task<> Operator::TakeAnswer() {
    const std::lock_guard lock(_mutex);
    return std::exchange(_answer, {});
}

base::Task<> Operator::Pump(std::shared_ptr<Operator> self) {
    co_await base::SwitchToWorker();
    for (;;) {
        self->_isProcessing.OnNext(true);
        while (const auto next = self->Pop()) {
            const base::Task<> handled = HandleQueued(*next, self->_onError);
            base::Task<> answer;
            // Waits for the handler, but at most a minute unless it has asked a question. Example:
            // asked at 0:10 and answered at 5:00. The first wait ends at 1:00 and takes the
            // answer's task, the next round waits for it until 5:00, and the queue moves on at
            // 6:00 if the handler still runs. Taking the task also keeps it from delaying the next
            // message.
            do {
                if (answer) co_await base::WhenAny(handled, answer);
                base::CancellationSource over;
                co_await base::WhenAny(handled, base::Delay(Patience, over.Token()));
                over.Cancel();
                answer = self->TakeAnswer();
            } while (answer && !handled.IsDone());
        }
        self->_isProcessing.OnNext(false);
        // A message may have arrived since the last `Pop`. Checking the queue and clearing the
        // flag under one lock ensures that `Push` either has its message seen here or starts a new
        // pump.
        const std::lock_guard lock(self->_mutex);
        if (self->_queue.empty()) {
            self->_isPumping = false;
            co_return;
        }
    }
}

base::Task<> Operator::HandleBesideQueue(Queued queued, ErrorHandler onError) {
    co_await base::SwitchToWorker();  // let the sender continue first
    co_await HandleQueued(std::move(queued), std::move(onError));
}

base::Task<> Operator::HandleQueued(Queued queued, ErrorHandler onError) {
    try {
        co_await Handle(queued.Handler, queued.Command, std::move(onError));
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "A callback of a message failed");
    }
    if (queued.Handler->Limiter) queued.Handler->Limiter->Release(queued.Key);
}

base::Task<bool> Operator::Handle(EntryPtr entry, ui::UICommand command, ErrorHandler onError) {
    const ui::IUIMessage& message = *command.Message;
    // Kept for later, since `co_await` isn't allowed in a catch block.
    std::exception_ptr error;
    try {
        if (entry->OnMainThread) co_await base::SwitchToMainThread();
        co_await entry->Handle(message);
        co_await base::SwitchToMainThread();
        // If one of these callbacks throws, the message counts as failed, and the error path below
        // runs too.
        if (entry->OnComplete) entry->OnComplete(message);
        if (command.OnComplete) command.OnComplete(message);
        co_return true;
    } catch (...) {
        error = std::current_exception();
    }
    co_await onError(command.Message, error);
    co_await base::SwitchToMainThread();
    if (entry->OnError) entry->OnError(message);
    if (command.OnError) command.OnError(message, error);
    co_return false;
}

base::Task<bool> Operator::Process(ui::UICommand command) {
    const EntryPtr handler = command.Message ? FindHandler(*command.Message) : nullptr;
    if (!handler || !handler->Handle) co_return false;
    co_return co_await Handle(handler, std::move(command), _onError);
}

void Operator::DropWaiting() {
    std::deque<Queued> dropped;
    {
        const std::lock_guard lock(_mutex);
        dropped.swap(_queue);
    }
    // Dropped messages don't reach `HandleQueued`, so their keys are released here, after
    // unlocking.
    for (const Queued& each : dropped) {
        if (each.Handler->Limiter) each.Handler->Limiter->Release(each.Key);
    }
}

void Operator::Dispose() {
    const std::lock_guard lock(_mutex);
    _isDisposed = true;
    _queue.clear();
}

}  // namespace game
