/*
 * Connects the data of special move cards, slots, grids and reward items to their elements. `Bind`
 * looks up the required parts once and registers a callback for each property, which then updates
 * a class or a child element. Input goes the other way: presses and grid selections are passed to
 * callbacks in the data. A card can also flash and show a tooltip for a moment when its data asks
 * for it.
 */
#include "ui/widgets/specialmoves/SpecialMoveCards.h"

#include "ui/core/strings/HeroStrings.h"
#include "ui/foundation/cache/AsyncCaches.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemGridView.h"
#include "ui/widgets/specialmoves/SpecialMoveButton.h"

namespace ui {

namespace {

constexpr const char* CacheName = "SpecialMove";
constexpr double FlashMilliseconds = 350, TooltipMilliseconds = 1500;

}  // namespace

void SpecialMoveCard::Bind() {
    // The callbacks keep this reference, so the part must stay in the card as long as they are
    // registered.
    auto& move = MustQ<SpecialMoveWithLevelElement>(*this);
    RegisterPropertyChangeCallback(
        "Size", [&move](SpecialMoveCardData& data) { move.SetButtonSize(data.Size()); });
    RegisterPropertyChangeCallback("IsLocked", [this](SpecialMoveCardData& data) {
        EnableClass("special-move-card--locked", data.IsLocked());
    });
    RegisterPropertyChangeCallback("IsEquipped", [this](SpecialMoveCardData& data) {
        EnableClass("special-move-card--worn", data.IsEquipped());
    });
    RegisterPropertyChangeCallback("SpecialMove", [this, &move](SpecialMoveCardData& data) {
        move.SetData(data.SpecialMove());
        // An empty card stays visible unless its data asks for hiding. As soon as it has a move,
        // the class is removed again.
        EnableClass("hidden", data.HideWhenEmpty && !data.SpecialMove());
    });
    RegisterPropertyChangeCallback("IsPopLocked",
                                   [this](SpecialMoveCardData& data) { PopLocked(data); });
}

bool SpecialMoveCard::OnDataSourceChanged(SpecialMoveCardData* data) {
    // The property callbacks need data to read from, so the look of a card without data is set
    // here.
    if (!data) AddClass("special-move-card--locked");
    return true;
}

void SpecialMoveCard::PopLocked(SpecialMoveCardData& data) {
    // The reset below changes the same property, and the notification for it ends here.
    if (!data.IsPopLocked()) return;
    data.SetIsPopLocked(false);  // reset it, so that it can be set again
    // A request during a running flash is dropped, but only after the reset, so that the next one
    // is noticed.
    if (HasClass("special-move-card--pop-locked")) return;
    AddClass("special-move-card--pop-locked");
    // The two timers are created at the first flash and then reused, so later flashes restart them
    // instead of adding more.
    if (!_endFlash) {
        _endFlash = Schedule([this](auto) { RemoveClass("special-move-card--pop-locked"); });
        _hideTooltip = Schedule([this](auto) { _tooltip.reset(); });
    }
    _endFlash->ExecuteLater(FlashMilliseconds);
    // The tooltip outlasts the flash, 1500 against 350 milliseconds. A second flash after 1000
    // milliseconds moves the end of the tooltip to 2500.
    _hideTooltip->ExecuteLater(TooltipMilliseconds);
    const auto why = std::make_shared<TrovTooltipData>();
    why->Description = SpecialMovesStrings::InOtherSlotTooltip;
    _tooltip.reset();  // must end first, because the new one has the same id
    _tooltip = std::make_unique<TooltipDecorator<TrovBasicTooltip>>(
        *this, "Tooltip", why, TooltipOptions{.ShowInstantly = true, .FullscreenOverlay = false});
}

void SpecialMoveSlot::Bind() {
    auto& button = MustQ<SpecialMoveButton>(*this);
    button.ButtonCallback = [this] {
        // The data is looked up at the press, not in `Bind`, because the slot may have been given
        // other data since then, or none.
        auto* const data = DataSourceOfType();
        if (data && data->OnSelected) data->OnSelected();
    };
    RegisterPropertyChangeCallback(
        "Size", [&button](SpecialMoveSlotData& data) { button.SetButtonSize(data.Size()); });
    RegisterPropertyChangeCallback("IsSelected", [this](SpecialMoveSlotData& data) {
        EnableClass("special-move-slot--selected", data.IsSelected());
    });
    // Takes no data argument and checks for null itself: a slot without data looks like an empty
    // one and shows the `Add` state.
    RegisterPropertyChangeCallback("SpecialMove", [this, &button] {
        const auto* const data = DataSourceOfType();
        const SpecialMovePtr move = data ? data->SpecialMove() : nullptr;
        button.SetState(move ? SpecialMoveButtonState::Normal : SpecialMoveButtonState::Add);
        button.SetData(move);
    });
}

void SpecialMoveGrid::Bind() {
    auto& view = MustQ<ItemGridView>(*this, "special-move-grid__grid");
    RegisterPropertyChangeCallback("SpecialMoves", [&view](SpecialMoveGridData& data) {
        view.SetItemsSource(toolkit::MakeItems(data.SpecialMoves()));
    });
    // The subscription belongs to the grid, and the data is read at each selection, so a new data
    // source needs no new subscription.
    AddSubscription(view.SelectedItem().Subscribe([this](const SelectedItem& selected) {
        auto* const data = DataSourceOfType();
        if (!data || !data->OnSpecialMoveSelected) return;
        const auto* const card = dynamic_cast<const SpecialMoveCardData*>(selected.Item.get());
        // If the selected item isn't a card, or nothing is selected, the callback still gets the
        // index, together with a null move.
        data->OnSpecialMoveSelected(selected.Index, card ? card->SpecialMove() : nullptr);
    }));
}

// The cache is set up while the grid is attached. `OnDetach` must release it under the same name.
void SpecialMoveGrid::OnAttach() { AsyncImageCacheManager::Get().SetupCache(CacheName, 20); }

void SpecialMoveGrid::OnDetach() { AsyncImageCacheManager::Get().ReleaseCache(CacheName); }

void SpecialMoveItem::Bind() {
    auto& move = MustQ<SpecialMoveElement>(*this);
    RegisterPropertyChangeCallback(
        "SpecialMove", [&move](SpecialMoveItemData& data) { move.SetData(data.SpecialMove()); });
    RegisterPropertyChangeCallback("State", [this](SpecialMoveItemData& data) {
        // Any state other than `Equipped` removes the class, so an item that is reused doesn't
        // keep the mark.
        EnableClass("special-move-item__equipped", data.State() == SpecialMoveItemState::Equipped);
    });
}

}  // namespace ui
