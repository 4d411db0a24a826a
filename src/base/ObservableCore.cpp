/*
 * Delivers type-erased items from subjects to sinks and links operators into chains. A SubjectCore
 * with a copy function appends each item to a linked list, in which every subscriber's entry
 * remembers the node it saw last; CatchUp brings an entry up to date from there. Without a copy
 * function, Next hands the caller's pointer straight to the sinks. Sinks are called without
 * holding the subject's mutex, so that they may publish, subscribe or unsubscribe themselves. Link
 * and Upstream make sure that a stream ends once.
 */
#include "base/ObservableCore.h"

#include "base/Unhandled.h"

namespace base::detail {

/// Rethrows the first error to the publisher and reports the others, so that a failing subscriber
/// doesn't keep the item from the rest.
class SubjectCore::Errors {
public:
    void Add(const std::exception_ptr& error) {
        if (_first) {
            ReportUnhandled(error, "a subscriber");
        } else {
            _first = error;
        }
    }

    void Rethrow() const {
        if (_first) {
            std::rethrow_exception(_first);
        }
    }

private:
    std::exception_ptr _first;
};

/// Frees a long list in a loop, because recursive destructors could overflow the stack.
SubjectCore::Published::~Published() {
    // Each freed node has already given up its successor, so its own destructor has nothing to
    // follow. The loop stops at a node that someone else still holds, as that owner needs the rest
    // of the list.
    while (next && next.use_count() == 1) {
        // Synchronizes with the release by the last owner.
        std::atomic_thread_fence(std::memory_order_acquire);
        next = std::exchange(next->next, nullptr);
    }
}

Subscription SubjectCore::Subscribe(std::shared_ptr<Sink> sink) {
    const auto self = shared_from_this();  // a callback may release the subject
    const auto entry = std::make_shared<Entry>();
    entry->sink = std::move(sink);
    {
        std::lock_guard lock(_mutex);
        // If there is an item to replay, the entry starts at an extra node in front of it, so that
        // CatchUp delivers it first. Otherwise it starts at the newest node and gets only later
        // items.
        entry->seen = _latest->item ? std::make_shared<Published>(nullptr, _latest) : _latest;
        // Claims the entry before others can see it. A thread that publishes now leaves its item
        // to the CatchUp below, which keeps the replayed item first.
        entry->caller = std::this_thread::get_id();
        // After the end, the entry isn't listed, but CatchUp still gives it the latest item and
        // then the error or completion.
        if (!_finished) {
            Writable().push_back(entry);
        }
    }
    // The weak pointers keep a subscription from prolonging the life of the subject or the sink.
    Subscription subscription([core = weak_from_this(), weakEntry = std::weak_ptr(entry)] {
        if (const auto entry = weakEntry.lock()) {
            entry->ended = true;
            if (const auto self = core.lock()) {
                self->Remove(entry);
            }
        }
    });
    Errors errors;
    CatchUp(entry, errors);
    errors.Rethrow();
    return subscription;
}

void SubjectCore::Next(const void* item) {
    if (_copy) {
        Publish(_copy(item));
        return;
    }
    std::shared_ptr<Entries> entries;
    {
        std::lock_guard lock(_mutex);
        // Holding this pointer makes Writable copy the list instead of changing it, so the loop in
        // Deliver isn't disturbed by new or removed subscribers.
        entries = _entries;
    }
    Deliver(*entries, item);
}

void SubjectCore::Publish(Item item) {
    const auto self = shared_from_this();  // a callback may release the subject
    auto published = std::make_shared<Published>(std::move(item));
    std::shared_ptr<Entries> entries;
    {
        std::lock_guard lock(_mutex);
        if (_finished) {
            return;
        }
        // Entries that stand at the old newest node reach the new one through this pointer, so it
        // is set before `_latest` moves on.
        _latest->next = published;
        std::swap(_latest, published);  // the old item is destroyed after the lock is released
        entries = _entries;
    }
    Errors errors;
    for (const auto& entry : *entries) {
        CatchUp(entry, errors);
    }
    errors.Rethrow();
}

Item SubjectCore::Latest() const {
    std::lock_guard lock(_mutex);
    return _latest->item;
}

bool SubjectCore::HasObservers() const {
    std::lock_guard lock(_mutex);
    return !_entries->empty();
}

void SubjectCore::Deliver(const Entries& entries, const void* item) {
    Errors errors;
    for (const auto& entry : entries) {
        // Tested right before each call, because an earlier subscriber in this loop may have ended
        // this subscription.
        if (entry->ended) {
            continue;
        }
        try {
            entry->sink->Next(item);
        } catch (...) {
            errors.Add(std::current_exception());
        }
    }
    errors.Rethrow();
}

// Delivers everything the entry hasn't seen, then the end of the stream. Only one thread at a time
// does this for an entry, which keeps its items in order. A callback that publishes on the same
// thread gets in again, and the nested call delivers the new item before the outer loop continues.
void SubjectCore::CatchUp(const std::shared_ptr<Entry>& entry, Errors& errors) {
    const auto thisThread = std::this_thread::get_id();
    std::unique_lock lock(_mutex);
    if (entry->caller != std::thread::id() && entry->caller != thisThread) {
        return;  // the other thread also delivers the new items
    }
    entry->caller = thisThread;
    ++entry->calls;
    while (!entry->ended && (entry->seen->next || _finished)) {
        auto next = entry->seen->next;
        // Moves on before the sink is called, so that a nested call doesn't deliver this item
        // again.
        auto old = next ? std::exchange(entry->seen, next) : nullptr;
        if (!next) {
            // The end comes only when no items are left. Marking the entry first keeps a nested
            // call from reporting the end twice.
            entry->ended = true;
        }
        lock.unlock();
        try {
            if (next) {
                entry->sink->Next(next->item.get());
            } else {
                _error ? entry->sink->Error(_error) : entry->sink->Done();
            }
        } catch (...) {
            errors.Add(std::current_exception());
        }
        next = nullptr;  // destroy items without holding the lock
        old = nullptr;
        lock.lock();
    }
    // Only the outermost call gives up the entry. It does so under the same lock under which the
    // loop found nothing left, so an item that another thread left to this one can't be missed.
    if (--entry->calls == 0) {
        entry->caller = {};
    }
}

void SubjectCore::Finish(const std::exception_ptr& error) {
    const auto self = shared_from_this();  // a callback may release the subject
    auto entries = std::make_shared<Entries>();
    {
        std::lock_guard lock(_mutex);
        if (_finished) {
            return;
        }
        _finished = true;
        _error = error;
        // Takes the entries out of the subject, so that their sinks are released once this call is
        // done with them.
        std::swap(_entries, entries);
    }
    Errors errors;
    for (const auto& entry : *entries) {
        CatchUp(entry, errors);
    }
    errors.Rethrow();
}

void SubjectCore::Remove(const std::shared_ptr<Entry>& entry) {
    std::lock_guard lock(_mutex);
    // Doesn't destroy the entry, which the caller holds. Its callbacks may own subscriptions of
    // this subject.
    std::erase(Writable(), entry);
}

/// Returns the list for modification. If a publisher is iterating over it, replaces it with a copy
/// first.
SubjectCore::Entries& SubjectCore::Writable() {
    // Both callers hold the mutex. Publishers take their reference under it too, so a count of 1
    // can't grow while the list is being changed.
    if (_entries.use_count() > 1) {
        _entries = std::make_shared<Entries>(*_entries);
    }
    std::atomic_thread_fence(std::memory_order_acquire);
    return *_entries;
}

void Link::Next(const void* item) {
    if (Ended()) {
        return;
    }
    Emitter emit(*_down);
    try {
        Take(item, emit);
    } catch (...) {
        // Once an item is being passed on, the exception may come from a subscriber and goes to
        // the publisher. Before that, it comes from the operator and ends the stream as an error.
        if (emit.Begun()) {
            throw;
        }
        Error(std::current_exception());
    }
}

void Link::Error(const std::exception_ptr& error) {
    if (End()) {
        _down->Error(error);
    }
}

void Link::Done() {
    if (End()) {
        _down->Done();
    }
}

Subscription Link::Connect(const SourcePtr& source) {
    _up->Set(detail::Subscribe(source, shared_from_this()));
    return Subscription([up = _up] { up->End(); });
}

void Upstream::Set(Subscription subscription) {
    std::lock_guard lock(_mutex);
    // The source may have ended the stream while Connect was still subscribing. The subscription
    // then isn't stored and goes away with the parameter.
    if (!_ended) {
        std::swap(_subscription, subscription);
    }
}

bool Upstream::End() {
    // Declared before the lock, so that it is destroyed after the mutex is released. Only the
    // first call to End returns true.
    Subscription subscription;
    std::lock_guard lock(_mutex);
    subscription = std::move(_subscription);
    return !_ended.exchange(true);
}

namespace {

class CallbackSink final : public Sink {
public:
    CallbackSink(std::function<void(const void*)> next,
                 std::function<void(const std::exception_ptr&)> error, std::function<void()> done)
        : _next(std::move(next)), _error(std::move(error)), _done(std::move(done)) {}

