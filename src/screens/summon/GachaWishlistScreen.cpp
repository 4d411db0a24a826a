/*
 * Lets the player pick one hero for each of four classes and sends the four together as a
 * wishlist. Bind fills the slots first, because tabs, progress and the shown class all refer to
 * them by index. The wishlist then arrives through a subscription, which builds the selectable
 * cards once and puts saved heroes into empty slots, while taps on the grid replace the hero of
 * the matching class. Both ways end in RefreshSelectionState, which brings the marks, the progress
 * text and the activate button in line with the slots.
 */
#include "screens/summon/GachaWishlistScreen.h"

#include <algorithm>

#include "heroes/schemas/Characters.h"
#include "screens/heroes/GridHeroCard.h"
#include "screens/heroes/HeroCardGrid.h"
#include "screens/summon/GachaUtil.h"
#include "toolkit/controls/Button.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/inventory/InventoryHeader.h"
#include "ui/widgets/items/HeroClassElement.h"

namespace ui {

namespace {

constexpr double HoldForDetailsMs = 500;

// The pointer usually hits a label or image inside a card, so this climbs the parents until one
// has a card as its own data source. Returns null if there is none, as between two cards.
heroes::ICharacterPtr HeroAt(const toolkit::Element* element) {
    for (; element; element = element->Parent()) {
        const auto* const card = dynamic_cast<const HeroCardData*>(element->OwnDataSource().get());
        if (card) return card->Character();
    }
    return nullptr;
}

}  // namespace

void GachaWishlistScreen::Bind() {
    if (!Data()) return;
    _wishlistId = GachaWishlistHelper::GetWishlistID(Data()->GachaSummonInfo.get());
    // This order is also that of the tabs, of the search for an empty slot and of the ids that
    // Save sends. The class names must equal those in the hero templates, since SlotOf compares
    // them.
    _slots = {{"might", Data()->MightSlot()},
              {"resilience", Data()->ResilienceSlot()},
              {"agility", Data()->AgilitySlot()},
              {"tactics", Data()->TacticsSlot()}};
    BindSlots();
    BindHeader();
    BindTexts();
    BindHold();
    BindButtons();
    // These callbacks are stored in the data and not in Subs, so WhileAlive ties them to this
    // screen.
    Data()->BackClickedEvent = WhileAlive(*this, [this] { Back(); });
    Data()->ChoiceGrid()->OnCharacterSelected =
        WhileAlive(*this, [this](int, const heroes::ICharacterPtr& hero) { Choose(hero); });
    MustQFromInstance<HeroCardGrid>(*this, "wishlist__choice-grid")
        .SetDataSource(Data()->ChoiceGrid());
    if (auto* const wishlists = GameUIManager::ManagerOfType<economy::WishlistsManager>()) {
        Subs.Add(wishlists->WishlistsAsObservable().ObserveOnMainThread().Subscribe(
            [this](const auto& all) { Refresh(all.Find(_wishlistId)); }));
    } else {
        // Without a manager there is nothing to subscribe to, yet the progress text and the button
        // still need their first state.
        Refresh(nullptr);
    }
    // Opens on the first class that lacks a hero, or on the first class if all slots are full.
    ShowClass(EmptySlot().value_or(0));
}

void GachaWishlistScreen::BindSlots() {
    for (size_t i = 0; i < _slots.size(); ++i) {
        const std::string heroClass = _slots[i].Class;
        Element& slot = MustQ(*this, "wishlist-slot-" + heroClass);
        MustQFromInstance<GridHeroCard>(slot, "wishlist-slot-card-" + heroClass)
            .SetDataSource(_slots[i].Card);
        MustQ<AsyncImage>(slot, "wishlist-slot__class-badge")
            .SetImageKey(HeroClassUtility::GetHeroClassBadgeAddress(heroClass));
        Subs.Add(MustQ<toolkit::Button>(slot, "wishlist-slot__button")
                     .OnClicked(WithClickSound([this, i] { ShowClass(i); })));
    }
}

void GachaWishlistScreen::BindHeader() {
    auto& header = MustQ<InventoryHeader>(*this);
    // Tabs are appended below, so those already in the header have to go first; otherwise the tab
    // index would no longer equal the slot index.
    header.ClearQuickFilters();
    header.SetFilterButtonsState(false);
    for (size_t i = 0; i < _slots.size(); ++i) {
        header.AddQuickFilterTab(HeroClassUtility::GetHeroClassIconAddress(_slots[i].Class),
                                 [this, i] { ShowClass(i); });
    }
}

void GachaWishlistScreen::BindTexts() {
    using namespace GachaLocalization;
    WriteText(*this, "left-header-title", ID_SCREENS_SUMMONS_BASE_WISHLIST_HEADER_TITLE);
    WriteText(*this, "activated-text", ID_SCREENS_SUMMONS_BASE_WISHLIST_STATE_ACTIVATED);
    WriteText(*this, "not-activated-text", ID_SCREENS_SUMMONS_BASE_WISHLIST_STATE_NOT_ACTIVATED);
    WriteText(*this, "content-info-text", ID_SCREENS_SUMMONS_BASE_WISHLIST_CONTENT_INFO);
    _explanation.emplace(MustQ(*this, "info-icon"), false);
    _explanation->Set("wishlist_info", "", ID_SCREENS_SUMMONS_BASE_WISHLIST_TOOLTIP,
                      UIPosition::Bottom);
    RegisterPropertyChangeCallback("ProgressText", [this](GachaWishlistScreenData& data) {
        WriteText(*this, "not-activated-progress", data.ProgressText());
    });
    RegisterPropertyChangeCallback("IsActivated", [this](GachaWishlistScreenData& data) {
        SetVisible(&MustQ(*this, "activated"), data.IsActivated());
        SetVisible(&MustQ(*this, "not-activated"), !data.IsActivated());
    });
}

// Holding a card opens the hero's page, while a short tap still selects. Most handlers run in the
// trickle phase, so they see the event before the card under the pointer does.
void GachaWishlistScreen::BindHold() {
    Element& grid = MustQ<HeroCardGrid>(*this);
    const auto end = [this] {
        if (_hold) _hold->Pause();
    };
    Subs.Add(grid.On<toolkit::PointerDownEvent>(
        [this, &grid, end](toolkit::PointerDownEvent& down) {
            // Cleared here as well as on click, since a hold needn't be followed by a click and
            // would otherwise swallow the next tap.
            _hasHeld = false;
            end();
            const heroes::ICharacterPtr hero = HeroAt(down.Target());
            if (!hero || !Data()->GachaSummonInfo) return;
            // The callback keeps its own pointer to the hero, so it doesn't depend on the card
            // still being there when the time is up.
            _hold = grid.Schedule([this, hero](auto) {
                _hasHeld = true;
                const GachaSummonInfo* const summon = Data()->GachaSummonInfo.get();
                GachaUtil::ShowHeroInfo(hero->TemplateID(), summon->AvailableSpecialMoveIds,
                                        summon->ExclusiveSpecialMoveIds);
            });
            _hold->ExecuteLater(HoldForDetailsMs);
        },
        toolkit::Phase::Trickle));
    Subs.Add(grid.On<toolkit::PointerMoveEvent>(
        [end](toolkit::PointerMoveEvent& move) {
            // Tolerates the jitter of a resting finger. A move by (2, 0) has squared length 4 and
            // keeps the hold, one by (2, 1) has 5 and ends it, so scrolling doesn't open a page.
            if (move.Delta.SqrLength() > 4) end();
        },
        toolkit::Phase::Trickle));
    Subs.Add(grid.On<toolkit::PointerUpEvent>([end](auto&) { end(); }, toolkit::Phase::Trickle));
    Subs.Add(grid.On<toolkit::PointerLeaveEvent>([end](auto&) { end(); }));
    Subs.Add(grid.On<toolkit::ClickEvent>(
        [this](toolkit::ClickEvent& click) {
            // The release after a hold also produces a click, which must not reach the card and
            // select the hero. The exchange resets the flag, so only one click is stopped.
            if (std::exchange(_hasHeld, false)) click.StopPropagation();
        },
        toolkit::Phase::Trickle));
}

void GachaWishlistScreen::BindButtons() {
    MustQFromInstance<StandardButton>(*this, "wishlist__back-button")
        .SetUp(StandardButtonStyle::Tertiary, CommonStrings::BackText, [this] { Back(); });
    MustQFromInstance<StandardButton>(*this, "wishlist__activate-button")
        .SetUp(StandardButtonStyle::Primary, CommonStrings::ActivateText, [this] { Save(); })
        ->SetPopperWhenDisabled(true);
}

// Runs for each change of the wishlists, and with null if there is no such wishlist or no manager.
// It can therefore arrive while the player is choosing.
void GachaWishlistScreen::Refresh(const Wishlist& wishlist) {
    // The cards are built once and then kept, because the grid shares them and their selection
    // marks.
    if (wishlist && _choices.empty()) FillChoices(*wishlist);
    Data()->SetIsActivated(wishlist && wishlist->IsActivated());
    _saved.clear();
    // Stays empty unless the wishlist is activated, which makes any full set of heroes count as
    // new.
    if (Data()->IsActivated()) _saved = wishlist->Slots();
    for (const std::string& id : _saved) {
        const auto choice = std::ranges::find(
            _choices, id, [](const auto& card) { return card->Character()->TemplateID(); });
        // A saved hero that is no longer among the choices is skipped and leaves its slot as it
        // is.
        if (choice == _choices.end()) continue;
        Slot* const slot = SlotOf(*(*choice)->Character());
        // Only empty slots are filled, so an update doesn't overwrite what the player has picked
        // but not yet saved.
        if (slot && !slot->Card->Character()) slot->Card->SetCharacter((*choice)->Character());
    }
    RefreshSelectionState();
}

void GachaWishlistScreen::FillChoices(const economy::WishlistWithState& wishlist) {
    for (const auto& choice : wishlist.Choices()) {
        // Choices are shown as their templates describe them, even if the player owns the hero.
        const auto hero = GachaUtil::CreateProxy(choice.i_d());
        if (!hero) continue;
        const auto& card = _choices.emplace_back(std::make_shared<HeroCardData>());
        card->ShowKillswitchedAsNormal = true;
        card->SetCharacter(hero);
    }
    // Heroes with equal names keep the order of the wishlist.
    std::ranges::stable_sort(_choices, {}, [](const auto& card) { return card->HeroName(); });
    // The grid was filled before there were any choices, so the current class has to be shown
    // again.
    ShowClass(_shown);
}

void GachaWishlistScreen::ShowClass(size_t slot) {
    _shown = slot;
    // Selecting with notification would call the tab's callback, which is this very method.
    MustQ<InventoryHeader>(*this).SelectTabWithoutNotify(static_cast<int>(slot));
    HeroCards cards;
    // Copies pointers and not cards, so marks set later through `_choices` show up in the grid
    // too.
    std::ranges::copy_if(_choices, std::back_inserter(cards), [&](const HeroCardDataPtr& card) {
        return card->HeroClass() == _slots[slot].Class;
    });
    Data()->ChoiceGrid()->SetHeroes(std::move(cards));
}

// Returns null for a hero whose class has no slot. The pointer leads into `_slots` and holds only
// as long as that vector isn't reassigned.
GachaWishlistScreen::Slot* GachaWishlistScreen::SlotOf(const heroes::ICharacter& hero) {
    const auto slot = std::ranges::find(_slots, hero.Template()->class_(), &Slot::Class);
    return slot == _slots.end() ? nullptr : &*slot;
}

void GachaWishlistScreen::Choose(const heroes::ICharacterPtr& hero) {
    Slot* const slot = hero ? SlotOf(*hero) : nullptr;
    if (!slot) return;
    const auto& before = slot->Card->Character();
    // Tapping the chosen hero again changes nothing; a slot can be given another hero but not
    // emptied.
    if (before && before->TemplateID() == hero->TemplateID()) return;
    slot->Card->SetCharacter(hero);
    RefreshSelectionState();
    // Moves on to the first gap in slot order. With might and agility filled, that is resilience,
    // index 1. Once all are full, the shown class stays, so the player can compare and swap.
    if (const auto empty = EmptySlot()) ShowClass(*empty);
}

std::optional<size_t> GachaWishlistScreen::EmptySlot() const {
    const auto empty =
        std::ranges::find_if(_slots, [](const Slot& slot) { return !slot.Card->Character(); });
    return empty == _slots.end() ? std::nullopt : std::optional<size_t>(empty - _slots.begin());
}

std::vector<std::string> GachaWishlistScreen::Chosen() const {
    std::vector<std::string> ids;
    for (const Slot& slot : _slots) {
        if (const auto& hero = slot.Card->Character()) ids.push_back(hero->TemplateID());
    }
    return ids;
}

// Call this after any change to a slot or to `_saved`, as nothing here observes them. With three
// of four slots filled, the text is "3/4".
void GachaWishlistScreen::RefreshSelectionState() {
    const auto chosen = Chosen();
    for (const auto& card : _choices) {
        card->SetIsItemSelected(std::ranges::find(chosen, card->Character()->TemplateID()) !=
                                chosen.end());
    }
    Data()->SetProgressText(std::to_string(chosen.size()) + "/" + std::to_string(_slots.size()));
    RefreshActivateButton();
}

void GachaWishlistScreen::RefreshActivateButton() {
    using namespace GachaLocalization;
    const auto data =
        MustQFromInstance<StandardButton>(*this, "wishlist__activate-button").GetOrCreateData();
    const auto chosen = Chosen();
    // Compares as sets, regardless of order. If a, b, c and d are saved, choosing a, b, c and e
    // enables the button because of e, and going back to d disables it again.
    const bool isNew = std::ranges::any_of(chosen, [&](const std::string& id) {
        return std::ranges::find(_saved, id) == _saved.end();
    });
    data->SetIsEnabled(chosen.size() == _slots.size() && isNew);
    data->SetLabelText(Data()->IsActivated() ? CommonStrings::UpdateText
                                             : CommonStrings::ActivateText);
    data->SetPopperText(Data()->IsActivated() ? ID_SCREENS_SUMMONS_BASE_WISHLIST_UPDATE_TOOLTIP
                                              : ID_SCREENS_SUMMONS_BASE_WISHLIST_ACTIVATE_TOOLTIP);
}

void GachaWishlistScreen::Back() {
    // Leaves without a question only if all slots are filled and the wishlist is active. Otherwise
    // the player has to confirm, which leads to the screen with all summons rather than one step
    // back.
    if (Chosen().size() == _slots.size() && GachaWishlistHelper::IsWishlistActive(_wishlistId)) {
        ScreenManager::Instance()->GoBack();
        return;
    }
    const auto question = std::make_shared<ModalConfirmationScreenData>();
    question->Title = GachaLocalization::ID_SCREENS_SUMMONS_BASE_WISHLIST_MODAL_TITLE;
    question->Description = GachaLocalization::ID_SCREENS_SUMMONS_BASE_WISHLIST_MODAL_DESCRIPTION;
    question->ConfirmButtonText = BootStrings::Confirm;
    question->CancelButtonText = CommonStrings::CancelText;
    question->IncludeCloseButton = false;
    question->OnConfirmClicked = GachaUtil::GoToSummons;
    ModalUtils::Ask(question);
}

void GachaWishlistScreen::Save() {
    auto chosen = Chosen();
    // A wishlist is sent only when complete, with its ids in slot order. The screen closes without
    // waiting for an answer.
    if (chosen.size() == _slots.size()) {
        GameUIManager::SendUIMessage(TrovSetWishlistMessage(_wishlistId, std::move(chosen)));
    }
    ScreenManager::Instance()->GoBack();
}

}  // namespace ui
