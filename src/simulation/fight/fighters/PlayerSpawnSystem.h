#pragma once

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

struct CharacterSetupData;
struct RuntimePlayer;
struct SpecialSetupData;

/// Creates the teams and their fighters from the players' data as soon as all players have joined.
/// All fighters stay on the bench until the match begins. A player without a valid main fighter
/// loses immediately.
class PlayerSpawnSystem : public System, public IOnPlayerAdded {
public:
    void OnPlayerAdded(Frame& f, PlayerRef player, bool firstTime) override;
    /// Spawns all players now, without waiting for those who haven't joined.
    static void SpawnPlayers(Frame& f);

    static constexpr int32_t PlayerRefToTeamID(PlayerRef player) { return player + 1; }

private:
    static void SpawnPlayer(Frame& f, PlayerRef player);
    static EntityRef CreateTeam(Frame& f, int32_t teamID, const RuntimePlayer& player);
    /// Does nothing if the setup has no prototype.
    static void CreateCharacter(Frame& f, const CharacterSetupData& setup, int32_t teamID,
                                EntityRef team, bool isMain);
    static void InitFighterBaseStats(Frame& f, EntityRef fighter);
    static void InitHealth(Frame& f, EntityRef fighter, const CharacterSetupData& setup,
                           bool isMain);
    static void SetUpEnemyTeams(Frame& f);
    static void PostInitPlayers(Frame& f);
    static void SetupSpecials(Frame& f, EntityRef fighter, const CharacterSetupData& setup);

    // Scripts sent by the backend are skipped if they don't exist.

    /// Returns null if the special has no scripts.
    static QListPtr<EntityRef> SetupSpecialScripts(Frame& f, EntityRef fighter,
                                                   const SpecialSetupData& setup,
                                                   const SpecialAttack& special);
    static void SetupServerScripts(Frame& f, EntityRef fighter, const CharacterSetupData& setup);
};

/// Provides scripts with variables that say whether an entity is alive or dead.
class EntityLifecycleVariableSystem : public System,
                                      public IOnComponentAdded<IsAliveComponent>,
                                      public IOnComponentRemoved<IsAliveComponent>,
                                      public IOnComponentAdded<IsDeadComponent>,
                                      public IOnComponentRemoved<IsDeadComponent> {
public:
    void OnAdded(Frame& f, EntityRef entity, IsAliveComponent&) override;
    void OnRemoved(Frame& f, EntityRef entity, IsAliveComponent&) override;
    void OnAdded(Frame& f, EntityRef entity, IsDeadComponent&) override;
    void OnRemoved(Frame& f, EntityRef entity, IsDeadComponent&) override;
};

}  // namespace simulation
