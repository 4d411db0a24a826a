/*
 * Plays round trips from home through fights with simulated taps, while one server call at a time
 * fails. A first trip without faults records the paths of the calls. Then each path assigned to
 * the test's fault fails until the player gets the reward or confirms a notice, and the trip is
 * completed without the fault. PlayUntil drives this: in every frame it checks the goal and wins
 * the current fight, and twice a second it taps. The server's threads enter through Answer, which
 * shares its fields with the test under a lock.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/inventory/InventoryManager.h"
#include "engine/core/Input.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualTeam.h"
#include "game/client/ZEK.h"
#include "game/fight/MultiplayerManager.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateHome.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/Interceptor.h"
#include "modes/trials/TrialsManager.h"
#include "screens/fightsetup/MissionStartHelper.h"
#include "simulation/session/LoopbackRelay.h"
#include "simulation/session/Runners.h"
#include "toolkit/controls/ScrollView.h"
#include "toolkit/core/Panel.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"

namespace game {
namespace {

using namespace std::chrono_literals;

// The order matters: the test compares these values with a call's number modulo 3, so a fourth
// value needs another divisor.
enum class CallFault { Error, Timeout, EmptyReply };

struct Journey {
    const char* Mode;
    /// Names of the elements to tap. The first one that is available is tapped.
    std::vector<const char*> Taps;
    double (*Gains)();  // The balance that must have increased at the end.
    int AtLeast;
};

double Coins() {
    return ManagerOf<economy::InventoryManager>().GetResource("currency/sc")->Quantity();
}

double Cinders() {
    const economy::SimpleBrokerageEntry points("tar", "clockwork", 1);
    return ManagerOf<modes::TrialsManager>().GetBalance(points)->Balance;
}

/// A player who repeatedly goes from home into fights and back, while calls to the server fail in
/// different ways. Time advances only with the frames.
class FailingCalls : public testing::TestWithParam<std::tuple<Journey, CallFault>> {
protected:
    FailingCalls() {
        Relay.Regions = {{"eu", 24}};
        Game.EachFrame = [this] { PassTime(); };
        MultiplayerManager::Instance().CreateClient = [this] { return Relay.CreateClient(); };
        EXPECT_TRUE(Game.RunWhile([this] { return States.IsTransitioning(); }));
        const auto heroes = ManagerOf<heroes::CharactersManager>().Characters();
        ui::TeamMembers team, pair;
        for (const auto& hero : heroes) {
            team.push_back({hero->ID(), ui::RosterPosition::Main});
            const bool isTooRare = hero->Template()->rarity() > 3;  // for a match in a lobby
            // The hero is already in the team at this point, so only the pair skips it. With
            // rarities 5, 3, 4, 1 the pair is the second hero as Main and the fourth as Bench.
            if (isTooRare || pair.size() == 2) continue;
            pair.push_back(
                {hero->ID(), pair.empty() ? ui::RosterPosition::Main : ui::RosterPosition::Bench});
        }
        ui::MissionStartHelper::SaveSelectedTeamMembers("rifts", team);
        ui::MissionStartHelper::SaveSelectedTeamMembers("duel", pair);
    }

    /// Advances the clock by one frame. While scenes are loading, it doesn't run faster than real
    /// time.
    void PassTime() {
        const auto now = std::chrono::steady_clock::now();
        const auto passed = std::chrono::duration_cast<base::Ticks>(now - _lastFrame);
        _lastFrame = now;
        // A frame is 1/60 s, about 16.7 ms. A loading frame that took 5 ms adds 5 ms, one that
        // took 40 ms adds 16.7 ms. The minimum also limits the first difference, which is counted
        // from the clock's epoch.
        Clock.Advance(States.IsTransitioning() ? std::min(passed, Frame) : Frame);
    }

    /// Intercepts a call on one of the server's threads. Returns nothing if the server is to handle
    /// it.
    std::optional<std::string> Answer(const std::string& path, localserver::Call& call) {
        const std::lock_guard lock(_lock);
        _calls.insert(path);
        if (path != _failing) return std::nullopt;
        if (_fault == CallFault::Error) throw localserver::BadRequest("no");
        if (_fault == CallFault::Timeout) {
            // Fail immediately, because the client would wait in real time.
            _silences.push_back(base::Clock::After(30s, call.Hold()));
            throw localserver::Error(grpc::DEADLINE_EXCEEDED, "");
        }
        return "";
    }
    // Both fields change under one lock, so that no server thread combines the new path with the
    // old fault.
    void SetFault(const std::string& path, CallFault fault) {
        const std::lock_guard lock(_lock);
        _failing = path;
        _fault = fault;
    }

    std::set<std::string> TakeCalls() {
        const std::lock_guard lock(_lock);
        return std::exchange(_calls, {});
    }

    static ui::ScreenManager& Screens() { return *ui::ScreenManager::Instance(); }

    bool IsFighting() const {
        return States.CurrentStateName() == GameStateGameplay::StateName &&
               !States.IsTransitioning();
    }
    bool IsHome() const {
        return States.CurrentStateName() == GameStateHome::StateName && !States.IsTransitioning() &&
               Screens().ActiveScreen() == "HomeMenuScreen" &&
               Screens().CurrentState() == ui::ScreenStates::ShowingScreen &&
               Screens().TopOfOverlayStackID().empty();
    }

    /// Wins the current fight as soon as it has begun.
    void WinFight() {
        const auto fight = simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
        // PlayUntil calls this in each frame, but a fight must be reported as over only once, so
        // the last one is remembered. The handler also needs a verified frame, without which it
        // throws.
        if (!IsFighting() || !fight || !fight->VerifiedFrame() || fight == _won.lock()) return;
        _won = fight;
        const uint32_t left = fight::GameBehaviour::GetLeftTeam()->ID();
        ui::GameUIManager::SendUIMessage(ui::TrovFightOverMessage(fight, left, left));
    }

    /// Taps the first of these elements that can be tapped.
    bool Tap(const std::vector<const char*>& names, toolkit::Element* in = nullptr) {
        auto* const panel = Screens().Root()->GetPanel();
        for (const char* const name : names) {
            auto* const element = (in ? *in : panel->Root()).Q(name);
            // An element that contains a completed node is passed over, so the next name gets its
            // turn: after trial-ladder__node-0 is done, trial-ladder__node-1 is tapped.
            if (!element || element->Q({}, "encounter-node--completed")) continue;
            for (auto* part = element; part; part = part->Parent()) {
                if (auto* const view = dynamic_cast<toolkit::ScrollView*>(part)) {
                    view->ScrollTo(*element);
                }
            }
            // Read after scrolling, which moves the element. With x = 100 and a width of 40, the
            // tap lands at 120.
            const toolkit::Rect bound = element->WorldBound();
            const toolkit::Vector2 at{bound.x + bound.width / 2, bound.y + bound.height / 2};
            // If something else, such as an overlay, covers the centre, the hit lies outside the
            // element and the next name is tried.
            auto* const hit = panel->Pick(at);
            if (!hit || !element->Contains(*hit)) continue;
            bool isDisabled = false;
            for (auto* part = hit; part; part = part->Parent()) {
                isDisabled |= part->HasClass("button--disabled");
            }
            if (isDisabled) continue;
            const toolkit::Vector2 pixels = panel->PanelToScreen(at);
            // A frame runs after each phase, so that the press and the release arrive in separate
            // frames. The vertical position is flipped, because the input counts from the other
            // edge: at a height of 1080, 100 becomes 980.
            for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
                Game.Application->World().Input.Push(engine::Finger{
                    .Position = {pixels.x, engine::Device::Current().ScreenHeight - pixels.y},
                    .Phase = phase});
                Game.Application->Run(1);
            }
            return true;
        }
        return false;
    }

    /// Plays until `isDone` returns true, for at most three minutes. Taps twice a second and
    /// confirms all messages.
    bool PlayUntil(const std::vector<const char*>& taps, const std::function<bool()>& isDone,
                   bool goesBack = false) {
        const base::Ticks start = base::Clock::Uptime();
        base::Ticks lastTap = start, processedSince = start;
        // The loop also ends at the time limit, so the goal is checked once more afterwards to
        // tell the two apart.
        return Game.RunWhile([&] {
            const base::Ticks now = base::Clock::Uptime();
            if (isDone() || now - start > 3min) return false;
            WinFight();
            // While the modal is absent, the start moves along and the wait is zero. Once it
            // shows, the wait grows until it closes.
            if (!Screens().IsShowing("ProcessingModal")) processedSince = now;
            LongestWait = std::max(LongestWait, now - processedSince);
            if (now - lastTap < 500ms) return true;
            lastTap = now;
            const auto top = Screens().TopOfOverlayStack();
            const auto notice =
                top ? std::dynamic_pointer_cast<ui::ModalConfirmationScreenData>(top->Data)
                    : nullptr;
            if (notice && notice->OnConfirmClicked) {
                // The search is limited to the topmost overlay, so that a button of the same name
                // below it isn't used.
                if (Tap({"confirmation-modal__confirm-button"},
                        Screens().OverlayScreens().back().get())) {
                    ++Notices;
                }
            } else if (!Tap(taps) && goesBack && !IsFighting()) {
                ui::BackButtonManager::Get().TryGoBack();
            }
            return true;
        }) && isDone();
    }

    // The taps lack the buttons that begin a fight, so this only leads out. Where nothing can be
    // tapped, it goes back, except during a fight.
    bool GoHome() {
        return PlayUntil(
            {"post-match-screen__continue-button", "BrokerageScreen"}, [this] { return IsHome(); },
            true);
    }

    std::mutex _lock;
    std::set<std::string> _calls;
    std::string _failing;
    CallFault _fault{};
    std::vector<base::Subscription> _silences;

    static constexpr base::Ticks Frame = base::Ticks(1s) / 60;
    // Members are created in this order and destroyed in reverse: the clock exists before the game
    // that runs on it, and States is looked up only after Game has been created.
    base::TestClock Clock{base::Clock::Now()};
    simulation::LoopbackRelay Relay;
    TestGame Game{TestGame::AtHome()};
    GameStateManager& States = *GameStateManager::Instance();

    // Declared after the fields that Answer uses, so that it is gone before they are destroyed.
    const localserver::Interceptor First{
        [this](const std::string& path, localserver::Call& call) { return Answer(path, call); }};
    int Notices = 0;
    base::Ticks LongestWait{0};

private:
    std::weak_ptr<simulation::Session> _won;
    std::chrono::steady_clock::time_point _lastFrame;
};

TEST_P(FailingCalls, DoNotPreventRewardsOrTheReturnHome) {
    const auto& [journey, fault] = GetParam();
    const auto& [mode, taps, gains, atLeast] = journey;
    if (*mode) engine::Preferences::SetString("last_pvp_mode", mode);
    // The lambda below refers to this variable, so a new value moves the goal: with 1000 coins and
    // a gain of 400 it is 1400, and after the next assignment at 1400 it is 1800.
    double before = gains();
    const auto isDone = [&] {
        return States.CurrentStateName() == GameStateHome::StateName && !States.IsTransitioning() &&
               gains() >= before + atLeast;
    };
    TakeCalls();
    ASSERT_TRUE(PlayUntil(taps, isDone) && GoHome());

    const std::set<std::string> calls = TakeCalls();
    int next = 0;
    for (const std::string& call : calls) {
        // Test only one fault for each call.
        if (static_cast<CallFault>(++next % 3) != fault) continue;
        SCOPED_TRACE(call);
        SetFault(call, fault);
        before = gains();
        Notices = 0;
        LongestWait = {};
        EXPECT_TRUE(PlayUntil(taps, [&] { return isDone() || Notices > 0; }))
            << "the player must see an error, or get the reward";
        SetFault("", {});
        ASSERT_TRUE(PlayUntil(taps, isDone) && GoHome())
            << Screens().ActiveScreen() << " " << Screens().TopOfOverlayStackID();
        EXPECT_LT(LongestWait, 1min);
    }
}

// Taps are ordered from the end of a journey to its start, since the first available one wins: a
// result screen is left before button-play can begin another fight.
const Journey Journeys[] = {
    Journey{"open-table",
            {"post-match-screen__continue-button", "BrokerageScreen", "pvp-hub-screen__play-button",
             "duel-fighter-select-screen__ready-button", "duels", "button-play"},
            Coins,
            1},
    Journey{
        "",
        {"post-match-screen__continue-button", "BrokerageScreen",
         "mission-complete-screen__claim-button", "team-select-from-roster-screen__confirm-team",
         "grid-node__supply-run-fight", "grid-node__storekeeper", "supply-run", "button-play"},
        Coins,
        400},
    Journey{"",
            {"post-match-screen__continue-button", "BrokerageScreen",
             "team-select-from-roster-screen__confirm-team", "trial-ladder__node-0",
             "trial-ladder__node-1", "trial-ladder__node-2", "trial-card__button", "trials",
             "button-play"},
            Cinders,
            1}};

INSTANTIATE_TEST_SUITE_P(Each, FailingCalls,
                         testing::Combine(testing::ValuesIn(Journeys),
                                          testing::Values(CallFault::Error, CallFault::Timeout,
                                                          CallFault::EmptyReply)));

}  // namespace
}  // namespace game
