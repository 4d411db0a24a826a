/*
 * Implements the operators as functions that return a source, which builds a fresh operator object
 * for each subscription. Operators with one source derive from `Link`, those with several or
 * changing sources from `Junction`, which numbers its inputs and tracks which are open. Items
 * enter through `Next`, which calls the operator's `Take`, and leave through the `Emitter`. The
 * sources own the operator objects, while the returned handles refer only to the subscriptions, so
 * dropping a source releases the chain. Locks protect just the operators' own state and are
 * released before a subscriber is called.
 */
#include <map>

#include "base/ObservableCore.h"

namespace base::detail {
namespace {

class MapLink final : public Link {
public:
    MapLink(std::shared_ptr<Sink> down, const Mapper& mapper)
        : Link(std::move(down)), _mapper(mapper) {}

private:
    // The mapper gets the emitter itself, so it decides whether anything is passed on for this
    // item.
    void Take(const void* item, Emitter& emit) override { _mapper(item, emit); }

    const Mapper _mapper;
};

class FilterLink final : public Link {
public:
    FilterLink(std::shared_ptr<Sink> down, const Test& test, bool keepsState)
        : Link(std::move(down)), _test(test), _keepsState(keepsState) {}

private:
    // The lock in `Passes` is released before emitting. Otherwise a subscriber that publishes to
    // the same source again would block on the mutex that its own thread holds.
    void Take(const void* item, Emitter& emit) override {
        if (Passes(item)) {
            emit(item);
        }
    }

    bool Passes(const void* item) {
        if (!_keepsState) {
            return _test(item);
        }
        std::lock_guard lock(_mutex);
        return _test(item);
    }

    const Test _test;
    const bool _keepsState;
    std::mutex _mutex;
};

class FirstLink final : public Link {
public:
    using Link::Link;

private:
    void Take(const void* item, Emitter& emit) override {
        // The flag is set before emitting, so an item published by the subscriber's callback, or
        // by another thread, finds it set and is ignored. With items 5 and 6, the subscriber gets
        // 5 and then the completion.
        if (!_taken.exchange(true)) {
            emit(item);
            Done();
        }
    }

    std::atomic<bool> _taken = false;
};

class PairLink final : public Link {
public:
    PairLink(std::shared_ptr<Sink> down, Copier copy, const Combiner& combine)
        : Link(std::move(down)), _copy(copy), _combine(combine) {}

private:
    // Combines each item with its predecessor. Items 1, 2, 3 give {null, 1}, which is skipped,
    // then {1, 2} and {2, 3}. The item is copied because it has to outlive its delivery.
    void Take(const void* item, Emitter& emit) override {
        std::vector<Item> pair{nullptr, _copy(item)};
        {
            std::lock_guard lock(_mutex);
            // Reading the old item and storing the new one is a single step under the lock, so two
            // threads can't pair their items with the same predecessor.
            pair[0] = std::exchange(_last, pair[1]);
        }
        if (pair[0]) {
            _combine(pair, emit);
        }
    }

    const Copier _copy;
    const Combiner _combine;
    std::mutex _mutex;
    Item _last;
};

/// A junction's subscriptions to its sources, by input number. Like the `Upstream` of a link, it is
/// shared with the handle that can end it.
class Inputs {
public:
    // Marks the input as open before it has a subscription. Once everything has ended this does
    // nothing, so a later `Attach` finds the input closed and doesn't subscribe.
    void Open(size_t input) {
        std::lock_guard lock(_mutex);
        if (!_ended) {
            _open.try_emplace(input);
        }
    }

    bool IsOpen(size_t input) {
        std::lock_guard lock(_mutex);
        return _open.contains(input);
    }

    /// Ends `subscription` immediately if the input has already been closed.
    void Set(size_t input, Subscription subscription) {
        // The lock is released before the parameter is destroyed. A subscription that finds its
        // input closed, for example because the source completed while being subscribed to,
        // therefore ends without the lock held.
        std::lock_guard lock(_mutex);
        const auto found = _open.find(input);
        if (found != _open.end()) {
            std::swap(found->second, subscription);
        }
    }

    /// Returns true if no other input is open.
    bool Close(size_t input) {
        // Declared before the lock and thus destroyed after it, so the code that runs when a
        // subscription ends may call this object again. Closing an input that isn't open changes
        // nothing.
        decltype(_open)::node_type closed;
        std::lock_guard lock(_mutex);
        closed = _open.extract(input);
        return _open.empty();
    }

