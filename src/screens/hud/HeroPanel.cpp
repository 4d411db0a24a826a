/*
 * Stores the latest values of each hero of a team and draws them on the large or the small
 * elements, depending on who is active on the panel. SetTeam creates the heroes and subscribes to
 * their values. Each report is stored in its Hero first and then drawn by a Show method, so
 * ShowHeroes can redraw everything after a swap or when names and portraits arrive. `_inPlay`
 * follows the fight at once, while `_active` catches up only at the end of the swap animation.
 */
#include "screens/hud/HeroPanel.h"

#include "engine/device/Log.h"
#include "screens/hud/AbilityMeter.h"
#include "screens/hud/GaugeElement.h"
#include "screens/hud/HeroPanelPortrait.h"
#include "screens/hud/HudLook.h"
#include "screens/hud/Meters.h"
#include "screens/hud/StatusBadges.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using fight::CombinationSpecialState;

void HeroPanel::Bind() {
    // The elements found with a "Must" call are used later without null checks. The gauge, the
    // ability meter and the parts of the bench views may be missing and are checked at each use.
    _bench = &MustQ(*this, "hero-panel__inactive-holder");
    _portrait = &MustQFromInstance<HeroPanelPortrait>(*this, "hero-panel__active-hero-portrait");
    _health = &MustQ<HealthMeter>(*this);
    _gauge = TryQFromInstance<GaugeElement>(*this, "hero-panel__active-gauge");
    _abilityMeter = TryQFromInstance<AbilityMeter>(*this, "hero-panel__ability-meter");
    if (_abilityMeter) _abilityMeter->SetType(AbilityMeterType::VENOM);
    _badges = &MustQFromInstance<StatusBadgeGrid>(*this, "hero-panel__status-badge-grid");
    _name = &MustQ<toolkit::Label>(*this, "hero-panel__active-name-label");
    _playerName = &MustQ<toolkit::Label>(*this, "hero-panel__player-name-label");
    const auto benchView = [this](const char* portrait, const char* health, const char* gauge,
                                  const char* name) {
        return BenchView{TryQFromInstance<HeroPanelPortrait>(*this, portrait),
                         TryQFromInstance<HealthMeterMini>(*this, health),
                         TryQFromInstance<GaugeElement>(*this, gauge), Q<toolkit::Label>(name)};
    };
    _benchViews = {benchView("hero-panel__inactive-hero-portrait", "hero-panel__health-meter-mini",
                             "hero-panel__inactive-gauge", "hero-panel__inactive-name-label"),
                   benchView("hero-panel__combo-portrait", "hero-panel__combo-health-meter",
                             "hero-panel__combo-gauge", "hero-panel__combo-name-label")};
    _portrait->SetActive(true);
    _portrait->SetPlayerNameTarget(Q("hero-panel__active-name"));
    for (const BenchView& view : _benchViews) {
        if (view.Portrait) view.Portrait->SetActive(false);
    }
    Utils::IgnoreDownTheHierarchy(this, true);
    AddClass("animate-in");
    // The side may have been set before the health and ability meters were found, so it is applied
    // again now that they can receive it.
    SetSide(_isRightSide ? UIPosition::Right : UIPosition::Left);
}

void HeroPanel::Dispose() {
    // The callbacks index into `_heroes`, so they have to end before the list is emptied.
    _teamSubs.Clear();
    _heroes.clear();
    VisualElementWithSubscriptions::Dispose();
}

void HeroPanel::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    attributes.Add("is-right-side", &HeroPanel::SetIsRightSide);
}

void HeroPanel::SetSide(UIPosition side) {
    _isRightSide = side != UIPosition::Left;
    EnableClass("hero-panel--left", !_isRightSide);
    EnableClass("hero-panel--right", _isRightSide);
    const char* const name = _isRightSide ? "right" : "left";
    if (_health) _health->SetSide(name);
    if (_abilityMeter) _abilityMeter->SetSide(name);
}

