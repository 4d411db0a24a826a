/*
 * Turns a change of a team's energy into one OnEnergyBarChanged message for each whole bar
 * crossed, and sends nothing if the scope isn't a team or no positive EnergyPerBar is set.
 */
#include "simulation/fight/messages/EnergyBarListener.h"

#include "simulation/fight/combat/HitDamageInfo.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/scripts/messages/GameMessageService.h"

namespace simulation {

void EnergyBarChangedVariableListener::OnVariableChanged(Frame& f, EntityRef scope, EntityRef,
                                                         AssetRef<VariableDef>,
                                                         const TrovVariable& oldValue,
                                                         const TrovVariable& newValue) const {
    using namespace GameMessageConstants;
    const HitDamageInfo* tuning = HitDamageInfo::Get(f);
    const FP perBar = tuning ? tuning->EnergyPerBar : FP();
    if (!f.Has<TeamComponent>(scope) || perBar <= 0) return;
    const FP max = Variables(f).GetFloat(f, scope, VariableConstants::max_energy);
    const auto barsOf = [&](const TrovVariable& energy) {
        // Energy beyond the maximum adds no bars: with 100 per bar and a maximum of 300, 900
        // counts as 3.
        return FloorToInt(Clamp(energy.GetFP(), 0, max) / perBar);
    };
    const int32_t after = barsOf(newValue);
    // Steps up or down by one, so going from 2 bars to 0 sends 2 to 1, then 1 to 0.
    for (int32_t bars = barsOf(oldValue); bars != after;) {
        const int32_t previous = bars;
        bars += bars < after ? 1 : -1;
        GameMessages(f).Send(f, scope, OnEnergyBarChanged,
                             {{ARG_OnEnergyBar_PreviousBars, FP(previous)},
                              {ARG_OnEnergyBar_CurrentBars, FP(bars)}});
    }
}

}  // namespace simulation
