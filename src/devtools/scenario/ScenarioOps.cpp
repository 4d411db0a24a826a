/*
 * Steers the running game as a player would, by finding visible elements, pressing them and
 * waiting for the result. Nearly all operations rest on `WaitFor`, which repeats a check until it
 * holds, the time limit is exceeded or the token is cancelled. Some checks also act, such as the
 * one in `Click`, which presses a button as soon as it finds one. Nothing is remembered between
 * operations: each reads the screens, their data and the game state anew. The caller must
 * therefore await one operation before beginning the next.
 */
#include "devtools/scenario/ScenarioOps.h"

#include <chrono>
#include <ranges>

#include "base/CompositeFormat.h"
#include "base/MainThread.h"
#include "base/Text.h"
#include "engine/assets/AssetOperation.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/states/GameStateGameplay.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/services/missions/common/v1/missions.pb.h"
#include "modes/fighting/DebugFightingManager.h"
#include "pursuits/activities/ActivitiesManager.h"
#include "screens/fightsetup/FighterLists.h"
#include "screens/fightsetup/MissionMapUtils.h"
#include "screens/fightsetup/PostMatchScreen.h"
#include "screens/fightsetup/TeamSelectFromRosterScreen.h"
#include "screens/heroes/HeroCardGrid.h"
#include "screens/missions/map/MissionGridScreen.h"
#include "screens/missions/select/MissionCard.h"
#include "screens/missions/select/MissionSelectScreen.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/session/Runners.h"
#include "toolkit/controls/Label.h"
#include "trov/services/fighting/diagnostic/fighting.pb.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace devtools::ScenarioOps {

using base::CancellationToken, base::Task;
using toolkit::Element;
using ui::GameUIManager, ui::ScreenManager, ui::ScreenStates;

namespace {

void LogV(const std::string& message) {
    if (Verbose) Log(message);
}

// Describes the screens for the messages of `WaitFor`. It has to cope without a screen manager,
// since waiting may begin before there is one.
std::string ScreenSeen() {
    const auto* const screens = ScreenManager::Instance();
    if (!screens) return "<null SM>";
    return "active='" + screens->ActiveScreen() +
           "' state=" + std::string(base::TextOf(screens->CurrentState())) + " on top='" +
           screens->TopOfOverlayStackID() + "'";
}

std::string StateSeen() {
    const auto* const states = game::GameStateManager::Instance();
    return states ? states->CurrentStateName() : "<null GSM>";
}

// The manager must also be in `ShowingScreen`, so a screen that is named active during a
// transition doesn't count yet.
bool IsActive(const std::string& screenId) {
    const auto* const screens = ScreenManager::Instance();
    return screens && screens->CurrentState() == ScreenStates::ShowingScreen &&
           screens->ActiveScreen() == screenId;
}

bool IsShowing(const std::string& screenId) {
    const auto* const screens = ScreenManager::Instance();
    return screens && screens->IsShowing(screenId);
}

// An element is hidden if it or any ancestor has its display set to none. The walk stops at the
// first such element, so reaching null means that none was found.
bool IsDisplayed(const Element& element) {
    const Element* each = &element;
    while (each && each->ResolvedStyle().Display != toolkit::Display::None) each = each->Parent();
    return !each;
}

/// Returns all visible elements of type `T`, topmost overlay first.
template <class T>
std::vector<T*> All() {
    // The screens own the elements, and the pointers don't keep them alive. Use them within the
    // same check and don't hold them across an await. Without a screen manager the result is
    // empty, which lets callers simply try again.
    const auto* const screens = ScreenManager::Instance();
    std::vector<T*> all;
    if (!screens) return all;
    const auto add = [&all](const std::shared_ptr<ui::ScreenBase>& screen) {
        for (T* const each : screen->template All<T>()) {
            if (IsDisplayed(*each)) all.push_back(each);
        }
    };
    for (const auto& overlay : std::views::reverse(screens->OverlayScreens())) add(overlay);
    if (screens->CurrentScreen()) add(screens->CurrentScreen());
    return all;
}

/// Returns the current screen's data, or null if it isn't of type `T`.
template <class T>
std::shared_ptr<T> DataOnShow() {
    const auto* const screens = ScreenManager::Instance();
    const auto top = screens ? screens->TopOfScreenStack() : std::nullopt;
    return top ? std::dynamic_pointer_cast<T>(top->Data) : nullptr;
}

std::string LabelOf(ui::StandardButton& button) {
    auto* const label = button.Q<toolkit::Label>("button__label");
    return label ? label->Text() : "";
}

/// Presses the first matching button that can be pressed.
Task<> Click(std::string which, std::function<bool(ui::StandardButton&)> isIt,
             CancellationToken token) {
    // Looks and presses in one step. It returns true right after one click, which ends the wait,
    // so the button isn't pressed twice. A button that can't be pressed yet is passed over and
    // looked at again in the next check.
    const auto press = [isIt = std::move(isIt)] {
        for (auto* const button : All<ui::StandardButton>()) {
            const auto* const data = button->DataSourceOfType();
            // `isIt` comes last, so it is only asked about buttons that have data.
            // `ClickActionButtonByStyle` depends on this order, because it uses the data without a
            // check of its own.
            if (!data || !data->CanBePressed() || !isIt(*button)) continue;
            button->Send(toolkit::ClickEvent());
            return true;
        }
        return false;
    };
    // Lists all visible buttons, including those that can't be pressed, so that a timeout shows
    // whether the wanted one was there at all.
    const auto seen = [] {
        std::vector<std::string> labels;
        for (auto* const button : All<ui::StandardButton>()) {
            labels.push_back("'" + LabelOf(*button) + "'");
        }
        return ScreenSeen() + " buttons=" + base::Join(labels, ", ");
    };
    co_await WaitFor("click " + which, press, seen, token);
}

/// A mission that can be started: its title, and a function that selects it.
struct MissionRow {
    std::string Title;
    std::function<void()> Select;
};

// Gathers missions from both kinds of display, list items first. List items whose prerequisites
// aren't met are left out; cards are taken without such a test. The rows refer to elements on
// screen and are only good for immediate use.
std::vector<MissionRow> MissionsOnShow() {
    std::vector<MissionRow> rows;
    for (const auto* const item : All<ui::MissionSelectListItem>()) {
        const auto* const data = item->DataSourceOfType();
        if (data && !data->IsLockedByPreReqs()) {
            rows.push_back({data->MissionTitle(), data->OnMissionSelected});
        }
    }
    for (auto* const card : All<ui::MissionCard>()) {
        auto* const title = card->Q<toolkit::Label>("mission-title");
        // A card is selected by a pointer press and release, whereas a list item offers a callback
        // in its data.
        rows.push_back({title ? title->Text() : "", [card] {
                            card->Send(toolkit::PointerDownEvent());
                            card->Send(toolkit::PointerUpEvent());
                        }});
    }
    return rows;
}

}  // namespace

