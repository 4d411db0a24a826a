/*
 * Turns a battle pass into what the season's track shows. `Follow` supplies the pass, `ColumnOf`
 * loads a level's two reward cards through the coroutine `CardOf`, and the state functions are
 * plain calculations on the pass's progress and unclaimed levels. Because loading and states are
 * separate, a change in progress can be shown by calculating the states again without loading the
 * rewards again.
 */
#include "screens/battlepass/BattlePassTrack.h"

#include <algorithm>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/inventory/InventoryManager.h"
#include "engine/device/Log.h"
#include "heroes/roster/CharactersManager.h"
#include "pursuits/assets/battlepasses/client/battlepasses.pb.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/drawers/SideDrawerHeroInfo.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/brokerage/BrokeragePresentations.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui::BattlePassTrack {

using pursuits::BattlepassPtr;
using zek::assets::presentables::common::presentables::SubtitlePresentable;
namespace Resolvers = BrokeragePresentationResolvers;

namespace {

using LevelReward = pursuits::assets::battlepasses::common::LevelReward;

// `place` must be from 0 to below `levels_size()`, as it isn't checked here. It is an index, not a
// level number: that comes from the entry's own `level()`.
const auto& LevelAt(const Pass& pass, int place) { return pass.Data()->levels(place); }

bool IsChase(const Pass& pass, int place) {
    const auto& level = LevelAt(pass, place);
    return level.free_reward().is_chase() || level.premium_reward().is_chase();
}

bool Waits(const std::vector<uint32_t>& unclaimed, uint32_t level) {
    return std::ranges::find(unclaimed, level) != unclaimed.end();
}

// A level counts as claimed once it is reached and neither track lists it as unclaimed. For a
// player at level 7 with 5 in the free list, level 5 isn't claimed, and neither is level 8, which
// isn't reached yet.
bool IsClaimed(const Pass& pass, uint32_t level) {
    const auto& [free, premium] = pass.UnclaimedLevels();
    return level <= pass.Progress().Level && !Waits(free, level) && !Waits(premium, level);
}

void ShowHero(BattlePassCardData& card, const std::string& templateId) {
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    const auto hero = heroes ? heroes->CreateCharacterProxy(templateId, "", {1, 0, 0}) : nullptr;
    // Without a hero the card keeps its title and rarity but has no pose and no info callback.
    if (!hero) return;
    card.HeroPoseAddress = hero->Cosmetic()->pose();
    card.InfoCallback = [hero] {
        ScreenManager::Instance()->ShowOverlay<SideDrawerHeroInfo>(
            std::make_shared<SideDrawerHeroInfoData>(hero));
    };
}

/// Returns nullopt if the track has no reward at this level, or one that can't be shown.
base::Task<std::optional<BattlePassCardData>> CardOf(std::shared_ptr<const LevelReward> level) {
    if (level->rewards().entries().empty()) co_return std::nullopt;
    using Entry = economy::BrokerageEntryAsset;
    // This pointer refers to the first entry but shares ownership of the level, which in turn
    // shares ownership of the config it came from. The reward therefore stays valid across the
    // `co_await` below and for as long as a presentation holds it.
    const auto reward = std::make_shared<const Entry>(
        std::shared_ptr<const Entry::Message>(level, &level->rewards().entries(0)));
    auto* const presentations =
        GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    if (!presentations) co_return std::nullopt;
    economy::PresentationEntryPtr shown;
    try {
        const auto entries = co_await presentations->ConvertToPresentation(reward);
        if (entries && !entries->empty()) shown = entries->front();
        const auto* const inventory = GameUIManager::ManagerOfType<economy::InventoryManager>();
        const auto chest = inventory ? inventory->GetItem(*reward) : nullptr;
        if (chest && entries && entries->size() > 1) {  // show the chest, not its first item
            shown =
                std::make_shared<economy::StandardPresentationEntry>(reward, *chest, reward->Q());
        }
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "Showing a season's reward");
        // A reward that fails to load costs just its own card: `ColumnOf` goes on with the other
        // track.
        co_return std::nullopt;
    }
    BattlePassCardData card{.Title = Resolvers::ResolveTitle(shown.get()),
                            .Description = Resolvers::ResolveDescription(shown.get())};
    const auto subtitle = shown ? shown->TryGetPresentable<SubtitlePresentable>() : std::nullopt;
    if (subtitle) card.Subtitle = SubTitle(*subtitle);
    std::string picture = Resolvers::ResolveIcon(shown.get());
    // Set before the branches, since a cosmetic without a pose falls back to this picture too.
    if (picture.empty()) picture = "icon-placeholder-light";
    if (reward->Type() == heroes::CharactersManager::CharacterBrokerType) {
        card.CardType = BattlePassCardType::Hero;
        card.Rarity = Resolvers::ResolveRarity(shown.get());
        ShowHero(card, reward->ID());
    } else if (reward->ID().starts_with("cosmetic")) {
        card.CardType = BattlePassCardType::Cosmetic;
        card.Rarity = Resolvers::ResolveRarity(shown.get());
        const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
        const auto look = heroes ? heroes->GetCosmetic(reward->ID()) : nullptr;
        // A cosmetic is drawn through the pose address even when it shows its icon, so
        // `ItemIconAddress` stays empty for it.
        card.HeroPoseAddress = look && !look->pose().empty() ? look->pose() : picture;
    } else {
        card.ItemIconAddress = picture;
        card.ItemQuantity = economy::WholeQuantity(reward->Q());
    }
    co_return card;
}

}  // namespace

