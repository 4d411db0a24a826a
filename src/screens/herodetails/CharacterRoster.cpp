/*
 * Shows the player's heroes as a grid of cards with their number in the footer. One sorted
 * observable feeds both the grid and `_characters`, so a tapped hero is opened together with the
 * same list that the grid displays. The card size follows the width of the grid through a geometry
 * callback.
 */
#include "screens/herodetails/CharacterRoster.h"

#include <algorithm>

#include "engagement/reddots/TrovRedDots.h"
#include "heroes/roster/CharactersManager.h"
#include "screens/herodetails/HeroInfoDataBuilder.h"
#include "screens/heroes/HeroCardGrid.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/utils/RosterUtils.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemGridView.h"
#include "ui/widgets/inventory/InventoryFooter.h"

namespace ui {

RosterScreenData::RosterScreenData() {
    HeaderState = TrovHeaderState::SHOW_BACK;
    HeaderTitle = "ID_COMMON_TITLES_BASE_ROSTER";
    BgType = TrovBackgroundType::ABSTRACT;
}

void CharacterRoster::Bind() {
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    if (!heroes) return;
    const auto characters = heroes->ObserveCharactersByPowerLevel().Select([](const auto& all) {
        return RosterUtils::SortForRoster({all.begin(), all.end()});
    });
    const auto grid = std::make_shared<HeroCardGridData>();
    grid->RedDotKey = engagement::RedDotKeys::RosterCharacters;
    grid->ShowKillswitchedAsNormal = true;
    grid->SetCharacters(characters);
    // `_characters` is read at the time of the tap, so the hero's pages get the latest list and
    // not the one from Bind.
    grid->OnCharacterSelected = [this](int, const heroes::ICharacterPtr& hero) {
        if (!hero) return;
        HeroInfoScreen::Open(HeroInfoDataBuilder::BuildHeroDetails(hero, _characters));
    };
    auto& cards = MustQFromInstance<HeroCardGrid>(*this, "roster-grid");
    cards.SetDataSource(grid);
    KeepFourInARow(MustQ<ItemGridView>(cards));
    SetVisible(MustQ<InventoryFooter>(*this).Q("button"), false);
    Subs.Add(characters.Subscribe([this](const std::vector<heroes::ICharacterPtr>& now) {
        _characters = now;
        MustQ<InventoryFooter>(*this).SetFooterOverflowText(
            HeroStrings::LegendsText, static_cast<int32_t>(now.size()), InventoryOverflow::NoLimit);
    }));
}

void CharacterRoster::KeepFourInARow(ItemGridView& cards) {
    // The original size is kept because the callback changes the fixed size. Scaling the current
    // size instead would shrink the cards further on each event and never let them grow back.
    const toolkit::Vector2 size{cards.FixedItemWidth(), cards.FixedItemHeight()};
    Subs.Add(cards.On<toolkit::GeometryEvent>([&cards, size](auto&) {
        const float gap = cards.ResolvedColumnGapLeft() + cards.ResolvedColumnGapRight();
        // A width of 800 with gaps of 10 and cards of 220 gives (200 - 10) / 220, about 0.86, so
        // the cards become 190 wide. The limit of 1 keeps them from growing beyond their original
        // size.
        const float scale = std::min(1.f, (cards.ContentRect().width / 4 - gap) / size.x);
        cards.SetFixedItemWidth(size.x * scale);
        cards.SetFixedItemHeight(size.y * scale);
    }));
}

}  // namespace ui