void Log(const std::string& message) { engine::Log::Information("[ScenarioHarness] " + message); }

// Repeats `predicate` until it returns true, and throws a `TimeoutError` once `StepLimit` has
// passed. The predicate may act on the game, but must then return true only when nothing more is
// to be done. All parameters are taken by value because the coroutine outlives the call; several
// callers return its task without awaiting it, when their own arguments are already going away.
Task<> WaitFor(std::string description, std::function<bool()> predicate,
               std::function<std::string()> lastSeen, CancellationToken token) {
    using std::chrono::steady_clock;
    LogV("wait " + description);
    const auto start = steady_clock::now();
    auto told = start;
    // Formats the time with one decimal and appends what was seen, if anything: "wait assets: 2.0s
    // elapsed (seen ...)". `lastSeen` may be empty.
    const auto tell = [&](const char* format) {
        const std::chrono::duration<double> passed = steady_clock::now() - start;
        const std::string seen = lastSeen ? lastSeen() : "";
        return base::CompositeFormat(format, description, passed.count(),
                                     seen.empty() ? "" : " (seen " + seen + ")");
    };
    co_await base::WaitUntil(
        [&] {
            // Tested before the limit, so a condition that has come true by a late check still
            // counts as success.
            if (predicate()) return true;
            const auto now = steady_clock::now();
            if (now - start > StepLimit) {
                throw base::TimeoutError(tell("timed out waiting for {0} after {1:F1}s{2}"));
            }
            // `told` moves on with each message, which limits them to about one per second however
            // often the check runs.
            if (now - told >= std::chrono::seconds(1)) {
                told = now;
                LogV(tell("wait {0}: {1:F1}s elapsed{2}"));
            }
            return false;
        },
        token);
}

Task<> WaitForActiveScreen(std::string screenId, CancellationToken token) {
    return WaitFor(
        "active='" + screenId + "'", [screenId] { return IsActive(screenId); }, ScreenSeen, token);
}

Task<> WaitForAnyActiveScreen(std::vector<std::string> screenIds, CancellationToken token) {
    return WaitFor(
        "active in [" + base::Join(screenIds, ",") + "]",
        [screenIds] { return std::ranges::any_of(screenIds, IsActive); }, ScreenSeen, token);
}

