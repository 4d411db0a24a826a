/*
 * Keeps a hero card up to date by subscribing to the hero, its health and the player's soft
 * currency. SetData stores the hero, and Follow subscribes once the card is in a panel, so data
 * may arrive before or after attaching. Hero values then run through ShowHero and health through
 * FollowHealth, while both hero and currency changes lead to UpdateRankUp. Apart from this flow,
 * SetState and UpdateElement apply the look of a state, and SetShowing collapses or expands the
 * card. The static comparisons sort cards by what their heroes hold at that moment.
 */
#include "ui/widgets/heroes/HeroCard.h"

#include "base/Culture.h"
#include "economy/inventory/InventoryState.h"
#include "heroes/schemas/Characters.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/base/TrovRadialnputMeter.h"
#include "ui/widgets/heroes/HeroCardFrame.h"
#include "ui/widgets/heroes/HeroPictures.h"
#include "ui/widgets/heroes/LevelBadge.h"
#include "ui/widgets/items/HeroClassElement.h"

namespace ui {

using engine::Ease;

namespace {

constexpr const char* SoftCurrency = "currency/sc";

// The press scales the body of the card, because the size of the card itself is up to its owner.
using Tween = PressTween;
constexpr Tween Down[] = {{"hero-card__body", Tween::Scale, 1, 0.95f, 0.2f}};
constexpr Tween Up[] = {{"hero-card__body", Tween::Scale, 0.95f, 1, 0.2f, Ease::OutBack}};
// Sliding off and releasing share the same tweens, so the body returns from 0.95 to 1 either way.
constexpr PressLook Look{.Down = Down, .Leave = Up, .Up = Up, .DownSound = AudioEvents::Select};

// The defaults describe an ordinary card, so LookOf names only what differs in a state.
struct StateLook {
    bool IsUnavailable = false, HasLock = false, HasPower = true, HasInfo = false;
    float Scale = 1;
};

StateLook LookOf(HeroCardState state) {
    switch (state) {
        // These three look alike here. The check mark of SELECTED is set separately in
        // UpdateElement.
        case HeroCardState::SELECTING:
        case HeroCardState::SELECTED:
        case HeroCardState::UNAVAILABLE:
            return {.IsUnavailable = true};
        case HeroCardState::LOCKED:
            return {.IsUnavailable = true, .HasLock = true};
        case HeroCardState::WISHLIST:
            return {.HasPower = false, .HasInfo = true};
        case HeroCardState::SMALL_RATES:
            return {.HasPower = false, .Scale = 0.75f};
        // EMPTY also ends up here, because UpdateElement swaps the two containers for it.
        default:
            return {};
    }
}

template <class T>
int Order(const T& a, const T& b) {
    return a < b ? -1 : b < a ? 1 : 0;
}

std::string NameOf(const HeroCard& card) {
    const auto& hero = card.CharacterData();
    return hero ? Name(*hero->Template()) : "";
}

// Equal names have to return before the sort, because afterwards nothing tells which of the two
// came first. For "Bo" and "Al", the sorted list starts with "Al", which isn't the name of `a`, so
// the result is 1 and `b` goes first.
int OrderOfNames(const HeroCard& a, const HeroCard& b) {
    std::vector<std::string> names{NameOf(a), NameOf(b)};
    if (names[0] == names[1]) return 0;
    const std::string first = names[0];
    base::SortTexts(names);
    return names[0] == first ? -1 : 1;
}

/// Cards without a hero count as lowest.
template <class Key>
int Compare(const HeroCard& a, const HeroCard& b, bool ascending, Key key) {
    using Value = std::remove_cvref_t<decltype(key(*a.CharacterData()))>;
    const auto keyOf = [&](const HeroCard& card) {
        return card.CharacterData() ? key(*card.CharacterData()) : Value();
    };
    const int order = Order(keyOf(a), keyOf(b));
    // Only the order of the keys is reversed when descending; ties keep the names in ascending
    // order. For levels 5 and 7, the order is -1, which becomes 1 when descending, so the card
    // with 7 goes first.
    return order ? ascending ? order : -order : OrderOfNames(a, b);
}

}  // namespace

HeroCard::HeroCard() : _press(*this, Look) {
    const auto hideMeter = [this] {
        if (auto* const meter = Q<TrovRadialnputMeter>()) meter->Hide();
    };
    _press.AnimateDown = [this] {
        // Each press starts afresh, or a hold from an earlier press would turn the next tap into a
        // request for details.
        _isHeld = false;
        auto* const meter = Q<TrovRadialnputMeter>();
        // Without a meter nothing can set _isHeld, so a card that uses the timer can then only be
        // picked.
        if (!meter || !_useTimerForClick) return;
        meter->onTimerCompleteCallback = [this] { _isHeld = true; };
        meter->Show();
    };
    _press.AnimateLeave = _press.AnimateUp = hideMeter;
    _press.OnClick = [this] {
        // Without the timer, every click asks for details. With it, only a press that lasted until
        // the meter completed does.
        const bool asksForDetails = _isHeld || !_useTimerForClick;
        // The copy keeps the function alive while it runs, even if the receiver assigns a new
        // CardSelectedCallback.
        const auto callback = CardSelectedCallback;
        if (callback) callback(asksForDetails ? HeroCardRelease::Details : HeroCardRelease::Pick);
    };
}

void HeroCard::SetPart(const char* part, bool shown) { SetVisible(Q(part), shown); }

void HeroCard::SetData(heroes::ICharacterPtr hero, std::optional<base::Observable<float>> health) {
    if (!hero) return;
    // The previous health belongs to one hero. If it were kept, going from a hero with 0.4 to
    // another with 1 would look like healing. New data for the same hero keeps it, so a real
    // recovery is still noticed.
    if (!_hero || _hero->ID() != hero->ID()) _previousHealth.reset();
    _hero = std::move(hero);
    _health = std::move(health);
    // Forgetting what was shown makes the next ShowHero write the template and the picture again,
    // even if they are equal to the last ones.
    _template = nullptr;
    _picture.clear();
    // Outside a panel, OnAttach subscribes later.
    if (GetPanel()) Follow();
}

void HeroCard::Bind() {
    // A target that is already set stays, so binding again doesn't replace it.
    if (!_press.Target()) _press.SetTarget(this);
    TrovVisualElement::Bind();
}

void HeroCard::OnAttach() {
    TrovVisualElement::OnAttach();
    Follow();
}

void HeroCard::Follow() {
    // Follow runs on each attach and on new data, so the old subscriptions must go first, or
    // updates would arrive twice or come from the previous hero.
    _following.Clear();
    if (!_hero) return;
    _following.Add(_hero->NowAsObservable().Subscribe(
        [this](const heroes::ICharacter::ValuesPtr& now) { ShowHero(*now); }));
    if (_health) {
        _following.Add(_health->Subscribe([this](float health) { FollowHealth(health); }));
    } else {
        // This also removes the dead look that a previous hero may have left. The bar stays
        // hidden, because ShowHealth requires _health for it.
        ShowHealth(1, false);
    }
    const auto currency = GameUIManager::Instance().Store.Select(
        RootSelectors::InventoryResourcesConnector.SelectEntityById, SoftCurrency);
    _following.Add(currency
                       .SelectSwitch([](const auto& resource) {
                           // Without an entry for the currency the quantity counts as 0, so the
                           // rank-up check still gets a value.
                           return resource ? resource->QuantityAsObservable()
                                           : base::Observable<double>(base::Return(0.0));
                       })
                       .Subscribe([this](double quantity) {
                           // Fractions don't count: 99.7 is treated as 99.
                           _currency = std::trunc(quantity);
                           UpdateRankUp();
                       }));
}

void HeroCard::ShowHero(const heroes::CharacterValues& now) {
    if (now.Template != _template) ShowTemplate(now);
    // The picture comes from the cosmetic, so it can change while the template stays the same. The
    // image is touched only when the key differs, which also lets a picture from SetOverride
    // outlast changes of level or power.
    if (const std::string picture = PictureOf(now); picture != _picture) {
        _picture = picture;
        if (auto* const image = Q<TrovImage>("hero-frame__hero-portrait")) {
            image->SetImageOrNone(picture);
        }
    }
    if (auto* const badge = Q<LevelBadge>()) badge->SetLevel(std::to_string(now.LevelXP.Level));
    // Previews of heroes that the player doesn't own have no power.
    WriteText(*this, "power-label",
              now.PowerLevel > 0 ? StringUtils::FormatNumber(now.PowerLevel) : "");
    UpdateRankUp();
}

void HeroCard::ShowTemplate(const heroes::CharacterValues& now) {
    _template = now.Template;
    // The template's rarity replaces one that was set from outside before.
    SetRarity(RarityOf(_template->presentables()).value_or(Rarity::Unspecified));
    if (auto* const badge = Q<TrovImage>("hero-card__hero-class-badge")) {
        const std::string& heroClass = _template->class_();
        SetVisible(badge, !heroClass.empty());
        if (!heroClass.empty()) {
            badge->SetImage(HeroClassUtility::GetHeroClassBadgeAddress(heroClass));
        }
    }
    if (auto* const logo = Q<HeroLogo>()) {
        const std::string& key = _template->presentable().logo();
        // Both the owner's choice and a logo key are needed, so a hero without a logo leaves no
        // blank element.
        SetVisible(logo, _showLogo && !key.empty());
        logo->SetLogoAsset(key);
    }
}

std::string HeroCard::PictureOf(const heroes::CharacterValues& hero) const {
    return hero.Cosmetic->portrait();
}

// Needs a hero, which holds because only the subscriptions from Follow lead here. It runs on every
// change of the hero or the currency, since either can decide the result.
void HeroCard::UpdateRankUp() {
    const auto now = _hero->Now();
    int64_t cost = 0;
    if (now->NextRank) {
        for (const auto& entry : now->NextRank->rankup_cost().entries()) {
            // Only entries whose id starts with the soft currency's id are added up; other costs
            // don't affect the badge. Quantities are texts, and one that doesn't start with a
            // number adds 0.
            if (entry.i_d().starts_with(SoftCurrency)) {
                cost += static_cast<int64_t>(std::strtod(entry.quantity().c_str(), nullptr));
            }
        }
    }
    const bool canRankUp = now->NextRank && now->NextRank->has_rankup_cost() && _currency >= 1 &&
                           now->LevelXP.Level == now->LevelGate && _currency > cost;
    // Only a change is shown, because the screen also uses the badge for itself.
    if (std::exchange(_canRankUp, canRankUp) != canRankUp) SetNotification(canRankUp, false);
}

void HeroCard::FollowHealth(float health) {
    // Only a step from a known value below 1 up to full counts as healing. Going from 0.4 to 1
    // does, while 0.4 to 0.7 just moves the bar, and the first value of a new hero has nothing to
    // compare with.
    const bool isHealed = _previousHealth && *_previousHealth < 1 && health >= 1;
    _previousHealth = health;
    isHealed ? DoHealAnimation() : ShowHealth(health, false);
}

void HeroCard::ShowHealth(float health, bool animate) {
    // After clamping, the exact comparison with 0 is reliable: -0.1 becomes 0 and counts as dead,
    // and 1.2 fills the bar just once.
    health = std::clamp(health, 0.f, 1.f);
    if (auto* const frame = Q<HeroCardFrame>()) frame->SetIsDead(health == 0);
    // Neither a hero without a health source nor a dead one has a bar.
    SetPart("hero-card__level-bar", _health && health > 0);
    const auto sequence = _animHealth.Begin();
    for (const char* const part : {"level-progress", "level-delta"}) {
        if (Element* const fill = Q(part)) {
            sequence->Insert(0, MarbolenTween::ScaleX(*fill, health, 0.25f, Ease::InOutQuad));
        }
    }
    // Both cases share the same tweens; completing them at once puts the bars at their final
    // width.
    if (!animate) sequence->Complete();
}

void HeroCard::SetState(HeroCardState state) {
    // Setting the current state again does nothing. As the field starts as FULL, that also goes
    // for SetState(FULL) on a new card.
    if (state == _state) return;
    const HeroCardState previous = std::exchange(_state, state);
    // Dimming isn't part of any state, so it has to be taken back here.
    SetIsDimmed(false);
    UpdateElement();
    // Tweens of the last state are ended first, so that quick changes don't leave two sets working
    // on the same parts.
    _animState.End(true);
    const auto sequence = _animState.Begin();
    Element* const full = Q("full-container");
    // Only a card that was empty before pops in; other changes keep the container still.
    if (full && previous == HeroCardState::EMPTY) {
        sequence->Insert(0, MarbolenTween::ScaleFromTo(*full, 0.25f, 0.75f, 1, Ease::OutBack));
    }
    Element* const check = Q("hero-card__check");
    if (check && state == HeroCardState::SELECTED) {
        sequence->Insert(0, MarbolenTween::ScaleFromTo(*check, 0.15f, 0.15f, 1.5f));
        // Starts when the first tween ends at 0.15 seconds, so the mark overshoots to 1.5 and then
        // settles at 1.
        sequence->Insert(0.15f, MarbolenTween::Scale(*check, 1, 0.25f, Ease::OutBack));
    }
}

void HeroCard::UpdateElement() {
    const StateLook look = LookOf(_state);
    SetPart("full-container", _state != HeroCardState::EMPTY);
    SetPart("empty-container", _state == HeroCardState::EMPTY);
    SetPart("iconAnchor", look.HasLock);
    SetPart("power", look.HasPower);
    SetPart("info-button", look.HasInfo);
    ShowCheckMark(_state == HeroCardState::SELECTED);
    SetIsUnvailable(look.IsUnavailable);
    // A collapsed card must keep its scale of 0. SetShowing applies the scale of the state when
    // the card expands.
    if (_isShowing) SetTransformScale({look.Scale, look.Scale, 1});
    SetShowLevelBadge(_showLevelBadge);
    // Until a rarity is set, the frame keeps the one from its own attribute.
    if (_rarity) SetRarity(*_rarity);
}

void HeroCard::SetRarity(Rarity rarity) {
    _rarity = rarity;
    if (auto* const frame = Q<HeroCardFrame>()) frame->SetRarity(rarity);
    if (auto* const badge = Q<LevelBadge>()) badge->SetRarity(rarity);
}

// The value isn't stored in the card, so the next change of state clears it.
void HeroCard::SetIsDimmed(bool dimmed) {
    const float darkness = dimmed ? 0.85f : 0;
    if (auto* const frame = Q<HeroCardFrame>()) frame->SetDarkness(darkness);
    if (auto* const logo = Q<HeroLogo>()) logo->ApplyDarkness(darkness);
    for (const char* const part : {"hero-card__hero-class-badge", "info-button"}) {
        if (Element* const icon = Q(part)) icon->InlineStyle().SetOpacity(dimmed ? 0.15f : 1);
    }
}

void HeroCard::SetIsUnvailable(bool unavailable) {
    EnableClass("hero-unavailable", unavailable);
    if (Element* const badge = Q("hero-card__hero-class-badge")) {
        badge->EnableClass("desaturate", unavailable);
    }
    if (auto* const badge = Q<LevelBadge>()) badge->SetIsUnavailable(unavailable);
    if (auto* const logo = Q<HeroLogo>()) logo->SetIsUnavailable(unavailable);
    if (auto* const frame = Q<HeroCardFrame>()) frame->SetIsUnavailable(unavailable);
}

void HeroCard::SetNotification(bool visible, bool isNew) {
    auto* const badge = Q<NotificationBadge>();
    if (!badge) return;
    badge->SetBadgeType(isNew ? NotificationBadgeType::NEW : NotificationBadgeType::ACTION);
    badge->SetVisible(visible);
}

void HeroCard::EnableLogo(bool enable) {
    _showLogo = enable;
    SetVisible(Q<HeroLogo>(), enable);
}
void HeroCard::ShowCheckMark(bool show) { SetPart("hero-card__check", show); }

void HeroCard::SetShowLevelBadge(bool show) {
    _showLevelBadge = show;
    SetVisible(Q<LevelBadge>(), show);
}

// Neither _showLogo nor _picture is changed, so the next SetData brings back the hero's own image,
// logo and class.
void HeroCard::SetOverride(const std::string& imageKey) {
    SetPart("hero-card__hero-class-badge", false);
    SetVisible(Q<HeroLogo>(), false);
    if (auto* const image = Q<TrovImage>("hero-frame__hero-portrait")) image->SetImage(imageKey);
}

void HeroCard::SetShowing(bool show, bool skipAnim) {
    if (show == _isShowing) return;
    _isShowing = show;
    // Measures only a card at rest. Halfway through expanding, a card of width 120 may be at 60,
    // and storing that would make it too narrow from then on.
    if (!show && !_animSetShowing.IsPlaying() && toolkit::IsPlaced(Layout())) {
        _width = ResolvedLength(toolkit::StyleProperty::Width);
        _margin = ResolvedLength(toolkit::StyleProperty::MarginLeft);
    }
    using namespace MarbolenTween;
    const auto sequence = _animSetShowing.Begin();
    const Ease bounce = Ease::OutBounce;
    // Expanding returns to the scale of the state, such as 0.75 for SMALL_RATES, rather than to 1.
    sequence->Insert(
        0, show ? Scale(*this, LookOf(_state).Scale, 0.25f, Ease::OutBack) : Scale(*this, 0, 0.2f));
    // Scaling alone wouldn't free any space in the layout, so the width and margins shrink too.
    // The left margin is used for both sides.
    sequence->Insert(0, Width(*this, show ? _width : 0, 0.25f, bounce));
    sequence->Insert(0, MarginLeft(*this, show ? _margin : 0, 0.25f, bounce));
    sequence->Insert(0, MarginRight(*this, show ? _margin : 0, 0.25f, bounce));
    // A collapsed card keeps its inline zeros, because they are what holds it closed.
    if (show) {
        sequence->InsertCallback(0.25f, [this] {  // style sheets control the size again
            InlineStyle().SetWidth({});
            InlineStyle().SetMarginLeft({});
            InlineStyle().SetMarginRight({});
        });
    }
    // A width of 0 means that no size has been measured, so there is nothing to animate towards.
    if (skipAnim || _width == 0) sequence->Complete();
}

void HeroCard::Dispose() {
    // The subscriptions capture `this`, so they must end before the element is torn down.
    _following.Clear();
    TrovVisualElement::Dispose();
}

int HeroCard::CompareByPower(const HeroCard& a, const HeroCard& b, bool ascending) {
    return Compare(a, b, ascending, [](const auto& hero) { return hero.PowerLevel(); });
}
int HeroCard::CompareByLevel(const HeroCard& a, const HeroCard& b, bool ascending) {
    return Compare(a, b, ascending, [](const auto& hero) { return hero.Level(); });
}
int HeroCard::CompareByTimeAcquired(const HeroCard& a, const HeroCard& b, bool ascending) {
    return Compare(a, b, ascending, [](const auto& hero) { return hero.AcquiredAt(); });
}
int HeroCard::CompareByName(const HeroCard& a, const HeroCard& b, bool ascending) {
    const int order = OrderOfNames(a, b);
    if (order) return ascending ? order : -order;
    // Here the arguments are swapped, so the stronger hero goes first in both directions. With
    // power 50 for `a` and 80 for `b`, Order(80, 50) gives 1, and `b` leads.
    return a.CharacterData() && b.CharacterData()
               ? Order(b.CharacterData()->PowerLevel(), a.CharacterData()->PowerLevel())
               : 0;
}

void HeroCard::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("show-level-badge", &HeroCard::SetShowLevelBadge);
}

}  // namespace ui
