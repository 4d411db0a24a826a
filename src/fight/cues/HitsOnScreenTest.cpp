/*
 * Runs whole fights between two sessions in one process and checks what the left device shows and
 * plays. `Begin` joins both players to one room of a loopback relay, and `Step` advances the
 * clock, the network, the sessions and the application by a tick. `Watch` and `Listen` turn
 * displayed effects and started sounds into text with tick numbers, which tests compare with what
 * they expect. `GiveSound`, `LeaveOneHit` and changes to `_team` have to come before `Begin`. The
 * view reads the global runners, so joining through `Runners::Instance()` makes a player the local
 * one.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "base/Clock.h"
#include "base/DisposableCollection.h"
#include "base/testing/Waiting.h"
#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/ContentTesting.h"
#include "engine/audio/AudioBehaviours.h"
#include "engine/audio/AudioGlobal.h"
#include "engine/core/World.h"
#include "fight/Components.h"
#include "fight/effects/InkEffect.h"
#include "fight/input/BotInputDriver.h"
#include "fight/session/FightingViewUpdater.h"
#include "fight/timelines/TimelineController.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualTeam.h"
#include "fight/visuals/VisualTeamManager.h"
#include "fight/visuals/VisualWorld.h"
#include "render/Renderer.h"
#include "render/characters/MxCharacterEffects.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/model/NodeComponents.h"
#include "simulation/scripts/runtime/TimelineSystem.h"
#include "simulation/session/LoopbackRelay.h"
#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/DataFlow.h"
#include "simulation/variables/VariableConstants.h"

namespace fight {
namespace {

using namespace std::chrono_literals;
using enum simulation::InputButtons;
using simulation::InputButtons, simulation::Runners, simulation::Session;

/// Two players on separate devices. A script says which buttons a player holds from which tick on.
/// The device of the left player shows the fight.
class HitsOnScreen : public testing::Test {
protected:
    using Script = std::map<int, InputButtons>;
    using Player = std::function<InputButtons(Session&, simulation::PlayerRef)>;

    // The order matters: component types are registered before nodes use them, and the asset
    // system is initialized before `load` waits for assets. The node stays inactive until its
    // components have their settings.
    HitsOnScreen() {
        engine::RegisterComponents();
        render::RegisterComponents();
        fight::RegisterComponents();
        base::Await(_assets.Initialize());
        _simulation->Assets.AddContent(R"([{"class": "DataFlow", "path": "Glow"}])");
        const auto load = [](const char* address) {
            const auto handle =
                engine::AddressableManager::Instance().LoadAssetAsync<engine::DataAsset>(address);
            handle.Wait();
            return handle.Result();
        };
        engine::Node& root = engine::Node::Create("Fight");
        root.SetActive(false);
        root.AddComponent<VisualTeamManager>();
        root.AddComponent<VisualEntityManager>();
        root.AddComponent<TimelineController>().VfxEvents =
            dynamic_cast<VfxTimelineEvents*>(load("timelines/Common"));
        root.AddComponent<GameBehaviour>().StickyAttachments =
            dynamic_cast<StickyAttachmentSettings*>(load("timelines/StickySlots"));
        root.AddComponent<FightingViewUpdater>();
        root.SetActive(true);
    }
    // The global runners outlive the fixture, so their sessions are shut down here, while the
    // clients, the content and the other members that they use still exist.
    ~HitsOnScreen() override { Runners::Instance().ShutdownAll(); }

    // The left player joins first and so becomes the first player of the room. His session belongs
    // to the global runners, which the view reads; the sessions of `_others` aren't displayed.
    void Begin(simulation::LoopbackRelay::Network network, Player left, Player right) {
        _relay.SetNetwork(network);
        Join(Runners::Instance(), std::move(left));
        Join(_others, std::move(right));
    }
    void Begin(base::Ticks delay, Script left, Script right) {
        Begin({.Delay = delay}, By(std::move(left)), By(std::move(right)));
    }

    void Step() {
        // 16667 µs is one tick of 1/60 s. Messages are delivered before the sessions simulate, and
        // the image comes last, so it shows the result of the same step.
        _clock.Advance(16667us);
        for (const auto& client : _clients) client->Service();
        for (Runners* const runners : {&Runners::Instance(), &_others}) runners->Update(1.0 / 60);
        _application.Run(1);
    }

    /// Returns the hit and block effects on the screen. Each change adds a line that starts with
    /// the displayed tick.
    std::string Watch(int ticks) {
        std::ostringstream text;
        // Starts out empty, so an empty screen adds no line at first, while an effect that is
        // already showing is listed. "206 hit\n235\n" reads: the hit appears at tick 206, and the
        // screen is empty again from 235.
        std::string last;
        for (; ticks > 0; --ticks) {
            Step();
            const std::string now = Shown();
            if (now == last) continue;
            text << Frames::Of(*LattixUtils::GetLattixGame()).Shown().Number() << now << "\n";
            last = now;
        }
        return text.str();
    }

    void GiveSound() {
        const auto settings =
            engine::AddressableManager::Instance().LoadAssetAsync<engine::AudioSettings>(
                "sounds/Mixer");
        settings.Wait();
        engine::Node& node = engine::Node::Create("Audio");
        node.SetActive(false);
        node.AddComponent<engine::AudioInitializer>().Settings = settings.Result();
        node.SetActive(true);
        engine::AudioManager& audio = *engine::AudioManager::Instance();
        audio.LoadAudioBank("sounds/Fight");
        while (audio.IsLoadingBanks()) base::MainThread::RunFrame();
    }

    /// Lets the next hit knock out any main fighter.
    void LeaveOneHit() {
        // Call this before `Begin`, since a session is given `_team` when it starts.
        _team.MainCharacter.HealthModifiers.StartingHealthPercent = simulation::FP(1) / 100;
        _team.MainCharacter.Scripts = {{simulation::AssetRef<simulation::TrovGraph>(
            _simulation->Assets.IdOf("Lattix/DB/Scripts/Heroes/Grit"))}};
    }

    /// Returns the sounds that start, each with the displayed tick.
    std::string Listen(int ticks) {
        std::string text;
        // Playing instances by name after the previous step. A sound counts as started when its
        // number rises; a rise from 1 to 3 still gives a single line. Sounds of the same step come
        // in alphabetical order, as the map sorts them.
        std::map<std::string, int> before;
        for (; ticks > 0; --ticks) {
            Step();
            std::map<std::string, int> now;
            for (const std::string& path : engine::AudioManager::Instance()->PlayingEvents()) {
                // "event:/Sfx/_Combat Global/Slow_Motion" becomes "Slow_Motion". Without a slash,
                // `npos + 1` is 0 and the whole path remains.
                ++now[path.substr(path.rfind('/') + 1)];
            }
            for (const auto& [name, count] : now) {
                if (count <= before[name]) continue;
                const auto& shown = Frames::Of(*LattixUtils::GetLattixGame()).Shown();
                text += std::to_string(shown.Number()) + " " + name + "\n";
            }
            before = std::move(now);
        }
        return text;
    }

    // Lists the three watched effects in the order of the active renderers, with a space before
    // each name. An effect without a mesh counts as not visible.
    static std::string Shown() {
        std::string text;
        for (const engine::Renderer* const renderer : engine::Renderer::ActiveComponents()) {
            const auto* const effect = dynamic_cast<const InkEffect*>(renderer);
            if (!effect || !effect->ShownMesh()) continue;
            for (const char* const name : {"hit", "block", "clash"}) {
                if (effect->Effect == name) text += " " + effect->Effect;
            }
        }
        return text;
    }

    // Counts timelines that are dissolving a character: the component's first intent must be a
    // dissolve with a weight above 0.
    static std::ptrdiff_t CountVanished() {
        return std::ranges::count_if(TimelinePlayer::All(), [](const TimelinePlayer* player) {
            const auto* const effect =
                player->SceneNode().GetComponentInChildren<render::MxCharacterIntentComponent>();
            return effect && effect->intents.front()->weight > 0 &&
                   dynamic_cast<render::MxCharacterIntentDissolve*>(effect->intents.front().get());
        });
    }

    /// Stops the time and changes both frames between which the image is interpolated.
    static void Change(const std::function<void(simulation::Frame&)>& change) {
        Session& game = *LattixUtils::GetLattixGame();
        // Keeps the session from overwriting the change; nothing in these tests switches updates
        // on again. `change` runs once for each of the two frames and has to give the same result
        // in both. They must exist, so some ticks have to pass first.
        game.IsUpdateDisabled = true;
        change(ForQuery(*game.PreviousPredictedFrame()));
        change(ForQuery(*game.PredictedFrame()));
    }

    static Player By(Script script) {
        return [script = std::move(script)](const Session& game, simulation::PlayerRef) {
            // The entry before the first one that lies after the current tick is in force. With
            // {200, LightAttack} and {203, None}, tick 202 finds 203 and steps back to
            // LightAttack; tick 199 finds the first entry, which means no button. An empty script
            // gives none either.
            const auto next = script.upper_bound(game.PredictedFrame()->Number());
            return next == script.begin() ? None : std::prev(next)->second;
        };
    }

    void Join(Runners& runners, Player player) {
        const auto& client = _clients.emplace_back(_relay.CreateClient());
        client->Connect({});
        client->JoinOrCreateRoom("room", {.MaxPlayers = 2});
        const auto& assets = _simulation->Assets;
        const auto config = std::make_shared<simulation::RuntimeConfig>();
        config->GameMode = simulation::TrovGameMode::PvP;
        config->Map.Id = assets.IdOf("Lattix/DB/Maps/Courtyard");
        config->SimulationConfig.Id = assets.IdOf("Lattix/DB/Configs/SimulationConfig");
        config->PlayerCount = 2;
        config->SkipIntros = true;
        // Subscribed before `Start`, so that the event can't be missed. The left and the right
        // session start in different `Runners` objects, which is how they get different players.
        _subscriptions.Add(runners.GameStarted().Subscribe([this, player](Session* session) {
            session->AddPlayer(0, _team);
            session->SendCommand(std::make_shared<simulation::CommandPlayerReady>());
            session->PollInput = [session, player](simulation::PlayerRef who) {
                return player(*session, who);
            };
        }));
        // The pointers to rules and assets share ownership of the whole test content, so it lives
        // as long as a session uses a part of it.
        runners.Start({.Id = simulation::FIGHT_RUNNER,
                       .Mode = simulation::SessionMode::Multiplayer,
                       .Rules = {_simulation, &_simulation->Rules},
                       .Assets = {_simulation, &_simulation->Assets},
                       .RuntimeConfig = config,
                       .PlayerCount = 2,
                       .Relay = client});
    }

    // Members are created in this order and destroyed in reverse. `_team` reads the assets of
    // `_simulation`, and `_subscriptions` goes first, before `_others`, which it listens to, and
    // `_team`, which its handlers read.
    base::TestClock _clock;
    engine::Application _application{{.Output = engine::ApplicationSettings::Outputs::None}};
    const engine::Content _content{std::filesystem::path("content")};
    engine::AssetSystem _assets{_content.Settings()};
    const std::shared_ptr<simulation::TestContent> _simulation =
        std::make_shared<simulation::TestContent>();
    simulation::RuntimePlayer _team = simulation::TestPlayer(_simulation->Assets);  ///< of both
    simulation::LoopbackRelay _relay;
    std::vector<std::shared_ptr<simulation::RelayClient>> _clients;
    Runners _others;
    base::DisposableCollection _subscriptions;
};

TEST_F(HitsOnScreen, EffectsAppearAtTheHitAndEnd) {
    // The button is held from tick 200 to 202; the hit follows at 206, and its effect is gone 29
    // ticks later.
    Begin(0ms, {{200, LightAttack}, {203, None}}, {});
    EXPECT_EQ(Watch(400), "206 hit\n235\n");
}

// A hit brings its attacker to the front, even if the opponent has started an attack since.
TEST_F(HitsOnScreen, BringTheAttackerToTheFront) {
    Begin(0ms, {{200, LightAttack}, {203, None}}, {{202, LightAttack}, {205, None}});
    Watch(190);
    std::string text;
    // The left side counts as the start, so the first change is the opponent's attack at 203,
    // which the left player's hit reverses at 206. The loop ends after tick 260, or earlier if
    // unexpected changes fill the text to 30 characters.
    for (bool wasRight = false; text.size() < 30;) {
        Step();
        const bool isRight = render::MxRenderingLayerMask::IsRightSide(
            render::MxRenderingLayerMask::FighterLayerIndices.back());
        const int tick = Frames::Of(*LattixUtils::GetLattixGame()).Shown().Number();
        if (std::exchange(wasRight, isRight) != isRight) {
            text += std::to_string(tick) + (isRight ? " right " : " left ");
        }
        if (tick > 260) break;
    }
    EXPECT_EQ(text, "203 right 206 left ");
}

// The left device shows a hit until it learns that the opponent blocked.
TEST_F(HitsOnScreen, AreRemovedIfARollbackUndoesThem) {
    // 150 ms are 9 ticks, so the block from tick 202 becomes known after the hit at 206 has been
    // shown. The block appears at 212, and the undone hit is off the screen at 214.
    Begin(150ms, {{200, LightAttack}, {203, None}}, {{202, Block}, {240, None}});
    EXPECT_EQ(Watch(400), "206 hit\n212 hit block\n214 block\n232\n");
}

// The local player is the second one, who stands on the right in the simulation.
TEST_F(HitsOnScreen, AreMirroredForTheSecondPlayer) {
    // The order of joining is the reverse of that in `Begin`, which makes the local player the
    // second one.
    Join(_others, By({}));
    Join(Runners::Instance(), By({{200, LightAttack}, {203, None}}));
    EXPECT_EQ(Watch(400), "206 hit\n235\n");
    const simulation::Frame& f = Frames::Of(*LattixUtils::GetLattixGame()).Shown();
    const VisualFighter& own = *GameBehaviour::GetLeftTeamMainFighter();
    const VisualFighter& other = *GameBehaviour::GetRightTeamMainFighter();
    EXPECT_TRUE(GameBehaviour::GetLeftTeam()->IsLocal());
    EXPECT_FALSE(own.IsMirrored());
    for (const VisualFighter* const fighter : {&own, &other}) {
        const auto& place = f.Get<simulation::Transform3D>(fighter->EntityRef());
        // The view negates x to put the local player on the left: a simulated x of 2 is displayed
        // at -2.
        EXPECT_FLOAT_EQ(fighter->SceneNode().Position().x, -place.Position.X.ToFloat());
    }
    EXPECT_LT(own.SceneNode().Position().x, other.SceneNode().Position().x);
    EXPECT_GT(own.SceneNode().Forward().x, 0.9f);
    EXPECT_LT(other.Health(), other.MaxHealth());
}

// Hit freeze also stops the timelines of the fighter who wins when his opponent disconnects.
TEST_F(HitsOnScreen, DoNotStopTheOutro) {
    Begin(0ms, {{200, LightAttack}, {203, None}}, {});
    Watch(100);
    const VisualFighter& winner = *GameBehaviour::GetLeftTeamMainFighter();
    while (!winner.IsFrozen()) Step();
    // `Begin` adds the right player's client last. He leaves while the winner is still frozen by
    // his own hit, when the freeze could hold up the outro.
    _clients.back()->Disconnect();
    Watch(60);
    const auto& players = TimelinePlayer::All();
    const auto outro = std::ranges::find(players, "outro(Clone)", &TimelinePlayer::Name);
    ASSERT_NE(outro, players.end());
    // 60 ticks are about 1 s, so more than half of them must have advanced the outro.
    EXPECT_GT((*outro)->Director()->Time(), 0.5f);
}

// Charging can take longer than the animation that repeats in the meantime.
TEST_F(HitsOnScreen, ChargedAttacksGlowUntilTheirRelease) {
    Begin(0ms, {{200, ChargeUpAction}, {280, None}}, {});
    const auto glows = [] {
        return std::ranges::count(TimelinePlayer::All(), "charge_up_idle(Clone)",
                                  &TimelinePlayer::Name);
    };
    // The button is released at tick 280: the first check falls into the charging, the second
    // comes well after it. A count of 1 shows that the repeating animation neither ends the glow
    // nor adds another.
    Watch(270);
    EXPECT_EQ(glows(), 1);
    Watch(60);
    EXPECT_EQ(glows(), 0);
}

TEST_F(HitsOnScreen, SoundPlaysInTheFrameThatShowsTheHit) {
    GiveSound();
    Begin(0ms, {{200, LightAttack}, {203, None}, {260, LightAttack}, {263, None}},
          {{240, Block}, {290, None}});
    // 206 is also the tick at which the effect appears in the first test. The second attack meets
    // the block held from 240 to 289, so it ends in "Block" without another "Hit_Light".
    EXPECT_EQ(Listen(400),
              "202 Swing_Tide\n206 Combo_Note\n206 Hit_Light\n262 Swing_Tide\n267 Block\n");
}

TEST_F(HitsOnScreen, SoundDoesNotRepeatAfterARollback) {
    GiveSound();
    Begin(150ms, {{200, LightAttack}, {203, None}}, {{202, Block}, {240, None}});
    // The late block makes the session simulate past ticks again. Swing and hit have already been
    // heard and are listed once, and the block is added at 212.
    EXPECT_EQ(Listen(400),
              "201 Swing_Tide\n206 Combo_Note\n206 Hit_Light\n212 Block\n254 Body_Fall\n");
}

// The melody starts again after 12 hits.
TEST_F(HitsOnScreen, SoundTheirNotesThroughoutALongCombo) {
    GiveSound();
    for (const int hits : {12, 13, 14, 15}) {
        // 12, 13, 14 and 15 hits give 0, 1, 2 and 3. The parameter is set first, so that it holds
        // from the start of the event.
        engine::AudioEngine::SetParameterByName("GlobalComboHitsNumber",
                                                static_cast<float>(hits % 12));
        engine::AudioEngine::PlayAudioEvent("event:/Sfx/_Combat Global/Combo_Note");
        // Discards what was recorded before, so that the maximum below belongs to this note.
        _application.TakeSound();
        while (!engine::AudioManager::Instance()->PlayingEvents().empty()) _application.Run(1);
        EXPECT_GT(std::ranges::max(_application.TakeSound()), 0.01f) << hits;
    }
}

TEST_F(HitsOnScreen, AreHeardWhenTheyKnockOut) {
    GiveSound();
    LeaveOneHit();
    Begin(0ms, {{200, LightAttack}, {203, None}}, {});
    const std::string heard = Listen(300);
    // The cheer has no tick in front, so it may begin at any time; the hit and the knockout must
    // sound at 206.
    for (const char* const sound : {"206 Hit_Light\n", "206 Knock_Out\n", " Crowd_Cheer\n"}) {
        EXPECT_NE(heard.find(sound), heard.npos) << sound << heard;
    }
}

TEST_F(HitsOnScreen, ClashHalfwayBetweenTheFighters) {
    const Script attack{{200, LightAttack}, {203, None}};
    Begin(0ms, attack, attack);
    const auto findClash = []() -> const engine::Node* {
        for (const engine::Renderer* const renderer : engine::Renderer::ActiveComponents()) {
            const auto* const effect = dynamic_cast<const InkEffect*>(renderer);
            if (effect && effect->Effect == "clash") return &effect->SceneNode();
        }
        return nullptr;
    };
    // Stops at the first step that shows a clash, or gives up after 300. The assertion then keeps
    // the checks below from dereferencing null.
    for (int ticks = 0; ticks < 300 && !findClash(); ++ticks) Step();
    ASSERT_TRUE(findClash());
    EXPECT_NEAR(findClash()->Position().x, 0, 0.1);
    EXPECT_GT(findClash()->Position().y, 1);
}

TEST_F(HitsOnScreen, AreHeardWhenTheOpponentFalls) {
    GiveSound();
    Begin(0ms,
          {{200, Throw},
           {203, None},
           {400, MediumAttack},
           {403, None},
           {420, MediumAttack},
           {423, None}},
          {});
    const std::string heard = Listen(600);
    int falls = 0;
    for (size_t at = 0; (at = heard.find("Body_Fall", at)) != heard.npos; ++at) ++falls;
    EXPECT_EQ(falls, 2) << "one after a throw and one after a knockdown: " << heard;
}

TEST_F(HitsOnScreen, LetTheBeatenFallBeforeTheyVanish) {
    LeaveOneHit();
    Begin(0ms, {{200, Launcher}, {203, None}}, {});
    Watch(200);
    const engine::Node& beaten = GameBehaviour::GetRightTeamMainFighter()->SceneNode();
    float highest = 0;
    // Ends at the first step with a dissolve, so the height is checked at the moment of vanishing:
    // by then he has been above 1 and is back at 0.
    for (int ticks = 0; ticks < 200 && CountVanished() == 0; ++ticks) {
        Step();
        highest = std::max(highest, beaten.Position().y);
    }
    EXPECT_EQ(CountVanished(), 1);
    EXPECT_GT(highest, 1);
    EXPECT_EQ(beaten.Position().y, 0);
}

TEST_F(HitsOnScreen, BringTheWinnerOfADoubleKnockoutBack) {
    LeaveOneHit();
    // Without a partner on either side, the double knockout decides the fight.
    _team.BenchCharacter = {};
    const Script attack{{200, LightAttack}, {203, None}};
    Begin(0ms, attack, attack);
    int vanished = 0;
    const auto isInOutro = [] {
        const auto* const world =
            GameBehaviour::Instance()->EntityManager()->GetSingletonVisualEntity<VisualWorld>();
        return world && world->GetSimState() == simulation::WorldStateType::Outro;
    };
    for (int ticks = 0; ticks < 500 && !isInOutro(); ++ticks) {
        // Taken before the step, so that it keeps the count of the last image before the outro.
        vanished = CountVanished();
        Step();
    }
    EXPECT_TRUE(isInOutro());
    EXPECT_EQ(vanished, 2);
    Step();
    EXPECT_EQ(CountVanished(), 0);
}

TEST_F(HitsOnScreen, OfStrongSpecialsEndInSlowMotion) {
    GiveSound();
    engine::Node::Create("Global").AddComponent<engine::AudioGlobal>().AudioSlowmoEvent =
        "event:/Sfx/_Combat Global/Slow_Motion";
    _team.TeamVariables = {{simulation::VariableConstants::energy, 200}};
    Begin(0ms, {}, {});
    Listen(200);
    const auto special = std::make_shared<simulation::CommandSpecial>();
    special->SpecialIndex = 1;
    // Scripts can only hold buttons, so the special is sent as a command.
    LattixUtils::GetLattixGame()->SendCommand(special);
    const std::string heard = Listen(200);
    EXPECT_NE(heard.find("Slow_Motion"), heard.npos) << heard;
    EXPECT_EQ(Frames::Of(*LattixUtils::GetLattixGame()).Shown().TimeModifier(), simulation::FP(1));
}

// On such a network, many predictions are wrong and have to be undone.
TEST_F(HitsOnScreen, LeakNoEffectsOverABadNetwork) {
    // The bots press nothing from tick 700 on. The loop goes on for 240 more steps, about 4 s, in
    // which the last effects can end.
    constexpr int End = 700;
    const auto bot = [](std::uint32_t seed) -> Player {
        // Shared, because `std::function` copies its target, and the copies made in `Join` have to
        // go on using one driver.
        const auto driver = std::make_shared<BotInputDriver>(seed);
        return [driver](Session& game, simulation::PlayerRef player) {
            return game.PredictedFrame()->Number() < End ? driver->Tick(game, player) : None;
        };
    };
    int errors = 0;
    const auto differences =
        Runners::Instance().ChecksumErrors().Subscribe([&](const auto&) { ++errors; });
    Begin({.Delay = 70ms, .Jitter = 60ms, .Loss = 0.1}, bot(1), bot(3));
    int hits = 0;
    std::string last;
    // `HasFailure` ends the run at the first wrong state instead of repeating the message for
    // hundreds of ticks.
    for (int tick = 0; tick < End + 240 && !HasFailure(); ++tick) {
        Step();
        if (const std::string now = Shown(); now != last) {
            // Counts a hit when the word appears, not while it stays: " hit", " hit block" and "
            // block" in a row count as one.
            hits += now.find("hit") != now.npos && last.find("hit") == last.npos;
            last = now;
        }
        const Session& game = *LattixUtils::GetLattixGame();
        if (!game.PredictedFrame()) continue;
        const simulation::Frame& f = Frames::Of(game).Shown();
        // The view must agree with the frame that it shows after each step, even if a rollback has
        // just replaced that frame.
        for (const auto& [entity, machine] : f.Filter<simulation::FighterStateMachineComponent>()) {
            const VisualFighter* const fighter = GameBehaviour::GetFighter(entity);
            ASSERT_TRUE(fighter);
            EXPECT_EQ(fighter->CurrentSimFSMState(), machine.State) << f.Number();
        }
    }
    // Makes sure that the bots really fought; otherwise the checks below could pass without having
    // tested anything.
    EXPECT_GT(hits, 5);
    EXPECT_EQ(errors, 0);
    std::string running;
    for (const VisualEntityBase* const entity :
         GameBehaviour::Instance()->EntityManager()->Entities()) {
        if (entity->TimelineController()) entity->TimelineController()->GetDebugString(running);
    }
    // Only the permanent effects of the heroes remain.
    std::istringstream lines(running);
    std::string left;
    for (std::string line; std::getline(lines, line);) {
        if (line.find("_ambient") == line.npos && line.find("_passive") == line.npos) left += line;
    }
    EXPECT_EQ(left, "");
    // As `left` is empty, these lines are ambient or passive effects. A lost or doubled one would
    // change their number.
    EXPECT_EQ(std::ranges::count(running, '\n'), 8);
}

TEST_F(HitsOnScreen, ScriptedEffectsAreShown) {
    using namespace simulation;
    Begin(0ms, {}, {});
    Watch(100);
    VisualFighter& fighter = *GameBehaviour::GetLeftTeamMainFighter();
    const EntityRef self = fighter.EntityRef();
    const EntityRef others[] = {GameBehaviour::GetRightTeamMainFighter()->EntityRef(),
                                GameBehaviour::GetTeammate(fighter)->EntityRef()};
    // Reads the current value: subscribing calls the handler at once, and the subscription ends
    // with the lambda.
    const auto portrait = [&] {
        std::optional<int> index;
        const auto look =
            fighter.PortraitIndexObservable().Subscribe([&](auto now) { index = now; });
        return index;
    };
    const auto gauge = [&] {
        UIGaugeData data;
        const auto look = fighter.GaugeData().Subscribe([&](const auto& now) { data = now; });
        return data;
    };
    Change([&](Frame& f) {
        f.Set(self,
              ActiveShowUIGaugeComponent{
                  .CurrentState = UIGaugeState::Active, .Progress = FP(1) / 2, .Target = self});
        f.Set(self,
              ActiveSetCharacterPortraitComponent{simulation::CharacterPortraitState::Alt2, self});
        // Two entities ask for the same icon on one fighter, which must give one badge with a
        // stack of 2. Their progress of 2 is clamped to 1.
        for (const EntityRef other : others) {
            f.Set(other, ActiveShowUIIconComponent{.Progress = 2, .Target = self});
            f.Set(other, ActiveDisplayStickyChargeStateNodeComponent{
                             .Source = others[0],
                             .Target = self,
                             .Timeline = TimelineEventConstants::vfx_clash});
        }
    });
    Step();
    EXPECT_TRUE(gauge().Enabled);
    EXPECT_EQ(gauge().Progress, 0.5f);
    EXPECT_EQ(portrait(), 1);
    const auto& badges = fighter.UIStatusEffects().StatusEffectList();
    ASSERT_EQ(badges.size(), 1u);
    EXPECT_EQ(badges.front().StackCount, 2);
    EXPECT_EQ(badges.front().NormalizedTimeRemaining, 1);
    EXPECT_EQ(Shown(), " clash");

    // A second script requests the same cues, which continue when the first script ends.
    Change([&](Frame& f) {
        f.Set(others[0], f.Get<ActiveShowUIGaugeComponent>(self));
        f.Set(others[0], f.Get<ActiveSetCharacterPortraitComponent>(self));
    });
    // Both requests have to be displayed together once before the first one goes.
    Step();
    Change([&](Frame& f) {
        f.Remove<ActiveShowUIGaugeComponent>(self);
        f.Remove<ActiveSetCharacterPortraitComponent>(self);
    });
    Step();
    EXPECT_TRUE(gauge().Enabled);
    EXPECT_EQ(portrait(), 1);

    // With the last requests gone, the fighter must return to the initial state: no gauge, no
    // alternative portrait and no badges.
    Change([&](Frame& f) {
        f.Remove<ActiveShowUIGaugeComponent>(others[0]);
        f.Remove<ActiveSetCharacterPortraitComponent>(others[0]);
        for (const EntityRef other : others) {
            f.Remove<ActiveShowUIIconComponent>(other);
            f.Remove<ActiveDisplayStickyChargeStateNodeComponent>(other);
        }
    });
    Step();
    EXPECT_FALSE(gauge().Enabled);
    EXPECT_EQ(portrait(), std::nullopt);
    EXPECT_TRUE(badges.empty());
    EXPECT_EQ(Shown(), "");

    // A clip with a condition plays only while the data flow isn't 0.
    engine::Node& timeline = engine::Node::Create("Timeline");
    timeline.SetActive(false);
    const engine::Node& lamp = engine::Node::Create("lamp", &timeline);
    auto& director = timeline.AddComponent<TimelineDirector>();
    director.Shows.emplace_back();
    director.Shows.front().Node = "lamp";
    director.Shows.front().Condition = "Glow";
    timeline.SetActive(true);
    director.SetBindings({}, &fighter.SceneNode());
    director.Play();
    // Going back to 0 checks that the clip also ends. `Evaluate` is called directly, so no step is
    // needed.
    for (const int glow : {0, 1, 0}) {
        Change([&](Frame& f) {
            DataFlow::SetValue(f, self, AssetRef<DataFlow>(AssetGuid::FromPath("Glow")), glow);
        });
        director.Evaluate();
        EXPECT_EQ(lamp.ActiveSelf(), glow == 1);
    }
}

}  // namespace
}  // namespace fight
