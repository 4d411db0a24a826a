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

/// What observables do, with the type of their items removed: the templates of `Observable.h` only
/// cast.
namespace base::detail {

/// Receives items, then at most one error or end.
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

/// Makes an item that outlives its delivery.
using Copier = Item (*)(const void* item);

template <class T>
Item Copy(const void* item) {
    return std::make_shared<const T>(*static_cast<const T*>(item));
}

/// Delivers synchronously, in the order of subscription, to those who were subscribed when the
/// publishing began; with its lock released, so that callbacks may subscribe, end subscriptions and
/// publish. Any thread.
///
/// A subject that keeps its latest item gives each subscriber all items in the order in which they
/// were published, whoever publishes meanwhile: what another thread publishes during a callback is
/// delivered by the thread that is in it.
class SubjectCore final : public Source,
                          public Sink,
                          public std::enable_shared_from_this<SubjectCore> {
public:
    /// With a copier it keeps the latest item and gives it to each new subscriber.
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
    /// An item with those published after it.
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
        // Under the subject's lock:
        std::shared_ptr<Published> seen;
        std::thread::id caller;  ///< who delivers to it just now
        int calls = 0;           ///< one within the other
    };
    using Entries = std::vector<std::shared_ptr<Entry>>;
    class Errors;

    void Deliver(const Entries& entries, const void* item);
    /// Delivers what the subscriber hasn't seen yet, the end too.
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

/// Hands an operator's result on to the subscriber: the last thing that the operator does with an
/// item.
class Emitter {
public:
    explicit Emitter(Sink& down) : _down(down) {}
    void operator()(const void* item) {
        Begin();
        _down.Next(item);
    }
    /// Called before the first delivery: from here on errors are the subscriber's.
    void Begin() { _begun = true; }
    bool Begun() const { return _begun; }

private:
    Sink& _down;
    bool _begun = false;
};

/// An operator's subscription to its source. The operator and whoever may end it share this; it
/// refers to neither, so that no chain of operators keeps itself alive once its source has gone.
class Upstream {
public:
    /// Ends the subscription at once where this has ended already.
    void Set(Subscription subscription);
    /// False if it had ended already.
    bool End();
    bool Ended() const { return _ended; }

private:
    std::atomic<bool> _ended = false;
    std::mutex _mutex;
    Subscription _subscription;
};

/// An operator's place in one subscription: receives from the source and passes on, until either
/// side ends. The source keeps it alive.
class Link : public Sink, public std::enable_shared_from_this<Link> {
public:
    explicit Link(std::shared_ptr<Sink> down) : _down(std::move(down)) {}

    void Next(const void* item) final;
    void Error(const std::exception_ptr& error) override;
    void Done() override;

    /// Subscribes to the source. The result ends this link, and with it the subscription to the
    /// source.
    Subscription Connect(const SourcePtr& source);

    /// Ends the subscription to the source. False if it had ended already.
    bool End() { return _up->End(); }

protected:
    /// An error thrown here before emitting ends the stream with that error; one thrown by the
    /// subscriber goes back to the publisher.
    virtual void Take(const void* item, Emitter& emit) = 0;

    Sink& Down() { return *_down; }
    bool Ended() const { return _up->Ended(); }

private:
    const std::shared_ptr<Sink> _down;
    const std::shared_ptr<Upstream> _up = std::make_shared<Upstream>();
};

/// A missing source is an empty one: it ends at once.
Subscription Subscribe(const SourcePtr& source, std::shared_ptr<Sink> sink);
Subscription Subscribe(const SourcePtr& source, std::function<void(const void*)> next,
                       std::function<void(const std::exception_ptr&)> error,
                       std::function<void()> done);

using Mapper = std::function<void(const void* item, Emitter& emit)>;
using Test = std::function<bool(const void* item)>;
using Selector = std::function<SourcePtr(const void* item)>;
/// Makes one item of the latest ones of several sources.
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

/// Where a function stands for each subscription, the function may keep state: every subscription
/// copies it.
SourcePtr FromFunction(std::function<Subscription(std::shared_ptr<Sink> sink)> subscribe);
/// A source out of a function written by an operator's user: nothing passes after the end.
SourcePtr Guarded(std::function<Subscription(std::shared_ptr<Sink> sink)> subscribe);
SourcePtr Map(SourcePtr source, Mapper mapper);
/// A test that keeps state is called by one thread at a time.
SourcePtr Filter(SourcePtr source, Test test, bool keepsState = false);
SourcePtr First(SourcePtr source);
SourcePtr StartWith(SourcePtr source, Item item);
SourcePtr Pairwise(SourcePtr source, Copier copy, Combiner combine);
SourcePtr Retry(SourcePtr source);
SourcePtr Merge(std::vector<SourcePtr> sources);
SourcePtr CombineLatest(std::vector<SourcePtr> sources, std::vector<Copier> copiers,
                        Combiner combine);
/// Passes on what the selected sources yield: all of them, or the newest alone.
SourcePtr SelectMany(SourcePtr source, Selector select, bool newestOnly);

SourcePtr ObserveOnMainThread(SourcePtr source, Copier copy);

/// Items that are handed on together, on the main thread, `span` after the first of them, or of
/// only the latest one, `span` after it. Without a span: in the next frame.
struct Window {
    Ticks span;
    bool latestOnly;
    Copier copy;
    Combiner combine;
};
SourcePtr InWindows(SourcePtr source, Window window);

/// Counts from 0 on the main thread: once, or with a period for ever.
SourcePtr Timer(Ticks span, Ticks period);

}  // namespace base::detail
