/*
 * Logs in under a load screen and then switches to home with the same config. A missing config
 * throws, because the login needs its authenticator. The platform isn't set up again here, so that
 * must have happened in an earlier state.
 */
#include "game/states/GameStateSwitchAccount.h"

#include "game/flow/Behaviour_SwitchState.h"
#include "game/states/GameStateHome.h"
#include "game/steps/flow/LoadingSteps.h"
#include "game/steps/flow/PlatformSteps.h"

namespace game {

BehaviourNodePtr GameStateSwitchAccount::BuildEnterTree(GameStateContext&) {
    const auto config = ConfigAs<LoginGameStateConfig>();
    if (!config) throw base::InvalidOperationError("The state has no login config");
    return BehaviourTreeBuilder()
        .Sequence("enter_switch_account")
        .Add<Behaviour_LoadScreen>()
        .Add<Behaviour_LoginZEK>(config->Authenticator, false)
        .Add<Behaviour_SwitchState>(GameStateHome::StateName, config)
        .Add<Behaviour_CloseLoadScreen>()
        .End()
        .Build();
}

}  // namespace game