    /// Returns false if they had already ended.
    bool End() {
        // Takes all subscriptions out, to end them after unlocking. Only the first call returns
        // true, which lets callers decide who may report the end to the subscriber.
        decltype(_open) open;
        std::lock_guard lock(_mutex);
        open.swap(_open);
        return !std::exchange(_ended, true);
    }

private:
    std::mutex _mutex;
    // An input is open as long as its key is present. The value stays empty until `Set`.
    std::map<size_t, Subscription> _open;
    bool _ended = false;
};

/// An operator in one subscription that receives items from several sources, which keep it alive.
/// Completes when all inputs have completed, or fails with the first error.
class Junction : public std::enable_shared_from_this<Junction> {
public:
    explicit Junction(std::shared_ptr<Sink> down) : _down(std::move(down)) {}
    virtual ~Junction() = default;

    // The junction must be owned by a `shared_ptr`, since `Attach` hands out references to it.
    Subscription Connect(const std::vector<SourcePtr>& sources) {
        // All inputs are opened before the first one is attached. If source 0 of two completed
        // during its `Subscribe` while input 1 wasn't open yet, the junction would take it for the
        // last one and complete.
        for (size_t i = 0; i < sources.size(); ++i) {
            Open(i);
        }
        for (size_t i = 0; i < sources.size(); ++i) {
            Attach(i, sources[i]);
        }
        // Without inputs, no `Done` would ever arrive to trigger the completion.
        if (sources.empty()) {
            _down->Done();
        }
        return Subscription([inputs = _inputs] { inputs->End(); });
    }

protected:
    // Called without a lock, possibly by several threads at once, so overrides must protect their
    // own state.
    virtual void Take(size_t input, const void* item, Emitter& emit) = 0;
    // If several inputs fail, `End` returns true for one of them, and only that error is passed
    // on.
    virtual void Fail(size_t input, const std::exception_ptr& error) {
        if (_inputs->End()) {
            _down->Error(error);
        }
    }

    void Open(size_t input) { _inputs->Open(input); }
    // Skips closed inputs, so once source 0 has failed during `Connect`, source 1 isn't subscribed
    // to. The source may deliver items or complete before `Set` is reached.
    void Attach(size_t input, const SourcePtr& source) {
        if (_inputs->IsOpen(input)) {
            _inputs->Set(input,
                         Subscribe(source, std::make_shared<Input>(shared_from_this(), input)));
        }
    }
    // Ignores whether this was the last input, so it never completes the junction. Callers open
    // the successor first.
    void Close(size_t input) { _inputs->Close(input); }

private:
    // The sink that a source holds. Its strong reference is what keeps the junction alive.
    class Input final : public Sink {
    public:
        Input(std::shared_ptr<Junction> junction, size_t number)
            : _junction(std::move(junction)), _number(number) {}

        void Next(const void* item) override { _junction->Next(_number, item); }
        void Error(const std::exception_ptr& error) override {
            // Ignores errors from an input that has been closed, such as a selected source that
            // was replaced by a newer one.
            if (_junction->_inputs->IsOpen(_number)) {
                _junction->Fail(_number, error);
            }
        }
        void Done() override { _junction->Done(_number); }

    private:
        const std::shared_ptr<Junction> _junction;
        const size_t _number;
    };

    void Next(size_t input, const void* item) {
        if (!_inputs->IsOpen(input)) {
            return;
        }
        Emitter emit(*_down);
        try {
            Take(input, item, emit);
        } catch (...) {
            // Once emitting has begun, the exception is the subscriber's and goes back to the
            // publisher. Before that it comes from the operator's own function, so it ends all
            // inputs and becomes the stream's error.
            if (emit.Begun()) {
                throw;
            }
            if (_inputs->End()) {
                _down->Error(std::current_exception());
            }
        }
    }

    void Done(size_t input) {
        // Removing an input and checking for others happens under one lock in `Close`. With inputs
        // 0 and 1, the first completion leaves {1} and does nothing. The second leaves an empty
        // map, ends the inputs and reports the completion.
        if (_inputs->IsOpen(input) && _inputs->Close(input) && _inputs->End()) {
            _down->Done();
        }
    }

    const std::shared_ptr<Sink> _down;
    const std::shared_ptr<Inputs> _inputs = std::make_shared<Inputs>();
};

class MergeJunction final : public Junction {
public:
    using Junction::Junction;

private:
    // Nothing is serialised here: if two sources publish on different threads, the subscriber may
    // be called by both at once.
    void Take(size_t, const void* item, Emitter& emit) override { emit(item); }
};

/// Stores the latest item of each input.
class LatestItems {
public:
    explicit LatestItems(const std::vector<Copier>& copiers)
        : _copiers(copiers), _items(copiers.size()), _missing(copiers.size()) {}

