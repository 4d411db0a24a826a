/*
 * Feeds subjects, clocks and threads into the operators and compares what comes out with a short
 * text. A `Log` subscribes on construction and appends each item followed by a space, then "error"
 * or "end", so one string shows items, order and termination together. Sources that yield during
 * `Subscribe` are recorded before the constructor returns. Tests that involve the main thread or
 * time move them on by hand with `MainThread::Pump`, `RunFrame` or a `TestClock`, so nothing here
 * waits for real time.
 */
#include "base/Operators.h"

#include <google/protobuf/struct.pb.h>
#include <gtest/gtest.h>

#include <thread>

#include "base/Clock.h"
#include "base/Exception.h"
#include "base/MainThread.h"

using base::BehaviorSubject;
using base::Observable;
using base::Subject;
using base::Subscription;

namespace {

/// Records what an observable yields.
struct Log {
    template <class T>
    explicit Log(const Observable<T>& source) {
        // The handlers capture `this`, so a log has to stay where it was constructed for as long
        // as it is subscribed. `text` is already initialized here, which matters because items can
        // arrive before `Subscribe` returns.
        subscription = source.Subscribe(
            [this](const T& item) {
                if constexpr (std::is_same_v<T, std::string>) {
                    text += item;
                } else {
                    text += std::to_string(item);
                }
                text += ' ';
            },
            [this](const std::exception_ptr&) { text += "error"; }, [this] { text += "end"; });
    }

    // Leaves the text empty, so that the next expectation sees only what came after this call.
    std::string Take() { return std::exchange(text, {}); }

    std::string text;
    Subscription subscription;
};

}  // namespace

// Each case gets the items 1 1 2 1 and then the end. With the comparer, items count as equal if
// both are odd or both are even, so only the second 1 is dropped. `Pairwise` yields one item fewer
// than its source: (1,1), (1,2) and (2,1) become 11, 12 and 21.
TEST(Operators, TransformOneSource) {
    const struct {
        const char* name;
        std::function<Observable<int>(Observable<int>)> apply;
        const char* result;
    } cases[] = {
        {"distinct", [](auto s) { return s.DistinctUntilChanged(); }, "1 2 1 end"},
        {"distinct with comparer",
         [](auto s) { return s.DistinctUntilChanged([](int a, int b) { return a % 2 == b % 2; }); },
         "1 2 1 end"},
        {"skip", [](auto s) { return s.Skip(2); }, "2 1 end"},
        {"first", [](auto s) { return s.First(); }, "1 end"},
        {"start with", [](auto s) { return s.StartWith(9); }, "9 1 1 2 1 end"},
        {"pairwise",
         [](auto s) { return s.Pairwise().Select([](auto p) { return p.first * 10 + p.second; }); },
         "11 12 21 end"},
        {"select many",
         [](auto s) { return s.SelectMany([](int i) { return base::Return(i).StartWith(7); }); },
         "7 1 7 1 7 2 7 1 end"},
    };
    for (const auto& c : cases) {
        Subject<int> source;
        const auto applied = c.apply(source);
        // Both logs subscribe to the same observable. State such as the number of skipped items or
        // the previous item must therefore belong to the subscription; if it were shared, the
        // texts would differ from the expected ones.
        Log first(applied), second(applied);
        for (const int i : {1, 1, 2, 1}) {
            source.OnNext(i);
        }
        source.OnCompleted();
        EXPECT_EQ(first.text, c.result) << c.name;
        EXPECT_EQ(second.text, c.result) << c.name << ", for a second subscription";
    }
}

// `number` changes to 2 before `word` has an item, so the first text is "a2", and the initial 1
// never appears.
TEST(Operators, CombineLatestWaitsForAllAndFollowsEach) {
    BehaviorSubject<int> number(1);
    Subject<std::string> word;
    Log log(base::CombineLatest([](int n, const std::string& w) { return w + std::to_string(n); },
                                number, word));
    // The same subject is used for both inputs, so one change arrives twice: after 11, setting 2
    // first gives 21 and then 22.
    Log listed(base::CombineLatest(std::vector<Observable<int>>{number, number})
                   .Select([](const auto& all) { return all[0] * 10 + all[1]; }));
    number.OnNext(2);
    word.OnNext("a");
    number.OnNext(3);
    word.OnNext("b");
    EXPECT_EQ(log.Take(), "a2 a3 b3 ");
    EXPECT_EQ(listed.Take(), "11 21 22 32 33 ");
    // One completed input doesn't end the result, because the other could still change. The end
    // comes with the last input.
    word.OnCompleted();
    EXPECT_EQ(log.Take(), "");
    number.OnCompleted();
    EXPECT_EQ(log.Take(), "end");
    // Without inputs there is nothing to wait for, so the result ends at once and yields no item.
    EXPECT_EQ(Log(base::CombineLatest(std::vector<Observable<int>>()).Select([](const auto&) {
                  return 0;
              })).text,
              "end");
}

