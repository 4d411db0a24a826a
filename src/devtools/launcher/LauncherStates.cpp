/*
 * Builds the behaviour trees that run when the game enters the launcher, and when it logs in from
 * there. Both make later fights return to the launcher and work behind a loading screen. The login
 * tree replaces the client step by step; if a step fails, it shows the reason and still goes on to
 * the rest, so the launcher stays usable and publishes whether somebody is logged in. The reason
 * travels from the login step to the message through a shared pointer.
 */
#include "devtools/launcher/LauncherStates.h"

#include "base/Unhandled.h"
#include "devtools/launcher/LogInOnce.h"
#include "devtools/launcher/SelectorScreen.h"
#include "engine/core/Template.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/flow/SceneAddresses.h"
#include "game/flow/SetupConfig.h"
#include "game/steps/flow/LoadingSteps.h"
#include "game/steps/flow/PlatformSteps.h"
#include "game/steps/flow/SceneSteps.h"
#include "game/steps/flow/ScreenSteps.h"
#include "game/steps/flow/UtilitySteps.h"
#include "platform/login/LoginManager.h"
#include "ui/modals/ModalUtils.h"

namespace devtools {

using namespace game;

namespace {

using Failure = std::shared_ptr<std::exception_ptr>;

// Stores the error before `Get` passes it on as the failure of this step, because `TellOf` can
// read it only from `failure`.
base::Task<> LogIn(std::string authenticator, Failure failure) {
    const auto login = LogInOnce(std::move(authenticator));
    co_await login.Ended();
    *failure = login.Error();
    login.Get();
}

// The pointer is null if a step other than the login failed, such as the setup of the client; then
// there is no message to quote.
void TellOf(const std::exception_ptr& failure) {
    if (!failure) return (void)ui::ModalUtils::InformOfUnexpected();
    ui::ModalUtils::Inform("The login failed", base::MessageOf(failure));
}

void LeadFightsBackHere() { SetupConfig::BackToUIState = GameStateSelector::StateName; }

BehaviourNodePtr LoadSelector() {
    return BehaviourTreeBuilder()
        .Sequence("load_selector")
        .Add<Behaviour_SetRendererWorldSubStateId>(render::MxRendererWorldSubStateId::FrontEnd)
        .Add<Behaviour_LoadAddressableScene>(SceneAddresses::Selector)
        .Do("init_selector",
            [](GameStateContext&) {
                const auto* const screen = SelectorScreen::Instance();
                return screen && screen->IsReady() ? BehaviourStatus::Succeeded
                                                   : BehaviourStatus::Running;
            })
        .Add<Behaviour_ResumeCameraRendering>()
        .End()
        .Build();
}

}  // namespace

base::Task<> EndClient() {
    // The logout needs the client's LoginManager, so it comes before the destruction. `root` goes
    // out of scope in between and doesn't keep the client alive.
    if (const auto root = ZEK::CurrentRoot()) {
        co_await root->MustGetManagerOfType<platform::LoginManager>().Logout();
    }
    ZEK::DestoryIfInitialized();
}

BehaviourNodePtr GameStateSelector::BuildEnterTree(GameStateContext&) {
    return BehaviourTreeBuilder()
        .Sequence("enter_selector")
        .Do("lead_fights_back_here", LeadFightsBackHere)
        .Add<Behaviour_LoadScreen>()
        .Add(LoadSelector())
        .Add<Behaviour_CloseLoadScreen>()
        .End()
        .Build();
}

BehaviourNodePtr GameStateSelectorLogin::BuildEnterTree(GameStateContext&) {
    const auto config = ConfigAs<LoginGameStateConfig>();
    if (!config) throw base::InvalidOperationError("The state has no login config");
    auto& languages = *engine::ServiceLocator::Resolve<LocalStoreLanguageSelection>();
    const auto failure = std::make_shared<std::exception_ptr>();
    BehaviourTreeBuilder tree;
    tree.Sequence("enter_selector_login")
        .Do("lead_fights_back_here", LeadFightsBackHere)
        .Add<Behaviour_LoadScreen>()
        .Selector("log_in")
        .Sequence("ZEK")
        .Add<Behaviour_GenericAsync>(EndClient)
        .Add<Behaviour_SelectLanguage>(languages, config->ZekConfig, true)
        .Add<Behaviour_SetupZEK>(config->ZekConfig)
        .Add<Behaviour_GenericAsync>(
            [config, failure] { return LogIn(config->Authenticator, failure); })
        .Add<Behaviour_ZEKToLattix>()
        .End()
        .Do("tell_of_failure", [failure] { TellOf(*failure); })
        .End();
    // Decided while the tree is built: the scene is loaded only if the launcher isn't open yet, as
    // when this is the game's first state.
    if (!SelectorScreen::Instance()) tree.Add(LoadSelector());
    // Also runs after a failure, when there may be no client; hence `IsInitialized` is checked
    // first.
    tree.Do("update_selector_scene", [] {
        SelectorScreen::Instance()->LoginStatus.OnNext(ZEK::IsInitialized() &&
                                                       ZEKUtils::IsLoggedIn());
    });
    const auto selector = std::dynamic_pointer_cast<const SelectorLoginConfig>(config);
    // A plain LoginGameStateConfig has no such flag, so the cast yields null and the screen is
    // closed.
    if (!selector || selector->ClosesLoadingScreen) tree.Add<Behaviour_CloseLoadScreen>();
    return tree.End().Build();
}

void AddLauncherStates() {
    engine::ComponentClasses::Add<SelectorScreen>();
    auto& states = GameStateManager::GetOrCreateInstance();
    states.AddState(std::make_unique<GameStateSelector>());
    states.AddState(std::make_unique<GameStateSelectorLogin>());
}

}  // namespace devtools
