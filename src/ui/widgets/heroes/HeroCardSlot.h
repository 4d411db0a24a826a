#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/buttons/ButtonOfParts.h"
#include "ui/widgets/heroes/HeroCard.h"
#include "ui/widgets/inputs/SelectableList.h"

namespace ui {

/// The placeholder for a hero in a team: a head in "slot-head" and dots in "slot-halftones", with
/// the button "button" on top.
class HeroCardEmptySlot : public ButtonOfParts {
public:
    HeroCardEmptySlot();

    PressHandler::Callback& ButtonPressedEvent = Press.OnClick;
    void Highlight() { SetHighlighted(true); }
    void UnHighlight() { SetHighlighted(false); }

private:
    void SetHighlighted(bool highlighted);
    Animation _animHighlight{*this};
};

/// An empty slot for anything, which can show an image in the `TrovImage` "slotImage".
class GenericEmptySlot : public VisualElementWithSubscriptions {
public:
    /// An empty key shows the empty slot.
    void SetSlotImage(const std::string& key);
    void ClearSlotImage() { SetSlotImage(""); }
    void Highlight() { AddClass("highlighted"); }
    void UnHighlight() { RemoveClass("highlighted"); }
    void ShowPlusIcon(bool show);
};

/// A slot in a team that is being assembled: a `HeroCard`, or a `HeroCardEmptySlot` and
/// "empty-slot-image" while it is empty. The "swap-icon" and a `MinusButton` lie on top.
class HeroCardSlot : public VisualElementWithSubscriptions {
public:
    int SlotIndex = -1;  ///< passed to the callbacks
    /// Called when the player taps the empty slot.
    std::function<void(int slot)> OnEmptySlotSelected;
    /// Called when the player taps the hero to remove it.
    std::function<void(int slot)> OnMinusButtonSelected;
    /// Called when the player asks for the hero's details.
    std::function<void(int slot)> OnDetailsSelected;

    bool IsEmpty() const { return _isEmpty; }
    std::string HeroId() { return Card() ? Card()->Id() : ""; }
    void SetState(HeroCardState state);
    void SetCanDelete(bool canDelete);

    void SetHeroCardData(heroes::ICharacterPtr hero,
                         std::optional<base::Observable<float>> health = {});
    void ClearSlot();

    // For the time while a card is dragged over the slot.
    void Highlight();
    void UnHighlight();
    /// Shows that the hero can be swapped; an empty slot shows nothing.
    void ShowSwap();
    void HideSwap();

protected:
    void Bind() override;

private:
    HeroCard* Card() { return Q<HeroCard>(); }
    void ShowFace();

    bool _isEmpty = true, _isHighlighted = false;
    std::string _currentHero;  // its template id
    Animation _animHighlight{*this}, _animSetData{*this}, _animSwapIcon{*this};
};

/// A series of cards, one of which is active.
class HeroCardScrollHolder : public toolkit::Element {
public:
    toolkit::ElementPtr ActiveCard;  ///< null if there is none
    int CardIndex = 0;

    /// Adds a card, which becomes the active one.
    void AddCard(toolkit::ElementPtr card);
    /// Returns whether no card is visible.
    bool IsEmpty() const;
    void DeactivateChildren();
};

/// A button for one of a hero's costumes. Its parts are the `TrovImage` "costume-card__portrait",
/// "costume-card__selected-container" and "costume-card__halftone-container", which are visible
/// while the costume is selected, and the `ToggleContainer` "costume-card__equipped-toggle" for the
/// costume that the hero wears.
class CostumeCardButton : public SelectableButton {
public:
    void SetData(const std::string& imageKey);
    void SetIsEquipped(bool equipped);
    bool IsEquipped();

protected:
    void AnimateSetup() override;
    void AnimateSelect() override { SetSelectedLook(true); }
    void AnimateUnselect() override { SetSelectedLook(false); }

private:
    void SetSelectedLook(bool selected);

    Animation _animSelect{*this};
};

}  // namespace ui
