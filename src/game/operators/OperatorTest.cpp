/*
 * Tests the message bus and the error handlers by comparing logs of what ran, in order. The
 * fixture's operator, its error handler and the callbacks from `Send` all write to `_log`, which
 * `Take` returns and empties. Work advances when a test calls `Settle`, and timeouts pass when it
 * advances the test clock. A test therefore sends, settles, moves the clock and settles again
 * before it looks at the log.
 */
#include "game/operators/Operator.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/MainThread.h"
#include "base/Unhandled.h"
#include "base/WorkerPool.h"
#include "base/testing/Waiting.h"
#include "engine/device/Log.h"
#include "game/operators/ErrorOperator.h"
#include "platform/core/Errors.h"

namespace game {
namespace {

using namespace std::chrono_literals;

struct Step : ui::IUIMessage {
    explicit Step(std::string name) : Name(std::move(name)) {}
    std::string Name;
};
// Derived from `Step` to show that a handler for `Step` doesn't receive messages of a derived
// class.
struct LongStep : Step {
    using Step::Step;
};

class OperatorTest : public testing::Test {
protected:
    /// Runs the main thread and the workers until they are idle.
    void Settle() {
        // Repeated because a message changes between worker and main thread several times, and
        // each change needs another round.
        for (int i = 0; i < 20; ++i) {
            base::WorkerPool::WaitIdle();
            base::MainThread::RunFrame();
        }
    }

    template <class T = Step>
    void Send(const std::string& name) {
        _operator->Enqueue({std::make_shared<T>(name),
                            [this](const ui::IUIMessage&) { Note("sender"); },
                            [this](const ui::IUIMessage&, const std::exception_ptr& error) {
                                Note("sender: " + base::MessageOf(error));
                            }});
    }

    // Also checks the thread, so each test that logs through it proves that its callbacks run on
    // the main thread.
    void Note(const std::string& what) {
        EXPECT_TRUE(base::MainThread::IsCurrent());
        _log += what + "; ";
    }

    std::string Take() { return std::exchange(_log, ""); }