    /// Returns false until each input has yielded an item.
    bool Set(size_t input, const void* item) {
        auto copy = _copiers[input](item);
        std::lock_guard lock(_mutex);
        // After the swap, `copy` holds the input's previous item, and null means that this was its
        // first. With two inputs, A1 lowers `_missing` from 2 to 1, A2 leaves it, and B1 lowers it
        // to 0. The old item is destroyed after unlocking.
        _items[input].swap(copy);
        if (!copy) {
            --_missing;
        }
        return _missing == 0;
    }

    // Returns shared pointers, so the caller can use the items without the lock while `Set`
    // replaces them.
    std::vector<Item> Now() {
        std::lock_guard lock(_mutex);
        return _items;
    }

private:
    const std::vector<Copier> _copiers;
    std::mutex _mutex;
    std::vector<Item> _items;
    size_t _missing;
};

/// Signals that there is a new combination, but doesn't contain it.
class CombineJunction final : public Junction {
public:
    CombineJunction(std::shared_ptr<Sink> down, std::shared_ptr<LatestItems> latest)
        : Junction(std::move(down)), _latest(std::move(latest)) {}

private:
    void Take(size_t input, const void* item, Emitter& emit) override {
        if (_latest->Set(input, item)) {
            const char now = 0;
            emit(&now);
        }
    }

    const std::shared_ptr<LatestItems> _latest;
};

/// Input 0 yields the sources, each of which becomes a further input.
class SelectJunction final : public Junction {
public:
    SelectJunction(std::shared_ptr<Sink> down, const Selector& select, bool newestOnly)
        : Junction(std::move(down)), _select(select), _newestOnly(newestOnly) {}

private:
    void Take(size_t input, const void* item, Emitter& emit) override {
        if (input != 0) {
            emit(item);
            return;
        }
        // Runs before `Begin`, so an exception from the selector becomes the stream's error.
        // Subscribing to the selected source may already call the subscriber, whose exceptions
        // must reach the publisher instead.
        const auto source = _select(item);
        emit.Begin();
        const size_t newest = ++_newest;
        // The new input is opened before the old one is closed. Otherwise, if input 0 completed on
        // another thread in between, no input would be open and the junction would complete too
        // early.
        Open(newest);
        // The third item becomes input 3 and closes input 2. The first one must not close
        // anything, as its predecessor is input 0, the outer source.
        if (_newestOnly && newest > 1) {
            Close(newest - 1);
        }
        Attach(newest, source);
    }

    const Selector _select;
    const bool _newestOnly;
    std::atomic<size_t> _newest = 0;
};

class RetryJunction final : public Junction {
public:
    RetryJunction(std::shared_ptr<Sink> down, SourcePtr source)
        : Junction(std::move(down)), _source(std::move(source)) {}

private:
    void Take(size_t, const void* item, Emitter& emit) override { emit(item); }

    /// If the source fails while subscribing, the outer call's loop retries, because recursion
    /// could overflow the stack.
    void Fail(size_t input, const std::exception_ptr&) override {
        // Opening the next input first keeps the junction from looking complete. After the handle
        // has ended the inputs, this has no effect, `Attach` does nothing, and the retrying stops.
        Open(input + 1);
        Close(input);
        // Only the caller that raises the count from 0 runs the loop. If attempt 1 fails inside
        // `Attach`, the nested call raises the count from 1 to 2 and returns. The loop's
        // `fetch_sub` then yields 2, so attempt 2 follows. If that one holds, it yields 1 and the
        // loop ends.
        if (_pending.fetch_add(1) == 0) {
            do {
                Attach(++_attempt, _source);
            } while (_pending.fetch_sub(1) > 1);
        }
    }

