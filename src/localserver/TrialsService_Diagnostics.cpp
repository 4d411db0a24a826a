/*
 * Adds developer calls that resolve a fight, clear a tier or restart it without a fight being
 * played. They use `PlayOpen`, `End` and `Arrange` like the player's calls, so they change the
 * same saved run, points and pips and are refused when the trial is closed.
 */
#include "localserver/Server.h"
#include "localserver/TrialsService.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "trov/assets/trials/client/trials.pb.h"
#include "trov/services/trials/diagnostic/trials.methods.h"

namespace localserver {

using namespace trov::services::trials::diagnostic;

void TrialsService::HandleDiagnostics(Server& server) {
    const auto resolve = [this](Game& game, bool isWon, const Ids& heroIDs) {
        if (game.State.loss_pending()) throw BadRequest("a lost fight must be resolved first");
        *game.Run.mutable_fighters() = heroIDs;
        FightResult result;
        EncounterOpResponse encounter;
        // `End` reads the heroes from the run, which is why they are stored there first, as
        // `Start` would do.
        End(game, isWon, result, encounter);
        DebugResolveFightResponse reply;
        reply.set_won(result.won());
        reply.set_points_earned(result.points_earned());
        reply.set_points_lost(result.points_lost());
        reply.set_cleared_tier(result.cleared_tier());
        return reply;
    };
    // The helper is captured by value because it is a local variable, and the handler is called
    // after this method has returned.
    server.Handle(DebugTrialsServiceMethods::DebugResolveFight,
                  [this, resolve](const DebugResolveFightRequest& request, Player& player) {
                      Game game = PlayOpen(player, request.trial_i_d());
                      return resolve(game, request.win(), request.hero_i_ds());
                  });
    server.Handle(DebugTrialsServiceMethods::DebugAdvanceTier,
                  [this, resolve](const DebugAdvanceTierRequest& request, Player& player) {
                      DebugResolveFightResponse reply;
                      // Each win advances the run by one fight, so the loop ends with the tier's
                      // last one: from index 1 of three fights, it wins twice. The heroes lose
                      // pips on the way, so later wins can pay less.
                      while (!reply.cleared_tier()) {
                          Game game = PlayOpen(player, request.trial_i_d());
                          const auto won = resolve(game, true, request.hero_i_ds());
                          reply.set_won(true);
                          reply.set_points_earned(reply.points_earned() + won.points_earned());
                          reply.set_cleared_tier(won.cleared_tier());
                      }
                      return reply;
                  });
    server.Handle(DebugTrialsServiceMethods::DebugRerollTier,
                  [this](const DebugRerollTierRequest& request, Player& player) {
                      const Game game = PlayOpen(player, request.trial_i_d());
                      // Only the position in the tier goes back. The points at risk, the streak
                      // and the heroes' pips stay.
                      game.State.set_fight(0);
                      Arrange(game);
                      return DebugRerollTierResponse();
                  });
}

}  // namespace localserver