    std::string _log;
    base::TestClock _clock;
    std::shared_ptr<Operator> _operator = std::make_shared<Operator>(
        [this](const ui::UIMessagePtr& message, const std::exception_ptr&) {
            Note("error of " + static_cast<const Step&>(*message).Name);
            return base::Task<>::FromResult();
        });
};

// Takes the step by value, because a reference could dangle once the coroutine is suspended until
// the next frame.
base::Task<> HandleSlowly(Step step, std::function<void(std::string)> note) {
    note("begin " + step.Name);
    co_await base::NextFrame();
    if (step.Name == "bad") throw base::Exception("broken");
    note("end " + step.Name);
}

TEST_F(OperatorTest, HandlesMessagesInSequence) {
    std::string busy;
    const auto subscription =
        _operator->IsProcessing().Subscribe([&](bool is) { busy += is ? "+" : "-"; });
    const auto note = [this](const std::string& what) { Note(what); };
    _operator->On<Step>([=](const Step& step) { return HandleSlowly(step, note); },
                        {.OnComplete = [=](const Step&) { note("done"); },
                         .OnError = [=](const Step&) { note("failed"); }});
    Send("a");
    Send("bad");
    Send<LongStep>("unknown");
    Send("b");
    Settle();
    EXPECT_EQ(Take(),
              "begin a; end a; done; sender; "
              "begin bad; error of bad; failed; sender: broken; "
              "begin b; end b; done; sender; ");
    // The first `-` is the initial state. The handler of `a` needs the main thread, which runs no
    // frame before `Settle`, so the other messages are queued by then and one pump handles them
    // without a `-` in between.
    EXPECT_EQ(busy, "-+-");

    Send("c");
    Send("d");
    // A worker may already have taken `c` from the queue, so its outcome is open. `d` must wait
    // for `c`, which needs a frame, so it is still queued and gets dropped.
    _operator->Dispose();
    Send("e");
    Settle();
    EXPECT_EQ(Take().find("begin d"), std::string::npos);
}

TEST_F(OperatorTest, ProcessReturnsWhetherTheMessageSucceeded) {
    _operator->On<Step>([](const Step& step) { return HandleSlowly(step, [](const auto&) {}); });
    const auto process = [this](ui::UIMessagePtr message) {
        return base::Await(_operator->Process({std::move(message)}));
    };
    EXPECT_TRUE(process(std::make_shared<Step>("good")));
    EXPECT_FALSE(process(std::make_shared<Step>("bad")));
    EXPECT_FALSE(process(std::make_shared<LongStep>("unknown")));
}

// `a` doesn't end by itself, so `b` has to wait for the full minute. The late handler isn't
// cancelled: once it ends, its sender is still told.
TEST_F(OperatorTest, ContinuesAfterAMessageTimesOut) {
    const base::TaskCompletionSource<> end;
    _operator->On<Step>([&](const Step&) { return end.Task(); });
    _operator->On<LongStep>([&](const LongStep& step) { Note(step.Name); });
    Send("a");
    Send<LongStep>("b");
    Settle();
    EXPECT_EQ(Take(), "");
    _clock.Advance(1min);
    Settle();
    EXPECT_EQ(Take(), "b; sender; ");
    end.SetResult();
    Settle();
    EXPECT_EQ(Take(), "sender; ");
}

// The clock stands at 3:00 when the answer comes, long past the usual minute, and `b` is still
// held. The answer starts a new minute: nothing happens at 3:59, and `b` runs at 4:00.
TEST_F(OperatorTest, HoldsLaterMessagesWhileThePlayerIsAsked) {
    const base::TaskCompletionSource<> answer, end;
    _operator->On<Step>([&](const Step&) {
        _operator->WaitFor(answer.Task());
        return end.Task();
    });
    _operator->On<LongStep>([&](const LongStep& step) { Note(step.Name); });
    Send("a");
    Send<LongStep>("b");
    for (int minute = 0; minute < 3; ++minute) {
        Settle();
        _clock.Advance(1min);
    }
    answer.SetResult();
    // Lets the pump see the answer and start its new minute before the clock moves on.
    Settle();
    _clock.Advance(59s);
    Settle();
    EXPECT_EQ(Take(), "");
    _clock.Advance(1s);
    Settle();
    EXPECT_EQ(Take(), "b; sender; ");
    // Ends `a` while the fixture, which its callbacks use, still exists.
    end.SetResult();
    Settle();
}

TEST_F(OperatorTest, RunsHandlersOnTheirThread) {
    std::atomic<int> onMain = 0, onWorker = 0;
    const auto count = [&](const Step&) { ++(base::MainThread::IsCurrent() ? onMain : onWorker); };
    _operator->On<Step>(count);
    _operator->On<Step>([](const Step&) { FAIL() << "the first handler must be used"; });
    _operator->On<LongStep>(count, {.OnMainThread = false});
    Send("a");
    Send<LongStep>("b");
    Settle();
    EXPECT_EQ(onMain, 1);
    EXPECT_EQ(onWorker, 1);
}

// Each message is its own key. Dedupe drops the second `a`, as the first is still waiting, and
// accepts the one sent after that was handled. ThrottleFirst gets `a` at 0, 100, 299, 300 and 599
// ms: 0 opens a window of 300 ms, 300 opens the next, and 599 falls into it; `b` at 299 has its
// own. Debounce gets `a` at 0, 100, 250 and 550 ms: the first two are replaced within 200 ms,
// while `b` and `a` from 250 come out at 450 and the last `a` at 750.
TEST_F(OperatorTest, AppliesRateLimits) {
    struct {
        RateLimit Limit;
        // Each message with the time since the previous one.
        std::vector<std::pair<base::Ticks, std::string>> Sent;
        std::string Taken;
    } const cases[] = {
        {{RateLimit::Kinds::Dedupe}, {{0ms, "a"}, {0ms, "a"}, {0ms, "b"}, {1ms, "a"}}, "aba"},
        {{RateLimit::Kinds::ThrottleFirst, 300ms},
         {{0ms, "a"}, {100ms, "a"}, {199ms, "a"}, {0ms, "b"}, {1ms, "a"}, {299ms, "a"}},
         "aba"},
        {{RateLimit::Kinds::Debounce, 200ms},
         {{0ms, "a"}, {100ms, "a"}, {150ms, "b"}, {0ms, "a"}, {300ms, "a"}},
         "baa"},
    };
    for (const auto& [limit, sent, taken] : cases) {
        SCOPED_TRACE(static_cast<int>(limit.Kind));
        const auto bus = std::make_shared<Operator>(nullptr);
        std::string log;
        bus->On<Step>(
            [&](const Step& step) { log += step.Name; },
            {.RateLimit = limit, .RateLimitKey = [](const Step& step) { return step.Name; }});
        for (const auto& [pause, name] : sent) {
            // Without a pause, messages are sent back to back, before the previous one can be
            // handled.
            if (pause > 0ms) {
                Settle();
                _clock.Advance(pause);
            }
            bus->Enqueue({std::make_shared<Step>(name)});
        }
        Settle();
        // Longer than the longest window of the cases, so that debounced messages still come out.
        _clock.Advance(1s);
        Settle();
        EXPECT_EQ(log, taken);
    }
}

class DerivedError : public platform::LocalizedErrorException {
public:
    using Base = LocalizedErrorException;
    using LocalizedErrorException::LocalizedErrorException;
};

// The handler for the general class is registered first on purpose: `DerivedError` fits both it
// and the one for `CustomException`, and the deeper class must win regardless of the order.
TEST(ErrorOperator, FindsTheNearestClassWithAHandler) {
    std::string log;
    ErrorOperator errors;
    errors.On<base::Exception>([&](const base::Exception&) { log = "any"; });
    errors.On<platform::CustomException>(
        [&](const platform::CustomException&, const ui::UIMessagePtr& message) {
            log = "custom of " + static_cast<const Step&>(*message).Name;
        });
    errors.On<base::TimeoutError>(
        [&](const base::TimeoutError&) { throw base::Exception("in the handler"); });
    std::string logged;
    const auto listener =
        engine::Log::Listen([&](const engine::Log::Message& message) { logged += message.Text; });
    const auto process = [&](auto error) {
        log.clear();
        errors.Process(std::make_exception_ptr(error), std::make_shared<Step>("a")).Get();
        return log;
    };
    EXPECT_EQ(process(DerivedError("text")), "custom of a");
    EXPECT_EQ(process(base::IoError("text")), "any");
    EXPECT_EQ(logged, "");
    EXPECT_EQ(process(std::runtime_error("no handler")), "");
    // When the nearest handler throws, no other one is tried, so `any` isn't logged here, and
    // `Process` still ends normally.
    EXPECT_EQ(process(base::TimeoutError()), "");
    EXPECT_NE(logged.find("no handler"), std::string::npos);
    EXPECT_NE(logged.find("in the handler"), std::string::npos);
}

}  // namespace
}  // namespace game
