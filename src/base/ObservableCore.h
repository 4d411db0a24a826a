#pragma once

#include <atomic>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "base/Subscription.h"
#include "base/UtcTime.h"

/// The implementation of observables, without the types of their items. The templates in
/// `Observable.h` only add casts.
namespace base::detail {

/// Receives items, followed by at most one error or completion.
class Sink {
public:
    virtual ~Sink() = default;
    virtual void Next(const void* item) = 0;
    virtual void Error(const std::exception_ptr& error) = 0;
    virtual void Done() = 0;
};

class Source {
public:
    virtual ~Source() = default;
    virtual Subscription Subscribe(std::shared_ptr<Sink> sink) = 0;
};

using SourcePtr = std::shared_ptr<Source>;
using Item = std::shared_ptr<const void>;

/// Copies an item, so that it can outlive its delivery.
using Copier = Item (*)(const void* item);

template <class T>
Item Copy(const void* item) {
    return std::make_shared<const T>(*static_cast<const T*>(item));
}

/// Delivers items synchronously and in the order of subscription, to those who were subscribed when
/// the publishing began. No lock is held meanwhile, so callbacks may subscribe, end subscriptions
/// and publish. Thread-safe.
///
/// A subject that keeps its latest item delivers all items to each subscriber in the order in which
/// they were published, even by several threads: if one thread publishes while another one runs a
/// subscriber's callback, the latter delivers the new item afterwards.
class SubjectCore final : public Source,
                          public Sink,
                          public std::enable_shared_from_this<SubjectCore> {
public:
    /// With a copier, the subject keeps the latest item and delivers it to each new subscriber.
    explicit SubjectCore(Copier copy = nullptr, Item latest = nullptr)
        : _copy(copy), _latest(std::make_shared<Published>(std::move(latest))) {}

    Subscription Subscribe(std::shared_ptr<Sink> sink) override;
    void Next(const void* item) override;
    void Error(const std::exception_ptr& error) override { Finish(error); }
    void Done() override { Finish(nullptr); }

    void Publish(Item item);
    Item Latest() const;
    bool HasObservers() const;

private:
    /// An item, linked to the ones published after it.
    struct Published {
        explicit Published(Item item, std::shared_ptr<Published> next = nullptr)
            : item(std::move(item)), next(std::move(next)) {}
        ~Published();

        const Item item;
        std::shared_ptr<Published> next;
    };
    struct Entry {
        std::shared_ptr<Sink> sink;
        std::atomic<bool> ended = false;
        // Guarded by the subject's mutex:
        std::shared_ptr<Published> seen;
        std::thread::id caller;  ///< the thread that is delivering to this subscriber
        int calls = 0;           ///< nesting depth of its deliveries
    };
    using Entries = std::vector<std::shared_ptr<Entry>>;
    class Errors;

    void Deliver(const Entries& entries, const void* item);
    /// Delivers the items that the subscriber hasn't received yet, and the error or completion.
    void CatchUp(const std::shared_ptr<Entry>& entry, Errors& errors);
    void Finish(const std::exception_ptr& error);
    void Remove(const std::shared_ptr<Entry>& entry);
    Entries& Writable();

    const Copier _copy;
    mutable std::mutex _mutex;
    std::shared_ptr<Entries> _entries = std::make_shared<Entries>();
    std::shared_ptr<Published> _latest;
    bool _finished = false;
    std::exception_ptr _error;
};

/// Passes an operator's result on to the subscriber. This must be the last thing that the operator
/// does with an item.
class Emitter {
public:
    explicit Emitter(Sink& down) : _down(down) {}
    void operator()(const void* item) {
        Begin();
        _down.Next(item);
    }
    /// Called before the first delivery. From then on, exceptions are considered the subscriber's.
    void Begin() { _begun = true; }
    bool Begun() const { return _begun; }

private:
    Sink& _down;
    bool _begun = false;
};

/// An operator's subscription to its source, shared by the operator and the handle that can end it.
/// It refers to neither of them, so a chain of operators doesn't keep itself alive after its source
/// is gone.
class Upstream {
public:
    /// Ends `subscription` immediately if this object has already ended.
    void Set(Subscription subscription);
    /// Returns false if it had already ended.
    bool End();
    bool Ended() const { return _ended; }

private:
    std::atomic<bool> _ended = false;
    std::mutex _mutex;
    Subscription _subscription;
};

/// An operator in one subscription. Receives items from the source and passes results on until
/// either side ends. Kept alive by the source.
class Link : public Sink, public std::enable_shared_from_this<Link> {
public:
    explicit Link(std::shared_ptr<Sink> down) : _down(std::move(down)) {}

