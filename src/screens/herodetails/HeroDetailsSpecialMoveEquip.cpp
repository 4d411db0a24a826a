/*
 * Lets a player fill a hero's two special move slots and start buying new levels. Taps on a slot,
 * on a card or on the swap button change `_equipped` first, and `Equip` then sends both slots to
 * the server in one message. Values reported for the hero come back through `ShowHero`, which
 * redraws slots and cards but leaves `_equipped` alone while a request is pending. `Select`
 * handles the details and the upgrade button for one move, and `ShowChoice` redraws the marks on
 * slots and cards.
 */
#include "screens/herodetails/HeroDetailsSpecialMoveEquip.h"

#include <algorithm>

#include "heroes/roster/CharacterUtils.h"
#include "heroes/roster/CharactersManager.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "screens/herodetails/UpgradeSpecialMovesScreen.h"
#include "toolkit/controls/Button.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/specialmoves/SpecialMoveCards.h"
#include "ui/widgets/specialmoves/SpecialMoveDetails.h"

namespace ui {

namespace {

constexpr Text UnlockedCount{"ID_SCREENS_SPECIALMOVE_BASE_UNLOCKED_COUNT"};
constexpr Text NotYet{"ID_SCREENS_SPECIALMOVE_BASE_UPGRADE_LOCKED_POPPER_TEXT"};

bool CanUpgrade() {
    const auto* const entitlements = GameUIManager::ManagerOfType<pursuits::EntitlementsManager>();
    return entitlements && entitlements->IsEntitlementActive("feature_super_upgrade");
}

}  // namespace

// Changes `Slot` too, so that the next pick replaces the move placed last. From {a, ""} with slot
// 0, picking c gives {a, c} and slot 1. With both slots empty, the first pick also lands in the
// other slot.
void EquippedSpecialMoves::Pick(const std::string& move) {
    if (Now[1 - Slot].empty()) Slot = 1 - Slot;
    Now[Slot] = move;
}

void HeroDetailsSpecialMoveEquip::Bind() {
    if (!SideMenuContentData()) return;
    for (const size_t slot : {0, 1}) {
        _slots[slot]->OnSelected = [this, slot] { ChooseSlot(slot); };
        MustQFromInstance<SpecialMoveSlot>(
            *this, "hero-details-equip-specials__slot_" + std::to_string(slot + 1))
            .SetDataSource(_slots[slot]);
    }
    MustQ<SpecialMoveDetails>(*this).SetDataSource(_details);
    Subs.Add(MustQ<toolkit::Button>(*this, "hero-details-equip-specials__swap")
                 .OnClicked(WithClickSound([this] {
                     std::swap(_equipped.Now[0], _equipped.Now[1]);
                     Equip();
                 })));

    for (const auto& config : heroes::CharacterUtils::GetOwnableSpecialMoves(Hero()->Template())) {
        const SpecialMovePtr move = Hero()->GetSpecialMove(config->special_move_i_d());
        if (!move) continue;  // it has no data
        const auto& card = _cards.emplace_back(std::make_shared<SpecialMoveCardData>());
        card->SetSize(SpecialMoveSize::Small);
        card->SetItemVisualElementNamePrefix("hero-details-equip-specials__grid__");
        card->SetSpecialMove(move);
    }
    const auto grid = std::make_shared<SpecialMoveGridData>();
    grid->SetSpecialMoves(_cards);
    grid->OnSpecialMoveSelected = [this](int, const SpecialMovePtr& move) { Pick(move); };
    MustQ<SpecialMoveGrid>(*this).SetDataSource(grid);

    HeroDetailsPage::Bind();
    // Has to come after `_cards` is filled, because an empty slot makes it search the cards for a
    // free move. It also reads `_equipped.Now`, which `ShowHero` fills. With that still blank, it
    // would request a move for a slot that is really taken.
    ChooseSlot(0);
}

void HeroDetailsSpecialMoveEquip::ShowHero(const heroes::CharacterValues& now) {
    const EquippedSpecialMoves::Moves equipped = {
        now.SpecialMove1 ? now.SpecialMove1->SpecialMoveId : "",
        now.SpecialMove2 ? now.SpecialMove2->SpecialMoveId : ""};
    // Values that arrive during a request can be older than the player's last pick. Overwriting
    // `_equipped` with them would make the next pick build on outdated slots.
    if (!_isEquipping) _equipped.Now = equipped;
    for (const size_t slot : {0, 1}) {
        _slots[slot]->SetSpecialMove(Hero()->GetSpecialMove(equipped[slot]));
    }
    for (const auto& card : _cards) {
        // A move that was removed from the config keeps its last state.
        auto move = Hero()->GetSpecialMove(card->SpecialMove()->SpecialMoveId());
        if (move) card->SetSpecialMove(std::move(move));
    }
    SetVisible(Q("hero-details-equip-specials__swap"),
               !equipped[0].empty() && !equipped[1].empty());
    // With three cards, one of them at level 0, the text shows "2/3".
    const auto locked = std::ranges::count_if(_cards, &SpecialMoveCardData::IsLocked);
    WriteText(*this, "hero-details-equip-specials__count",
              StringUtils::Format(UnlockedCount, std::to_string(_cards.size() - locked) + "/" +
                                                     std::to_string(_cards.size())));
    if (!_selected) return;
    const SpecialMovePtr selected = Hero()->GetSpecialMove(_selected->SpecialMoveId());
    if (!selected) return;
    // `_selected` still holds the state from the last `Select`, so a step from level 0 to 1 shows
    // up here as a fresh unlock. `Pick` then equips the new move as if the player had tapped it.
    // For other changes, `Select` is enough to renew the details and the price.
    if (_selected->Level == 0 && selected->Level > 0) return Pick(selected);
    Select(selected);
}

void HeroDetailsSpecialMoveEquip::ChooseSlot(size_t slot) {
    _equipped.Slot = slot;
    if (SelectEquipped()) return;
    // Takes the first card that is in neither slot, even a locked one. `Pick` then selects the
    // locked move without sending anything. If both slots hold a move or no card is free, nothing
    // is requested.
    const auto free = std::ranges::find_if(_cards, [this](const auto& card) {
        return !_equipped.Contains(card->SpecialMove()->SpecialMoveId());
    });
    free == _cards.end() ? Select(_selected) : Pick((*free)->SpecialMove());
}

bool HeroDetailsSpecialMoveEquip::SelectEquipped() {
    const auto move = Hero()->GetSpecialMove(_equipped.Now[_equipped.Slot]);
    if (move) Select(move);
    return move != nullptr;
}

void HeroDetailsSpecialMoveEquip::Pick(const SpecialMovePtr& move) {
    const std::string& id = move->SpecialMoveId();
    // A move can't be in both slots. With {a, b} and slot 0, a tap on b therefore changes neither
    // the slots nor the selection.
    if (_equipped.HasInOtherSlot(id)) {
        ShowChoice();
        const auto card = std::ranges::find(_cards, move, &SpecialMoveCardData::SpecialMove);
        if (card != _cards.end()) (*card)->SetIsPopLocked(true);
        return;
    }
    Select(move);
    // The other slot was ruled out above, so `Contains` can only match the current slot here. Such
    // a move is already in place and needs no request, and a move at level 0 has to be bought
    // first.
    if (move->Level == 0 || _equipped.Contains(id)) return;
    _equipped.Pick(id);
    Equip();
}

void HeroDetailsSpecialMoveEquip::Equip() {
    _isEquipping = true;
    // Marks the new choice at once, without waiting for the server.
    ShowChoice();
    // Only the answer to the last request counts, whether it succeeds or fails.
    const auto ended = WhileLatest(*this, _equipping, [this](bool isDone) {
        // Must be cleared before `ShowHero`, which would otherwise keep the refused moves in
        // `_equipped`. After a failed swap of {a, b} in slot 0, `_equipped` is {a, b} again and a
        // is selected.
        _isEquipping = false;
        if (!isDone) ShowHero(*Hero()->Now());
        SelectEquipped();
    });
    GameUIManager::SendUIMessage(
        TrovEquipSpecialMoveMessage(Hero()->ID(), _equipped.Now[0], _equipped.Now[1]),
        [ended](const auto&) { ended(true); }, [ended](const auto&...) { ended(false); });
}

// Accepts null, which hides the right-hand part and the button.
void HeroDetailsSpecialMoveEquip::Select(const SpecialMovePtr& move) {
    _selected = move;
    _details->SetSpecialMove(move);
    ShowChoice();
    auto& button = MustQ<StandardResourceCostButton>(*this);
    SetVisible(Q("right"), move != nullptr);
    const auto data = std::make_shared<StandardResourceCostButtonData>();
    const bool isLocked = move && move->Level == 0;
    data->SetIsVisible(move && move->Level < move->MaxLevel());
    // Unlocking a move needs no entitlement, but raising the level of an owned one does.
    data->SetIsEnabled(isLocked || CanUpgrade());
    data->SetPopperWhenDisabled(true);
    data->SetPopperText(NotYet);
    data->SetSize(StandardButtonSize::Medium);
    data->SetLabelText(isLocked ? SpecialMovesStrings::Unlock : SpecialMovesStrings::Upgrade);
    data->OnClick = [this] { AskToUpgrade(); };
    button.SetDataSource(data);
    _price.Drop();
    // Also ends the method for a null move, since the button is visible only with a move below its
    // maximum level. The request below dereferences `move`.
    if (!data->IsVisible()) return;
    PriceOfNextLevel(Hero()->ID(), move->SpecialMoveId(),
                     WhileLatest(*this, _price, [data](const BrokerageCostData& price) {
                         data->SetRequirementCardData(price.ResourceCostItemData());
                     }));
}

void HeroDetailsSpecialMoveEquip::ShowChoice() {
    for (const size_t slot : {0, 1}) _slots[slot]->SetIsSelected(_equipped.Slot == slot);
    for (const auto& card : _cards) {
        const std::string& id = card->SpecialMove()->SpecialMoveId();
        card->SetIsItemSelected(_selected && _selected->SpecialMoveId() == id);
        card->SetIsEquipped(_equipped.Contains(id));
    }
}

void HeroDetailsSpecialMoveEquip::AskToUpgrade() {
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    if (!heroes || !_selected) return;
    const std::string& id = _selected->SpecialMoveId();
    // The dialog gets the move as it will be after the purchase: level 1 for a locked move, level
    // 4 for one at level 3.
    const auto next = heroes->PreviewNewSpecialMoveLevel(*Hero(), id, _selected->Level + 1);
    ScreenManager::Instance()->ShowOverlay<UpgradeSpecialMovesScreen>(
        std::make_shared<UpgradeSpecialMovesScreenData>(Hero()->ID(), next->GetSpecialMove(id)));
}

}  // namespace ui
