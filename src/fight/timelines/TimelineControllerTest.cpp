/*
 * Checks how a controller starts, replaces, pauses and ends runs by letting an application run
 * whole frames and reading the outcome from the scene. The fixture builds one actor whose
 * templates are JSON texts held in memory, and each `Lamp` in them adds up the time it is
 * simulated. The tests start runs, pass frames with `Run` and compare `Lit`, `Running`, `Ended` or
 * a position with values that follow from a step of 1/60 second.
 */
#include "fight/timelines/TimelineController.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "base/testing/Waiting.h"
#include "engine/Application.h"
#include "engine/assets/ContentTesting.h"
#include "engine/core/World.h"
#include "fight/Components.h"
#include "fight/audio/AudioController.h"
#include "fight/timelines/TimelineRuntimeManager.h"

namespace fight {
namespace {

/// Records for how long its node has been visible.
class Lamp final : public engine::Component, public IVFXSampler {
public:
    OBJECT_FIELDS(Lamp, Component)
    bool IsLooping() const override { return false; }
    void SetRandomSeed(std::uint32_t) override {}
    void Play() override {}
    bool Stop(bool) override { return false; }
    void Simulate(float seconds, bool restart, float) override {
        Age = (restart ? 0 : Age) + seconds;
    }
    float Age = 0;
};

class Timelines : public testing::Test {
protected:
    Timelines() {
        fight::RegisterComponents();
        engine::ComponentClasses::Add<Lamp>();
        base::Await(_assets.Initialize());
        engine::Node& node = engine::Node::Create("Actor");
        // The node stays inactive until both event lists are filled. `Init` comes last because it
        // creates the players from these lists; without a base set, the actor has only its own
        // events.
        node.SetActive(false);
        // "flash" has a timeline and a sound, "hum" only a sound.
        node.AddComponent<AudioController>().Events = {{"flash", "t/hum", 1}, {"hum", "t/hum", 1}};
        Controller = &node.AddComponent<TimelineController>();
        Controller->Events = {{"flash", "t/flash", 1},
                              {"glow", "t/glow", 2},
                              {"gone", "t/gone", 1},
                              {"", "t/flash", 1}};
        node.SetActive(true);
        Controller->Init(nullptr);
    }

    /// Returns the names of all running timelines, including those of sounds.
    static std::string Running() {
        std::string names;
        for (const TimelinePlayer* const player : TimelinePlayer::All()) {
            if (player->IsPlaying()) names += player->Director()->Name() + " ";
        }
        return base::ReplaceAll(names, "(Clone)", "");
    }
    TimelineInstanceID Play(std::string_view event, TimelineController::PlayOptions options = {}) {
        // Replaces any `OnStopped` in the options. The callback owns a copy of the name because it
        // can run long after the text behind the view `event` is gone.
        options.OnStopped = [this, event = std::string(event)](TimelinePlayer& player) {
            EXPECT_FALSE(player.IsPlaying() || player.Run());
            Ended += event + " ";
        };
        return Controller->Play(event, options);
    }
    void Run(int frames) { _application.Run(frames); }
    /// Returns for how many frames each visible lamp has been shown.
    static std::vector<int> Lit() {
        std::vector<int> ages;
        for (const Lamp* const lamp : engine::World::Current().FindAll<Lamp>()) {
            // Sums of 1/60 aren't exact: four steps could come to 3.9999 frames, which the cast
            // alone would cut to 3.
            ages.push_back(static_cast<int>(std::lround(lamp->Age * 60)));
        }
        return ages;
    }

