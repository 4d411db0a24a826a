/*
 * Drives the systems over a frame: `Start` fills the globals and initializes everything once, and
 * `Tick` then applies the input and updates the enabled systems in list order. Destroyed entities
 * are committed after each step, not just at the end of the tick.
 */
#include "simulation/core/Simulation.h"

#include "simulation/core/Prototypes.h"
#include "simulation/core/Rules.h"
#include "simulation/core/System.h"

namespace simulation {

Simulation::Simulation(const GameRules& rules, AssetDatabase& assets,
                       std::shared_ptr<const RuntimeConfigBase> config, int updateRate)
    : _context(rules, assets, std::move(config), updateRate) {}

void Simulation::Start(Frame& f) {
    const auto& config = _context.RuntimeConfig<RuntimeConfigBase>();
    Globals& globals = f.Globals();
    globals.Map = config.Map;
    globals.DeltaTime = FP(1) / _context.UpdateRate;
    // Without the cast, a negative seed would be sign-extended: -1 becomes 4294967295 here.
    globals.RngSession.State = static_cast<uint32_t>(config.Seed);
    for (size_t i = 0; i < _context.Systems().size(); ++i) globals.Systems.Set(static_cast<int>(i));

    _context.Rules.InitUser(f);
    f.CommitDestroyed();
    for (const auto& system : _context.Systems()) {
        system->OnInit(f);
        f.CommitDestroyed();
    }
    // Comes after every `OnInit`, so the handlers belong to initialized systems.
    if (globals.Map) f.Signal(&IOnMapChanged::OnMapChanged, AssetRef<Map>());
    f.CommitDestroyed();
}

void Simulation::Tick(Frame& f, const TickInput& input, bool isVerified) {
    f.BeginTick(input, isVerified);
    // The player data is kept in the context, which doesn't roll back, so only verified ticks may
    // change it.
    for (PlayerRef player = 0; isVerified && player < _context.PlayerCount; ++player) {
        const auto& added = input.Players[player].Added;
        if (!added) continue;
        // Must be determined before `SetRuntimePlayer` stores the data.
        const bool firstTime = !_context.RuntimePlayer<RuntimePlayerBase>(player);
        _context.SetRuntimePlayer(player, added);
        f.Signal(&IOnPlayerAdded::OnPlayerAdded, player, firstTime);
        f.CommitDestroyed();
    }
    const auto& systems = _context.Systems();
    for (size_t i = 0; i < systems.size(); ++i) {
        if (!f.Globals().Systems.IsSet(static_cast<int>(i))) continue;
        systems[i]->Update(f);
        f.CommitDestroyed();
    }
}

void Simulation::RolledBack(Frame& f) {
    for (const auto& system : _context.Systems()) system->OnRollback(f);
}

}  // namespace simulation