Task<> WaitForShowing(std::string screenId, CancellationToken token) {
    return WaitFor(
        "showing='" + screenId + "'", [screenId] { return IsShowing(screenId); }, ScreenSeen,
        token);
}

// A screen that hasn't been shown yet counts as hidden, so this returns at once in that case. Wait
// for the screen to show first where that matters.
Task<> WaitForHidden(std::string screenId, CancellationToken token) {
    return WaitFor(
        "hidden='" + screenId + "'", [screenId] { return !IsShowing(screenId); }, ScreenSeen,
        token);
}

Task<> WaitForGameplayState(CancellationToken token) {
    return WaitFor("state=Gameplay", IsInGameplay, StateSeen, token);
}

Task<> WaitForNotInGameplay(CancellationToken token) {
    return WaitFor(
        "state!=Gameplay", [] { return !IsInGameplay(); }, StateSeen, token);
}

Task<> ScreenSettle(CancellationToken token) {
    // Wait for some idle frames, since loaded assets may request more.
    constexpr int rest = 5;
    // The closure keeps the count. More than 5 means six checks in a row without a running
    // operation; if loading starts after four, the count falls back to 0 and six more are needed.
    const auto rests = [frames = 0]() mutable {
        frames = engine::AssetOperation::IsAnyRunning() ? 0 : frames + 1;
        return frames > rest;
    };
    return WaitFor("assets", rests, ScreenSeen, token);
}

Task<> WaitForWorldStateFight(CancellationToken token) {
    // Empty until the fight's runner exists and has started. An empty value doesn't equal `Fight`,
    // so the wait simply goes on.
    const auto state = []() -> std::optional<simulation::WorldStateType> {
        const auto fight = simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
        if (!fight || !fight->IsStarted()) return std::nullopt;
        return simulation::WorldStateMachine::GetWorldState(*fight->VerifiedFrame());
    };
    return WaitFor(
        "world state=Fight", [state] { return state() == simulation::WorldStateType::Fight; },
        [state] {
            const auto now = state();
            return now ? "world state=" + std::string(base::TextOf(*now)) : "<no LattixGame>";
        },
        token);
}

// Waits for whatever follows the selection of a mission and tells which it was. The order of the
// table decides when several apply: a drawer open above the mission map is reported as
// `DrawerOpened`, since it has to be dealt with first.
Task<MissionFlowProgress> WaitForMissionFlowProgress(CancellationToken token) {
    using enum MissionFlowProgress;
    // Captured by reference, which is sound because this coroutine awaits the check instead of
    // returning its task. The initial value isn't returned, since the wait ends either with a
    // match or with an exception.
    MissionFlowProgress progress{};
    const auto isThere = [&progress] {
        const std::pair<MissionFlowProgress, bool> ways[] = {
            {Gameplay, IsInGameplay()},
            {DrawerOpened, IsShowing(SideDrawerMissionSelectId)},
            {TeamSelect, IsActive(TeamSelectScreenId)},
            {MissionMap, IsActive(MissionMapScreenId)}};
        for (const auto& [way, isTaken] : ways) {
            if (!isTaken) continue;
            progress = way;
            return true;
        }
        return false;
    };
    co_await WaitFor("mission flow progress", isThere, ScreenSeen, token);
    LogV("flow progress: " + std::string(base::TextOf(progress)));
    co_return progress;
}

bool IsInGameplay() {
    const auto* const states = game::GameStateManager::Instance();
    return states && dynamic_cast<const game::GameStateGameplay*>(&states->CurrentState());
}

bool IsOnAnyMissionSelectScreen() { return IsActive(MissionSelectScreenId); }

// Knows only the mission whose map is the current screen. The result is empty on other screens and
// for a map that was opened just for viewing, and `EnsureAtHome` takes that as nothing to abandon.
std::string GetActiveMissionId() {
    const auto map = DataOnShow<ui::MissionGridScreenData>();
    return map && map->Mission && !map->ViewMapOnly ? map->Mission->ID() : "";
}

// The name may belong to the button itself or to any element around it, so the search goes upwards
// from each button.
Task<> ClickActionButton(std::string templateName, CancellationToken token) {
    return Click(
        "'" + templateName + "'",
        [templateName](const Element& button) {
            const Element* each = &button;
            while (each && each->Name() != templateName) each = each->Parent();
            return each != nullptr;
        },
        token);
}

Task<> ClickActionButtonByLabel(std::string labelText, CancellationToken token) {
    return Click(
        "label='" + labelText + "'",
        [labelText](ui::StandardButton& button) {
            return base::EqualsIgnoreCase(LabelOf(button), labelText);
        },
        token);
}

