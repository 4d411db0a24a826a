#pragma once

#include "heroes/roster/ICharacter.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class HeroCardState : int32_t {
    NOT_SET,
    FULL,
    EMPTY,      // shows the card's empty side
    SELECTING,  // while another card is being selected
    SELECTED,   // with a check mark
    UNAVAILABLE,
    LOCKED,       // with a lock
    WISHLIST,     // an info icon instead of the power
    SMALL_RATES,  // smaller, without the power
};
ENUM_NAMES(HeroCardState, NOT_SET, FULL, EMPTY, SELECTING, SELECTED, UNAVAILABLE, LOCKED, WISHLIST,
           SMALL_RATES)

/// What the player asks for by releasing a card.
enum class HeroCardRelease { Pick, Details };

/// A card that shows a hero and stays up to date: its level, power and health, and whether it can
/// rank up.
///
/// A tap asks for the hero's details. If the card uses a timer, a tap picks the card instead, and
/// the player asks for the details by holding the card until the ring has closed. Sliding off the
/// card does nothing.
///
/// All parts are optional: the `HeroCardFrame`, `HeroLogo`, `LevelBadge`, `NotificationBadge` and
/// `TrovRadialnputMeter`, and the elements that its document names.
class HeroCard : public TrovVisualElement {
public:
    HeroCard();

    /// Replaces the previous hero; null is ignored. `health` goes from 0 to 1. Without it, the hero
    /// has full health and no health bar.
    void SetData(heroes::ICharacterPtr hero, std::optional<base::Observable<float>> health = {});
    const heroes::ICharacterPtr& CharacterData() const { return _hero; }
    /// Returns an empty id if there is no hero.
    std::string Id() const { return _hero ? _hero->ID() : ""; }

    /// Each state defines the whole look, whatever the previous state was.
    void SetState(HeroCardState state);
    HeroCardState GetState() const { return _state; }
    void SetRarity(Rarity rarity);
    void SetSimplified(bool simplified) { EnableClass("simplified", simplified); }
    void SetBasic(bool basic) { EnableClass("basic", basic); }
    void SetIsDimmed(bool dimmed);
    void SetIsUnvailable(bool unavailable);
    void SetNotification(bool visible, bool isNew);
    /// Whether to show the hero's logo, if it has one.
    void EnableLogo(bool enable);
    void ShowCheckMark(bool show);
    bool ShowLevelBadge() const { return _showLevelBadge; }
    void SetShowLevelBadge(bool show);
    /// Shows another image instead of the hero's, without the logo and the class.
    void SetOverride(const std::string& imageKey);
    /// Shows the empty side, to indicate where a hero can be placed.
    void SetTutorialState() { SetState(HeroCardState::EMPTY); }

    /// Collapses or expands the card. `skipAnim` does so at once.
    void SetShowing(bool show, bool skipAnim = false);
    bool IsShowing() const { return _isShowing; }

    std::function<void(HeroCardRelease release)> CardSelectedCallback;
    /// Whether the card can be pressed at all.
    void SetShowDetailsOnClick(bool show) { _press.IsEnabled = show; }
    void SetUseTimerForClick(bool useTimer) { _useTimerForClick = useTimer; }

    // For sorting: return a negative number if `a` comes first. Ties are resolved by name, and
    // equal names by power.
    static int CompareByPower(const HeroCard& a, const HeroCard& b, bool ascending = true);
    static int CompareByName(const HeroCard& a, const HeroCard& b, bool ascending = true);
    static int CompareByLevel(const HeroCard& a, const HeroCard& b, bool ascending = true);
    static int CompareByTimeAcquired(const HeroCard& a, const HeroCard& b, bool ascending = true);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void OnAttach() override;
    void UpdateElement() override;
    void Dispose() override;

    /// Returns the key of the hero's image for this kind of card.
    virtual std::string PictureOf(const heroes::CharacterValues& hero) const;
    /// Called when the hero is back to full health.
    virtual void DoHealAnimation() { ShowHealth(1, true); }
    void ShowHealth(float health, bool animate);

private:
    void Follow();
    void ShowHero(const heroes::CharacterValues& now);
    void ShowTemplate(const heroes::CharacterValues& now);
    void FollowHealth(float health);
    void UpdateRankUp();
    void SetPart(const char* part, bool shown);

    heroes::ICharacterPtr _hero;
    std::optional<base::Observable<float>> _health;
    heroes::CharacterTypes::TemplatePtr _template;  // the one currently shown
    std::string _picture;
    std::optional<float> _previousHealth;
    double _currency = 0;
    bool _canRankUp = false;

    HeroCardState _state = HeroCardState::FULL;
    std::optional<Rarity> _rarity;
    bool _showLevelBadge = true, _showLogo = true;
    bool _isShowing = true;
    float _width = 0, _margin = 0;  // of the expanded card, while it is collapsed
    bool _useTimerForClick = false;
    bool _isHeld = false;  // whether the press has lasted until the ring closed
    PressHandler _press;
    Animation _animSetShowing{*this}, _animState{*this}, _animHealth{*this};
    base::DisposableCollection _following;
};

}  // namespace ui
