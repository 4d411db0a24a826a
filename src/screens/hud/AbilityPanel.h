#pragma once

#include "fight/core/FightUI.h"
#include "screens/hud/Meters.h"
#include "screens/hud/SpecialAbilityButton.h"
#include "ui/core/store/FightRecords.h"

namespace ui {

/// The special moves of a side: the two of its hero in play, and how much energy there is for them.
class AbilityPanel : public VisualElementWithSubscriptions {
public:
    using FighterData = std::optional<PresentableFighterData>;

    /// Null changes nothing.
    void SetTeam(const fight::IVisualTeamUI* team);
    /// The icons of the side's heroes, the first one's first.
    void SetFighterPresentables(FighterData starter, FighterData bench);

    MarbolenTween::Sequence Show();
    MarbolenTween::Sequence Hide();
    bool IsShowing() const { return _isShowing; }

protected:
    void Dispose() override;

    virtual void SetActiveEntity(const fight::IVisualEntityUI* entity);
    virtual void AdjustForHeroCount(size_t count) {}
    /// The buttons of the hero in play come in one after the other.
    virtual void ShowActiveButtons();
    virtual void OnCombinationSpecialStateChanged(const fight::CombinationSpecialStateData& state) {
    }
    /// Each is enabled while there is energy for it.
    virtual void UpdateButtonStateFromEnergy();
    static bool IsAffordable(const SpecialAbilityButton& button, float energy) {
        return !button.SlotData().IsEmpty() && button.SlotData().Cost <= energy;
    }

    // The second ones show the moves of the hero who isn't in play.
    std::vector<SpecialAbilityButton*> ActiveAbilityButtons, InactiveAbilityButtons;
    ui::EnergyMeter* EnergyMeter = nullptr;
    float CurrentEnergy = -1;

private:
    struct Hero {
        const fight::IVisualEntityUI* Entity;  // only to know it by
        std::vector<float> Costs;
    };

    void SetEnergyValue(float value);
    void UpdateButtons();
    void ShowSlots(const std::vector<SpecialAbilityButton*>& buttons, size_t hero) const;
    void InsertButtons(engine::Sequence& sequence);

    std::vector<Hero> _heroes;
    FighterData _presentables[2];
    const fight::IVisualEntityUI* _activeEntity = nullptr;
    float _maxEnergy = 400;
    bool _isShowing = false;
    Animation _animShowHide{*this};
    base::DisposableCollection _teamSubs;
};

/// The player's. While his heroes can fight together, the partner's moves stand beside his own,
/// which are locked, and who has been tagged in takes over when that is over.
class SpecialAbilityPanel final : public AbilityPanel {
protected:
    void Bind() override;
    void SetActiveEntity(const fight::IVisualEntityUI* entity) override;
    void ShowActiveButtons() override;
    void OnCombinationSpecialStateChanged(const fight::CombinationSpecialStateData& state) override;
    void UpdateButtonStateFromEnergy() override;

private:
    fight::CombinationSpecialStateData _combination{};
    bool _comboEnabled = false;
    std::optional<const fight::IVisualEntityUI*> _pendingTagIn;
};

/// The opponent's special moves, which are only to be seen.
class EnemyPanel final : public AbilityPanel {
protected:
    void Bind() override;
    void AdjustForHeroCount(size_t count) override;
};

}  // namespace ui
