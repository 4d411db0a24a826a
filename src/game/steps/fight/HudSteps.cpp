/*
 * Prepares the HUD for a fight in two steps and takes it down in a third. The first runs before
 * the arena is loaded: it sets the store's HUD options, starts a fresh HUD manager and creates the
 * image cache, and for a server's fight also describes both teams. The second repeats the badge
 * setup once the scenes are there. All three work on shared managers, so each fight has to release
 * what it set up before the next.
 */
#include "game/steps/fight/HudSteps.h"

#include "game/fight/FightSetupCharacterExtensions.h"
#include "heroes/roster/CharactersManager.h"
#include "platform/core/Root.h"
#include "screens/hud/HudStateManager.h"
#include "screens/hud/StatusBadges.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/cache/AsyncCaches.h"

namespace game {

using trov::services::fighting::common::v1::FightSetup;
using trov::services::fighting::common::v1::FightSetupTeam;
using ui::HudStateManager, ui::StatusBadgeManager;

namespace {

// The main fighter is always filled in, if need be with an empty description, so that the HUD has
// something to show. The bench stays unset when the team has none.
void DescribeTeam(platform::Root& root, const FightSetupTeam& team,
                  ui::PresentableFightData::Fighter& main,
                  ui::PresentableFightData::Fighter& bench) {
    using FightSetupCharacterExtensions::GetPresentableFighterData;
    main = GetPresentableFighterData(root, team.main());
    if (!main) main.emplace();
    if (team.has_bench()) bench = GetPresentableFighterData(root, team.bench());
}

/// Returns true if the team includes a training dummy, whose AI developers can turn on and off.
bool IsPunchingBag(const FightSetupTeam& team) {
    // Recognized by its asset's name, with case respected, so renaming that asset would hide the
    // AI toggle.
    const auto is = [](const auto& character) {
        return character.character_q_asset().asset().find("Punching") != std::string::npos;
    };
    return is(team.main()) || (team.has_bench() && is(team.bench()));
}

// Requests the pose of the hero's default look, not of the one worn in this fight. An unknown hero
// or a missing look is skipped, so the picture is then simply not loaded early.
void PreloadPose(platform::Root& root, ui::AsyncImageCache& cache,
                 const trov::services::fighting::common::v1::FightSetupCharacter& character) {
    const auto& roster = root.MustGetManagerOfType<heroes::CharactersManager>();
    const auto hero = roster.TemplateMap().Find(character.template_i_d());
    const auto look = hero ? roster.GetCosmetic(hero->default_cosmetic_item()) : nullptr;
    if (look) cache.PreloadImage(look->pose()).Keep();  // until the cache is released
}

}  // namespace

void Behaviour_InitHud::OnInitialize(GameStateContext& context) {
    TrovTimedBehaviour::OnInitialize(context);
    auto& store = ui::GameUIManager::Instance().Store;
    // Without a server setup the message's default stands in, where each flag is false. The HUD is
    // then hidden only if _hideHud says so, and pausing stays enabled.
    const FightSetup& setup = _fightSetup ? *_fightSetup : FightSetup::default_instance();
    store.Dispatch(ui::SetHudVisibility(!_hideHud && !setup.hide_h_u_d()));
    store.Dispatch(ui::SetPausingDisabled(setup.disable_pausing()));
    store.Dispatch(ui::SetAIToggleVisibility(IsPunchingBag(setup.left())));
    // A manager may be left from an earlier fight, and is disposed of so that its state doesn't
    // carry over.
    if (HudStateManager::IsInitialized()) HudStateManager::Instance().Dispose();
    HudStateManager::Initialize();
    HudStateManager::DebugDisable = false;
    StatusBadgeManager::Get().InitStatusBadgesForGameplay();
    // Created before the return below, so that it exists for each kind of fight and
    // Behaviour_DeInitHud has a cache to release.
    auto& pictures = ui::AsyncImageCacheManager::Get().SetupCache(HUDImageCacheName, 20);

    // The store only holds the root weakly. Locking it keeps the root alive while the teams are
    // described.
    const auto root = ui::GameUIManager::Instance().Store.State()->ZEKRoot.lock();
    // Local fights and replays end here: the HUD is ready, but no description of the fighters is
    // dispatched.
    if (!_fightSetup || _isReplay || !root) return;
    const auto fight = std::make_shared<ui::PresentableFightData>();
    DescribeTeam(*root, setup.left(), fight->LeftMain, fight->LeftBench);
    DescribeTeam(*root, setup.right(), fight->RightMain, fight->RightBench);
    // The message carries the raw fixed-point number, not whole seconds, so it must not be
    // converted like an integer.
    fight->TimeLimitSeconds = base::FP::FromRaw(setup.time_limit_seconds().value());
    fight->LeftPlayerName = setup.left().player_name();
    fight->RightPlayerName = setup.right().player_name();
    store.Dispatch(ui::SetPresentableFightData(fight));
    // Only the left team's poses are loaded early.
    PreloadPose(*root, pictures, setup.left().main());
    if (setup.left().has_bench()) PreloadPose(*root, pictures, setup.left().bench());
}

// Behaviour_InitHud has done this too, but before the arena and its sub-scenes were loaded.
BehaviourStatus Behaviour_PostLoadSetupHud::OnUpdate(GameStateContext&) {
    StatusBadgeManager::Get().InitStatusBadgesForGameplay();
    return BehaviourStatus::Succeeded;
}

// Undoes Behaviour_InitHud. Releasing the cache also lets go of the preloaded poses, and the check
// allows for a HUD manager that is already gone.
BehaviourStatus Behaviour_DeInitHud::OnUpdate(GameStateContext&) {
    StatusBadgeManager::Get().ReleaseStatusBadgesForGameplay();
    ui::AsyncImageCacheManager::Get().ReleaseCache(Behaviour_InitHud::HUDImageCacheName);
    if (HudStateManager::IsInitialized()) HudStateManager::Instance().Dispose();
    return BehaviourStatus::Succeeded;
}

}  // namespace game
