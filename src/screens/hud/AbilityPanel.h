#pragma once

#include "fight/core/FightUI.h"
#include "screens/hud/Meters.h"
#include "screens/hud/SpecialAbilityButton.h"
#include "ui/core/store/FightRecords.h"

namespace ui {

/// Shows a team's energy and the two special moves of its active hero.
class AbilityPanel : public VisualElementWithSubscriptions {
public:
    using FighterData = std::optional<PresentableFighterData>;

    /// Null keeps the content, but stops following the previous team.
    void SetTeam(const fight::IVisualTeamUI* team);
    /// Sets the data from which the panel takes the icons of the special moves.
    void SetFighterPresentables(FighterData starter, FighterData bench);

    MarbolenTween::Sequence Show();
    MarbolenTween::Sequence Hide();
    bool IsShowing() const { return _isShowing; }

protected:
    void Dispose() override;

    virtual void SetActiveEntity(const fight::IVisualEntityUI* entity);
    virtual void AdjustForHeroCount(size_t count) {}
    /// Reveals the active hero's buttons one after the other.
    virtual void ShowActiveButtons();
    virtual void OnCombinationSpecialStateChanged(const fight::CombinationSpecialStateData& state) {
    }
    /// Enables the buttons whose moves the team has enough energy for.
    virtual void UpdateButtonStateFromEnergy();
    static bool IsAffordable(const SpecialAbilityButton& button, float energy) {
        return !button.SlotData().IsEmpty() && button.SlotData().Cost <= energy;
    }

    // The inactive buttons show the moves of the hero on the bench.
    std::vector<SpecialAbilityButton*> ActiveAbilityButtons, InactiveAbilityButtons;
    ui::EnergyMeter* EnergyMeter = nullptr;
    float CurrentEnergy = -1;

private:
    struct Hero {
        const fight::IVisualEntityUI* Entity;  // used only for comparison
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

/// The player's panel. While both heroes can fight together, the partner's moves appear beside the
/// active hero's own, which are disabled. A hero who is tagged in meanwhile takes over when that
/// ends.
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

/// The opponent's panel, which can't be pressed.
class EnemyPanel final : public AbilityPanel {
protected:
    void Bind() override;
    void AdjustForHeroCount(size_t count) override;
};

}  // namespace ui
