/*
 * Lists a hero's skins as cards, and lets the player try one on, equip it and sort the list. Two
 * events rebuild the cards through `ShowSkins`: new cosmetic items and a new order from the
 * drawer. Choosing a skin or a change of the hero only refreshes the marks, name and button
 * through `ShowChosen`. The choice is kept as an ID, so it survives sorting and reloading.
 */
#include "screens/herodetails/HeroDetailsSkins.h"

#include <algorithm>

#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/drawers/SideDrawerInventoryFilters.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroCardSlot.h"
#include "ui/widgets/inputs/FilterButtons.h"
#include "ui/widgets/inputs/ToggleContainer.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {

using heroes::CosmeticItem;

void HeroDetailsSkins::Bind() {
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    if (!SideMenuContentData() || !heroes) return;
    // The page opens with the worn skin selected. This has to precede the subscriptions, which can
    // lead to `ShowChosen`.
    _chosen = Hero()->CosmeticItemId();
    auto& filters = MustQ<FilterButtons>(*this);
    filters.SetFilterCallback([this] { OpenFiltersDrawer(); });
    filters.SetSortCallback([this] { OpenFiltersDrawer(); });
    Subs.Add(heroes->CosmeticItemsAsObservable().ObserveOnMainThread().Subscribe([this, heroes] {
        _skins = heroes->GetCosmeticItemsByCharacterTemplateId(Hero()->TemplateID());
        ShowSkins();
    }));
    // A `BehaviorSubject` first repeats its current value. Skipping that avoids a needless
    // rebuild, as the subscription above shows the skins in the initial order.
    Subs.Add(_order.Skip(1).Subscribe([this] { ShowSkins(); }));
    HeroDetailsPage::Bind();
}

void HeroDetailsSkins::ShowSkins() {
    const Order order = _order.Value();
    const std::string& ownLook = Hero()->Template()->default_cosmetic_item();
    // The default skin comes first in any order. By ownership, ascending puts owned skins first,
    // and names run from A to Z within both groups in either direction. With B owned but not A and
    // C, ascending gives B, A, C and descending A, C, B.
    std::ranges::sort(_skins, [&](const CosmeticItem& a, const CosmeticItem& b) {
        if ((a.ID() == ownLook) != (b.ID() == ownLook)) return a.ID() == ownLook;
        if (order.IsByOwned && a.Owned() != b.Owned()) return a.Owned() == order.IsAscending;
        const bool isFirst = a.Item->Name() < b.Item->Name();
        // For equal names, `isFirst` is false both ways, which would match a descending order. The
        // second condition then returns false, as a strict weak ordering requires.
        return isFirst == (order.IsByOwned || order.IsAscending) &&
               a.Item->Name() != b.Item->Name();
    });
    Element& list = MustQ(*this, "content-container");
    list.Clear();
    // The map points to the cards in the list, so both must be emptied and refilled together.
    _cards.clear();
    for (const CosmeticItem& skin : _skins) {
        auto& card = AddInstance<CostumeCardButton>(list);
        card.SetData(skin.Cosmetic->portrait());
        card.SetIsEnabled(skin.Owned());
        // A card for a skin that isn't owned is disabled but can still be tapped for a preview.
        // The ID is copied because `_skins` gets sorted and replaced.
        card.ButtonCallback = card.DisabledButtonCallback = [this, id = skin.ID()] { TryOn(id); };
        _cards[skin.ID()] = &card;
    }
    const auto owned = std::ranges::count_if(_skins, &CosmeticItem::Owned);
    WriteText(
        *this, "collection-status",
        StringUtils::Format(Text{"ID_SCREENS_HERODETAILS_BASE_SKINS_COLLECTED"},
                            std::to_string(owned) + "/" + std::to_string(_skins.size()) + " "));
    MustQ<FilterButtons>(*this).UpdateSort(
        order.IsAscending, order.IsByOwned ? InventoryStrings::Owned : SortingStrings::NameText);
    ShowChosen();
}