    void Next(const void* item) final;
    void Error(const std::exception_ptr& error) override;
    void Done() override;

    /// Subscribes to the source. The returned subscription ends this link and the subscription to
    /// the source.
    Subscription Connect(const SourcePtr& source);

    /// Ends the subscription to the source. Returns false if it had already ended.
    bool End() { return _up->End(); }

protected:
    /// Processes an item. If it throws before emitting, the stream ends with that error. Exceptions
    /// thrown by the subscriber propagate to the publisher.
    virtual void Take(const void* item, Emitter& emit) = 0;

    Sink& Down() { return *_down; }
    bool Ended() const { return _up->Ended(); }

private:
    const std::shared_ptr<Sink> _down;
    const std::shared_ptr<Upstream> _up = std::make_shared<Upstream>();
};

/// A null source is treated as an empty one, which completes immediately.
Subscription Subscribe(const SourcePtr& source, std::shared_ptr<Sink> sink);
Subscription Subscribe(const SourcePtr& source, std::function<void(const void*)> next,
                       std::function<void(const std::exception_ptr&)> error,
                       std::function<void()> done);

using Mapper = std::function<void(const void* item, Emitter& emit)>;
using Test = std::function<bool(const void* item)>;
using Selector = std::function<SourcePtr(const void* item)>;
/// Combines the latest items of several sources into one.
using Combiner = std::function<void(const std::vector<Item>& latest, Emitter& emit)>;

template <class T>
void EmitAll(const std::vector<Item>& items, Emitter& emit) {
    std::vector<T> all;
    all.reserve(items.size());
    for (const auto& item : items) {
        all.push_back(*static_cast<const T*>(item.get()));
    }
    emit(&all);
}

/// Each subscription gets its own copy of an operator's function, so the function may keep state.
SourcePtr FromFunction(std::function<Subscription(std::shared_ptr<Sink> sink)> subscribe);
/// Creates a source from a user-supplied function. Nothing is passed on after an error or the
/// completion.
SourcePtr Guarded(std::function<Subscription(std::shared_ptr<Sink> sink)> subscribe);
SourcePtr Map(SourcePtr source, Mapper mapper);
/// If the test keeps state, only one thread calls it at a time.
SourcePtr Filter(SourcePtr source, Test test, bool keepsState = false);
SourcePtr First(SourcePtr source);
SourcePtr StartWith(SourcePtr source, Item item);
SourcePtr Pairwise(SourcePtr source, Copier copy, Combiner combine);
SourcePtr Retry(SourcePtr source);
SourcePtr Merge(std::vector<SourcePtr> sources);
SourcePtr CombineLatest(std::vector<SourcePtr> sources, std::vector<Copier> copiers,
                        Combiner combine);
/// Yields the items of the selected sources: of all of them, or only of the newest.
SourcePtr SelectMany(SourcePtr source, Selector select, bool newestOnly);

SourcePtr ObserveOnMainThread(SourcePtr source, Copier copy);

/// How items are grouped for delivery on the main thread: all of them together, `span` after the
/// first one, or only the latest one, `span` after it. If `span` is zero, in the next frame.
struct Window {
    Ticks span;
    bool latestOnly;
    Copier copy;
    Combiner combine;
};
SourcePtr InWindows(SourcePtr source, Window window);

/// Counts from 0 on the main thread: once after `span`, or repeatedly if `period` isn't zero.
SourcePtr Timer(Ticks span, Ticks period);

}  // namespace base::detail
