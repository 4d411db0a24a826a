/*
 * Compares the log of spied observables with the expected lines, first for one subscription with
 * an empty and a refused value, then for two combined sources. Both tests collect the lines in a
 * `ListLogger` and end the subscription by leaving a scope before they look at the result.
 */
#include "platform/core/Spy.h"

#include <gtest/gtest.h>

#include <regex>

#include "base/Exception.h"
#include "base/Text.h"

namespace platform {
namespace {

class ListLogger : public Logger {
public:
    bool IsOn(LogLevel) const override { return true; }
    void Log(LogLevel, std::string_view message) override {
        // Thread numbers depend on what ran earlier in the process, so "on Thread: 3" is reduced
        // to "on #" before it is stored.
        Lines += std::regex_replace(std::string(message), std::regex("Thread: \\d+"), "#") + "\n";
    }

    std::string Lines;
};

TEST(Spy, LogsTheStartAndEndOfEachSubscription) {
    const auto logger = std::make_shared<ListLogger>();
    const base::Subject<std::optional<int>> subject;
    const base::Observable<std::optional<int>> spied =
        Spy<std::optional<int>>(subject, logger, "op");
    {
        // Ends at the closing brace, which produces the two Dispose lines expected below.
        const base::Subscription subscription = spied.Subscribe([](const std::optional<int>& item) {
            // An empty optional doesn't equal 2, so just the last value is refused.
            if (item == 2) throw base::Exception("refused");
        });
        subject.OnNext(1);
        subject.OnNext(std::nullopt);
        // The spy logs the observer's exception but lets it through to the caller of the subject.
        EXPECT_THROW(subject.OnNext(2), base::Exception);
    }
    EXPECT_EQ(logger->Lines,
              "[RxSpy]op: Observable obtained on #\n"
              "[RxSpy]op: Subscribed to on #\n"
              "[RxSpy]op: Subscription ended on # Count:1\n"
              "[RxSpy]op: OnNext(1) on #\n"
              "[RxSpy]op: OnNext(<null>) on #\n"
              "[RxSpy]op: OnNext(2) on #\n"
              "[RxSpy]op: OnError(refused) on #\n"
              "[RxSpy]op: Dispose (Unsubscribe or Observable finished) on #\n"
              "[RxSpy]op: Dispose (Unsubscribe or Observable finished) on #\n");
}

TEST(Spy, LogsCombinedValues) {
    const auto logger = std::make_shared<ListLogger>();
    const base::BehaviorSubject<int> count(2);
    const base::BehaviorSubject<std::string> sign("x");
    std::string latest;
    {
        // Behavior subjects deliver their current value on subscription, so "x2" arrives although
        // no value is sent here.
        const auto subscription =
            CombineLatestAndSpy([](int n, const std::string& s) { return s + std::to_string(n); },
                                logger, "",
                                [](const std::string& text) { return "<" + text + ">"; },
                                base::Observable<int>(count), base::Observable<std::string>(sign))
                .Subscribe([&](const std::string& text) { latest = text; });
    }
    EXPECT_EQ(latest, "x2");
    // The empty operation name has become "CombineLatest". The angle brackets appear for the
    // result alone, because the sources are logged with the default formatter.
    for (const char* line :
         {"[RxSpy]CombineLatest.1.int: OnNext(2)", "[RxSpy]CombineLatest.2.basic_string: OnNext(x)",
          "[RxSpy]CombineLatest: OnNext(<x2>)"}) {
        EXPECT_NE(logger->Lines.find(line), std::string::npos) << line << "\n" << logger->Lines;
    }
}

}  // namespace
}  // namespace platform
