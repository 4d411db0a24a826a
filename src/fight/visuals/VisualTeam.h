#pragma once

#include "fight/core/FightUI.h"
#include "fight/visuals/SyncedEventListener.h"
#include "fight/visuals/VisualEntityBase.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/model/Events.h"

namespace fight {

class VisualFighter;

/// A team: its side, its members, and what the HUD shows of it. It isn't visible itself.
class VisualTeam final : public VisualEntityBase, public IVisualTeamUI {
public:
    OBJECT_FIELDS(VisualTeam, VisualEntityBase)

    bool UsePools() const override { return false; }
    std::uint32_t EnemyTeamID() const { return ToID(_enemyTeam); }

    // The members of the team, of which the first is its primary entity. The functions return null
    // if there is no such fighter.
    const std::vector<VisualEntityBase*>& Entities() const { return _entities; }
    VisualFighter* GetFighter(simulation::EntityRef entity) const;
    /// Returns the fighter who is on the field in the displayed frame.
    VisualFighter* GetMainEntity() const;
    VisualFighter* GetBenchedEntity() const;

    float GetEnergy() const;
    float GetMaxEnergy() const;
    bool IsSynergySurgeActive() const;
    /// Returns the index of the highest special for which the team has enough energy, or −1 for
    /// none.
    int GetHighestLevelSpecialIndex() const;

    // Called by `VisualEntityManager`.
    void AddEntity(const Frames& frames, VisualEntityBase& entity);
    void RemoveEntity(VisualEntityBase& entity);
    /// Starts to follow the match.
    void OnMatchStart();

    void UpdateVisualEntity(const Frames& frames) override;
    void UpdateUI(const Frames& frames) override;

    std::uint32_t ID() const override { return VisualEntityBase::ID(); }
    const std::string& PlayerNickName() const override { return _playerNickName; }
    bool IsLocal() const override { return _isLocal; }
    const std::vector<std::uint32_t>& Lineup() const override { return _lineup; }
    const std::vector<IVisualEntityUI*>& UIEntities() const override { return _uiEntities; }
    float Energy() const override { return _energy.Value(); }
    float MaxEnergy() const override { return _maxEnergy.Value(); }
    std::optional<std::uint32_t> ActivePlayerId() const override;
    std::optional<int> HitCount() const override { return _hitCount.Value(); }
    const base::Observable<float>& EnergyObservable() const override { return _energy; }
    const base::Observable<float>& MaxEnergyObservable() const override { return _maxEnergy; }
    const base::Observable<std::optional<int>>& HitCountObservable() const override {
        return _hitCount;
    }
    const base::Observable<ComboProgressionData>& ComboProgressionObservable() const override {
        return _comboProgression;
    }
    const base::Observable<IVisualEntityUI*>& ActiveEntityObservable() const override {
        return _activeEntity;
    }
    const base::Observable<float>& TagInCooldownTimeRemainingObservable() const override {
        return _tagInCooldown;
    }
    /// Returns the remaining share of the cooldown, 0 to 1.
    const base::Observable<float>& TagInCooldownNormalizedTimeRemainingObservable() const {
        return _tagInCooldownShare;
    }
    const base::Observable<UICalloutData>& CalloutTextObservable() const override {
        return _calloutText;
    }
    const base::Observable<UIGameplayAffirmationData>& AffirmationTextObservable() const override {
        return _affirmationText;
    }
    const base::Observable<CombinationSpecialStateData>& CombinationSpecialStateObservable()
        const override {
        return _combinationSpecialState;
    }

protected:
    void OnPostInit(const Frames& frames) override;
    void OnPostDeInit() override;

private:
    void OnResourceChanged(const simulation::EventResourceChanged& event);
    void OnTagOut(const simulation::EventTagOut& event);
    void OnCalloutText(const simulation::EventCalloutText& event);
    void OnGameplayAffirmationText(const simulation::EventUIAffirmationText& event);

    std::vector<VisualEntityBase*> _entities;
    std::vector<std::uint32_t> _lineup;
    std::vector<IVisualEntityUI*> _uiEntities;
    simulation::EntityRef _enemyTeam;
    bool _isLocal = false;
    std::string _playerNickName;
    std::array<simulation::TagInSpecialState, 2> _tagInSpecialState{};

    base::BehaviorSubject<float> _energy, _maxEnergy;
    base::BehaviorSubject<std::optional<int>> _hitCount;
    base::BehaviorSubject<ComboProgressionData> _comboProgression;
    base::BehaviorSubject<IVisualEntityUI*> _activeEntity;
    base::Subject<float> _tagInCooldown, _tagInCooldownShare;
    base::Subject<UICalloutData> _calloutText;
    base::Subject<UIGameplayAffirmationData> _affirmationText;
    base::Subject<CombinationSpecialStateData> _combinationSpecialState;
    std::vector<std::unique_ptr<ISyncedEventListener>> _syncedEventListeners;
};

}  // namespace fight