Task<> ClickActionButtonByStyle(ui::StandardButtonStyle style, CancellationToken token) {
    return Click(
        "style=" + std::string(base::TextOf(style)),
        [style](ui::StandardButton& button) { return button.DataSourceOfType()->Style() == style; },
        token);
}

// Compares titles without regard to case and selects the first match. An empty title matches the
// first mission on show.
Task<> ClickMissionListItem(std::string title, CancellationToken token) {
    const auto select = [title] {
        for (const MissionRow& row : MissionsOnShow()) {
            if (!title.empty() && !base::EqualsIgnoreCase(row.Title, title)) continue;
            row.Select();
            return true;
        }
        return false;
    };
    const auto seen = [] {
        std::vector<std::string> titles;
        for (const MissionRow& row : MissionsOnShow()) titles.push_back("'" + row.Title + "'");
        return "available: " + base::Join(titles, ", ");
    };
    return WaitFor("select mission card '" + title + "'", select, seen, token);
}

// Picks the first accessible node that has opponents and clicks it on the map. It throws at once
// if the current screen isn't a mission's map or no node qualifies. It commits to that node: if
// its element doesn't appear, the wait times out rather than trying another.
Task<> SelectFirstAvailableFightNode(CancellationToken token) {
    const auto map = DataOnShow<ui::MissionGridScreenData>();
    if (!map || !map->Mission || !map->Mission->Map()) {
        throw base::InvalidOperationError("no active mission");
    }
    for (const auto& node : ui::MissionMapUtils::GetAccessibleNodes(map->Mission->Map())) {
        const auto selected = ui::MissionMapUtils::BuildSelectedNode(node);
        if (!selected || selected->Opponents.Characters.empty()) continue;
        // The selection is stored first; the element may still take a while to appear.
        GameUIManager::Instance().Store.Dispatch(ui::SetSelectedMapNode(selected));
        // The node "brawl" is the element "grid-node__brawl".
        const std::string name = "grid-node__" + node->ID();
        const auto press = [name] {
            const auto& screen = ScreenManager::Instance()->CurrentScreen();
            Element* const shown = screen ? screen->Q(name) : nullptr;
            if (shown) shown->Send(toolkit::ClickEvent());
            return shown != nullptr;
        };
        co_return co_await WaitFor("select map node '" + node->ID() + "'", press, ScreenSeen,
                                   token);
    }
    throw base::InvalidOperationError("no accessible incomplete fight node found");
}

// Makes sure that the team has at least one fighter. A saved team is kept as it is, which is how a
// caller can play with more than one hero.
Task<> SelectFirstAvailableTeamFighter(CancellationToken token) {
    const auto team = DataOnShow<ui::TeamSelectFromRosterScreenData>();
    if (!team) throw base::InvalidOperationError("no team selection is open");
    // Until the saved roster has loaded, an empty team doesn't yet mean that the player has none.
    co_await WaitFor(
        "the player's heroes", [team] { return team->IsSavedRosterLoaded; }, {}, token);
    if (!team->FighterListData->Team().empty()) co_return;

    for (auto* const places : All<ui::FighterList>()) {
        ui::MustQ<ui::ItemView>(*places).SetSelection(0);
    }
    // Chooses the first hero of each grid that has any, and repeats this until the team is no
    // longer empty. Grids without data or heroes are skipped, since they may still be filling.
    const auto choose = [team] {
        for (const auto* const grid : All<ui::HeroCardGrid>()) {
            const auto* const data = grid->DataSourceOfType();
            if (!data || data->Heroes().empty()) continue;
            data->OnCharacterSelected(0, data->Heroes().front()->Character());
        }
        return !team->FighterListData->Team().empty();
    };
    co_await WaitFor("a hero for the team", choose, ScreenSeen, token);
    // `Click` searches overlays first, so one left open could offer its own buttons before those
    // of the screen.
    ScreenManager::Instance()->CloseAllOverlays();
}

void GoToMissionSelectViaLink(const std::string& missionId) {
    std::string link = engine::Device::Current().AppId + "://missions";
    if (const auto* const campaigns = game::FindManager<missions::campaigns::CampaignManager>()) {
        for (const auto& book : campaigns->Books()) {
            const auto& missions = book->Missions();
            if (std::ranges::any_of(
                    missions, [&](const auto& each) { return each->MissionID() == missionId; })) {
                link = engine::Device::Current().AppId + "://book?bookId=" + book->ID();
            }
        }
    }
    GameUIManager::SendUIMessage(ui::TrovLinkMessage(link));
}

