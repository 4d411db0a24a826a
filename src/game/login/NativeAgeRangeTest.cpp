/*
 * Runs the whole path from a simulated plugin to the resolved age limits. Each case installs a
 * Phone as the current plugin system, requests the range, compares its text and, if there is a
 * range, resolves it against the case's options. A test clock replaces the real wait for the
 * timeout.
 */
#include "game/login/NativeAgeRange.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/WorkerPool.h"
#include "engine/services/Plugins.h"
#include "zek/assets/login/common/login.pb.h"

namespace game {
namespace {

/// Simulates a phone that knows the user's age, fails or doesn't respond.
struct Phone : engine::Plugins, engine::Plugin {
    enum class Answers { Range, Error, None };
    Phone(int lower, int upper, int source, Answers answers = Answers::Range)
        : Result{lower, upper, source}, How(answers) {}

    std::shared_ptr<engine::Plugin> Load(const std::string&) override {
        // Points to this object without owning it, so releasing the plugin doesn't delete the
        // Phone, which the table of cases owns.
        return std::shared_ptr<engine::Plugin>(std::shared_ptr<void>(), this);
    }
    engine::PluginValue Call(const std::string& method,
                             std::vector<engine::PluginValue> arguments) override {
        if (method == "isSupported") return true;
        // The callback is the last argument. It is called before this method returns, with the
        // first argument passed back, while None leaves the request open.
        const auto callback =
            std::get<std::shared_ptr<const engine::PluginCallback>>(arguments.back());
        if (How == Answers::Error) callback->Call("onError", {arguments[0], "no"});
        if (How == Answers::Range) {
            callback->Call("onResult", {arguments[0], Result[0], Result[1], Result[2]});
        }
        return {};
    }

    int32_t Result[3];
    const Answers How;
};

TEST(NativeAgeRange, LimitsTheOfferedAgesToTheReportedRange) {
    using enum Phone::Answers;
    const std::vector<int> usual = {13, 16, 18};
    const struct {
        std::shared_ptr<Phone> Device;
        std::vector<int> Options;
        // Empty if no range is expected. Expected isn't compared then.
        std::string Reported;
        AgeGateResolution Expected;
    } cases[] = {
        {std::make_shared<Phone>(13, -1, 2),
         usual,
         "android-play-age-signals [13..+] (GuardianDeclared)",
         {13, {}}},
        {std::make_shared<Phone>(16, 17, 4),
         usual,
         "android-play-age-signals [16..17] (Confirmed)",
         {16, 17}},
        {std::make_shared<Phone>(-1, 13, 5),
         usual,
         "android-play-age-signals [?..13] (Unknown)",
         {{}, 13}},
        {std::make_shared<Phone>(0, 12, 1),
         usual,
         "android-play-age-signals [0..12] (SelfDeclared)",
         {}},
        {std::make_shared<Phone>(0, 12, 1),
         {0, -1},
         "android-play-age-signals [0..12] (SelfDeclared)",
         {}},
        {std::make_shared<Phone>(-1, -1, 1), usual, "", {}},
        {std::make_shared<Phone>(13, 16, 1, Error), usual, "", {}},
        {std::make_shared<Phone>(13, 16, 1, None), usual, "", {}},
        {nullptr, usual, "", {}},
    };
    for (const auto& test : cases) {
        base::TestClock clock;
        engine::Plugins::SetCurrent(test.Device);
        const auto request = NativeAgeRange::RequestAsync();
        // Only the silent phone needs the clock moved. Without this its request would never end
        // and Get would block.
        if (test.Device && test.Device->How == None) clock.Advance(NativeAgeRange::Timeout);
        const auto range = request.Get();
        EXPECT_EQ(range ? range->ToString() : "", test.Reported);
        std::vector<zek::assets::login::common::AgeGateOption> options;
        // Options 0 and -1 in one case show that unusable ages don't count, although 0 lies within
        // 0 to 12.
        for (const int age : test.Options) options.emplace_back().set_age(age);
        if (range) EXPECT_EQ(AgeGateResolver::Resolve(*range, options), test.Expected);
    }
    // Removes the last device, so that later tests don't find a phone from this table.
    engine::Plugins::SetCurrent(nullptr);
}

}  // namespace
}  // namespace game
