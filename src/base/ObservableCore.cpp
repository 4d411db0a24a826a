#include "base/ObservableCore.h"

#include "base/Unhandled.h"

namespace base::detail {

Subscription SubjectCore::Subscribe(std::shared_ptr<Sink> sink) {
    const auto entry = std::make_shared<Entry>();
    entry->sink = std::move(sink);
    Item latest;
    bool finished;
    {
        std::lock_guard lock(_mutex);
        latest = _latest;
        finished = _finished;
        if (!finished) {
            Writable().push_back(entry);
        }
    }
    Subscription subscription([core = weak_from_this(), weakEntry = std::weak_ptr(entry)] {
        if (const auto entry = weakEntry.lock()) {
            entry->ended = true;
            if (const auto self = core.lock()) {
                self->Remove(entry);
            }
        }
    });
    if (latest) {
        entry->sink->Next(latest.get());
    }
    if (finished) {
        _error ? entry->sink->Error(_error) : entry->sink->Done();
    }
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
        entries = _entries;
    }
    Deliver(*entries, item);
}

void SubjectCore::Publish(Item item) {
    Item old = item;
    std::shared_ptr<Entries> entries;
    {
        std::lock_guard lock(_mutex);
        if (_finished) {
            return;
        }
        std::swap(_latest, old);
        entries = _entries;
    }
    Deliver(*entries, item.get());
}

Item SubjectCore::Latest() const {
    std::lock_guard lock(_mutex);
    return _latest;
}

bool SubjectCore::HasObservers() const {
    std::lock_guard lock(_mutex);
    return !_entries->empty();
}

void SubjectCore::Deliver(const Entries& entries, const void* item) {
    // One subscriber's error doesn't keep the item from the others.
    std::exception_ptr error;
    for (const auto& entry : entries) {
        if (entry->ended) {
            continue;
        }
        try {
            entry->sink->Next(item);
        } catch (...) {
            if (error) {
                ReportUnhandled(std::current_exception(), "a subscriber");
            } else {
                error = std::current_exception();
            }
        }
    }
    if (error) {
        std::rethrow_exception(error);
    }
}

void SubjectCore::Finish(const std::exception_ptr& error) {
    auto entries = std::make_shared<Entries>();
    {
        std::lock_guard lock(_mutex);
        if (_finished) {
            return;
        }
        _finished = true;
        _error = error;
        std::swap(_entries, entries);
    }
    for (const auto& entry : *entries) {
        if (!entry->ended) {
            error ? entry->sink->Error(error) : entry->sink->Done();
        }
    }
}

void SubjectCore::Remove(const std::shared_ptr<Entry>& entry) {
    std::lock_guard lock(_mutex);
    std::erase(Writable(), entry);  // the caller holds it: callbacks may own subscriptions
}

/// The list itself, or a copy in its place while somebody publishes from it.
SubjectCore::Entries& SubjectCore::Writable() {
    if (_entries.use_count() > 1) {
        _entries = std::make_shared<Entries>(*_entries);
    }
    std::atomic_thread_fence(std::memory_order_acquire);
    return *_entries;
}

void Link::Next(const void* item) {
    if (_ended) {
        return;
    }
    Emitter emit(*_down);
    try {
        Take(item, emit);
    } catch (...) {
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
    const auto self = shared_from_this();
    auto up = detail::Subscribe(source, self);
    {
        std::lock_guard lock(_mutex);
        if (!_ended) {
            _up = std::move(up);
        }
    }
    return Subscription([self] { self->End(); });
}

bool Link::End() {
    Subscription up;
    std::lock_guard lock(_mutex);
    up = std::move(_up);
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

SourcePtr FromFunction(std::function<Subscription(std::shared_ptr<Sink> sink)> subscribe) {
    return std::make_shared<FunctionSource>(std::move(subscribe));
}

}  // namespace base::detail