// Changes `b` and completes both inputs on another thread while the handler is still busy with 21.
TEST(Operators, CombineLatestEndsWithTheNewestItemsOfAllThreads) {
    BehaviorSubject<int> a(1), b(1);
    std::string log;
    const Subscription subscription =
        base::CombineLatest([](int x, int y) { return x * 10 + y; }, a, b)
            .Subscribe(
                [&](int both) {
                    if (both == 21) {
                        // Joining inside the handler would deadlock if the other thread had to
                        // wait for the handler to return. As 21 is logged only after the join, the
                        // expected order also shows that 22 and the end are held back until then.
                        std::thread([&] {
                            b.OnNext(2);
                            a.OnCompleted();
                            b.OnCompleted();
                        }).join();
                    }
                    log += std::to_string(both) + ' ';
                },
                {}, [&] { log += "end"; });
    a.OnNext(2);
    EXPECT_EQ(log, "11 21 22 end");
}

// In `log`, the end of `a` leaves `b` running, so 3 still arrives. In `failing`, `c` is still open
// after `a` has completed, and its error ends the result.
TEST(Operators, MergeEndsWithTheLastSourceOrTheFirstError) {
    Subject<int> a, b, c;
    Log log(base::Merge(a, b));
    Log failing(base::Merge(std::vector<Observable<int>>{a, c}));
    a.OnNext(1);
    b.OnNext(2);
    a.OnCompleted();
    b.OnNext(3);
    b.OnCompleted();
    EXPECT_EQ(log.text, "1 2 3 end");
    c.OnError(std::make_exception_ptr(base::Exception("c")));
    EXPECT_EQ(failing.text, "1 error");
}

TEST(Operators, SelectSwitchFollowsOnlyTheNewestInnerSource) {
    Subject<int> source;
    BehaviorSubject<int> inner[] = {BehaviorSubject(10), BehaviorSubject(20)};
    Log log(source.SelectSwitch(
        [&](int i) { return i < 2 ? Observable<int>(inner[i]) : Observable<int>(); }));
    source.OnNext(0);
    source.OnNext(1);
    inner[0].OnNext(11);
    inner[1].OnNext(21);
    EXPECT_EQ(log.Take(), "10 20 21 ");
    // Switching to the second inner source has to end the subscription to the first, not merely
    // ignore its items.
    EXPECT_FALSE(inner[0].HasObservers());
    // An index of 2 selects an observable without items, so 22 isn't logged now. The subject
    // remembers it, and it appears when 1 selects that subject again.
    source.OnNext(2);
    inner[1].OnNext(22);
    EXPECT_EQ(log.Take(), "");
    source.OnNext(1);
    // The end of the outer source doesn't cut off the current inner one: 23 still passes, and the
    // end follows when the inner source completes.
    source.OnCompleted();
    inner[1].OnNext(23);
    inner[1].OnCompleted();
    EXPECT_EQ(log.Take(), "22 23 end");
}

// The first 99,999 attempts fail while `Create` is still inside the subscribing function. If each
// retry were started from within the error handler, the calls would nest that deep and could
// exhaust the stack.
TEST(Operators, RetryDoesNotRecurse) {
    int attempts = 0;
    Log log(base::Create<int>([&](const base::Observer<int>& observer) {
                if (++attempts < 100'000) {
                    observer.OnError(std::make_exception_ptr(base::Exception("busy")));
                } else {
                    observer.OnNext(attempts);
                    observer.OnCompleted();
                    // Items after the end must be ignored, so no 0 appears in the text.
                    observer.OnNext(0);
                }
                return Subscription();
            }).Retry());
    EXPECT_EQ(log.text, "100000 end");
}

// `ended` counts how often a subscription made by `made` is ended. The three are the direct input
// of `Merge`, the inner source that `SelectSwitch` chose for the 0, and the one made by `Defer`.
TEST(Operators, EndingASubscriptionReachesEverySource) {
    int ended = 0;
    Subject<int> source;
    {
        const auto made =
            base::Create<int>([&](const auto&) { return Subscription([&] { ++ended; }); });
        Log merged(
            base::Merge<int>(made, source.SelectSwitch([&](int) { return made.StartWith(1); })));
        source.OnNext(0);
        Log deferred(base::Defer([&] { return made; }));
        Log subject(base::Defer([&] { return source; }));
        EXPECT_EQ(ended, 0);
    }
    EXPECT_EQ(ended, 3);
    EXPECT_FALSE(source.HasObservers());
    // An exception thrown while the observable is being made reaches the subscriber as an error
    // instead of leaving `Subscribe`.
    EXPECT_EQ(Log(base::Defer([]() -> Observable<int> { throw base::Exception("none"); })).text,
              "error");
}

