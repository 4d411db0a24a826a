#pragma once

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

struct CharacterSetupData;
struct RuntimePlayer;
struct SpecialSetupData;

/// Makes the teams and their fighters of what the players bring, once all players are there.
/// Everybody waits on the bench until the match begins. Who can't fight has lost at once.
class PlayerSpawnSystem : public System, public IOnPlayerAdded {
public:
    void OnPlayerAdded(Frame& f, PlayerRef player, bool firstTime) override;
    /// Doesn't wait for those who haven't come.
    static void SpawnPlayers(Frame& f);

    static constexpr int32_t PlayerRefToTeamID(PlayerRef player) { return player + 1; }

private:
    static void SpawnPlayer(Frame& f, PlayerRef player);
    static EntityRef CreateTeam(Frame& f, int32_t teamID, const RuntimePlayer& player);
    /// Without a prototype there is no such fighter.
    static void CreateCharacter(Frame& f, const CharacterSetupData& setup, int32_t teamID,
                                EntityRef team, bool isMain);
    static void InitFighterBaseStats(Frame& f, EntityRef fighter);
    static void InitHealth(Frame& f, EntityRef fighter, const CharacterSetupData& setup,
                           bool isMain);
    static void SetUpEnemyTeams(Frame& f);
    static void PostInitPlayers(Frame& f);
    static void SetupSpecials(Frame& f, EntityRef fighter, const CharacterSetupData& setup);

    // Scripts that the backend sent are left out if they aren't there.

    /// Null if the special has none.
    static QListPtr<EntityRef> SetupSpecialScripts(Frame& f, EntityRef fighter,
                                                   const SpecialSetupData& setup,
                                                   const SpecialAttack& special);
    static void SetupServerScripts(Frame& f, EntityRef fighter, const CharacterSetupData& setup);
};

/// Tells scripts who is alive and who is dead.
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
