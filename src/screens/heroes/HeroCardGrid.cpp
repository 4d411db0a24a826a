/*
 * Turns an observable list of heroes into cards and reports the player's selection. A new list
 * arrives in `Follow`, which builds fresh cards and stores them as "Heroes", and the callback for
 * that property passes them to the grid view.
 */
#include "screens/heroes/HeroCardGrid.h"

#include "ui/foundation/cache/AsyncCaches.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemGridView.h"

namespace ui {

static constexpr const char* CacheName = "HeroCard";

HeroCardCache::HeroCardCache() { AsyncImageCacheManager::Get().SetupCache(CacheName, 100); }

HeroCardCache::~HeroCardCache() { AsyncImageCacheManager::Get().ReleaseCache(CacheName); }

void HeroCardGrid::OnAttach() { _cache.emplace(); }

void HeroCardGrid::OnDetach() {
    // Ends the list's subscription first, so no new cards are made once the picture cache is
    // released.
    _characters.End();
    _cache.reset();
}

void HeroCardGrid::Bind() {
    auto& view = MustQ<ItemGridView>(*this, "hero-card-grid__grid");
    RegisterPropertyChangeCallback("Characters", [this](HeroCardGridData& data) { Follow(data); });
    RegisterPropertyChangeCallback("Heroes", [&view](HeroCardGridData& data) {
        view.SetItemsSource(toolkit::MakeItems(data.Heroes()));
    });
    AddSubscription(view.SelectedItem().Subscribe([this](const SelectedItem& selected) {
        auto* const data = DataSourceOfType();
        if (!data || !data->OnCharacterSelected) return;
        const auto* const card = dynamic_cast<const HeroCardData*>(selected.Item.get());
        // If the selected item isn't a hero card, or nothing is selected, the listener gets a null
        // hero and must allow for it.
        data->OnCharacterSelected(selected.Index, card ? card->Character() : nullptr);
    }));
}

void HeroCardGrid::Follow(HeroCardGridData& data) {
    // Happens before the test for a list, so that removing the list also stops the old one.
    _characters.End();
    if (!data.Characters()) return;
    _characters = data.Characters()->Subscribe([this](const auto& characters) {
        auto* const grid = DataSourceOfType();
        if (!grid) return;
        HeroCards cards;
        for (const heroes::ICharacterPtr& character : characters) {
            const auto card = std::make_shared<HeroCardData>();
            // The options must be set before the hero, because `SetCharacter` reads this one. That
            // is why the constructor that takes a hero isn't used.
            card->ShowKillswitchedAsNormal = grid->ShowKillswitchedAsNormal;
            card->SetRedDotKey(grid->RedDotKey);
            // A grid that leaves `MaxPips` at 0 gets cards without a row of pips.
            card->SetMaxPips(grid->MaxPips);
            card->SetCharacter(character);
            cards.push_back(card);
        }
        grid->SetHeroes(std::move(cards));
        // Called after `SetHeroes`, so the listener finds the new cards in the data.
        if (grid->OnHeroCardsReady) grid->OnHeroCardsReady();
    });
}

}  // namespace ui
