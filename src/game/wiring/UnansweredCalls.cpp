/*
 * Decides the fate of calls that got no response. Decide first looks the method up in a fixed
 * table: a method that isn't listed there fails at once with its error. For a listed one it moves
 * to the main thread, shows a dialog through Offer and suspends until a button completes or
 * cancels the pending answer. The dialog's callbacks and the waiting coroutine share only that
 * answer.
 */
#include "game/wiring/UnansweredCalls.h"

#include <algorithm>
#include <string_view>

#include "base/MainThread.h"
#include "base/Unhandled.h"
#include "engine/device/Log.h"
#include "game/operators/UIMessageOperator.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/RefusalNotice.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/modals/ModalUtils.h"

namespace game {
namespace {

/// Calls that spend, use up or claim something. They mustn't be executed twice, and their failure
/// mustn't go unnoticed.
constexpr platform::Method transactions[] = {
    {"monetization.services.offers.game.v1.OffersService", "PurchaseOffer"},
    {"economy.services.gamestore.game.v1.GamestoreService", "Buy"},
    {"economy.services.gamestore.game.v1.GamestoreService", "Sell"},
    {"economy.services.inventory.game.v1.InventoryService", "UseItems"},
    {"economy.services.promocodes.game.v1.PromoCodeService", "RedeemCode"},
    {"zek.services.brokerage.game.BrokerageChoicesService", "ResolveChoice"},
    {"zek.services.objectives.game.v1.ObjectivesService", "ClaimObjectives"},
    {"zek.services.objectives.game.v1.ObjectivesService", "ClaimObjectivesByCategory"},
    {"missions.services.missions.game.v1.MissionService", "StartMission"},
    {"missions.services.missions.game.v1.MissionService", "MoveToNode"},
    {"missions.services.missions.game.v1.MissionService", "MoveToAndStartEncounter"},
    {"missions.services.missions.game.v1.MissionService", "ResolveEncounter"},
    {"missions.services.missions.game.v1.MissionService", "CompleteMission"},
    {"trov.services.summoning.game.v1.SummoningService", "Summon"},
    {"trov.services.characters.game.v1.CharactersService", "UseXPItems"},
    {"trov.services.characters.game.v1.CharactersService", "RankupCharacters"},
    {"trov.services.gears.game.v1.GearsService", "UseXPItems"},
    {"trov.services.gears.game.v1.GearsService", "EquipGear"},
    {"trov.services.trials.game.v1.TrialsService", "StartFight"},
    {"trov.services.trials.game.v1.TrialsService", "Recover"},
    {"trov.services.trials.game.v1.TrialsService", "Cashout"},
    {"pursuits.services.battlepasses.game.v1.BattlepassesService", "ClaimRewards"},
    {"pursuits.services.battlepasses.game.v1.BattlepassesService", "ClaimAll"},
    {"player.services.username.game.v1.UsernameService", "SetWithItem"},
    {"messaging.services.bulletin.game.v1.BulletinService", "ClaimBulletins"},
    {"multiplayer.services.invites.game.v1.InvitesService", "RespondToInvite"},
};

// Both parts must match, because a method name alone is ambiguous: UseXPItems is listed for
// CharactersService and for GearsService. The string views make this a comparison of text, not of
// pointers.
bool IsTransaction(const platform::Method& method) {
    return std::ranges::any_of(transactions, [&](const platform::Method& each) {
        return std::string_view(each.Service) == method.Service &&
               std::string_view(each.Name) == method.Name;
    });
}

}  // namespace

void UnansweredCalls::Offer(const std::string& title, const std::string& description,
                            std::function<void()> tryAgain, std::function<void()> giveUp) {
    const auto question = std::make_shared<ui::ModalConfirmationScreenData>();
    question->Title = title;
    question->Description = description;
    question->ConfirmButtonText = ui::ErrorStrings::TryAgain;
    // Without a close button and with a back action that does nothing, the player can leave only
    // through confirm or cancel. Each of them runs one of the two callbacks, so a waiting caller
    // gets an answer.
    question->IncludeCloseButton = false;
    question->IsInSnapshots = false;
    question->OnBackOverride = [] {};
    question->OnConfirmClicked = std::move(tryAgain);
    question->OnCancelClicked = std::move(giveUp);
    ui::ModalUtils::Ask(question);
}

base::Task<> UnansweredCalls::Decide(platform::Method method, std::exception_ptr error) {
    // This comes before the thread switch, so calls outside the table fail without a detour
    // through the main thread.
    if (!IsTransaction(method)) std::rethrow_exception(error);
    co_await base::SwitchToMainThread();
    // Without a ScreenManager no dialog can be shown and nobody could answer, so the call fails
    // with its original error instead of waiting.
    if (!ui::ScreenManager::Instance()) std::rethrow_exception(error);
    engine::Log::Error("No response to " + method.FullName() + ": " + base::MessageOf(error));
    // Declared outside the block because it must outlive the local source, whose remaining copies
    // are those in the two callbacks.
    base::Task<> answer;
    {
        // Only the dialog owns the pending answer, so the wait ends if the dialog is destroyed.
        const base::TaskCompletionSource<> source;
        answer = source.Task();
        const auto notice = ui::FindRefusalNotice(error).value_or(ui::RefusalNotice{
            ui::ZEKErrorStrings::RpcErrorTitle, ui::StoreStrings::SaveFailedDescription});
        // Confirming completes the answer, so Decide returns normally. Cancelling makes the
        // co_await below throw. The TrySet variants tolerate an answer that is already settled.
        Offer(
            notice.Title, notice.Description, [source] { source.TrySetResult(); },
            [source] { source.TrySetCancelled(); });
    }
    UIMessageOperator::Instance().WaitFor(answer);
    co_await answer;
}

}  // namespace game
