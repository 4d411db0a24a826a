/*
 * Decides whether a review prompt is pushed to a player. The normal and the debug request share
 * one lambda, which consults a flag in the player's SavedAppReview; acknowledging a prompt sets
 * that flag.
 */
#include "localserver/AppReviewService.h"

#include "localserver/Server.h"
#include "localserver/pursuits.pb.h"
#include "publishing/services/appreview/common/appreview.pb.h"
#include "publishing/services/appreview/diagnostic/appreview.methods.h"
#include "publishing/services/appreview/game/v1/appreview.methods.h"

namespace localserver {

using namespace publishing::services::appreview::common;
using namespace publishing::services::appreview::diagnostic;
using namespace publishing::services::appreview::game::v1;

AppReviewService::AppReviewService(Server& server) {
    // The request type is generic because two different messages are passed in. Both must offer
    // bypass_repeat_prompt_delay and trigger_source.
    const auto trigger = [](const auto& request, Player& player) {
        // Pushing a prompt doesn't set the flag, so repeated triggers push again until one is
        // acknowledged. The caller reports the returned value as triggered.
        if (player.State<SavedAppReview>().has_answered() &&
            !request.bypass_repeat_prompt_delay()) {
            return false;
        }
        AppReviewTriggerNotification push;
        push.set_app_review_trigger_source(request.trigger_source());
        player.Push(push);
        return true;
    };
    server.Handle(AppReviewServiceMethods::TriggerPrompt,
                  [trigger](const TriggerPromptRequest& request, Player& player) {
                      TriggerPromptResponse reply;
                      reply.set_triggered(trigger(request, player));
                      return reply;
                  });
    server.Handle(AppReviewServiceMethods::AcknowledgePromptTriggered,
                  [](const auto&, Player& player) {
                      // Nothing here resets this, so later requests need the bypass.
                      player.State<SavedAppReview>().set_has_answered(true);
                      return AcknowledgePromptTriggeredResponse();
                  });
    server.Handle(DebugAppReviewServiceMethods::DebugTriggerPrompt,
                  [trigger](const DebugTriggerPromptRequest& request, Player& player) {
                      DebugTriggerPromptResponse reply;
                      reply.set_triggered(trigger(request, player));
                      return reply;
                  });
}

}  // namespace localserver
