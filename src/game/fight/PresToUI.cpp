/*
 * Carries the fight to the interface by two routes. Spawned fighters reach the UI store through a
 * subscription made in the constructor, while simulation events arrive through listeners that
 * OnMatchStart creates and OnFrame updates. A change of health becomes a number on the HUD at once
 * or, if it has a duration, is summed per fighter until OnFrame hands the sums over. OnFrame also
 * sends the countdown and the remaining match time.
 */
#include "game/fight/PresToUI.h"

#include "engine/core/Node.h"
#include "engine/graphics/Camera.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualWorld.h"
#include "screens/hud/Hud.h"
#include "simulation/fight/fighters/MatchSystems.h"
#include "simulation/fight/fighters/Pets.h"
#include "simulation/fight/fighters/WorldStates.h"
#include "simulation/setup/RuntimeConfig.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

namespace game {

using simulation::EventDamageEvent, simulation::EventHealEvent, simulation::HitResultFlags;
using simulation::WorldStateType;
using ui::HudStateManager;

namespace {

bool Has(HitResultFlags flags, HitResultFlags flag) {
    return (static_cast<int32_t>(flags) & static_cast<int32_t>(flag)) != 0;
}

// Null stands for healing. Mitigation is tested before a critical hit, so a hit with both Blocked
// and Crit counts as Mitigated, although OnHealthModified still sets IsCrit for it.
ui::NumberType TypeOf(const EventDamageEvent* damage) {
    if (!damage) return ui::NumberType::Healing;
    using enum HitResultFlags;
    if (Has(damage->HitFlags, Blocked) || Has(damage->HitFlags, Glancing)) {
        return ui::NumberType::Mitigated;
    }
    return Has(damage->HitFlags, Crit) ? ui::NumberType::Critical : ui::NumberType::Basic;
}

/// Rounds up to whole seconds, so that a countdown shows 0 only at its end.
int Seconds(simulation::FP time) { return static_cast<int>(std::ceil(time.ToFloat())); }

}  // namespace

PresToUI::PresToUI(fight::VisualEntityManager& entities) : _entities(entities) {
    _subs.Add(entities.OnSpawn().Subscribe([](const fight::VisualEntityBase* entity) {
        const auto* const fighter = dynamic_cast<const fight::VisualFighter*>(entity);
        // Other entities spawn through the same event and are skipped. A fighter without a
        // presentable is still dispatched, with an empty name and colour.
        if (!fighter) return;
        const simulation::FighterPresentable* const shown = fighter->Presentable();
        ui::GameUIManager::Instance().Store.Dispatch(
            ui::SetEntityPresentables(fighter->ID(), shown ? shown->CharacterName : "",
                                      shown ? shown->CharacterPrimaryColour : ""));
    }));
}

void PresToUI::OnMatchStart() {
    // Dropping the old listeners first keeps a second match start from handling each event twice.
    _listeners.clear();
    _listeners.push_back(std::make_unique<fight::SyncedEventListener<EventDamageEvent>>(
        [this](const EventDamageEvent& event) { OnHealthModified(event, &event); }));
    // The null pointer is what marks the event as healing in OnHealthModified.
    _listeners.push_back(std::make_unique<fight::SyncedEventListener<EventHealEvent>>(
        [this](const EventHealEvent& event) { OnHealthModified(event, nullptr); }));
    using simulation::EventSetHudVisibility;
    _listeners.push_back(std::make_unique<fight::SyncedEventListener<EventSetHudVisibility>>(
        [](const EventSetHudVisibility& event) { ui::Hud::SetVisibility(event.Visibility); }));
}

void PresToUI::OnHealthModified(const simulation::EventModifyHealthEvent& event,
                                const EventDamageEvent* damage) {
    const float amount = event.Amount.ToFloat();
    const auto* const fighter = _entities.GetVisualEntity<fight::VisualFighter>(event.Target);
    if (!fighter || fighter->IsBenched()) return;
    FlyUps& overTime = damage ? _damageOverTime : _healingOverTime;
    // Only the first event with a duration builds a number; later ones for the same fighter just
    // add to its amount. Amounts of 2, 3 and 1.5 give a single 6.5, with the position and type of
    // the first. Instant changes skip this and get a number each.
    if (const auto known = overTime.find(fighter->ID());
        event.HasDuration && known != overTime.end()) {
        known->second.Amount += amount;
        return;
    }
    const engine::Camera* const camera = engine::Camera::Main();
    // Without a main camera there is no screen position, so the change gets no number.
    if (!camera) return;
    const engine::Vector3 seen = camera->WorldToScreen(fighter->SceneNode().Position());
    const ui::FlyUpData number{.Amount = amount,
                               .Id = fighter->ID(),
                               .Kind = damage ? ui::FlyUpKind::Damage : ui::FlyUpKind::Heal,
                               .Type = TypeOf(damage),
                               .Side = fighter->Side() == fight::PlayerSide::Left
                                           ? ui::NumberSide::Left
                                           : ui::NumberSide::Right,
                               .Position = {seen.x, seen.y},
                               .IsCrit = damage && Has(damage->HitFlags, HitResultFlags::Crit)};
    // A number with a duration waits in the map for OnFrame. An instant one is shown now, or
    // dropped if there is no HUD yet.
    if (event.HasDuration) {
        overTime.emplace(number.Id, number);
    } else if (HudStateManager::IsInitialized()) {
        HudStateManager::Instance().AddFlyUp(number);
    }
}

int PresToUI::CountdownSeconds(const simulation::Frame& f) const {
    const auto* const world =
        f.TryGet<simulation::FSMComponent>(f.SingletonEntity<simulation::WorldComponent>());
    const auto* const context =
        f.TryGetSingleton<simulation::WorldStateCountdownContextComponent>();
    if (!world || !context) return 0;
    const auto* const state = dynamic_cast<const simulation::WorldStateCountdown*>(
        simulation::WorldStateMachine::Get(f, *world).GetState(
            static_cast<int32_t>(WorldStateType::Countdown)));
    // With a CountdownTime of 3 and a Time of 0.4, the remaining 2.6 is shown as 3; at a Time of 3
    // the result is 0.
    return state ? Seconds(state->CountdownTime - context->Time) : 0;
}

void PresToUI::OnFrame(const fight::Frames& frames) {
    // Listeners come before the checks below, so events are handled even while there is no HUD,
    // and the sums are filled before they are handed over at the end.
    for (const auto& listener : _listeners) listener->Update(frames);
    if (!_entities.GetSingletonVisualEntity<fight::VisualWorld>()) return;
    if (!HudStateManager::IsInitialized()) return;
    HudStateManager& hud = HudStateManager::Instance();
    // The previous frame is preferred. Curr is read only when Prev is null, and must then be set.
    const simulation::Frame& f = frames.Prev ? *frames.Prev : *frames.Curr;
    const WorldStateType state = simulation::WorldStateMachine::GetWorldState(f);
    const int countdown = state == WorldStateType::Countdown ? CountdownSeconds(f) : 0;
    // The exchange stores the new value and compares the old one, so the HUD hears only of
    // changes: 3, 3, 2 causes two updates. Leaving the countdown state gives 0, which is sent
    // once. Nothing is stored while the HUD is missing, so a change is still noticed later.
    if (std::exchange(_countdown, countdown) != countdown) hud.UpdateCountdown(countdown);

    using enum WorldStateType;
    if (state != Fight && state != KO && state != TimeOver) return;
    const simulation::FP limit =
        f.Context().RuntimeConfig<simulation::RuntimeConfig>().TimeLimitSeconds;
    // A limit of 0 sends no match time. Otherwise the remaining time is shown: a limit of 99 at a
    // match time of 10.2 leaves 88.8, shown as 89.
    if (limit > 0) {
        hud.UpdateMatchTime(Seconds(limit - simulation::MatchTimerSystem::GetMatchTime(f)));
    }
    for (FlyUps* const numbers : {&_damageOverTime, &_healingOverTime}) {
        for (const auto& [id, number] : *numbers) hud.AddFlyUp(number);
        // Once the map is empty, the next event with a duration builds a new number at the
        // fighter's current position.
        numbers->clear();
    }
}

}  // namespace game
