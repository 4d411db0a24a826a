/*
 * Switches hero slots between a card and an empty side, and supplies the related holder and
 * costume button. In HeroCardSlot, SetHeroCardData and ClearSlot change _isEmpty, and ShowFace
 * then makes the visible elements match it. Bind connects presses on either side to the owner's
 * callbacks, which receive SlotIndex. Highlighting and the swap icon run on animations of their
 * own, so they don't interrupt the one for new data.
 */
#include "ui/widgets/heroes/HeroCardSlot.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/ButtonIcon.h"
#include "ui/widgets/inputs/ToggleContainer.h"

namespace ui {

using engine::Ease;

namespace {

constexpr PressLook Look{.Ground = "", .ClickSound = "event:/Sfx/_UI/Home/UI_Home_Select"};

}  // namespace

HeroCardEmptySlot::HeroCardEmptySlot() : ButtonOfParts("button", Look) {}

void HeroCardEmptySlot::SetHighlighted(bool highlighted) {
    EnableClass("highlighted", highlighted);
    const auto sequence = _animHighlight.Begin();
    // Growing uses the size and time given for each part, while shrinking takes 0.15 seconds for
    // both, so they return to 1 together.
    const auto grow = [&](const char* part, float to, float seconds, Ease ease) {
        Element* const found = Q(part);
        if (!found) return;
        sequence->Insert(0, highlighted ? MarbolenTween::Scale(*found, to, seconds, ease)
                                        : MarbolenTween::Scale(*found, 1, 0.15f, Ease::OutBack));
    };
    grow("slot-head", 1.25f, 0.15f, Ease::OutBack);
    grow("slot-halftones", 1.15f, 0.5f, Ease::InOutQuad);
}

void GenericEmptySlot::SetSlotImage(const std::string& key) {
    auto* const image = Q<TrovImage>("slotImage");
    if (image) image->SetImageOrNone(key);
    // The background stands in for the image, so exactly one of them is meant to be visible.
    SetVisible(image, !key.empty());
    SetVisible(Q("background"), key.empty());
}

void GenericEmptySlot::ShowPlusIcon(bool show) { SetVisible(Q("plus-icon-holder"), show); }

void HeroCardSlot::Bind() {
    if (HeroCard* const card = Card()) {
        // With the timer on, a tap arrives as Pick and leads to OnMinusButtonSelected, while
        // holding the card leads to OnDetailsSelected.
        card->SetUseTimerForClick(true);
        card->CardSelectedCallback = [this](HeroCardRelease release) {
            const auto callback =
                release == HeroCardRelease::Pick ? OnMinusButtonSelected : OnDetailsSelected;
            if (callback) callback(SlotIndex);
        };
    }
    if (auto* const empty = Q<HeroCardEmptySlot>()) {
        empty->ButtonPressedEvent = [this] {
            if (const auto callback = OnEmptySlotSelected) callback(SlotIndex);
        };
    }
    // The document may show both sides at first, so they are matched to _isEmpty right away.
    ShowFace();
}

void HeroCardSlot::ShowFace() {
    SetVisible(Card(), !_isEmpty);
    SetVisible(Q<HeroCardEmptySlot>(), _isEmpty);
    SetVisible(Q("empty-slot-image"), _isEmpty);
    // Swapping needs a card. ShowSwap refuses an empty slot for the same reason.
    if (_isEmpty) HideSwap();
}

void HeroCardSlot::SetState(HeroCardState state) {
    if (HeroCard* const card = Card()) card->SetState(state);
}

void HeroCardSlot::SetCanDelete(bool canDelete) { SetVisible(Q<MinusButton>(), canDelete); }

void HeroCardSlot::SetHeroCardData(heroes::ICharacterPtr hero,
                                   std::optional<base::Observable<float>> health) {
    HeroCard* const card = Card();
    if (!hero || !card) return;
    // Has to be read before `hero` is moved into the card.
    const std::string templateId = hero->TemplateID();
    card->SetData(std::move(hero), std::move(health));
    card->SetState(HeroCardState::FULL);
    _isEmpty = false;
    ShowFace();
    UnHighlight();
    // Stores the new id and compares the old one in a single step. The same hero only gets fresh
    // data, without the animation. ClearSlot empties the id, so a hero that returns to a cleared
    // slot is animated again.
    if (std::exchange(_currentHero, templateId) == templateId) return;
    const auto sequence = _animSetData.Begin();
    sequence->Insert(0, MarbolenTween::ScaleFromTo(*card, 0.15f, 0.8f, 1.35f));
    sequence->Insert(0.15f, MarbolenTween::Scale(*card, 1, 0.15f, Ease::OutBack));
    // The shake begins at 0.25 seconds, while the card is still settling, which ends at 0.15 +
    // 0.15 = 0.3.
    sequence->Insert(0.25f, MarbolenTween::Shake(*card, {}, 0.15f, {3, 3, 0}));
}

void HeroCardSlot::ClearSlot() {
    // A slot that is already empty doesn't play its animation again.
    if (_isEmpty) return;
    _isEmpty = true;
    _currentHero.clear();
    ShowFace();
    const auto sequence = _animSetData.Begin();
    // The cast gives both entries the same pointer type, which the list needs. Either part may be
    // absent.
    for (Element* const shown :
         {static_cast<Element*>(Q<HeroCardEmptySlot>()), Q("empty-slot-image")}) {
        if (!shown) continue;
        sequence->Insert(0, MarbolenTween::ScaleFromTo(*shown, 0.25f, 0.65f, 1, Ease::OutBack));
    }
}

void HeroCardSlot::Highlight() {
    // Repeated calls while highlighted don't restart the pulse. UnHighlight resets the flag, also
    // when a hero is placed.
    if (std::exchange(_isHighlighted, true)) return;
    const auto sequence = _animHighlight.Begin();
    sequence->Insert(0, MarbolenTween::Shake(*this, {}, 0.15f, {2, 2, 0}));
    sequence->Insert(0, MarbolenTween::Scale(*this, 1.1f, 0.15f));
    sequence->Insert(0.15f, MarbolenTween::Scale(*this, 1, 0.25f, Ease::OutBack));
    if (auto* const empty = Q<HeroCardEmptySlot>()) empty->Highlight();
}

void HeroCardSlot::UnHighlight() {
    if (!std::exchange(_isHighlighted, false)) return;
    // Only the empty side needs shrinking, because the pulse of the slot itself already ends at
    // scale 1.
    if (auto* const empty = Q<HeroCardEmptySlot>()) empty->UnHighlight();
}

void HeroCardSlot::ShowSwap() {
    Element* const icon = Q("swap-icon");
    if (!icon || _isEmpty) return;
    const auto sequence = _animSwapIcon.Begin();
    sequence->Insert(0, MarbolenTween::ScaleFromTo(*icon, 0.25f, 0, 1, Ease::OutBack));
    sequence->Insert(0, MarbolenTween::Fade(*icon, 1, 0.15f));
}

void HeroCardSlot::HideSwap() {
    Element* const icon = Q("swap-icon");
    if (!icon) return;
    const auto sequence = _animSwapIcon.Begin();
    sequence->Insert(0, MarbolenTween::Scale(*icon, 0, 0.15f, Ease::InBack));
    sequence->Insert(0, MarbolenTween::Fade(*icon, 0, 0.15f, Ease::InCirc));
}

void HeroCardScrollHolder::AddCard(toolkit::ElementPtr card) {
    // Copied before the move below hands the pointer over to the children.
    ActiveCard = card;
    Add(std::move(card));
}

bool HeroCardScrollHolder::IsEmpty() const {
    // Hidden cards remain children, so the number of children alone wouldn't tell. A holder
    // without children is empty too.
    return std::ranges::none_of(Children(), [](const toolkit::ElementPtr& card) {
        return card->InlineStyle().Display() != toolkit::Display::None;
    });
}

void HeroCardScrollHolder::DeactivateChildren() {
    for (const toolkit::ElementPtr& card : Children()) ui::Hide(card.get());
}

void CostumeCardButton::SetData(const std::string& imageKey) {
    if (auto* const portrait = Q<TrovImage>("costume-card__portrait")) portrait->SetImage(imageKey);
}

void CostumeCardButton::SetIsEquipped(bool equipped) {
    if (auto* const toggle = Q<ToggleContainer>("costume-card__equipped-toggle")) {
        toggle->SetIsOn(equipped);
    }
}

bool CostumeCardButton::IsEquipped() {
    const auto* const toggle = Q<ToggleContainer>("costume-card__equipped-toggle");
    return toggle && toggle->IsOn();
}

void CostumeCardButton::AnimateSetup() {
    SetSelectedLook(IsSelected());
    // Ending the tweens right after starting them applies the look without a visible transition.
    _animSelect.End(true);
}

void CostumeCardButton::SetSelectedLook(bool selected) {
    const auto sequence = _animSelect.Begin();
    const auto move = [&](const char* part, float seconds, Ease ease) {
        Element* const found = Q(part);
        if (!found) return;
        // The flag serves as the target for both opacity and scale: 1 when selected, 0 when not.
        sequence->Insert(0, MarbolenTween::Fade(*found, selected, seconds, Ease::OutQuad));
        sequence->Insert(0, MarbolenTween::Scale(*found, selected, seconds, ease));
    };
    move("costume-card__selected-container", 0.2f, selected ? Ease::OutCirc : Ease::InCirc);
    move("costume-card__halftone-container", selected ? 0.3f : 0.15f,
         selected ? Ease::OutBack : Ease::InQuad);
}

}  // namespace ui