    const SourcePtr _source;
    std::atomic<size_t> _pending = 0;
    // Needs no lock, because only the loop in `Fail` changes it and one caller at a time runs
    // that. It stays in step with the input numbers, as each failure opens exactly one further
    // input.
    size_t _attempt = 0;
};

}  // namespace

// The mapping changes nothing. It puts a link between the function and the subscriber, and that
// link stops whatever follows the end.
SourcePtr Guarded(std::function<Subscription(std::shared_ptr<Sink> sink)> subscribe) {
    return Map(FromFunction(std::move(subscribe)),
               [](const void* item, Emitter& emit) { emit(item); });
}

SourcePtr Map(SourcePtr source, Mapper mapper) {
    return FromFunction(
        [source = std::move(source), mapper = std::move(mapper)](std::shared_ptr<Sink> sink) {
            // No reference to the link is kept here, so it lives only as long as the source holds
            // it.
            return std::make_shared<MapLink>(std::move(sink), mapper)->Connect(source);
        });
}

SourcePtr Filter(SourcePtr source, Test test, bool keepsState) {
    return FromFunction([source = std::move(source), test = std::move(test),
                         keepsState](std::shared_ptr<Sink> sink) {
        return std::make_shared<FilterLink>(std::move(sink), test, keepsState)->Connect(source);
    });
}

SourcePtr First(SourcePtr source) {
    return FromFunction([source = std::move(source)](std::shared_ptr<Sink> sink) {
        return std::make_shared<FirstLink>(std::move(sink))->Connect(source);
    });
}

SourcePtr StartWith(SourcePtr source, Item item) {
    return FromFunction(
        [source = std::move(source), item = std::move(item)](std::shared_ptr<Sink> sink) {
            // Delivered before subscribing, because the source may deliver during `Subscribe`. If
            // the subscriber throws here, the source isn't subscribed to at all.
            sink->Next(item.get());
            return Subscribe(source, std::move(sink));
        });
}

SourcePtr Pairwise(SourcePtr source, Copier copy, Combiner combine) {
    return FromFunction([source = std::move(source), copy,
                         combine = std::move(combine)](std::shared_ptr<Sink> sink) {
        return std::make_shared<PairLink>(std::move(sink), copy, combine)->Connect(source);
    });
}

SourcePtr Retry(SourcePtr source) {
    return FromFunction([source = std::move(source)](std::shared_ptr<Sink> sink) {
        // The source is used twice: as input 0 for the first attempt, and inside the junction for
        // later ones.
        return std::make_shared<RetryJunction>(std::move(sink), source)->Connect({source});
    });
}

SourcePtr Merge(std::vector<SourcePtr> sources) {
    return FromFunction([sources = std::move(sources)](std::shared_ptr<Sink> sink) {
        return std::make_shared<MergeJunction>(std::move(sink))->Connect(sources);
    });
}

SourcePtr CombineLatest(std::vector<SourcePtr> sources, std::vector<Copier> copiers,
                        Combiner combine) {
    return FromFunction([sources = std::move(sources), copiers = std::move(copiers),
                         combine = std::move(combine)](std::shared_ptr<Sink> sink) {
        const auto latest = std::make_shared<LatestItems>(copiers);
        // Separate handles for the two halves: the sources feeding `changes`, and the mapping from
        // there to the subscriber. The mapping can end `inputs` even before it has been set, in
        // which case `Set` ends the new subscription at once.
        const auto inputs = std::make_shared<Upstream>(), output = std::make_shared<Upstream>();
        // The subject delivers on one thread at a time, and each delivery reads the latest items.
        // So the last combination is always the newest one, even if several threads publish.
        const auto changes = std::make_shared<SubjectCore>(Copy<char>);
        // Subscribed before the sources are connected, so that signals raised while connecting are
        // delivered as they come. The items are read at delivery, so two signals in quick
        // succession may both yield the same newest combination.
        output->Set(Map(changes, [latest, inputs, combine](const void*, Emitter& emit) {
                        try {
                            combine(latest->Now(), emit);
                        } catch (...) {
                            // A failed combination ends the stream, so the sources are released as
                            // well. An exception from the subscriber leaves them connected. The
                            // link needs the rethrown exception to tell the two cases apart in the
                            // same way.
                            if (!emit.Begun()) {
                                inputs->End();
                            }
                            throw;
                        }
                    })->Subscribe(std::move(sink)));
        inputs->Set(std::make_shared<CombineJunction>(changes, latest)->Connect(sources));
        return Subscription([inputs, output] {
            inputs->End();
            output->End();
        });
    });
}

SourcePtr SelectMany(SourcePtr source, Selector select, bool newestOnly) {
    return FromFunction([source = std::move(source), select = std::move(select),
                         newestOnly](std::shared_ptr<Sink> sink) {
        // As the only element passed to `Connect`, the outer source gets number 0, which
        // `SelectJunction::Take` relies on.
        return std::make_shared<SelectJunction>(std::move(sink), select, newestOnly)
            ->Connect({source});
    });
}

}  // namespace base::detail