void GoToMission(const std::string& missionId) {
    GameUIManager::SendUIMessage(ui::TrovGoToMissionMessage(missionId));
}

// Asks for the end of the mission and returns only when it shows everywhere: the reply has come,
// the map is closed, and the activities no longer list it. Without the last wait, a caller could
// try to start another mission while this one still counts as running.
Task<> AbandonMission(std::string missionId, CancellationToken token) {
    LogV("abandon mission '" + missionId + "'");
    co_await GameUIManager::Ask(ui::TrovAbandonMissionMessage(missionId));
    co_await WaitForHidden(MissionMapScreenId, token);
    const auto isOver = [missionId] {
        return std::ranges::none_of(game::ManagerOf<pursuits::ActivitiesManager>().Activities(),
                                    [&](const auto& activity) { return activity.ID == missionId; });
    };
    co_await WaitFor("the end of '" + missionId + "'", isOver, ScreenSeen, token);
}

void GoBack() { ui::BackButtonManager::Instance().TryGoBack(); }

void ShowPostMatchOverlay(bool win) {
    const auto data = std::make_shared<ui::PostMatchScreenData>();
    data->SetDidWin(win);
    ScreenManager::Instance()->ShowOverlay<ui::PostMatchScreen>(data);
}

void KillMainFighter() {
    GameUIManager::SendUIMessage(
        ui::TrovBasicMessage(ui::TrovBasicMessage::BasicType::KillMainFighter));
}

// One kill removes only the current main fighter, so a team of two needs two. The message is
// therefore repeated until the result is shown or gameplay has been left.
Task<> LoseFight(CancellationToken token) {
    // Starting at 0 makes the first check send the message at once. Each sending then sets the
    // earliest time for the next, `KillResendInterval` later, so it isn't sent with every check.
    const auto isOver = [next = 0.f]() mutable {
        if (IsShowing(PostMatchScreenId) || !IsInGameplay()) return true;
        const float now = engine::Time().time;
        if (now < next) return false;
        next = now + KillResendInterval;
        KillMainFighter();
        return false;
    };
    return WaitFor("the fight's end", isOver, ScreenSeen, token);
}

// Has a fight decided without playing it. The reply's state is logged but not judged, so the
// caller must look at the mission to learn whether it worked.
Task<> AutoResolveEncounter(std::string missionId, std::string nodeId, bool win,
                            CancellationToken token) {
    modes::DebugFightingManager::AutoResolveRequest request;
    request.set_mission_id(missionId);
    request.set_node_id(nodeId);
    request.set_success(win);
    const auto reply =
        co_await game::ManagerOf<modes::DebugFightingManager>().Debug_AutoResolvedEncounter(
            std::move(request));
    // The request doesn't take the token, so a cancellation takes effect only after the reply.
    token.ThrowIfCancelled();
    LogV("auto-resolve result: " +
         missions::services::missions::common::v1::ResolveState_Name(reply.resolve_state()));
}

// Takes one step towards home per pass and then looks again, since a step can lead to different
// screens. From a fight the passes may be: lose it, leave the result, abandon the mission whose
// map returns, clear to the home screen, and return.
Task<> EnsureAtHome(CancellationToken token) {
    // During a transition the state and the screen may not match yet, so no decision is made until
    // it is over.
    const auto isAnywhere = [] {
        const auto* const states = game::GameStateManager::Instance();
        const auto* const screens = ScreenManager::Instance();
        if (!states || !screens || states->IsTransitioning()) return false;
        return IsInGameplay() || screens->CurrentState() == ScreenStates::ShowingScreen;
    };
    while (true) {
        co_await WaitFor("a screen or a fight", isAnywhere, ScreenSeen, token);
        // Must precede the test for gameplay. The result can be shown while the game is still in
        // that state; `LoseFight` would then return at once, and the loop would repeat without
        // getting anywhere.
        if (IsShowing(PostMatchScreenId)) {
            co_await ClickActionButton("post-match-screen__continue-button", token);
            co_await WaitForNotInGameplay(token);
        } else if (IsInGameplay()) {
            co_await LoseFight(token);
        } else if (IsActive(HomeScreenId)) {
            co_return;
        } else if (const std::string mission = GetActiveMissionId(); !mission.empty()) {
            // Abandoning comes before leaving the map, because only there can the mission's ID be
            // read.
            co_await AbandonMission(mission, token);
        } else {
            ScreenManager::Instance()->ClearToScreen(HomeScreenId);
            co_await WaitForActiveScreen(HomeScreenId, token);
        }
    }
}

}  // namespace devtools::ScenarioOps