void HeroPanel::SetTeam(const fight::IVisualTeamUI* team) {
    _teamSubs.Clear();
    // A null `_portrait` means that Bind hasn't run. A team passed that early isn't remembered, so
    // SetTeam has to be called after binding.
    if (!team || !_portrait) return;
    // A swap of the previous team may still be running. Its animation, class and flags are reset
    // so that the new team starts with its first hero active and can swap.
    _animSwapHeroes.End();
    RemoveClass("hero-swap");
    _isSwapping = _fightTogether = false;
    _active = _inPlay = 0;
    _heroes.clear();
    const auto& entities = team->UIEntities();
    for (fight::IVisualEntityUI* const entity : entities) {
        // The first entity becomes the leader, which later selects the "Main" instead of the
        // "Bench" presentable data.
        _heroes.push_back({entity, _heroes.empty(), entity->VisualFighterUI()->CharacterName()});
    }
    _bench->EnableClass("hidden", _heroes.size() < 2);
    if (_heroes.empty()) return;
    // Following starts only when the list is complete, because a callback looks up its hero by
    // index and also compares it with the active one.
    for (size_t i = 0; i < _heroes.size(); ++i) Follow(i, *entities[i]->VisualFighterUI());
    ShowHeroes();
    _teamSubs.Add(team->ActiveEntityObservable().Subscribe(
        [this](const fight::IVisualEntityUI* entity) { OnTaggedIn(entity); }));
    _teamSubs.Add(team->TagInCooldownTimeRemainingObservable().Subscribe(
        [this](float seconds) { ShowCooldown(seconds); }));
    // Only the left panel reacts to combination specials, so on the right one `_fightTogether`
    // stays false and never delays a swap.
    if (_isRightSide) return;
    _teamSubs.Add(team->CombinationSpecialStateObservable().Subscribe(
        [this](const auto& state) { OnCombinationSpecial(state); }));
}

// Each subscription pairs a "take" function, which stores the value in the hero, with a Show
// method that draws it. A new maximum also leads to ShowHealth, since it changes the percentage:
// 50 of 100 is 50, but 50 of 200 is 25.
void HeroPanel::Follow(size_t index, const fight::IVisualFighterUI& fighter) {
    const auto follow = [&]<class T, class Take>(const base::Observable<T>& values, Take take,
                                                 void (HeroPanel::*show)(const Hero&)) {
        _teamSubs.Add(values.Subscribe([=, this](const T& value) {
            Hero& hero = _heroes[index];
            take(hero, value);
            (this->*show)(hero);
        }));
    };
    // Turns a pointer to a field of Hero into a "take" function that assigns the value to this
    // field.
    const auto into = [](auto Hero::*field) {
        return [field](Hero& hero, const auto& value) { hero.*field = value; };
    };
    follow(fighter.MaxHealthObservable(), into(&Hero::MaxHealth), &HeroPanel::ShowHealth);
    follow(fighter.WhiteHealthObservable(), into(&Hero::WhiteHealth), &HeroPanel::ShowWhiteHealth);
    follow(fighter.HealthObservable(), into(&Hero::Health), &HeroPanel::ShowHealth);
    follow(fighter.GaugeData(), into(&Hero::Gauge), &HeroPanel::ShowGauge);
    follow(fighter.PortraitIndexObservable(), into(&Hero::PortraitIndex), &HeroPanel::ShowPortrait);
    follow(
        fighter.StatusEffects(),
        [](Hero& hero, const fight::UIStatusEffects* effects) {
            // A null report keeps the last known effects.
            if (effects) hero.Effects = effects->StatusEffectList();
        },
        &HeroPanel::ShowEffects);
}

const PresentableFighterData* HeroPanel::PresentableOf(bool isLeader) const {
    if (!_fightPresentables) return nullptr;
    const PresentableFightData& fight = *_fightPresentables;
    const auto& hero = _isRightSide ? isLeader ? fight.RightMain : fight.RightBench
                       : isLeader   ? fight.LeftMain
                                    : fight.LeftBench;
    return hero ? &*hero : nullptr;
}