// `a` and `b` are separate messages with the same contents, so they are equal until `b` changes to
// 2. The rule also holds inside vectors, maps and optionals. `Object` has no comparison of its
// own, so only the same instance is equal to itself.
TEST(Equal, ComparesMessagesByContentsAndObjectsByIdentity) {
    struct Object {};
    google::protobuf::Value one;
    one.set_number_value(1);
    const auto a = std::make_shared<google::protobuf::Value>(one);
    const auto b = std::make_shared<google::protobuf::Value>(one);
    EXPECT_TRUE(base::Equal(a, b));
    EXPECT_TRUE(base::Equal(std::vector{a}, {b}));
    EXPECT_TRUE(base::Equal(
        std::unordered_map<int, std::optional<google::protobuf::Value>>{{1, one}}, {{1, one}}));
    // The keys match, so the result depends only on comparing a message with a null pointer.
    EXPECT_FALSE(base::Equal(std::map<std::string, decltype(a)>{{"", a}}, {{"", nullptr}}));
    b->set_number_value(2);
    EXPECT_FALSE(base::Equal(a, b));
    EXPECT_FALSE(base::Equal(std::make_shared<Object>(), std::make_shared<Object>()));
    const Object object;
    EXPECT_TRUE(base::Equal(object, object));
    EXPECT_FALSE(base::Equal(object, Object()));
}

// Items are queued even when they are yielded on the main thread, so both logs are empty before
// `Pump`. Ending a subscription also suppresses items that were queued for it earlier.
TEST(Operators, ObserveOnMainThreadQueuesItems) {
    BehaviorSubject<int> subject(1);
    Log log(subject.ObserveOnMainThread());
    Log ended(subject.ObserveOnMainThread());
    std::thread([&] { subject.OnNext(2); }).join();
    subject.OnCompleted();
    EXPECT_EQ(log.text, "");
    ended.subscription.End();
    base::MainThread::Pump();
    EXPECT_EQ(log.text, "1 2 end");
    EXPECT_EQ(ended.text, "");
}

// The items 1, 2 and 3 come at 0, 60 and 120 ms, and the loop ends at 180 ms. `Debounce` starts
// its 100 ms again with each item, so 3 is due at 220 ms. `Buffer` counts from the first item of a
// window: 1 and 2 are delivered at 100 ms, and 3, which opens the next window, at 220 ms.
TEST(Operators, DelayBufferAndRepeatByTheClock) {
    using namespace std::chrono_literals;
    base::TestClock clock;
    Subject<int> source;
    Log debounced(source.Debounce(100ms));
    Log buffered(source.Buffer(100ms).Select([](const std::vector<int>& all) {
        return std::accumulate(all.begin(), all.end(), 0,
                               [](int sum, int i) { return sum * 10 + i; });
    }));
    Log constant(base::Constant(7).Debounce(100ms));  // nothing else holds its source
    Log interval(base::Interval(60ms));
    Log timer(base::Timer(60ms));
    for (const int i : {1, 2, 3}) {
        source.OnNext(i);
        clock.Advance(60ms);
    }
    EXPECT_EQ(debounced.text, "");
    EXPECT_EQ(buffered.text, "12 ");
    EXPECT_EQ(constant.text, "7 ");
    EXPECT_EQ(interval.text, "0 1 2 ");
    EXPECT_EQ(timer.text, "0 end");
    clock.Advance(60ms);
    EXPECT_EQ(debounced.text, "3 ");
    EXPECT_EQ(buffered.text, "12 3 ");
    // The end closes the open window early: 4 is delivered before it, without the clock moving on.
    source.OnNext(4);
    source.OnCompleted();
    base::MainThread::Pump();
    EXPECT_EQ(debounced.text, "3 4 end");
}

// Pumping the queue isn't a frame, so it yields nothing. Of 1 and 2, only the later item is
// delivered, and the second frame adds nothing because no window is open.
TEST(Operators, DebounceFramePassesTheLatestItemOfAFrame) {
    Subject<int> source;
    Log log(source.DebounceFrame());
    source.OnNext(1);
    source.OnNext(2);
    base::MainThread::Pump();
    EXPECT_EQ(log.text, "");
    base::MainThread::RunFrame();
    base::MainThread::RunFrame();
    source.OnNext(3);
    base::MainThread::RunFrame();
    EXPECT_EQ(log.text, "2 3 ");
    source.OnNext(4);
    // Clearing drops the callback that would have delivered 4. The window must be emptied with it,
    // since 5 opens a new window only if no item is waiting.
    base::MainThread::Clear();  // as after each test
    source.OnNext(5);
    base::MainThread::RunFrame();
    EXPECT_EQ(log.text, "2 3 5 ");
}

// The `optional` lets the test destroy the subject while `left` is still waiting. That drops the
// handlers which could complete the task, and the task reports a cancellation. A source that
// completes without an item gives a different error.
TEST(Operators, FirstAsTaskFailsIfTheSourceEndsWithoutAnItem) {
    std::optional<Subject<int>> source(std::in_place);
    const auto answered = base::FirstAsync<int>(*source);
    source->OnNext(5);
    const auto left = base::FirstAsync<int>(*source);
    source.reset();
    EXPECT_EQ(answered.Get(), 5);
    EXPECT_THROW(left.Get(), base::CancelledError);
    EXPECT_THROW(base::FirstAsync(Observable<int>()).Get(), base::InvalidOperationError);
}
