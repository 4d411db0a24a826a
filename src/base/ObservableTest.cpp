/*
 * Checks the delivery rules of subjects and operators by recording what callbacks receive, often
 * in a log string that is compared at the end. Callbacks publish, subscribe, end subscriptions and
 * even destroy the subject while it is delivering, and some tests publish from other threads.
 * Operator lifetimes are observed through the reference count of a `token` captured by a lambda: a
 * count of 1 means that every chain holding that lambda is gone. The last test covers the
 * collection in which the first one keeps its subscriptions.
 */
#include "base/Observable.h"

#include <gtest/gtest.h>

#include "base/DisposableCollection.h"
#include "base/Exception.h"
#include "base/Operators.h"

using base::BehaviorSubject;
using base::DisposableCollection;
using base::ReplaySubject;
using base::Subject;
using base::Subscription;

TEST(Observable, DeliversInOrderToTheSubscribersPresentWhenPublishingBegan) {
    Subject<int> subject;
    std::string log;
    DisposableCollection subscriptions;
    // Declared ahead of the first callback, which captures it by reference, but assigned only once
    // that callback has been subscribed.
    Subscription second;
    subscriptions.Add(subject.Subscribe([&](int i) {
        log += "a" + std::to_string(i);
        if (i == 1) {
            second.End();
            subscriptions.Add(subject.Subscribe([&](int j) { log += "c" + std::to_string(j); }));
            subject.OnNext(2);
        }
    }));
    second = subject.Subscribe([&](int i) { log += "b" + std::to_string(i); });

    subject.OnNext(1);
    // The outer delivery of 1 covers a and b. While a handles it, b is ended and c joins, so the
    // nested 2 goes to a and c. Back in the outer delivery, b is skipped and c never sees the 1.
    EXPECT_EQ(log, "a1a2c2");
    subscriptions.Clear();
    EXPECT_FALSE(subject.HasObservers());
}

TEST(Observable, ReplaysTheLatestItemAndTheEnd) {
    ReplaySubject<std::string> replay;
    BehaviorSubject<std::string> behaviour("0");
    std::string log;
    const auto subscribe = [&log](const base::Observable<std::string>& source) {
        return source.Subscribe([&log](const std::string& s) { log += s; }, {},
                                [&log] { log += "!"; });
    };
    auto early = subscribe(replay);
    EXPECT_EQ(log, "");
    replay.OnNext("1");
    replay.OnNext("2");
    auto late = subscribe(replay);
    EXPECT_EQ(log, "122");
    replay.OnCompleted();
    replay.OnNext("3");
    auto afterTheEnd = subscribe(replay);
    // Completion adds one `!` for each of the two subscribers, and the 3 is dropped. The newcomer
    // still gets the kept 2 before its own `!`.
    EXPECT_EQ(log, "122!!2!");

    log.clear();
    auto first = subscribe(behaviour);
    behaviour.OnNext("1");
    EXPECT_EQ(log, "01");
    EXPECT_EQ(behaviour.Value(), "1");
}

TEST(Observable, ASubscribersErrorReachesThePublisherAndOtherSubscribersStillGetTheItem) {
    Subject<int> subject;
    int received = 0;
    auto faulty = subject.Subscribe([](int) { throw base::InvalidOperationError("faulty"); });
    auto mapped =
        subject.Select([](int i) { return i * 10; }).Subscribe([&](int i) { received += i; });
    EXPECT_THROW(subject.OnNext(1), base::InvalidOperationError);
    EXPECT_THROW(subject.OnNext(2), base::InvalidOperationError);
    // 1 * 10 + 2 * 10: the faulty callback is served first and throws both times, but the
    // exception surfaces only after the other subscriber has been served, and it doesn't end the
    // faulty subscription.
    EXPECT_EQ(received, 30);
}

TEST(Observable, AnErrorInAnOperatorEndsTheSubscription) {
    Subject<int> subject;
    std::string log;
    auto subscription =
        subject.Where([](int i) { return i != 2; })
            .Select([](int i) { return 12 / i ? i : throw base::ArgumentError("x"); })
            .Select([](int i) { return std::to_string(i); })
            .Subscribe([&](const std::string& s) { log += s; },
                       [&](const std::exception_ptr&) { log += "error"; });
    // 12 / 1 and 12 / 3 aren't zero, so 1 and 3 pass, while 2 is filtered out. 12 / 13 is 0, so 13
    // throws inside `Select`, and 4 finds no subscription any more. The "13" in the log is thus
    // the items 1 and 3.
    for (const int i : {1, 2, 3, 13, 4}) {
        subject.OnNext(i);
    }
    EXPECT_EQ(log, "13error");
    EXPECT_FALSE(subject.HasObservers());
}

TEST(Observable, AKeptSubscriptionEndsWithItsSource) {
    const auto token = std::make_shared<int>();
    int received = 0;
    {
        Subject<int> subject;
        subject.Select([token](int i) { return i; })
            .Subscribe([&](int i) { received += i; })
            .Keep();
        subject.OnNext(3);
        EXPECT_GT(token.use_count(), 1);
    }
    EXPECT_EQ(received, 3);
    EXPECT_EQ(token.use_count(), 1);
}

