/*
 * Keeps ability buttons and an energy meter in step with a team's energy, active hero and
 * combination state. The base panel stores the move costs per hero, fills the button slots from
 * them and from the presentable data, and enables a button when the energy covers its cost. The
 * derived panels find their elements in Bind, and the player's panel diverts the base's virtual
 * calls while a combination is on. Bind has to come before SetTeam, because slot data goes to the
 * buttons that are in the lists at that moment.
 */
#include "screens/hud/AbilityPanel.h"

#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

using fight::CombinationSpecialState, fight::CombinationSpecialStateData, fight::IVisualEntityUI;

namespace {

constexpr int MaxAbilityButtons = 2;

// The index in the message counts from 0, while the element names in Bind count from 1.
std::function<void()> UseSpecial(int index) {
    return [index] {
        GameUIManager::SendUIMessage(
            TrovIndexMessage(TrovIndexMessage::IndexType::UseSpecial, index));
    };
}

}  // namespace

// The team's callbacks capture this panel, so they must end with it.
void AbilityPanel::Dispose() {
    _teamSubs.Clear();
    VisualElementWithSubscriptions::Dispose();
}

// The order matters. The heroes are listed before the subscriptions, since SetActiveEntity looks
// the entity up among them. The maximum comes before the energy, because SetEnergyValue clamps to
// it and would otherwise cut a first value to the old maximum.
void AbilityPanel::SetTeam(const fight::IVisualTeamUI* team) {
    _teamSubs.Clear();
    if (!team) return;
    _heroes.clear();
    for (IVisualEntityUI* const entity : team->UIEntities()) {
        const auto* const stats = entity->VisualFighterUI()->CharacterStats();
        _heroes.push_back({entity, stats ? stats->EnergyCostForSpecials : std::vector<float>()});
    }
    _teamSubs.Add(team->MaxEnergyObservable().Subscribe([this](float max) { _maxEnergy = max; }));
    _teamSubs.Add(
        team->EnergyObservable().Subscribe([this](float energy) { SetEnergyValue(energy); }));
    _teamSubs.Add(team->ActiveEntityObservable().Subscribe(
        [this](const IVisualEntityUI* entity) { SetActiveEntity(entity); }));
    _teamSubs.Add(team->CombinationSpecialStateObservable().Subscribe(
        [this](const auto& state) { OnCombinationSpecialStateChanged(state); }));
    UpdateButtons();
    AdjustForHeroCount(_heroes.size());
}

void AbilityPanel::SetFighterPresentables(FighterData starter, FighterData bench) {
    _presentables[0] = std::move(starter);
    _presentables[1] = std::move(bench);
    UpdateButtons();
    if (_isShowing) ShowActiveButtons();  // buttons without data were hidden
}

// A hero index without a hero or presentable data gives empty slots rather than stale ones. For a
// team of one, the bench index is 1, which is not below the hero count of 1, so the bench buttons
// are emptied.
void AbilityPanel::ShowSlots(const std::vector<SpecialAbilityButton*>& buttons, size_t hero) const {
    for (size_t i = 0; i < buttons.size(); ++i) {
        SpecialAbilitySlotData slot;
        // A slot without a cost has no special move.
        if (hero < std::min(_heroes.size(), std::size(_presentables)) && _presentables[hero] &&
            i < _heroes[hero].Costs.size()) {
            slot.Cost = _heroes[hero].Costs[i];
            slot.Icon =
                i == 0 ? _presentables[hero]->SpecialSlot1 : _presentables[hero]->SpecialSlot2;
        }
        buttons[i]->SetSlotData(slot);
    }
}

// Does nothing while the active entity isn't among the heroes, so the buttons keep their slots
// until both are known.
void AbilityPanel::UpdateButtons() {
    const auto active = std::ranges::find(_heroes, _activeEntity, &Hero::Entity);
    if (active == _heroes.end()) return;
    const size_t index = active - _heroes.begin();
    ShowSlots(ActiveAbilityButtons, index);
    // Picks the other of the first two heroes: index 0 gives 1, and 1 gives 0. The min keeps the
    // unsigned subtraction from wrapping at higher indices.
    ShowSlots(InactiveAbilityButtons, 1 - std::min<size_t>(index, 1));
    // New slots bring new costs, so the enabled state has to be worked out again.
    UpdateButtonStateFromEnergy();
}

void AbilityPanel::UpdateButtonStateFromEnergy() {
    for (SpecialAbilityButton* const button : ActiveAbilityButtons) {
        button->SetAbilityEnabled(IsAffordable(*button, CurrentEnergy));
    }
}

void AbilityPanel::SetEnergyValue(float value) {
    // The inner max keeps the upper bound from falling below 0, for which std::clamp is undefined.
    CurrentEnergy = std::clamp(value, 0.f, std::max(_maxEnergy, 0.f));
    if (EnergyMeter) EnergyMeter->SetEnergy(CurrentEnergy, _maxEnergy);
    UpdateButtonStateFromEnergy();
}

void AbilityPanel::SetActiveEntity(const IVisualEntityUI* entity) {
    _activeEntity = entity;
    UpdateButtons();
    if (_isShowing) ShowActiveButtons();
}

// Each callback goes 0.05 s after the current end of the sequence, so in an empty one two buttons
// appear at 0.05 and 0.1 s and the meter at 0.15 s. A meter that is already showing is left out,
// so a change of hero doesn't reveal it again.
void AbilityPanel::InsertButtons(engine::Sequence& sequence) {
    for (SpecialAbilityButton* const button : ActiveAbilityButtons) {
        sequence.InsertCallback(sequence.Duration() + 0.05f, [button] { button->Show(); });
    }
    if (!EnergyMeter || EnergyMeter->IsShowing()) return;
    sequence.InsertCallback(sequence.Duration() + 0.05f, [this] { EnergyMeter->Show(); });
}

