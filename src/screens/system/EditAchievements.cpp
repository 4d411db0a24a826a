/*
 * Lets the player pin earned achievements into a fixed number of slots. The inventory subscription
 * rebuilds the cards, and a tap on a card changes the pins, which are the single source for both
 * the highlighted cards and the slot images. Each change therefore ends in ShowPins. Nothing
 * leaves the screen until the save button sends the pinned IDs.
 */
#include "screens/system/EditAchievements.h"

#include <algorithm>

#include "base/Operators.h"
#include "economy/inventory/InventoryState.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroCardSlot.h"

namespace ui {

namespace {
constexpr PressLook Look{.DisabledSound = AudioEvents::NonActive,
                         .ClickSound = AudioEvents::ToggleOn};
}

AchievementCard::AchievementCard() : ButtonOfParts("button", Look) {}

void AchievementCard::SetData(const economy::InventoryItemState& item) {
    // An achievement counts as earned from a quantity of 1. Otherwise the button is disabled, the
    // icon is shown and the picture is left empty.
    Press.IsEnabled = item.Quantity() > 0;
    SetVisible(Q("icon"), !Press.IsEnabled);
    MustQ<AsyncImage>(*this, "foreground").SetImageKey(Press.IsEnabled ? item.Icon() : "");
    _explanation.Set("achievement_" + item.ID(), item.Name(), item.Description(), UIPosition::Top);
}

void EditAchievements::Bind() {
    MustQFromInstance<StandardButton>(*this, "clearButton")
        .SetUp(StandardButtonStyle::Secondary, CommonStrings::ClearText, [this] {
            _pins = {};
            ShowPins();
        });
    MustQFromInstance<StandardButton>(*this, "saveButton")
        .SetUp(StandardButtonStyle::Primary, PlayerProfileStrings::Save,
               [this] { OnSaveSelection(); });
    const auto* const inventory = GameUIManager::ManagerOfType<economy::InventoryManager>();
    if (!inventory) return;
    Subs.Add(inventory->ObserveItemsPrefix("achievements")
                 .ObserveOnMainThread()
                 .Subscribe([this](const auto& items) { ShowCards(items); }));
}

/// Earned achievements come first.
void EditAchievements::ShowCards(economy::InventoryManager::Items items) {
    auto& list = MustQ(*this, "cards");
    list.Clear();
    // These pointers refer to the cards that were just removed from the list, so both must be
    // cleared together.
    _cards.clear();
    // Being stable, the partition keeps the inventory's order within each group. It reorders this
    // function's own copy.
    std::ranges::stable_partition(items, [](const auto& item) { return item->Quantity() > 0; });
    for (const auto& item : items) {
        auto& card = AddInstance<AchievementCard>(list, "achievementsCard");
        card.SetData(*item);
        // The callback holds its own copy of the ID and icon, so it doesn't depend on the item
        // list after this function returns.
        card.ButtonCallback = [this, pin = Pin{item->ID(), item->Icon()}] { OnCardSelected(pin); };
        _cards[item->ID()] = &card;
    }
    // The new cards don't know the selection yet. The pins outlive a rebuild and are applied to
    // them here.
    ShowPins();
}

void EditAchievements::OnCardSelected(const Pin& card) {
    // A tap on a pinned card frees its slot without moving the others. With pins a, b, c, a tap on
    // b leaves a gap, and the next card selected goes into slot 2.
    auto slot = std::ranges::find(_pins, card.Id, &Pin::Id);
    if (slot != _pins.end()) {
        *slot = {};
    } else {
        // An empty ID marks a free slot. If all are taken, the tap changes nothing.
        slot = std::ranges::find(_pins, "", &Pin::Id);
        if (slot != _pins.end()) *slot = card;
    }
    ShowPins();
}

void EditAchievements::ShowPins() {
    for (const auto& [id, card] : _cards) {
        card->SetSelected(std::ranges::find(_pins, id, &Pin::Id) != _pins.end());
    }
    for (size_t i = 0; i < _pins.size(); ++i) {
        // The slots in the document are numbered from 1, so index 0 is "Slot1".
        MustQFromInstance<GenericEmptySlot>(*this, "Slot" + std::to_string(i + 1))
            .SetSlotImage(_pins[i].Icon);
    }
}

void EditAchievements::OnSaveSelection() {
    TrovAchievementMessage message;
    for (const Pin& pin : _pins) {
        // Gaps are left out: a, gap, c is sent as a, c. With no pins the list is empty.
        if (!pin.Id.empty()) message.PinnedAchievements.push_back(pin.Id);
    }
    GameUIManager::SendUIMessage(std::move(message));
}

}  // namespace ui
