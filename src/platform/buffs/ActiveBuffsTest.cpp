/*
 * Checks which buffs a target gets at a given time and which starts and ends are published. The
 * fixture builds one message from `kBuffs`, with hours counted from `_midnight`, and creates the
 * set at hour 5. The first test passes other hours to the queries and leaves the clock alone,
 * while the second moves the clock to make the timer fire.
 */
#include "platform/buffs/ActiveBuffs.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/MainThread.h"

namespace platform {
namespace {

using namespace std::chrono_literals;

/// A buff with the hours at which it starts and ends. If `End` is 0, the buff is endless.
struct Given {
    const char* Id;
    int Start;
    int End;
    // Empty or "me" for the player's own buffs, which also apply to other targets.
    const char* Target;
    const char* Group;
};

// The order matters: `All` returns the buffs in this order, and it decides which stack group comes
// first in a result.
constexpr Given kBuffs[] = {
    {"past", 1, 3, "hero", ""},       {"now", 4, 8, "hero", ""},
    {"later", 7, 9, "hero", ""},      {"old", 1, 0, "hero", "pair"},
    {"new", 3, 6, "hero", "pair"},    {"newest", 4, 0, "", "pair"},
    {"single1", 2, 0, "hero", "one"}, {"single2", 3, 6, "hero", "one"},
    {"mine", 2, 0, "me", ""},         {"other", 2, 0, "villain", ""},
};

class ActiveBuffsTest : public testing::Test {
protected:
    ActiveBuffsTest() {
        auto message = std::make_shared<ActiveBuffs::Message>();
        for (const Given& given : kBuffs) {
            auto& buff = *message->add_activated_buff_instances();
            buff.mutable_buff_instance()->set_instance_i_d(given.Id);
            *buff.mutable_activation_time() = base::ToTimestamp(At(given.Start));
            if (given.End) {
                *buff.mutable_duration()->mutable_time()->mutable_end_time() =
                    base::ToTimestamp(At(given.End));
            } else {
                buff.mutable_duration()->mutable_endless();
            }
            buff.set_target_i_d(given.Target);
            buff.set_stack_group_i_d(given.Group);
        }
        // Must precede the creation of the set, whose constructor compares each buff with the
        // current time. At 5, "past" is already over and "later" hasn't started.
        _clock.SetNow(At(5));
        _buffs = std::make_unique<ActiveBuffs>(
            ActiveBuffs::Surroundings{.Now = [] { return base::Clock::Now(); },
                                      .Limit = [](const std::string& id) -> uint32_t {
                                          // "pair" allows two buffs at a time and "one" a single
                                          // buff. The others have no limit.
                                          return id == "pair" ? 2 : id == "one" ? 1 : 0;
                                      },
                                      .EntityID = "me"},
            message);
    }

    base::UtcTime At(int hour) const { return _midnight + std::chrono::hours(hour); }
    static std::string Ids(const ActiveBuffs::Buffs& buffs) {
        std::string ids;
        for (const auto& buff : buffs) ids += buff->buff_instance().instance_i_d() + " ";
        return ids;
    }

    // Declared first, so it exists before `_midnight` reads the time and is destroyed after
    // `_buffs`.
    base::TestClock _clock;
    const base::UtcTime _midnight = base::Clock::Now();
    std::unique_ptr<ActiveBuffs> _buffs;
};

// At five, "newest" and "new" fill the two places of "pair", so "old" is missing. It stays missing
// without entity-wide buffs, because "newest" still takes its place. The results for "nobody" and
// the empty id begin with "newest", since its group appears before that of "mine" in the list.
TEST_F(ActiveBuffsTest, FindsTheBuffsOfATargetAtATime) {
    const struct {
        const char* Target;
        int Hour;
        bool IncludeEntityWide;
        const char* Expected;
    } cases[] = {
        {"hero", 5, true, "now mine newest new single2 "},
        {"hero", 5, false, "now new single2 "},
        // At six, the next buff of each group replaces the one that has ended.
        {"hero", 6, true, "now mine newest old single1 "},
        {"hero", 7, false, "later now old single1 "},
        {"villain", 5, false, "other "},
        {"nobody", 5, true, "newest mine "},
        {"", 5, false, "newest mine "},
    };
    for (const auto& [target, hour, includeEntityWide, expected] : cases) {
        EXPECT_EQ(Ids(_buffs->GetBuffsForTarget(target, At(hour), includeEntityWide)), expected)
            << target << " at " << hour;
    }
    // The limits don't apply here, so "old" and "single1" are included too.
    EXPECT_EQ(Ids(_buffs->All()), "now old new newest single1 single2 mine other ");
}

TEST_F(ActiveBuffsTest, PublishesEachStartAndEndOnce) {
    std::string started, ended;
    const auto starts =
        _buffs->BuffStartedObservable().Subscribe([&](const ActiveBuffs::BuffPtr& buff) {
            started += buff->buff_instance().instance_i_d() + " ";
        });
    const auto subscription =
        _buffs->BuffExpiredObservable().Subscribe([&](const ActiveBuffs::BuffPtr& buff) {
            ended += buff->buff_instance().instance_i_d() + " ";
        });
    const auto advance = [&](base::Ticks span) {
        _clock.Advance(span);
        base::MainThread::Pump();
    };
    // The clock is now one minute short of six, when "new" and "single2" end.
    advance(59min);
    EXPECT_EQ(ended, "");
    advance(1min);
    EXPECT_EQ(ended, "new single2 ");
    // One jump passes the start of "later" at 7 and the ends at 8 and 9, which must still arrive
    // in order of time. The buffs that were active from the outset aren't reported as started.
    advance(10h);
    EXPECT_EQ(ended, "new single2 now later ");
    EXPECT_EQ(started, "later ");
}

}  // namespace
}  // namespace platform