base::Observable<BattlepassPtr> Follow() {
    return GameUIManager::Instance()
        .Store.Select(RootSelectors::SelectActiveBattlepass)
        .SelectSwitch([](const BattlepassPtr& pass) {
            // Without a pass there are no changes to switch to, so a constant null tells followers
            // that the season is gone.
            return pass ? pass->Changed() : base::Constant(BattlepassPtr());
        });
}

bool IsMaxLevel(const Pass& pass) { return pass.Progress().Level >= pass.Data()->max_level(); }

bool IsComplete(const Pass& pass) {
    return IsMaxLevel(pass) && !pass.UnclaimedLevels().HasUnclaimedLevels();
}

float ProgressBehind(const Pass& pass, uint32_t level) {
    const auto [present, xp] = pass.Progress();
    // Levels behind the player are full and levels ahead are empty. At level 4 with 300 of 1000
    // XP, level 3 gives 1, level 4 gives 0.3 and level 5 gives 0.
    if (level != present) return level < present ? 1 : 0;
    const uint32_t total = pass.LevelXPTotal();
    // A total of 0 would divide by zero, so it counts as no progress. XP beyond the total is
    // capped at 1.
    return total == 0 ? 0 : std::min(static_cast<float>(xp) / static_cast<float>(total), 1.f);
}

BattlePassColumnState ColumnState(const Pass& pass, int place) {
    const uint32_t level = LevelAt(pass, place).level();
    // Tested first, because level 0 would otherwise pass as reached and look complete.
    if (level == 0 || level > pass.Data()->max_level()) return BattlePassColumnState::Unspecified;
    if (level <= pass.Progress().Level) return BattlePassColumnState::Complete;
    return IsChase(pass, place) ? BattlePassColumnState::Milestone : BattlePassColumnState::Locked;
}

BattlePassCardState CardState(const Pass& pass, int place, BattlePassTrackType track) {
    const uint32_t level = LevelAt(pass, place).level();
    const bool isPremium = track == BattlePassTrackType::Premium;
    if (level > pass.Data()->max_level()) return BattlePassCardState::Unspecified;
    // The lock comes before the unclaimed lists. For a player at level 7 without premium, level
    // 5's premium card is locked even if that level is listed as unclaimed, while its free card is
    // ready or claimed.
    if ((isPremium && !pass.PremiumUnlocked()) || level > pass.Progress().Level) {
        return BattlePassCardState::Locked;
    }
    const auto& [free, premium] = pass.UnclaimedLevels();
    return Waits(isPremium ? premium : free, level) ? BattlePassCardState::Ready
                                                    : BattlePassCardState::Claimed;
}

base::Task<BattlePassColumnData> ColumnOf(BattlepassPtr pass, int place) {
    // Holding the config keeps the `level` reference valid while this coroutine is suspended. The
    // cards share ownership of it through the pointers passed to `CardOf`.
    const auto config = pass->Data();
    const auto& level = config->levels(place);
    BattlePassColumnData column{.LevelNumber = level.level()};
    // This is logged but doesn't stop the column: an unset reward reads as an empty message, for
    // which `CardOf` returns nullopt.
    if (!level.has_free_reward()) {
        engine::Log::Error("Level has no free reward brokerage entries!");
    }
    column.PremiumCardData = co_await CardOf({config, &level.premium_reward()});
    column.FreeCardData = co_await CardOf({config, &level.free_reward()});
    co_return column;
}

// `last` trails the search, so it is the answer both when the loop stops early and when it runs
// out. With major rewards at places 4, 9 and 14 and a search from 6, place 4 is noted but can't
// stop the loop. Place 9 stops it if unclaimed, else 14 is returned, claimed or not.
std::optional<int> ChaseFrom(const Pass& pass, int place) {
    std::optional<int> last;
    for (int i = 0; i < pass.Data()->levels_size(); ++i) {
        if (!IsChase(pass, i)) continue;
        last = i;
        if (i >= place && !IsClaimed(pass, LevelAt(pass, i).level())) break;
    }
    return last;
}

}  // namespace ui::BattlePassTrack