void AbilityPanel::ShowActiveButtons() { InsertButtons(*_animShowHide.Begin()); }

// The flag is set at once, so that a hero or presentable data arriving during the animation also
// reveals its buttons.
MarbolenTween::Sequence AbilityPanel::Show() {
    _isShowing = true;
    const auto anim = _animShowHide.Begin();
    InsertButtons(*anim);
    anim->Insert(0.15f, MarbolenTween::Shake(*this, {}, 0.2f, {4, 1, 0}));
    return anim;
}

// Shares its animation with Show, so that hiding replaces a reveal still in progress and its
// remaining callbacks can't bring buttons back.
MarbolenTween::Sequence AbilityPanel::Hide() {
    _isShowing = false;
    const auto anim = _animShowHide.Begin();
    anim->InsertCallback(0, [this] {
        for (const auto* buttons : {&ActiveAbilityButtons, &InactiveAbilityButtons}) {
            for (SpecialAbilityButton* const button : *buttons) button->Hide();
        }
        if (EnergyMeter) EnergyMeter->Hide();
    });
    return anim;
}

// The lists are cleared first, so that binding again doesn't leave pointers to earlier buttons.
// The buttons are required, but the meter may be missing, which is why its uses check for null.
void SpecialAbilityPanel::Bind() {
    EnergyMeter = Q<ui::EnergyMeter>();
    Element& buttons = MustQ(*this, "buttons");
    ActiveAbilityButtons.clear();
    InactiveAbilityButtons.clear();
    for (int i = 0; i < MaxAbilityButtons; ++i) {
        const auto add = [&](Element& parent, const char* name,
                             std::vector<SpecialAbilityButton*>& list) {
            auto& button =
                MustQFromInstance<SpecialAbilityButton>(parent, name + std::to_string(i + 1));
            button.OnAbilityButtonPressCallback = UseSpecial(i);
            button.Hide(true);
            list.push_back(&button);
        };
        add(buttons, "player-ability-", ActiveAbilityButtons);
        add(MustQ(buttons, "inactive-buttons"), "player-inactive-ability-", InactiveAbilityButtons);
    }
}

// During a combination the hero is only remembered, and a later one replaces it. The optional
// tells "nobody was tagged in" apart from a pending null entity.
void SpecialAbilityPanel::SetActiveEntity(const IVisualEntityUI* entity) {
    if (_comboEnabled) {
        _pendingTagIn = entity;
    } else {
        AbilityPanel::SetActiveEntity(entity);
    }
}

void SpecialAbilityPanel::ShowActiveButtons() {
    if (!_comboEnabled) AbilityPanel::ShowActiveButtons();
}

// In a combination the energy decides over the partner's buttons instead. A move must be both
// available and affordable.
void SpecialAbilityPanel::UpdateButtonStateFromEnergy() {
    if (!_comboEnabled) return AbilityPanel::UpdateButtonStateFromEnergy();
    for (size_t i = 0; i < InactiveAbilityButtons.size(); ++i) {
        SpecialAbilityButton& button = *InactiveAbilityButtons[i];
        button.SetAbilityEnabled(_combination[i] == CombinationSpecialState::Available &&
                                     IsAffordable(button, CurrentEnergy),
                                 true);
    }
}

void SpecialAbilityPanel::OnCombinationSpecialStateChanged(
    const CombinationSpecialStateData& state) {
    _combination = state;
    const bool isCombo = state != CombinationSpecialStateData{};
    EnableClass("combo-special", isCombo);
    // The exchange stores the new flag before the branches run. The base's SetActiveEntity calls
    // back into the overrides here, which would still act as in a combination if the flag were
    // cleared later.
    if (std::exchange(_comboEnabled, isCombo) != isCombo) {
        if (isCombo) {
            for (auto* const button : ActiveAbilityButtons) button->SetAbilityEnabled(false, true);
        } else if (const auto entity = std::exchange(_pendingTagIn, std::nullopt)) {
            AbilityPanel::SetActiveEntity(*entity);
        } else {
            // The same hero stays active, so the slots are still right and just the buttons' state
            // is restored.
            for (auto* const button : ActiveAbilityButtons) button->Show();
            UpdateButtonStateFromEnergy();
        }
    }
    for (size_t i = 0; i < InactiveAbilityButtons.size(); ++i) {
        SpecialAbilityButton& button = *InactiveAbilityButtons[i];
        // A move that is neither unavailable nor available stays on show, but disabled by the
        // update below.
        if (state[i] != CombinationSpecialState::Unavailable) {
            button.Show();
        } else {
            button.SetAbilityEnabled(false, true);
            button.Hide(button.SlotData().IsEmpty());
        }
    }
    if (isCombo) UpdateButtonStateFromEnergy();
}

// Fills just the active list. The bench list stays empty, so the base's loops over it have no
// effect.
void EnemyPanel::Bind() {
    EnergyMeter = Q<ui::EnergyMeter>();
    if (EnergyMeter) EnergyMeter->IsEnemy = true;
    ActiveAbilityButtons.clear();
    for (int i = 0; i < MaxAbilityButtons; ++i) {
        auto& button = MustQFromInstance<SpecialAbilityButton>(
            *this, "enemy-ability-" + std::to_string(i + 1));
        SetVisible(&button, false);
        ActiveAbilityButtons.push_back(&button);
    }
    Utils::IgnoreDownTheHierarchy(this, true);
}

// Moves the panel up by 15 for fewer than two heroes, and back to 0 otherwise.
void EnemyPanel::AdjustForHeroCount(size_t count) {
    InlineStyle().SetTop(toolkit::Length(count < 2 ? -15 : 0));
}

}  // namespace ui
