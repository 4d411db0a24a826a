/*
 * Takes the launcher's picks into the game: to a login, a debug fight, the home screen or a
 * complete launch. The picks are converted to a platform configuration, which goes into the
 * configuration of the next state. Enter wraps the callbacks of a state switch in a task, so that
 * the paths can be written as sequences of waits. A path that can't go on throws
 * base::CancelledError. Singletons are looked up again after a wait, because the game or the
 * launcher may have ended meanwhile.
 */
#include "devtools/launcher/LaunchPaths.h"

#include <algorithm>

#include "base/MainThread.h"
#include "base/Text.h"
#include "devtools/launcher/LauncherStates.h"
#include "devtools/launcher/SelectorScreen.h"
#include "engine/core/GameServices.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/services/LocalStoreLanguageSelection.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateLaunch.h"
#include "game/steps/fight/ReplaySteps.h"
#include "platform/catalogs/EnvironmentsManager.h"
#include "screens/boot/GameLoadingScreen.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"

namespace devtools::LaunchPaths {
namespace {

using game::GameStateManager, game::LoginGameStateConfig;
using DebugFight = ui::TrovStartDebugFightMessage;

/// Converts "00:01:30" to 90.
std::optional<int32_t> SecondsOf(const std::string& span) {
    // Each part moves the earlier ones up by a factor of 60: "00:01:30" gives 0, then 1, then 60 *
    // 1 + 30 = 90. A part that isn't a number makes the whole result empty.
    int32_t seconds = 0;
    for (const std::string_view part : base::Split(span, ':')) {
        const auto number = base::ParseNumber<int32_t>(part);
        if (!number) return std::nullopt;
        seconds = 60 * seconds + *number;
    }
    return seconds;
}

std::shared_ptr<platform::Config> ConfigFor(const LauncherPicks& picks) {
    const auto& program = engine::ServiceLocator::Provider()->GetConfig();
    // The picks are written to a new object, so they apply to this login and not to the program's
    // own configuration.
    const auto config = std::make_shared<platform::Config>(program.ZEK.ToZekSDKConfig());
    config->URL = picks.Server.Url;
    config->Namespace = picks.Namespace;
    config->Language = picks.LanguageCode;
    config->SnapshotID = picks.Snapshot.ID;
    // A timeout that can't be parsed leaves the configured one in place.
    if (const auto seconds = SecondsOf(picks.FocusTimeout)) config->FocusRegloginTimeout = *seconds;
    if (!picks.TelemetryTag.empty()) {
        config->AdditionalHeaders["zek-telemetry-tag"] = picks.TelemetryTag;
    }
    return config;
}

template <class Config = LoginGameStateConfig>
std::shared_ptr<Config> StateConfigFor(const LauncherPicks& picks) {
    // Config can be any type that is constructed from these three arguments. LogIn uses this to
    // get a type with an additional setting.
    return std::make_shared<Config>(
        ConfigFor(picks), picks.Authenticator,
        game::GameStateTutorialConfig{picks.JumpToTutorial, picks.SkipAllTutorials});
}

/// Saves the language as that of the device, so that it applies to all later logins.
void Speak(const std::string& code) {
    // No choice keeps the language that is already saved.
    if (code.empty()) return;
    engine::ServiceLocator::Resolve<game::LocalStoreLanguageSelection>()->SetCurrentLanguage(code);
}

GameStateManager& States() {
    if (auto* const states = GameStateManager::Instance()) return *states;
    throw base::CancelledError("the game has ended");
}

/// Completes in the new state. If entering it fails, the game returns to the launcher.
template <class State>
base::Task<> Enter(game::GameStateConfigPtr config) {
    // Both callbacks hold a copy of the source, since they may run after this function has
    // returned. The copies complete the same task.
    const base::TaskCompletionSource<> arrived;
    States().SwitchState<State, GameStateSelector>(
        std::move(config), [arrived] { arrived.TrySetResult(); },
        [arrived] {
            ui::ModalUtils::InformOfUnexpected();
            // Ends the wait of the caller, which would otherwise never resume after a failed
            // switch.
            arrived.TrySetCancelled();
        });
    return arrived.Task();
}

[[noreturn]] void Refuse(const std::string& title, const std::string& reason) {
    engine::Log::Error(title + ": " + reason);
    ui::ModalUtils::Inform(title, reason);
    // Callers rely on this throw: the code after a call to Refuse assumes that the condition
    // holds.
    throw base::CancelledError(reason);
}

/// Saves the choices, and refuses to continue if they lack what every request needs.
void BeginWith(const LauncherPicks& picks) {
    engine::Preferences::Save();
    if (picks.Server.Url.empty() || picks.Namespace.empty()) {
        Refuse("Choose a Server", "Choose a server and a namespace first.");
    }
    // The tag is sent as a header, so only the characters from space to tilde pass. A tab or an
    // "é" is refused, while an empty tag is accepted.
    const auto isPlain = [](char c) { return c >= ' ' && c <= '~'; };
    if (!std::ranges::all_of(picks.TelemetryTag, isPlain)) {
        Refuse("Telemetry Tag", "Only ASCII characters are allowed.");
    }
}

base::Task<> LogIn(LauncherPicks picks, bool closesLoadingScreen) {
    BeginWith(picks);
    Speak(picks.LanguageCode);
    const auto config = StateConfigFor<GameStateSelectorLogin::SelectorLoginConfig>(picks);
    config->ClosesLoadingScreen = closesLoadingScreen;
    co_await Enter<GameStateSelectorLogin>(config);
    const auto* const launcher = SelectorScreen::Instance();
    // Reaching the state doesn't prove that the login succeeded, so the launcher's status decides.
    if (!launcher || !launcher->LoginStatus.Value()) {
        throw base::CancelledError("the login failed");
    }
}

bool IsThere(const DebugFight::DebugFightTeam& team) {
    // A missing character, an empty ID and "n/a" all count as no choice.
    return team.Main && !team.Main->TemplateID.empty() && team.Main->TemplateID != "n/a";
}

base::Task<> Fight(LauncherPicks picks) {
    constexpr const char* CannotStart = "Cannot start fight";
    if (!IsThere(picks.LeftTeam) || !IsThere(picks.RightTeam)) {
        Refuse(CannotStart, "Both teams need a main character.");
    }
    std::filesystem::path replay;
    if (picks.ShowsReplay) {
        replay = game::ReplayConfig::DefaultReplaysPath() / "replay.json";
        try {
            // Loaded only to find out whether the file is readable; the fight gets the path. A bad
            // file is thus reported before anything is started.
            game::TrovReplayFile::Load(replay);
        } catch (const std::exception& error) {
            Refuse(CannotStart, error.what());
        }
    }
    co_await ui::GameUIManager::Ask(DebugFight(ConfigFor(picks), picks.Authenticator,
                                               {.EnvironmentID = picks.Scene.EnvironmentID,
                                                .LeftTeam = picks.LeftTeam,
                                                .RightTeam = picks.RightTeam,
                                                .HideHUD = picks.HideHUD},
                                               replay.string()));
    // The state may still be changing when the request above completes, so its name is compared
    // only after the transition.
    co_await base::WaitUntil([] { return !States().IsTransitioning(); });
    if (States().CurrentStateName() != game::GameStateGameplay::StateName) {
        throw base::CancelledError("the fight couldn't be started");
    }
}

/// Waits for the arenas, because the launcher needs them to offer its options.
base::Task<> LogInAndPlay(std::function<LauncherPicks()> picks) {
    // False keeps the loading screen open, because the path continues after the login. The picks
    // are requested again below, since the launcher can offer more once the arenas are there.
    co_await LogIn(picks(), false);
    (void)co_await game::ManagerOf<platform::EnvironmentsManager>().GetEnvironments();
    co_await base::NextFrame();
    // Checked before the second call of `picks`, which needs the launcher's choices.
    if (!SelectorScreen::Instance()) throw base::CancelledError("the launcher has been closed");
    co_await Play(picks());
}

base::Task<> CloseLoadingScreen() {
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens || !screens->StackContains<ui::GameLoadingScreen>()) co_return;
    co_await base::WaitUntil([] {
        using enum ui::ScreenStates;
        const auto* const screens = ui::ScreenManager::Instance();
        // A missing screen manager counts as idle, so that the wait ends if the game shuts down.
        const auto state = screens ? screens->CurrentState() : Idle;
        return state != TransitionIn && state != TransitionOut;
    });
    if (auto* const still = ui::ScreenManager::Instance()) {
        still->CloseScreen<ui::GameLoadingScreen>();
    }
}

}  // namespace