void HeroPanel::SetPresentableData(FightData data) {
    _fightPresentables = std::move(data);
    // Without heroes there is nothing to redraw yet. SetTeam calls ShowHeroes later and then uses
    // the data stored here.
    if (!_heroes.empty()) ShowHeroes();
}

std::string HeroPanel::NameOf(const Hero& hero) const {
    const PresentableFighterData* const data = PresentableOf(hero.IsLeader);
    return data && !data->Name.empty() ? data->Name : hero.Name;
}

std::string HeroPanel::PortraitOf(const Hero& hero) const {
    const PresentableFighterData* const data = PresentableOf(hero.IsLeader);
    if (!data) return "";
    // A missing index becomes -1 and, as an unsigned number, the largest possible value. It
    // therefore fails the range check, as does any negative index, and the side's standard
    // portrait is used.
    const auto index = static_cast<size_t>(hero.PortraitIndex.value_or(-1));
    if (index < data->AltPortrait.size()) return data->AltPortrait[index];
    return _isRightSide ? data->HudPortraitRight : data->HudPortraitLeft;
}

void HeroPanel::ShowHealth(const Hero& hero) {
    const float health = hero.Percent(hero.Health);
    if (IsActive(hero)) {
        if (health != _health->GetHealth()) _health->SetHealth(health);
        // White health is drawn again too, because its percentage depends on the maximum that may
        // just have changed.
        ShowWhiteHealth(hero);
        return _portrait->SetHealth(health);
    }
    for (const BenchView& view : _benchViews) {
        if (view.Health) view.Health->SetHealth(health);
        if (view.Portrait) view.Portrait->SetHealth(health);
    }
    // The class belongs to the bench, not to a hero. ShowHeroes gets here again after a swap, so
    // it then describes the hero who has just left the fight.
    _bench->EnableClass("hero-panel--dead", hero.Health <= 0);
}

void HeroPanel::ShowWhiteHealth(const Hero& hero) {
    if (IsActive(hero)) _health->SetWhiteHealth(hero.Percent(hero.WhiteHealth));
}

void HeroPanel::ShowPortrait(const Hero& hero) {
    const std::string key = PortraitOf(hero);
    if (IsActive(hero)) return _portrait->SetHeroAsset(key);
    for (const BenchView& view : _benchViews) {
        if (view.Portrait) view.Portrait->SetHeroAsset(key);
    }
}

void HeroPanel::ShowGauge(const Hero& hero) {
    if (IsActive(hero)) {
        if (_gauge) _gauge->UpdateData(hero.Gauge);
        if (_abilityMeter) {
            // The ability meter is shown only for an enabled fuel gauge. It takes percentages, so
            // a progress of 0.4 becomes 40.
            const bool isBar =
                hero.Gauge.Enabled && hero.Gauge.CurrentStyle == fight::GaugeStyle::Fuel;
            SetVisible(_abilityMeter, isBar);  // the player's name takes this place otherwise
            _abilityMeter->SetActive(isBar);
            _abilityMeter->SetGaugeState(hero.Gauge.CurrentState);
            _abilityMeter->SetValue(hero.Gauge.Progress * 100);
        }
        return;
    }
    for (const BenchView& view : _benchViews) {
        if (view.Gauge) view.Gauge->UpdateData(hero.Gauge);
    }
}

void HeroPanel::ShowEffects(const Hero& hero) {
    // The bench has no badges. The effects of its hero are still stored and appear once that hero
    // becomes active.
    if (IsActive(hero)) _badges->SetStatusEffects(hero.Effects);
}

void HeroPanel::ShowPlayerName() {
    const std::string name = !_fightPresentables ? ""
                             : _isRightSide      ? _fightPresentables->RightPlayerName
                                                 : _fightPresentables->LeftPlayerName;
    _playerName->SetText(name);
    _playerName->EnableClass("hidden", name.empty());
}

