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
    EMPTY,      // its other face
    SELECTING,  // another card is being chosen
    SELECTED,   // with a check mark
    UNAVAILABLE,
    LOCKED,       // with a lock
    WISHLIST,     // no power, but a sign that there is more to read
    SMALL_RATES,  // smaller, without its power
};
ENUM_NAMES(HeroCardState, NOT_SET, FULL, EMPTY, SELECTING, SELECTED, UNAVAILABLE, LOCKED, WISHLIST,
           SMALL_RATES)

/// What a finger that is lifted from a card asks for.
enum class HeroCardRelease { Pick, Details };

/// A hero as a card, which follows it: its level, power and health, and whether it can rank up.
///
/// A card is picked by a tap. Where it uses a timer, a finger that stays until the ring has closed
/// asks for the hero's details; without one, each tap does. A finger that slides off asks for
/// nothing.
///
/// All its parts may be missing: the `HeroCardFrame`, `HeroLogo`, `LevelBadge`, `NotificationBadge`
/// and `TrovRadialnputMeter`, and those that its document names.
class HeroCard : public TrovVisualElement {
public:
    HeroCard();

    /// In the place of an earlier one; null changes nothing. Without a health the hero has all of
    /// its own, and no bar. That counts from 0 to 1.
    void SetData(heroes::ICharacterPtr hero, std::optional<base::Observable<float>> health = {});
    const heroes::ICharacterPtr& CharacterData() const { return _hero; }
    /// Empty without a hero.
    std::string Id() const { return _hero ? _hero->ID() : ""; }

    /// Each state gives the whole look.
    void SetState(HeroCardState state);
    HeroCardState GetState() const { return _state; }
    void SetRarity(Rarity rarity);
    void SetSimplified(bool simplified) { EnableClass("simplified", simplified); }
    void SetBasic(bool basic) { EnableClass("basic", basic); }
    void SetIsDimmed(bool dimmed);
    void SetIsUnvailable(bool unavailable);
    void SetNotification(bool visible, bool isNew);
    /// Whether it is shown where the hero has one.
    void EnableLogo(bool enable);
    void ShowCheckMark(bool show);
    bool ShowLevelBadge() const { return _showLevelBadge; }
    void SetShowLevelBadge(bool show);
    /// A picture in the place of the hero's own, without name and class.
    void SetOverride(const std::string& imageKey);
    /// An empty card that shows where a hero goes.
    void SetTutorialState() { SetState(HeroCardState::EMPTY); }

    /// Folds it away, or back. Without an animation it is done at once.
    void SetShowing(bool show, bool skipAnim = false);
    bool IsShowing() const { return _isShowing; }

    std::function<void(HeroCardRelease release)> CardSelectedCallback;
    /// Whether it can be pressed at all.
    void SetShowDetailsOnClick(bool show) { _press.IsEnabled = show; }
    void SetUseTimerForClick(bool useTimer) { _useTimerForClick = useTimer; }

    // For sorting: below 0 where the first card comes first. Ties are broken by name, equal names
    // by power.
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

    /// The key of the hero's picture on this card.
    virtual std::string PictureOf(const heroes::CharacterValues& hero) const;
    /// The hero has all its health again.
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
    heroes::CharacterTypes::TemplatePtr _template;  // the one on show
    std::string _picture;
    std::optional<float> _previousHealth;
    double _currency = 0;
    bool _canRankUp = false;

    HeroCardState _state = HeroCardState::FULL;
    std::optional<Rarity> _rarity;
    bool _showLevelBadge = true, _showLogo = true;
    bool _isShowing = true;
    float _width = 0, _margin = 0;  // while it is folded
    bool _useTimerForClick = false;
    bool _isHeld = false;  // until the ring has closed
    PressHandler _press;
    Animation _animSetShowing{*this}, _animState{*this}, _animHealth{*this};
    base::DisposableCollection _following;
};

}  // namespace ui