TEST(Observable, ChainedOperatorsAreReleasedWithTheirSource) {
    using base::Observable;
    const std::pair<const char*, std::function<Observable<int>(Observable<int>)>> chains[] = {
        {"where", [](auto s) { return s.Where([](int) { return true; }); }},
        {"merge", [](auto s) { return base::Merge<int>(s, s); }},
        {"select many",
         [](auto s) { return s.SelectMany([](int i) { return base::Constant(i); }); }},
        {"debounce", [](auto s) { return s.Debounce(base::Ticks(1)); }},
    };
    for (const auto& [name, chain] : chains) {
        std::optional<Subject<int>> subject(std::in_place);
        const auto token = std::make_shared<int>();
        // Nothing is published, so this can finish only through the destruction of the subject.
        const auto first = base::FirstAsync(chain(*subject).Skip(1));
        // This handle still exists when the token is counted, so the check fails if a handle keeps
        // its operators alive.
        auto held = chain(*subject).Select([token](int i) { return i; }).Subscribe([](int) {});
        chain(*subject).Select([token](int i) { return i; }).Subscribe([](int) {}).Keep();
        subject.reset();
        ASSERT_TRUE(first.IsDone()) << name;
        EXPECT_THROW(first.Get(), base::CancelledError) << name;
        EXPECT_EQ(token.use_count(), 1) << name;
    }
}

TEST(Observable, EverySubscriberReceivesTheLatestValueLast) {
    BehaviorSubject<int> subject(0);
    std::string early, late;
    auto publishing = subject.Subscribe([&](int i) {
        if (i % 10 == 1) {
            subject.OnNext(i + 1);
        }
    });
    auto following = subject.Subscribe([&](int i) { early += std::to_string(i) + ' '; });
    subject.OnNext(1);
    // Publishes while it receives its first value.
    auto joining = subject.Subscribe([&](int i) {
        late += std::to_string(i) + ' ';
        if (i == 2) {
            subject.OnNext(11);
        }
    });
    // Publishing 1 makes the first subscriber publish 2 before `following` has been served. The
    // nested call hands `following` both 1 and 2, in order, and the outer call has nothing left to
    // deliver. 11 and 12 repeat the pattern.
    EXPECT_EQ(early, "0 1 2 11 12 ");
    EXPECT_EQ(late, "2 11 12 ");
    EXPECT_EQ(subject.Value(), 12);
}

TEST(Observable, ASubscriberMayDropTheSubject) {
    std::optional<BehaviorSubject<int>> subject(std::in_place, 0);
    int last = 0;
    subject
        ->Subscribe([&](int i) {
            if (i == 1) {
                // Destroys the subject in the middle of its own `OnNext`. The second subscriber
                // must still get the 1.
                subject.reset();
            }
        })
        .Keep();
    subject->Subscribe([&](int i) { last = i; }).Keep();
    subject->OnNext(1);
    EXPECT_EQ(last, 1);
}

TEST(Observable, ItemsPublishedByAnotherThreadDuringACallbackFollowIt) {
    BehaviorSubject<int> subject(1);
    std::string log;
    auto subscription = subject.Subscribe([&](int i) {
        if (i == 1) {
            // Joining here doesn't deadlock, because the other thread's `OnNext` leaves the 2 to
            // this thread instead of waiting for the callback. The 1 is therefore logged first,
            // although 2 has already been published.
            std::thread([&] { subject.OnNext(2); }).join();
        }
        log += std::to_string(i);
    });
    EXPECT_EQ(log, "12");
}

TEST(Observable, MayBePublishedFromSeveralThreadsWhileOthersSubscribe) {
    BehaviorSubject<int> subject(0);
    std::atomic<int> received = 0;
    auto subscription = subject.Select([](int i) { return i; }).Subscribe([&] { ++received; });
    std::vector<std::thread> threads;
    for (int t = 0; t < 4; ++t) {
        threads.emplace_back([&] {
            for (int i = 0; i < 500; ++i) {
                auto passing = subject.Subscribe([](int) {});
                subject.OnNext(i);
            }
        });
    }
    for (auto& thread : threads) {
        thread.join();
    }
    // One delivery of the initial 0 plus 4 * 500 published items. A thread may leave its item to
    // another one that is in the callback, but that one is joined too, so nothing is pending here.
    EXPECT_EQ(received, 2001);
}

TEST(DisposableCollection, EndsAllInOrderEvenIfOneThrowsOrAddsAnother) {
    std::string log;
    DisposableCollection subscriptions;
    subscriptions.Add(Subscription([&] {
        log += "a";
        subscriptions.Add(Subscription([&] { log += "d"; }));
    }));
    subscriptions.Add(Subscription([&] {
        log += "b";
        throw base::Exception("end");
    }));
    subscriptions.Add({});
    subscriptions.Add(Subscription([&] { log += "c"; }));
    subscriptions.Clear();
    // The exception from b neither stops the clearing nor reaches the caller. The d was added
    // during the clearing, so it stays in the collection until the assignment below.
    EXPECT_EQ(log, "abc");
    subscriptions = {};
    EXPECT_EQ(log, "abcd");
}