    void Next(const void* item) override { _next(item); }

    void Error(const std::exception_ptr& error) override {
        if (_error) {
            _error(error);
        } else {
            ReportUnhandled(error, "a stream");
        }
    }

    void Done() override {
        if (_done) {
            _done();
        }
    }

private:
    const std::function<void(const void*)> _next;
    const std::function<void(const std::exception_ptr&)> _error;
    const std::function<void()> _done;
};

class FunctionSource final : public Source {
public:
    explicit FunctionSource(std::function<Subscription(std::shared_ptr<Sink>)> subscribe)
        : _subscribe(std::move(subscribe)) {}

    Subscription Subscribe(std::shared_ptr<Sink> sink) override {
        return _subscribe(std::move(sink));
    }

private:
    const std::function<Subscription(std::shared_ptr<Sink>)> _subscribe;
};

}  // namespace

Subscription Subscribe(const SourcePtr& source, std::shared_ptr<Sink> sink) {
    if (!source) {
        // The completion arrives before the caller has a subscription.
        sink->Done();
        return {};
    }
    return source->Subscribe(std::move(sink));
}

Subscription Subscribe(const SourcePtr& source, std::function<void(const void*)> next,
                       std::function<void(const std::exception_ptr&)> error,
                       std::function<void()> done) {
    return Subscribe(
        source, std::make_shared<CallbackSink>(std::move(next), std::move(error), std::move(done)));
}

// The function runs anew for each subscriber, so state that it creates isn't shared between them.
SourcePtr FromFunction(std::function<Subscription(std::shared_ptr<Sink> sink)> subscribe) {
    return std::make_shared<FunctionSource>(std::move(subscribe));
}

}  // namespace base::detail
