/*
 * Follows one team in the simulation and publishes its state through subjects that the HUD
 * observes. `OnPostInit` settles side and ownership, after which members arrive through
 * `AddEntity`. `OnMatchStart` registers event listeners and seeds the energy and active fighter;
 * from then on `UpdateUI` drives the listeners, and their handlers push changes into the subjects.
 * Tag-in states and cooldowns come without events: they are read from the frames on each update.
 */
#include "fight/visuals/VisualTeam.h"

#include <algorithm>

#include "engine/core/Node.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualTeamManager.h"
#include "simulation/fight/effects/PresentedEffects.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/Strings.h"
#include "simulation/setup/RuntimeConfig.h"
#include "simulation/variables/VariableConstants.h"

namespace fight {

using simulation::SessionMode;
namespace Variable = simulation::VariableConstants;

void VisualTeam::OnPostInit(const Frames& frames) {
    const auto& team = frames.Curr->Get<simulation::TeamComponent>(EntityRef());
    const simulation::PlayerRef player =
        frames.Curr->Get<simulation::PlayerLink>(EntityRef()).Player;
    const simulation::Session& game = *LattixUtils::GetLattixGame();
    _enemyTeam = team.EnemyTeam;
    // In online fights, the team of the local player is always on the left.
    const bool isFirst = team.TeamID == 1;
    const bool isOnline = game.Mode() == SessionMode::Multiplayer;
    // Outside of multiplayer, every team counts as local.
    _isLocal = !isOnline || game.IsLocalPlayer(player);
    SetSide((isOnline ? _isLocal : isFirst) ? PlayerSide::Left : PlayerSide::Right);
    // Online, a local team with ID 2 goes left and a remote one with ID 1 goes right, so both are
    // swapped. If the local team has ID 1, neither is.
    SetSwapped(isOnline && _isLocal != isFirst);
    const auto* data = frames.Curr->Context().RuntimePlayer<simulation::RuntimePlayer>(player);
    _playerNickName = data ? data->NickName : "";
    if (const GameBehaviour* const fight = GameBehaviour::Instance()) {
        // Registration comes last, so the manager receives a team whose side, locality and
        // nickname are already set.
        fight->TeamManager()->RegisterTeam(*this);
    }
}

void VisualTeam::OnPostDeInit() {
    // The handlers capture `this`, so they mustn't outlive the team's time in use.
    _syncedEventListeners.clear();
    const GameBehaviour* const fight = GameBehaviour::Instance();
    if (fight && fight->TeamManager()) fight->TeamManager()->UnregisterTeam(*this);
}

// Order matters: the first entity added is the primary one. The lists hold plain pointers without
// ownership, so an entity has to be removed before it is destroyed.
void VisualTeam::AddEntity(const Frames& frames, VisualEntityBase& entity) {
    _entities.push_back(&entity);
    _lineup.push_back(entity.ID());
    if (entity.VisualFighterUI()) _uiEntities.push_back(&entity);
    entity.OnAddedToTeam(frames, *this);
}

void VisualTeam::RemoveEntity(VisualEntityBase& entity) {
    std::erase(_entities, &entity);
    std::erase(_lineup, entity.ID());
    std::erase(_uiEntities, &entity);
    // Without this, observers and `ActivePlayerId` would keep a pointer to an entity that has
    // left.
    if (_activeEntity.Value() == &entity) _activeEntity.OnNext(nullptr);
}

VisualFighter* VisualTeam::GetFighter(simulation::EntityRef entity) const {
    const auto found = std::find_if(_entities.begin(), _entities.end(),
                                    [&](const auto* one) { return one->EntityRef() == entity; });
    // The cast also gives null for a member that isn't a fighter.
    return found == _entities.end() ? nullptr : dynamic_cast<VisualFighter*>(*found);
}

VisualFighter* VisualTeam::GetMainEntity() const {
    const simulation::Frame* const f = LattixUtils::GetInterpolatedPredictedFrame();
    return f ? GetFighter(simulation::TeamUtils::GetMainFighter(*f, EntityRef())) : nullptr;
}

VisualFighter* VisualTeam::GetBenchedEntity() const {
    const simulation::Frame* const f = LattixUtils::GetInterpolatedPredictedFrame();
    return f ? GetFighter(simulation::TeamUtils::GetBenchFighter(*f, EntityRef())) : nullptr;
}

// Reads the verified frame, while `GetMainEntity` uses the predicted one, so
// `GetHighestLevelSpecialIndex` combines both.
float VisualTeam::GetEnergy() const {
    return GetVariableFloat(LattixUtils::GetVerifiedFrame(), Variable::energy);
}

float VisualTeam::GetMaxEnergy() const {
    return GetVariableFloat(LattixUtils::GetVerifiedFrame(), Variable::max_energy);
}

bool VisualTeam::IsSynergySurgeActive() const {
    return GetVariableBool(LattixUtils::GetInterpolatedPredictedFrame(), Variable::synergy_surge);
}

int VisualTeam::GetHighestLevelSpecialIndex() const {
    const VisualFighter* const main = GetMainEntity();
    // Tries the most expensive index first. If the specials cost 100, 200 and 300 and the team has
    // 250, index 2 fails and 1 is returned; with 50, the loop ends at −1. Without a main fighter
    // it starts at −1, so `main` is never dereferenced.
    int index = main ? 2 : -1;
    while (index >= 0 && main->GetEnergyRequiredForSpecial(index) > GetEnergy()) --index;
    return index;
}

std::optional<std::uint32_t> VisualTeam::ActivePlayerId() const {
    const IVisualEntityUI* const active = _activeEntity.Value();
    return active ? std::optional(active->ID()) : std::nullopt;
}

void VisualTeam::OnMatchStart() {
    // Lets a repeated call replace the handlers instead of doubling them.
    _syncedEventListeners.clear();
    // `E` is deduced from the `std::function` type, which is why the lambdas below are wrapped in
    // one.
    const auto listen = [this]<class E>(std::function<void(const E&)> handler) {
        _syncedEventListeners.push_back(
            std::make_unique<SyncedEventListener<E>>(std::move(handler)));
    };
    // The handlers copy this local lambda, since they run after the function has returned.
    const auto isOurs = [this](simulation::EntityRef team) { return team == EntityRef(); };
    listen(std::function([=, this](const simulation::EventTagOut& event) {
        if (isOurs(event.Team)) OnTagOut(event);
    }));
    listen(std::function([=, this](const simulation::EventCalloutText& event) {
        if (isOurs(event.Team)) OnCalloutText(event);
    }));
    listen(std::function([=, this](const simulation::EventUIAffirmationText& event) {
        if (isOurs(event.Team)) OnGameplayAffirmationText(event);
    }));
    listen(std::function([=, this](const simulation::EventResourceChanged& event) {
        if (isOurs(event.Entity)) OnResourceChanged(event);
    }));
    listen(std::function([=, this](const simulation::EventHitStreakChanged& event) {
        if (isOurs(event.Team)) _hitCount.OnNext(event.TeamStreak);
    }));
    // This event names a fighter and no team, so membership decides whether it is ours.
    listen(std::function([this](const simulation::EventComboProgressionEnded& event) {
        if (!GetFighter(event.Fighter)) return;
        _comboProgression.OnNext(
            {event.NumLightAttacks, event.NumMediumAttacks, event.DidHeavy, event.DidTagIn});
    }));
    // The maximum goes out first, so whoever reacts to the energy already finds the matching
    // `MaxEnergy`.
    _maxEnergy.OnNext(GetVariableFloat(FirstFrame(), Variable::max_energy));
    _energy.OnNext(GetVariableFloat(FirstFrame(), Variable::energy));
    // The displayed frame may be older than the fighter.
    const simulation::Frame* const f = FirstFrame();
    _activeEntity.OnNext(f ? GetFighter(simulation::TeamUtils::GetMainFighter(*f, EntityRef()))
                           : nullptr);
}

void VisualTeam::OnTagOut(const simulation::EventTagOut& event) {
    VisualFighter* const fighter = GetFighter(event.TagInEntity);
    GameBehaviour* const fight = GameBehaviour::Instance();
    if (fighter && fight) {
        fight->RenderingPriority().SetFighterPriority(
            Side(), fighter->IsPrimary() ? FighterPriority::Primary : FighterPriority::Secondary);
    }
    // The fighter coming in becomes the active one, or null if he isn't a member.
    _activeEntity.OnNext(fighter);
}

void VisualTeam::OnCalloutText(const simulation::EventCalloutText& event) {
    const simulation::Frame& f = *LattixUtils::GetVerifiedFrame();
    if (const auto* const data = f.FindAsset(event.CalloutData)) {
        // The cast relies on both enums using the same numbers. An asset that isn't found shows no
        // callout.
        _calloutText.OnNext(
            {data->Message, data->IconAddress, static_cast<CalloutType>(data->Type)});
    }
}

void VisualTeam::OnGameplayAffirmationText(const simulation::EventUIAffirmationText& event) {
    const simulation::Frame& f = *LattixUtils::GetVerifiedFrame();
    if (const auto* const data = f.FindAsset(event.AffirmationData)) {
        _affirmationText.OnNext({data->Message, data->AudioEventPath});
    }
}

// Changes of other variables are ignored.
void VisualTeam::OnResourceChanged(const simulation::EventResourceChanged& event) {
    if (event.Variable == Variable::energy) _energy.OnNext(event.Value.ToFloat());
    if (event.Variable == Variable::max_energy) _maxEnergy.OnNext(event.Value.ToFloat());
}

void VisualTeam::UpdateVisualEntity(const Frames& frames) {
    simulation::Frame& f = ForQuery(frames.Prev ? *frames.Prev : *frames.Curr);
    // Keeps the last states if the chosen frame doesn't have the team.
    if (!f.Has<simulation::TeamComponent>(EntityRef())) return;
    const auto before = _tagInSpecialState;
    for (int i = 0; i < 2; ++i) {
        _tagInSpecialState[i] = simulation::TeamUtils::GetTagInSpecialState(f, EntityRef(), i);
    }
    // Observers hear only of changes, so states equal to the initial ones aren't announced at the
    // start.
    if (_tagInSpecialState == before) return;
    const auto& [first, second] = _tagInSpecialState;
    _combinationSpecialState.OnNext({static_cast<CombinationSpecialState>(first),
                                     static_cast<CombinationSpecialState>(second)});
}

void VisualTeam::UpdateUI(const Frames& frames) {
    // Handlers mustn't call `OnMatchStart` from here, as it clears the list being iterated.
    for (const auto& listener : _syncedEventListeners) listener->Update(frames);
    const float remaining = GetVariableFloat(&frames.Shown(), Variable::remaining_tag_team_cd);
    const float longest = GetVariableFloat(&frames.Shown(), Variable::last_tag_max_cd);
    _tagInCooldown.OnNext(remaining);
    // With 3 remaining of 12, the share is 0.25. The check prevents a division by zero.
    _tagInCooldownShare.OnNext(longest > 0 ? remaining / longest : 1);
}

}  // namespace fight
