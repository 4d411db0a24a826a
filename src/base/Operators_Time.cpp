/*
 * Delivers items on the main thread, either as soon as its queue gets to them, when a window of
 * time closes, or when a timer fires. The functions at the end wrap a source so that each
 * subscription gets its own link or ticker. Items can arrive on any thread; what they share with
 * the main thread is guarded by a mutex, which isn't held while a subscriber is called. Callbacks
 * hold shared pointers to their link or ticker, which keep it alive until they have run or been
 * dropped.
 */
#include "base/Clock.h"
#include "base/MainThread.h"
#include "base/ObservableCore.h"

namespace base::detail {
namespace {

// Posts items, errors and the end alike, so that an end can't overtake items that are still
// queued.
class MainThreadLink final : public Link {
public:
    MainThreadLink(std::shared_ptr<Sink> down, Copier copy) : Link(std::move(down)), _copy(copy) {}

    void Error(const std::exception_ptr& error) override {
        // The qualified call reaches the base class. A plain `Error` would come back to this
        // override and post again without end.
        MainThread::Post([self = Self(), error] { self->Link::Error(error); });
    }
    void Done() override {
        MainThread::Post([self = Self()] { self->Link::Done(); });
    }

private:
    void Take(const void* item, Emitter&) override {
        // The item is copied before posting because the pointer may refer to an argument of
        // `OnNext`, which is gone when the callback runs. Whether the subscription has ended is
        // checked only then, as it can end while the item is queued.
        MainThread::Post([self = Self(), copy = _copy(item)] {
            if (!self->Ended()) {
                self->Down().Next(copy.get());
            }
        });
    }

    std::shared_ptr<MainThreadLink> Self() {
        return std::static_pointer_cast<MainThreadLink>(shared_from_this());
    }

    const Copier _copy;
};

/// Collects items and delivers them on the main thread when their window closes. The first item
/// opens the window; if only the latest item counts, each item opens a new one.
class WindowLink final : public Link {
public:
    WindowLink(std::shared_ptr<Sink> down, const Window& window)
        : Link(std::move(down)), _window(window) {}

    // Unlike `Done`, this doesn't close the window first, so items still waiting aren't delivered
    // ahead of the error.
    void Error(const std::exception_ptr& error) override {
        MainThread::Post([self = Self(), error] { self->Link::Error(error); });
    }
    void Done() override {
        MainThread::Post([self = Self()] {
            self->Close();
            self->Link::Done();
        });
    }

private:
    void Take(const void* item, Emitter&) override {
        auto copy = _window.copy(item);
        Subscription old;  // destroyed after the lock is released
        std::lock_guard lock(_mutex);
        // Has to be read before `clear`. Otherwise the list would be empty for each item if only
        // the latest counts, and with a span of zero each item would start another wait for the
        // frame.
        const bool first = _items.empty();
        if (_window.latestOnly) {
            _items.clear();
        }
        _items.push_back(std::move(copy));
        // With 100 ms and items at 0 and 60 ms, the window closes at 100 ms if all items count,
        // but at 160 ms if only the latest does.
        if (first || (_window.latestOnly && _window.span > Ticks::zero())) {
            const size_t number = ++_number;
            // The old callback may hold the last pointer from `Closer`, whose deleter locks
            // `_mutex`; destroying it here would deadlock. As `_number` has already been raised,
            // that deleter leaves the new item alone.
            old = std::move(_timer);
            if (_window.span > Ticks::zero()) {
                _timer = Clock::After(_window.span, [self = Closer(number), number]() mutable {
                    MainThread::Post(
                        [self = std::move(self), number] { self->CloseIfCurrent(number); });
                });
            } else {
                FireAndForget(CloseInNextFrame(Closer(number), number), {}, {}, true);
            }
        }
    }

    /// Returns a pointer to this link for the callback that closes the window. If the callback is
    /// dropped instead, for example when the main thread's queue is cleared, the window's items are
    /// dropped, too; the next item then opens a new window.
    std::shared_ptr<WindowLink> Closer(size_t number) {
        // The deleter also runs after a normal close. It does no harm then: the list is empty, or
        // a later item has found it empty and raised `_number`.
        return {this, [self = Self(), number](WindowLink*) {
                    std::vector<Item> dropped;  // destroyed after the lock is released
                    std::lock_guard lock(self->_mutex);
                    if (number == self->_number) dropped.swap(self->_items);
                }};
    }

