/*
 * Drives tweens frame by frame through a real `World` and compares the value and the order of the
 * callbacks with literal expectations. The fixture's fixed frame time makes each `Step` a known
 * amount of time, so the numbers can be worked out by hand. `To` builds a linear tween on the
 * shared `value`, `Values` steps the world and samples it, and callbacks append to `trace`. A new
 * tween spends its first frame at time zero, so several tests step once before they sample. The
 * last test checks the easing curves alone, without a world.
 */
#include "engine/core/Tween.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "engine/core/World.h"

namespace engine {
namespace {

struct TweenTest : testing::Test {
    // A quarter is exact in binary, so sums of frame times carry no rounding error and samples can
    // be compared with `EXPECT_EQ`.
    TweenTest() { world.Clock.fixedDelta = 0.25f; }

    TweenPtr To(float to, float duration) {
        auto tween =
            TweenTo<float>([this] { return value; }, [this](float v) { value = v; }, to, duration);
        tween->Ease = Ease::Linear;
        return tween;
    }
    // Runs `frames` frames and returns the value after each of them.
    std::vector<float> Values(int frames) {
        std::vector<float> values;
        while (frames-- > 0) {
            world.Step();
            values.push_back(value);
        }
        return values;
    }

    World world;
    float value = 0;
    std::string trace;
};

using Floats = std::vector<float>;

TEST_F(TweenTest, StartsFromTheCurrentValue) {
    auto tween = To(4, 1);
    tween->Delay = 0.5f;
    tween->OnStart = [&] { trace += "start "; };
    tween->OnComplete = [&] { trace += "complete "; };
    tween->OnKill = [&] { trace += "kill "; };
    value = 1;
    world.Step();  // the tween starts in the next frame
    value = 2;
    // Two frames pass in the delay, then each adds a quarter of the way from 2 to 4, which is 0.5.
    // Starting from 2 and not from 1 shows that the start value is read late, not at creation.
    EXPECT_EQ(Values(7), Floats({2, 2, 2.5f, 3, 3.5f, 4, 4}));
    EXPECT_EQ(trace, "start complete kill ");
    EXPECT_FALSE(tween->IsActive());
}

TEST_F(TweenTest, AppliesAGivenStartValueAtOnce) {
    const struct {
        const char* Name;
        float Delay;
        bool FillsBackwards, IsPart;
        Floats Values;
    } cases[] = {{"alone", 0, false, false, {4, 5, 6}},
                 {"delayed", 0.25f, false, false, {0, 4, 5}},
                 {"delayed, but visible before", 0.25f, true, false, {4, 4, 5}},
                 {"in a sequence", 0, false, true, {4, 5, 6}},
                 {"later in a sequence", 0.25f, false, true, {0, 4, 5}},
                 {"later in a sequence, but visible before", 0.25f, true, true, {4, 4, 5}}};
    for (const auto& test : cases) {
        value = 0;
        TweenPtr tween = TweenFromTo<float>(
            4, [this](float v) { value = v; }, 8, 1);
        tween->Ease = Ease::Linear;
        if (test.IsPart) {
            const auto sequence = TweenSequence();
            sequence->Insert(test.Delay, tween);
            // From here on `tween` is the sequence, so `FillsBackwards` is set on the whole and
            // not on its part.
            tween = sequence;
        } else {
            tween->Delay = test.Delay;
        }
        tween->FillsBackwards = test.FillsBackwards;
        EXPECT_EQ(Values(3), test.Values) << test.Name;
        // After three frames the tween is only half way and would go on writing `value` during the
        // next case.
        tween->Kill();
    }
}

TEST_F(TweenTest, AFailingTweenDoesNotStopTheOthers) {
    const auto fail = [](float) { throw base::ArgumentError("broken"); };
    TweenFromTo<float>(4, fail, 8, 1);
    TweenTo<float>([] { return 0.f; }, fail, 8, 1);
    To(4, 1);
    EXPECT_EQ(Values(3), Floats({0, 1, 2}));
}

TEST_F(TweenTest, Loops) {
    const struct {
        LoopType Type;
        int Loops;
        Floats Values;
    } cases[] = {
        {LoopType::Restart, 2, {1, 0, 1, 2, 2}},
        {LoopType::BackAndForth, 2, {1, 2, 1, 0, 0}},
        {LoopType::BackAndForth, -1, {1, 2, 1, 0, 1}},
    };
    for (const auto& [type, loops, expected] : cases) {
        value = 0;
        auto tween = To(2, 0.5f);
        tween->LoopType = type;
        tween->Loops = loops;
        // Uses up the frame at time zero. A pass then lasts two frames, so two loops end with the
        // fourth sample, while -1 goes on without an end.
        world.Step();
        EXPECT_EQ(Values(5), expected);
        tween->Kill();
    }
}

TEST_F(TweenTest, ASequenceStartsItsPartsAtTheirTimes) {
    auto sequence = TweenSequence();
    sequence->AppendCallback([&] { trace += "a "; });
    sequence->Append(To(2, 0.5f));
    sequence->Join(DelayedCall(0.25f, [&] { trace += "b "; }));
    sequence->AppendInterval(0.25f);
    sequence->Append(To(0, 0));  // starts from the value that the first part left
    // Added last but placed at 0.5 s, so it runs before the end at 0.75 s: time decides, not the
    // order of the calls.
    sequence->InsertCallback(0.5f, [&] { trace += "c "; });
    sequence->OnComplete = [&] { trace += "done "; };
    EXPECT_FLOAT_EQ(sequence->Duration(), 0.75f);
    world.Step();
    EXPECT_EQ(trace, "");
    EXPECT_EQ(Values(4), Floats({1, 2, 0, 0}));
    EXPECT_EQ(trace, "a b c done ");

    trace.clear();
    value = 0;
    auto looped = TweenSequence();
    looped->Append(To(2, 0.5f));
    looped->AppendCallback([&] { trace += "end "; });
    looped->Loops = 3;
    looped->LoopType = LoopType::BackAndForth;
    world.Step();
    EXPECT_EQ(Values(6), Floats({1, 2, 1, 0, 1, 2}));
    // Three passes give only two calls, because the middle pass runs backwards.
    EXPECT_EQ(trace, "end end ");
}

TEST_F(TweenTest, EveryPartOfASequenceReachesItsEnd) {
    int completed = 0;
    for (int i = 0; i < 100; ++i) {
        // These offsets fall between frames, so parts end in the middle of a step. The latest ends
        // at 2 * 1.287 + 0.7 = 3.274 s, well within 20 frames of 0.25 s.
        const auto at = static_cast<float>(i) * 0.013f;
        auto inner = TweenSequence();
        inner->Insert(at, To(1, 0.7f));
        auto delayed = To(1, 0.1f);
        delayed->Delay = at;
        delayed->Loops = 3;
        for (const TweenPtr& part : {TweenPtr(inner), delayed}) {
            part->OnComplete = [&] { ++completed; };
            TweenSequence()->Insert(at, part);
        }
    }
    Values(20);
    EXPECT_EQ(completed, 200);
}

TEST_F(TweenTest, Kill) {
    auto first = To(1, 1), second = To(8, 1), sequence = TweenPtr(TweenSequence());
    first->Target = second->Target = this;
    second->OnComplete = [&] { trace += "complete "; };
    sequence->OnComplete = [&] { trace += "never "; };
    first->Kill();
    sequence->Kill();
    // Only `second` is still alive, so it alone jumps to its end value 8 and reports completion.
    world.Tweens.KillTarget(this, true);
    EXPECT_EQ(value, 8);
    value = 0;
    EXPECT_EQ(Values(2), Floats({0, 0}));
    EXPECT_EQ(trace, "complete ");
}

TEST_F(TweenTest, FollowsTheTimeScaleUnlessIgnored) {
    world.Clock.timeScale = 0;
    DelayedCall(0.25f, [&] { trace += "real "; });
    DelayedCall(
        0.25f, [&] { trace += "scaled "; }, false);
    Values(3);
    EXPECT_EQ(trace, "real ");
    // The scaled call has not advanced at scale 0. Its delay equals one frame, so a single frame
    // at scale 1 is enough.
    world.Clock.timeScale = 1;
    Values(1);
    EXPECT_EQ(trace, "real scaled ");
}

TEST(Ease, CurvesRunFromZeroToOne) {
    for (int i = 0; i < static_cast<int>(Ease::Flash); ++i) {
        const auto ease = static_cast<Ease>(i);
        EXPECT_NEAR(Evaluate(ease, 0), 0, 1e-3f) << i;
        EXPECT_NEAR(Evaluate(ease, 1), 1, 1e-3f) << i;
        // Curves made of two halves must meet in the middle without a jump.
        EXPECT_NEAR(Evaluate(ease, 0.4999f), Evaluate(ease, 0.5f), 1e-2f) << i;
    }
    EXPECT_FLOAT_EQ(Evaluate(Ease::OutQuad, 0.5f), 0.75f);
    EXPECT_NEAR(Evaluate(Ease::OutCirc, 0.5f), 0.8660254f, 1e-5f);
    EXPECT_NEAR(Evaluate(Ease::InBack, 0.5f), -0.0876975f, 1e-5f);
    EXPECT_NEAR(Evaluate(Ease::InOutBack, 0.25f), -0.0996818f, 1e-5f);
    EXPECT_NEAR(Evaluate(Ease::OutBounce, 0.5f), 0.765625f, 1e-5f);
}

}  // namespace
}  // namespace engine