    engine::Application _application{{.Output = engine::ApplicationSettings::Outputs::None}};
    // In frames, `flash` lasts 30 and shows its lamp from 6 to 18, `glow` loops every 30, and
    // `hum` lasts 540.
    const engine::Content _content{std::map<std::string, std::string>{
        {"t/flash.template.json", R"({"name": "flash", "components": [{
            "class": "TimelineDirector", "Duration": 0.5,
            "Shows": [{"Node": "lamp", "From": 0.1, "To": 0.3}],
            "HitMarkers": [{"Name": "hit_1", "Time": 0.2}]}],
            "children": [{"name": "lamp", "components": [{"class": "Lamp"}]}]})"},
        {"t/hum.template.json", R"({"name": "hum", "components": [{
            "class": "TimelineDirector", "Duration": 9}]})"},
        {"t/glow.template.json", R"({"name": "glow", "components": [{
            "class": "TimelineDirector", "Duration": 0.5, "WrapMode": "Loop",
            "Shows": [{"Node": "lamp"}]}],
            "children": [{"name": "lamp", "components": [{"class": "Lamp"}]}]})"}}};
    engine::AssetSystem _assets{_content.Settings()};
    TimelineController* Controller;
    std::string Ended;
};

TEST_F(Timelines, ShowTheirNodesForTheirDuration) {
    EXPECT_FALSE(Play("gone"));
    EXPECT_FALSE(Play("nothing"));
    ASSERT_TRUE(Controller->GetMarker("flash", "hit_1"));
    EXPECT_FALSE(Controller->GetMarker("flash", "hit_2"));

    ASSERT_TRUE(Play("flash"));
    Run(3);
    EXPECT_EQ(Lit(), std::vector<int>());
    // Ten frames in all have passed. The lamp came on at frame 6, so it has been lit for 4.
    Run(7);
    EXPECT_EQ(Lit(), std::vector<int>{4});
    Controller->SetPlaybackSpeed(0);
    Run(100);
    EXPECT_EQ(Lit(), std::vector<int>{4});
    Controller->SetPlaybackSpeed(0.5f);
    // At half speed, ten frames count as five, and 4 + 5 = 9. Eight more bring the timeline to
    // frame 19, past the lamp's end at 18 but before its own at 30.
    Run(10);
    EXPECT_EQ(Lit(), std::vector<int>{9});
    Run(8);
    EXPECT_EQ(Lit(), std::vector<int>());
    EXPECT_EQ(Ended, "");
    Run(30);
    EXPECT_EQ(Ended, "flash ");
    EXPECT_TRUE(Controller->IsFullyIdle());

    // A run with a start time begins where it would be by then.
    Controller->SetPlaybackSpeed(1);
    // 0.2 s is 0.1 s after the lamp's start, hence 6 frames, although no frame has run since.
    Play("flash", {.StartTime = 0.2f, .UpdateImmediately = true});
    EXPECT_EQ(Lit(), std::vector<int>{6});
}

TEST_F(Timelines, ReplaceTheOldestRunIfAllPlayersAreBusy) {
    const TimelineInstanceID first = Play("glow");
    Run(5);
    const TimelineInstanceID second = Play("glow");
    Run(5);
    EXPECT_EQ(Lit(), (std::vector<int>{5, 10}));
    // Both players are busy, so this run takes that of `first`, whose lamp falls from 10 to 0 and
    // then reaches 5. The lamp of `second` goes from 5 to 10. From here on, the ID of `first`
    // matches no run.
    const TimelineInstanceID third = Play("glow");
    EXPECT_EQ(Ended, "glow ");
    Run(5);
    EXPECT_EQ(Lit(), (std::vector<int>{10, 5}));
    EXPECT_FALSE(Controller->Stop(first));
    TimelineRuntimeManager::Get().StopTimelinePlayerInstance(second);
    EXPECT_EQ(Lit(), std::vector<int>{5});
    // The timeline loops until it is interrupted.
    Run(60);
    EXPECT_EQ(Lit().size(), 1u);
    // An interrupted loop doesn't start over. It ends when it next reaches its duration, which
    // takes 30 frames at most.
    EXPECT_TRUE(Controller->Interrupt(third));
    Run(30);
    EXPECT_EQ(Lit(), std::vector<int>());
    EXPECT_EQ(Ended, "glow glow glow ");
    EXPECT_TRUE(Controller->IsFullyIdle());
}