void HeroDetailsSkins::ShowChosen() {
    const std::string worn = Hero()->CosmeticItemId();
    for (const auto& [id, card] : _cards) {
        // The card is enabled exactly if the skin is owned, so a worn skin that the player doesn't
        // own gets no mark.
        card->SetIsEquipped(id == worn && card->IsEnabled());
        card->SetSelectedState(id == _chosen);
    }
    // Finds nothing until the skins have arrived. The name is then empty and the button hidden.
    const auto skin = std::ranges::find(_skins, _chosen, &CosmeticItem::ID);
    const bool isOwned = skin != _skins.end() && skin->Owned();
    MustQ<LineHeightLabel>(*this, "costume-name")
        .SetText(skin == _skins.end() ? "" : skin->Item->Name());
    if (auto* const tag = Q<ToggleContainer>("hero-costume-details__owned-tag")) {
        tag->SetIsOn(isOwned);
    }
    auto* const equip = TryQFromInstance<StandardButton>(*this, "equip-button");
    if (!equip) return;
    // The button is hidden for a skin that isn't owned, and visible but disabled for the worn one.
    // It reads `_chosen` when pressed.
    const auto data = equip->SetUp(
        StandardButtonStyle::Primary, CommonStrings::EquipText,
        [this] { return GameUIManager::Ask(TrovHeroCosmeticMessage(Hero()->ID(), _chosen, {})); },
        StandardButtonSize::Medium);
    data->SetIsVisible(isOwned);
    data->SetIsEnabled(_chosen != worn);
}

void HeroDetailsSkins::TryOn(const std::string& cosmeticItemId) {
    // Stores the new choice and compares the old one, so tapping the selected skin again neither
    // sends a message nor restarts the animation.
    if (std::exchange(_chosen, cosmeticItemId) == cosmeticItemId) return;
    TrovHeroDetailsMessage message(TrovHeroDetailsMessage::HeroDetailsType::OnSkinSet);
    message.TemplateID = Hero()->TemplateID();
    message.CosmeticId = cosmeticItemId;
    GameUIManager::SendUIMessage(std::move(message));
    ShowChosen();
    auto& name = MustQ(*this, "costume-name");
    const auto sequence = _nameComes.Begin();
    // Both tweens start at 0 and so run together: the name is opaque after 0.15 seconds, and
    // slides on until 0.35.
    sequence->Insert(0, MarbolenTween::FadeFromTo(name, 0, 1, 0.15f, engine::Ease::OutCirc));
    sequence->Insert(0, MarbolenTween::TranslateXFromTo(name, 25, 0, 0.35f));
}

void HeroDetailsSkins::OpenFiltersDrawer() {
    // Makes an option that sets one field of the order and leaves the other as it is. Two options
    // with opposite values for the same field exclude each other, since `Subject` updates both
    // when the order changes. `WhileAlive` ties the callback to the page, as the drawer is a
    // separate overlay.
    const auto choice = [this](const Text& name, const char* icon, auto Order::*field, bool value) {
        return FilterItem{.Name = name,
                          .Callback = WhileAlive(*this,
                                                 [this, field, value] {
                                                     Order order = _order.Value();
                                                     order.*field = value;
                                                     _order.OnNext(order);
                                                 }),
                          .Value = _order.Value().*field == value,
                          .Icon = icon,
                          .Subject = _order.Select([field, value](const Order& order) {
                              return order.*field == value;
                          })};
    };
    const auto data = std::make_shared<FilterDrawerData>();
    data->SortData = {
        {SortingStrings::SortOrderText,
         {choice(SortingStrings::AscendingText, "icon-sort-ascending", &Order::IsAscending, true),
          choice(SortingStrings::DescendingText, "icon-sort-descending", &Order::IsAscending,
                 false)}},
        {SortingStrings::SortOptionsText,
         {choice(SortingStrings::NameText, "", &Order::IsByOwned, false),
          choice(InventoryStrings::Owned, "", &Order::IsByOwned, true)}}};
    // The default order is by name, ascending.
    data->ResetCallback = WhileAlive(*this, [this] { _order.OnNext({}); });
    ScreenManager::Instance()->ShowOverlay<SideDrawerInventoryFilters>(data);
}

}  // namespace ui
