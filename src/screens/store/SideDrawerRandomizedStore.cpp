/*
 * Lists the possible contents of a random offer, one section for each kind of item. OnInit calls
 * ShowSection for each, which filters the entries by type, has Present convert them asynchronously
 * and then passes the result to HeroCards or ItemCards. The sections load independently, so they
 * may fill in any order, and an error in one is logged without stopping the others.
 */
#include "screens/store/SideDrawerRandomizedStore.h"

#include <algorithm>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "engine/device/Log.h"
#include "toolkit/controls/Documents.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/drawers/SideDrawerHeader.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/heroes/HeroCardFrame.h"
#include "ui/widgets/items/ItemCard.h"
#include "ui/widgets/items/ItemContainer.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

using zek::assets::presentables::common::presentables::RarityPresentable;

void SideDrawerRandomizedStore::OnInit() {
    ScreenWithSideDrawer::OnInit();
    if (auto* const header = Header()) header->SetText(Data()->Title, "", Data()->Description);
    ShowSection("PossibleHeroes", "chr",
                StringUtils::ToUpper(std::string(HeroStrings::LegendsText)), HeroCards);
    ShowSection("PossibleRunes", "ger", StringUtils::ToUpper(std::string(InventoryStrings::Runes)),
                ItemCards);
    ShowSection("PossibleItems", "itm", InventoryStrings::PowerUps, ItemCards);
    ShowSection("PossibleCurrencies", "rss", StoreStrings::Currencies, ItemCards);
}

void SideDrawerRandomizedStore::ShowSection(const char* name, const char* type, std::string title,
                                            Cards (*makeCards)(const std::vector<Shown>& items)) {
    auto* const section = TryQFromInstance<ItemContainer>(*this, name);
    if (!section) return;
    // A copy, since each section removes the entries of other types and the next one needs the
    // full list again.
    auto entries = Data()->RandomStoreItems;
    std::erase_if(entries, [&](const auto& entry) { return entry->Type() != type; });
    SetVisible(section, !entries.empty());
    // A section without entries stays hidden, and nothing is loaded for it.
    if (entries.empty()) return;
    // OnInit doesn't wait for the presentations. The section is already visible at this point and
    // gets its cards later.
    base::FireAndForget<std::vector<Shown>>(
        Present(std::move(entries)),
        [](const std::exception_ptr& error) {
            engine::Log::Exception(error, "Showing the possible contents of an offer");
        },
        WhileAlive(*this,
                   [section, title = std::move(title), makeCards](const std::vector<Shown>& items) {
                       section->SetData(makeCards(items), title);
                   }));
}

// The entries are taken by value because the coroutine can outlive the caller's list. They are
// converted one after another, which keeps their order.
base::Task<std::vector<SideDrawerRandomizedStore::Shown>> SideDrawerRandomizedStore::Present(
    std::vector<economy::BrokerageEntryPtr> entries) {
    std::vector<Shown> items;
    auto* const manager = GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    if (!manager) co_return items;
    for (const auto& entry : entries) {
        const auto shown = co_await manager->ConvertToPresentation(entry);
        // An entry can have several presentations or none. The first one stands for it, and an
        // entry without any is left out.
        if (shown && !shown->empty()) items.emplace_back(entry, shown->front());
    }
    co_return items;
}

// Makes one card for each distinct rarity, in the order of first appearance. Heroes with the
// rarities 3, 5 and 3 give two cards, for 3 and 5. Heroes without a rarity are skipped.
SideDrawerRandomizedStore::Cards SideDrawerRandomizedStore::HeroCards(
    const std::vector<Shown>& heroes) {
    Cards cards;
    std::vector<int32_t> known;
    for (const auto& [entry, shown] : heroes) {
        const auto rarity = shown->TryGetPresentable<RarityPresentable>();
        if (!rarity || std::ranges::find(known, rarity->rarity()) != known.end()) continue;
        known.push_back(rarity->rarity());
        const auto card = UserInterface::Current().Documents().Instantiate("RandomHeroRewardCard");
        MustQ<HeroCardFrame>(*card).SetRarity(static_cast<Rarity>(rarity->rarity()));
        card->AddClass("reward");
        cards.push_back(card);
    }
    return cards;
}

SideDrawerRandomizedStore::Cards SideDrawerRandomizedStore::ItemCards(
    const std::vector<Shown>& items) {
    Cards cards;
    for (const auto& [entry, shown] : items) {
        const auto card = UserInterface::Current().Documents().Instantiate("ItemCard");
        auto& item = MustQ<ItemCard>(*card);
        // The quantity comes from the entry and the icon from its presentation.
        item.SetData(shown->Icon, economy::WholeQuantity(entry->Q()));
        item.Show(true);
        card->AddClass("reward");
        cards.push_back(card);
    }
    return cards;
}

}  // namespace ui