TEST_F(Timelines, PlayOnAVisibleTargetEvenIfTheirOwnerIsHidden) {
    engine::Node& node = engine::Node::Create("Target");
    auto& target = node.AddComponent<TimelineController>();
    const TimelineController::PlayOptions atOnce{.UpdateImmediately = true};
    Controller->SceneNode().SetActive(false);
    Controller->Play(target, "glow", atOnce);
    Run(3);
    EXPECT_EQ(Lit(), std::vector<int>{3});
    target.StopAll();

    Controller->SceneNode().SetActive(true);
    node.SetActive(false);
    Controller->Play(target, "glow", atOnce);
    Run(3);
    EXPECT_EQ(Lit(), std::vector<int>());
    node.SetActive(true);
    // The run has waited without aging, so three frames after this call its lamp is at 3, not 6.
    target.UnpauseAll();
    Run(3);
    EXPECT_EQ(Lit(), std::vector<int>{3});

    target.StopAll();
    node.SetActive(false);
    Controller->Play(target, "glow", {.UpdateImmediately = true, .EvenIfHidden = true});
    Run(3);
    EXPECT_EQ(Lit(), std::vector<int>{3});
}

TEST_F(Timelines, CanConsistOfSounds) {
    EXPECT_FALSE(Controller->HasEvent("hum"));
    const TimelineInstanceID both = Play("flash");
    EXPECT_EQ(Running(), "flash hum ");
    EXPECT_TRUE(Controller->Stop(both));
    EXPECT_EQ(Running(), "");
    Play("flash");
    Run(40);
    EXPECT_EQ(Running(), "") << "the sound lasts longer than the visible part";
    EXPECT_TRUE(Controller->IsFullyIdle());

    const TimelineInstanceID alone = Play("hum");
    Play("flash");
    std::string runs;
    Controller->GetDebugString(runs);
    EXPECT_NE(runs.find("]hum 0.00(0.00), True (AUDIO-ONLY) \n"), runs.npos) << runs;
    // Three players are running but only two runs: the sound of `flash` has no line of its own. It
    // later ends with `flash`, while the separate `hum` goes on.
    EXPECT_EQ(std::ranges::count(runs, '\n'), 2) << runs;
    Run(40);
    EXPECT_EQ(Running(), "hum ");
    EXPECT_TRUE(Controller->Stop(alone));
    EXPECT_EQ(Running(), "");
}

TEST_F(Timelines, FollowTheirActorOrStayOnTheFloorBelowIt) {
    TimelinePlayer* player = nullptr;
    // `OnStarted` has to be called before `Play` returns, as the next line already needs the
    // player.
    Controller->Play("glow", {.OnStarted = [&](TimelinePlayer& started) { player = &started; }});
    ASSERT_TRUE(player);
    player->Follows = true;
    Controller->SceneNode().SetPosition({2, 3, 0});
    Run(1);
    EXPECT_EQ(player->SceneNode().Position(), engine::Vector3(2, 3, 0));
    player->StaysOnFloor = true;
    Run(1);
    EXPECT_EQ(player->SceneNode().Position(), engine::Vector3(2, 0, 0));
}

TEST_F(Timelines, HidingTheActorPausesLoopsAndEndsOthers) {
    Play("glow");
    Play("flash");
    Run(10);
    EXPECT_EQ(Lit().size(), 2u);
    // `glow` loops and is only paused, so `Ended` doesn't name it before `DeInit`. `flash` is
    // stopped at once.
    Controller->PauseAll();
    EXPECT_EQ(Ended, "flash ");
    Run(10);
    EXPECT_EQ(Lit(), std::vector<int>());
    Controller->UnpauseAll();
    // The lamp was at 10 before the pause. It is at 3 now, not 13, so the effect starts afresh.
    Run(3);
    EXPECT_EQ(Lit(), std::vector<int>{3});
    Controller->DeInit();
    Run(1);
    EXPECT_EQ(Ended, "flash glow ");
    EXPECT_EQ(Lit(), std::vector<int>());
}

}  // namespace
}  // namespace fight