    static Task<> CloseInNextFrame(std::shared_ptr<WindowLink> self, size_t number) {
        co_await NextFrame();
        self->CloseIfCurrent(number);
    }

    // Replacing the timer doesn't take back a callback that is already in the main thread's queue.
    // Its outdated number makes it do nothing.
    void CloseIfCurrent(size_t number) {
        if (IsCurrent(number)) {
            Close();
        }
    }

    bool IsCurrent(size_t number) {
        std::lock_guard lock(_mutex);
        return number == _number;
    }

    // Takes the items under the lock but combines them without it, because a subscriber may yield
    // to the source again and so get back into `Take`. An empty window yields nothing.
    void Close() {
        std::vector<Item> items;
        {
            std::lock_guard lock(_mutex);
            items.swap(_items);
        }
        if (!items.empty() && !Ended()) {
            Emitter emit(Down());
            _window.combine(items, emit);
        }
    }

    std::shared_ptr<WindowLink> Self() {
        return std::static_pointer_cast<WindowLink>(shared_from_this());
    }

    const Window _window;
    std::mutex _mutex;
    std::vector<Item> _items;
    // The number of the newest window, guarded by `_mutex`. Callbacks compare it with the number
    // they were created for.
    size_t _number = 0;
    Subscription _timer;
};

// Counts ticks on the main thread. A period of zero means a single tick followed by the end.
class Ticker : public std::enable_shared_from_this<Ticker> {
public:
    Ticker(std::shared_ptr<Sink> sink, Ticks period) : _sink(std::move(sink)), _period(period) {}

    void Start(Ticks span) {
        std::lock_guard lock(_mutex);
        // Checked under the lock that `End` takes, so a tick running at the same time can't start
        // a timer after `End`.
        if (!_ended) {
            _timer = Clock::After(
                span, [self = shared_from_this()] { MainThread::Post([self] { self->Tick(); }); });
        }
    }

    // A tick that is already posted still runs, but finds `_ended` set and yields nothing.
    void End() {
        Subscription timer;  // destroyed after the lock is released
        std::lock_guard lock(_mutex);
        timer = std::move(_timer);
        _ended = true;
    }

private:
    void Tick() {
        {
            std::lock_guard lock(_mutex);
            if (_ended) {
                return;
            }
        }
        const int64_t count = _count++;
        if (_period > Ticks::zero()) {
            // The next tick is scheduled before the item is passed on, so a slow subscriber
            // doesn't postpone it.
            Start(_period);
            _sink->Next(&count);
        } else {
            _sink->Next(&count);
            _sink->Done();
        }
    }

    const std::shared_ptr<Sink> _sink;
    const Ticks _period;
    std::mutex _mutex;
    Subscription _timer;
    int64_t _count = 0;
    bool _ended = false;
};

}  // namespace

SourcePtr ObserveOnMainThread(SourcePtr source, Copier copy) {
    return FromFunction([source = std::move(source), copy](std::shared_ptr<Sink> sink) {
        return std::make_shared<MainThreadLink>(std::move(sink), copy)->Connect(source);
    });
}

SourcePtr InWindows(SourcePtr source, Window window) {
    return FromFunction(
        [source = std::move(source), window = std::move(window)](std::shared_ptr<Sink> sink) {
            return std::make_shared<WindowLink>(std::move(sink), window)->Connect(source);
        });
}

SourcePtr Timer(Ticks span, Ticks period) {
    return FromFunction([=](std::shared_ptr<Sink> sink) {
        const auto ticker = std::make_shared<Ticker>(std::move(sink), period);
        ticker->Start(span);
        // The weak pointer leaves the ticker's lifetime to its pending callbacks. Once it is gone,
        // ending the subscription does nothing.
        return Subscription([weak = std::weak_ptr(ticker)] {
            if (const auto ticker = weak.lock()) {
                ticker->End();
            }
        });
    });
}

}  // namespace base::detail