base::Task<> Login(LauncherPicks picks) { return LogIn(std::move(picks), true); }

base::Task<> QuickPlay(std::function<LauncherPicks()> picks) {
    // C++ doesn't allow co_await in a catch block. The task is therefore awaited without its
    // result, the loading screen is closed if there was an error, and Get() then passes the error
    // on to the caller.
    const auto begun = LogInAndPlay(std::move(picks));
    co_await begun.Ended();
    if (begun.Error()) co_await CloseLoadingScreen();
    begun.Get();
}

base::Task<> Launch(LauncherPicks picks) {
    BeginWith(picks);
    // Players who have never chosen a language are asked for it on the way.
    const auto* const languages =
        engine::ServiceLocator::Resolve<game::LocalStoreLanguageSelection>();
    if (languages->GetCurrentLanguageCode()) Speak(picks.LanguageCode);
    const auto config = StateConfigFor(picks);
    if (!picks.LoginQueue.empty()) {
        // Added before the configuration is handed to the new state. Without a choice, the header
        // is left out.
        config->ZekConfig->AdditionalHeaders["x-zek-login-queue-wait"] = picks.LoginQueue;
    }
    // Comes after the checks in BeginWith, so that refused picks don't get this far.
    co_await EndClient();
    co_await Enter<game::GameStateLaunch>(config);
}

base::Task<> Play(LauncherPicks picks) {
    engine::Preferences::Save();
    // Scenes that need teams start a fight; the others lead to the home state.
    if (picks.Scene.NeedsTeams()) return Fight(std::move(picks));
    return Enter<game::GameStateHome>(StateConfigFor(picks));
}

}  // namespace devtools::LaunchPaths