void HeroPanel::ShowHeroes() {
    ShowPlayerName();
    for (const Hero& hero : _heroes) {
        const float health = hero.Percent(hero.Health);
        if (IsActive(hero)) {
            _name->SetText(NameOf(hero));
            // After a swap these elements still hold the other hero's health. They take over the
            // new value here, before ShowHealth handles it like an ordinary report.
            _health->SetHealth(health, false, true);
            _portrait->TakeOverHealth(health);
        }
        for (const BenchView& view : _benchViews) {
            if (IsActive(hero)) break;
            if (view.Name) view.Name->SetText(NameOf(hero));
            if (view.Portrait) view.Portrait->TakeOverHealth(health);
        }
        ShowHealth(hero);
        ShowPortrait(hero);
        ShowGauge(hero);
        ShowEffects(hero);
    }
}

void HeroPanel::OnTaggedIn(const fight::IVisualEntityUI* entity) {
    if (!entity) return;
    // Heroes are matched by the entity's address. An entity that isn't in the team is logged, and
    // the panel stays as it is.
    const auto hero = std::ranges::find(_heroes, entity, &Hero::Entity);
    if (hero == _heroes.end()) {
        return engine::Log::Error("Unknown Player Id for Local Active Player " +
                                  std::to_string(entity->ID()));
    }
    _inPlay = hero - _heroes.begin();
    SwapHeroes();
}

void HeroPanel::OnCombinationSpecial(const fight::CombinationSpecialStateData& state) {
    // The state has two entries, and `is` is true if either of them matches.
    const auto is = [&](CombinationSpecialState one) { return state[0] == one || state[1] == one; };
    const bool isOver = state[0] == CombinationSpecialState::Unavailable && state[0] == state[1];
    EnableClass("combo-special", !isOver);
    if (isOver) {
        // The flag is cleared first, since SwapHeroes does nothing while it is set. The call then
        // makes up for a tag-in that came while both were fighting.
        _fightTogether = false;
        SwapHeroes();
    } else if (is(CombinationSpecialState::Active) && !is(CombinationSpecialState::Available) &&
               !is(CombinationSpecialState::Queued)) {
        _fightTogether = true;
    }
}

void HeroPanel::SwapHeroes() {
    // A request during a swap is dropped without loss: `_inPlay` already has the new hero, and the
    // running swap reads it at its end.
    if (_isSwapping || _fightTogether || _inPlay == _active) return;
    _isSwapping = true;
    AddClass("hero-swap");
    const auto anim = _animSwapHeroes.Begin();
    anim->AppendInterval(HudLook::GetSeconds(*this, "--hero-swap-duration-prop", 0.35f));
    anim->AppendCallback([this] {
        _isSwapping = false;
        RemoveClass("hero-swap");
        // Meanwhile the team may be gone, or the active hero may have changed again.
        if (_heroes.empty() || _fightTogether) return;
        // Reads the hero in play now, not the one at the start. If hero 1 is tagged in and hero 0
        // returns during the animation, `_active` stays 0.
        _active = _inPlay;
        ShowHeroes();
    });
}

void HeroPanel::ShowCooldown(float seconds) {
    HeroPanelPortrait* const portrait = _benchViews[0].Portrait;
    // A dead hero gets no cooldown look. Whether the hero is dead is taken from the first bench
    // view, and without a portrait there the hero counts as alive.
    _bench->EnableClass("hero-panel--cooldown", seconds > 0 && !(portrait && portrait->IsDead()));
    for (const BenchView& view : _benchViews) {
        if (view.Portrait) view.Portrait->SetCooldownTime(seconds);
    }
}

MarbolenTween::Sequence HeroPanel::Show() {
    RemoveClass("animate-out");
    AddClass("animate-in");
    return _animShowHide.Begin();
}

MarbolenTween::Sequence HeroPanel::Hide() {
    const auto anim = _animShowHide.Begin();
    // The interval makes the sequence last as long as the style's exit animation, so a caller that
    // waits for it doesn't continue too early. Without the style property it lasts 0.15 seconds.
    anim->AppendInterval(HudLook::GetSeconds(*this, "--animate-out-duration-prop", 0.15f));
    RemoveClass("animate-in");
    AddClass("animate-out");
    return anim;
}

}  // namespace ui
