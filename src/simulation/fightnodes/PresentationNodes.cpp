/*
 * Passes display requests from scripts to the presentation in two ways. Action nodes raise a
 * one-time event on the frame and then continue the flow. State nodes put a component on their
 * state entity in TryBegin, and two of them refresh it in HandleUpdate while they are active. An
 * event can come back null, so its fields are filled in only after a check.
 */
#include "simulation/fightnodes/PresentationNodes.h"

#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/model/Events.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

void ShowCalloutTextNode::Execute(ExecutionContext& ctx) const {
    if (!Target) return;
    const Frame& f = ctx.F;
    EntityRef entity = ctx.GetEntity(Target);
    const auto* fighter = f.TryGet<FighterComponent>(entity);
    // The main fighter is replaced by its team entity. Any other fighter, or an entity that isn't
    // a fighter, is sent as it is, so the event's Team field can hold something other than a team.
    if (fighter && TeamUtils::GetMainFighter(f, fighter->Team) == entity) entity = fighter->Team;
    // An empty entity raises no event, but the flow still continues.
    if (entity) {
        if (auto* event = ctx.F.Event<EventCalloutText>()) {
            event->Team = entity;
            event->CalloutData = CalloutData;
        }
    }
    ctx.Flow(Out);
}

// Unlike the callout, this maps every fighter to its team, whether or not it is the main one.
// Other entities are passed on unchanged.
void ShowUIAffirmationNode::Execute(ExecutionContext& ctx) const {
    if (!Target) return;
    const EntityRef entity = ctx.GetEntity(Target);
    const auto* fighter = ctx.F.TryGet<FighterComponent>(entity);
    if (auto* event = ctx.F.Event<EventUIAffirmationText>()) {
        event->Team = fighter ? fighter->Team : entity;
        event->AffirmationData = AffirmationData;
    }
    ctx.Flow(Out);
}

// Sends a fixed state and doesn't flip the current one, so running the node twice has the same
// result as running it once.
void ToggleHudVisibilityActionNode::Execute(ExecutionContext& ctx) const {
    if (auto* event = ctx.F.Event<EventSetHudVisibility>()) event->Visibility = ToggleHud;
    ctx.Flow(Out);
}

// Returns false before Set if the icon or target is missing, so no component is left on the state
// entity.
bool ShowUIIconStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    if (!Icon || !Target) return false;
    ctx.F.Set(stateEntity,
              ActiveShowUIIconComponent{.Data = Icon,
                                        .Progress = ctx.TryGetFP(Progress).value_or(FP(0)),
                                        .Target = ctx.GetEntity(Target)});
    return true;
}

void ShowUIIconStateNode::HandleUpdate(ExecutionContext& ctx, EntityRef,
                                       ActiveShowUIIconComponent& state) const {
    // Keeps the last progress when the input yields no value; the gauge below falls back to 0
    // instead.
    if (const auto progress = ctx.TryGetFP(Progress)) state.Progress = *progress;
}

bool ShowUIGaugeStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    if (!Data || !Target) return false;
    ActiveShowUIGaugeComponent state{.Data = Data, .Target = ctx.GetEntity(Target)};
    // Fills in the changing fields of the local state with the same code as later updates, so the
    // component is complete when Set stores it.
    HandleUpdate(ctx, stateEntity, state);
    ctx.F.Set(stateEntity, state);
    return true;
}

// Reads all three inputs anew on each update. An input without a value returns to its default:
// progress 0, Inactive, one pip. Data and Target stay as they were at the start.
void ShowUIGaugeStateNode::HandleUpdate(ExecutionContext& ctx, EntityRef,
                                        ActiveShowUIGaugeComponent& state) const {
    state.Progress = ctx.TryGetFP(Progress).value_or(FP(0));
    state.CurrentState =
        ctx.TryGetEnum32<UIGaugeState>(CurrentState).value_or(UIGaugeState::Inactive);
    state.NumPips = ctx.TryGetEnum32(NumPips).value_or(1);
}

// The portrait state is a fixed setting of the node, so only the target has to be present. It is
// read once, when the state begins.
bool SetCharacterPortraitStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    if (!Target) return false;
    ctx.F.Set(stateEntity, ActiveSetCharacterPortraitComponent{.PortraitState = State,
                                                               .Target = ctx.GetEntity(Target)});
    return true;
}

// Begins unconditionally and stores the entity that the input yields at that moment.
bool FighterRenderPriorityStateNode::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    ctx.F.Set(stateEntity, ActiveFighterRenderPriorityComponent{.PriorityTarget =
                                                                    ctx.GetEntity(PriorityTarget)});
    return true;
}

}  // namespace simulation
