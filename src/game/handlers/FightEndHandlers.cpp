#include "game/handlers/FightEndHandlers.h"

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "engagement/home/HomeScreenManager.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "game/client/ZEK.h"
#include "game/downloads/FightDownloads.h"
#include "game/fight/AutoReplaySaver.h"
#include "game/fight/CombatLog.h"
#include "game/fight/FightReport.h"
#include "game/fight/FightStart.h"
#include "game/fight/MultiplayerHandlers.h"
#include "game/flow/SetupConfig.h"
#include "game/operators/ErrorOperator.h"
#include "game/wiring/UnansweredCalls.h"
#include "heroes/roster/CharactersManager.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "modes/fighting/FightingManager.h"
#include "render/pipeline/MxRendererWorldContext.h"
#include "screens/fightsetup/PostMatchScreen.h"
#include "simulation/session/Session.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/PendingFightTransactions.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/FightStrings.h"
#include "ui/core/strings/RefusalNotice.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

using modes::FightResultState;
using ui::GameUIManager;

constexpr base::Ticks PauseAfterDefeat = std::chrono::milliseconds(250);

const simulation::Frame& LastFrameOf(const simulation::Session& fight) {
    if (const auto* const frame = fight.VerifiedFrame()) return *frame;
    throw base::InvalidOperationError("The fight has ended before its first frame");
}

/// Applies what the server reports about the mission to which the fight belongs.
void FollowMission(const modes::FightEnd& end) {
    if (!end.EncounterResult) return;
    const std::string& resolved = end.EncounterResult->mission_resolved().mission_i_d();
    if (!resolved.empty()) {
        GameUIManager::SendUIMessage(
            ui::TrovFteEventMessage(ui::FteEventType::MissionResolved, resolved));
    }
    const std::string& next = end.EncounterResult->continue_mission_i_d();
    if (next.empty()) return;
    engine::Preferences::SetString(SetupConfig::ContinueMission, next);
    engine::Preferences::Save();
    ManagerOf<engagement::HomeScreenManager>().SetDynamicPanel(SetupConfig::ContinueMission,
                                                               "missions/" + next);
}

/// Returns the rewards to show now. The part that a later screen shows is stored for it.
economy::ExchangeResultPtr RewardsToShow(const modes::FightEnd& end) {
    if (!end.Transaction || end.PostMatchExtractName.empty()) return end.Transaction;
    const auto [extracted, rest] =
        economy::PartitionOnExtractName(*end.Transaction, end.PostMatchExtractName);
    if (extracted) {
        ui::PendingFightTransactions::Enqueue(end.PostMatchExtractName, end.FightType, extracted);
    }
    return rest;
}

bool HasOpponentLeft(const simulation::Frame& frame) {
    if (!MultiplayerManager::IsInitialized()) return false;
    const auto duel = std::dynamic_pointer_cast<DuelMultiplayerHandler>(
        MultiplayerManager::Instance().CurrentHandler());
    // The fight ends without an opponent who has stopped sending inputs. The relay may notice that
    // later.
    return duel && (duel->OpponentLeftMatch() ||
                    frame.Globals().PlayerConnectedCount < frame.PlayerCount());
}

/// Throws if the response lacks the fight's id, which means that the server hasn't counted the
/// fight.
void ExpectCounted(const modes::FightEndPtr& end) {
    if (end && end->FightID.empty()) {
        throw base::InvalidOperationError(
            "The server's response doesn't confirm the end of the fight");
    }
}

using ResultPtr = std::shared_ptr<ui::PostMatchScreenData>;

/// Passes the server's response on to the result screen. `end` may be null.
void OnReported(const modes::FightEndPtr& end, ui::PostMatchScreenData& data) {
    if (!end) return;
    data.SetTransaction(RewardsToShow(*end));
    FollowMission(*end);
    FightDownloads::QueueHomeKeys(end->AddressableKeysToLoad);
    ExpectCounted(end);
}

/// Reports the fight to the server and passes the response on to the result screen.
base::Task<> Report(ui::TrovFightOverMessage message, ResultPtr data) {
    const simulation::Frame& frame = LastFrameOf(*message.Game);
    data->OpponentLeftMatch = HasOpponentLeft(frame);
    GameUIManager::Instance().Store.Dispatch(
        ui::SetGameStats(FightReport::GetGameStats(frame, message.LeftTeam)));
    auto report = FightReport::ExtractGameOverStats(frame, message.LeftTeam);
    data->SetPosesFromTeam(ManagerOf<heroes::CharactersManager>(), report.left());
    if (!data->DidWin()) co_await base::Delay(PauseAfterDefeat);
    OnReported(
        co_await ManagerOf<modes::FightingManager>().EndActiveFight(
            data->DidWin() ? FightResultState::Win : FightResultState::Loss, std::move(report)),
        *data);
}

bool CanReportAgain() {
    const auto* const fighting = FindManager<modes::FightingManager>();
    return fighting && fighting->CanReportAgain();
}

/// Finalizes the fight. The player can leave the result screen when that has ended.
void SendFinalize(const ResultPtr& data) {
    GameUIManager::SendUIMessage(
        ui::TrovFinalizeFightMessage(), [data](const auto&) { data->SetIsFinalizing(false); },
        [data](const auto&, const std::exception_ptr&) { data->SetIsFinalizing(false); });
}

base::Task<> ReportAgain(ResultPtr data);

/// Offers to repeat the report after a network error, so that the player doesn't lose the rewards.
void OfferToReportAgain(const ResultPtr& data, const std::exception_ptr& error) {
    const auto tryAgain = [data] {
        base::FireAndForget(ReportAgain(data), [](const std::exception_ptr& error) {
            (void)ErrorOperator::Instance().Process(error);
        });
    };
    const std::string loss = ui::HudStrings::UnreportedText;
    const auto notice = ui::FindRefusalNotice(error);
    UnansweredCalls::Offer(notice ? notice->Title : ui::ZEKErrorStrings::RpcErrorTitle,
                           notice ? notice->Description + "\n" + loss : loss, tryAgain,
                           [data] { SendFinalize(data); });
}

base::Task<> ReportAgain(ResultPtr data) {
    const auto reported = ManagerOf<modes::FightingManager>().SendReport();
    co_await reported.Ended();
    if (reported.Error() && CanReportAgain()) co_return OfferToReportAgain(data, reported.Error());
    SendFinalize(data);
    OnReported(reported.Get(), *data);
}

base::Task<> FinalizeFight() {
    const auto root = ZEK::CurrentRoot();  // keeps the client alive until the end of the coroutine
    auto& fighting = ManagerOf<modes::FightingManager>();
    const modes::FightEndPtr end = fighting.WaitingForFinalization();
    std::string replay;
    if (end && end->UploadReplay) replay = co_await AutoReplaySaver::Save();
    std::string log;
    if (end && end->UploadCombatLog && CombatLog::OfFight()->IsComplete()) {
        log = CombatLog::OfFight()->ToJson();
    }
    const auto info = co_await fighting.FinalizeFight(std::move(replay), std::move(log));
    if (info) engine::Log::Information("Fight finalized with ID: " + info->FightID);
}

base::Task<> ReportForfeit(ui::TrovFightForfeitedMessage message) {
    const auto reported = ManagerOf<modes::FightingManager>().EndActiveFight(
        FightResultState::Abandon,
        FightReport::ExtractGameOverStats(LastFrameOf(*message.Game), message.LeftTeam));
    co_await reported.Ended();
    // Also after an error: this fetches the mission's state, because the server may have received
    // the report.
    co_await FinalizeFight();
    ExpectCounted(reported.Get());
}

}  // namespace

base::Task<> OnGameOver(ui::TrovFightOverMessage message) {
    GameUIManager& ui = GameUIManager::Instance();
    const auto data = std::make_shared<ui::PostMatchScreenData>();
    data->SetDidWin(ui.CheckIdIsLocalTeam(message.WinningTeam));
    const auto reported = Report(message, data);
    co_await reported.Ended();
    // The player may have left the fight or have been logged out in the meantime.
    if (!IsInServersFight() || !ZEKUtils::IsLoggedIn()) co_return reported.Get();
    ui.Store.Dispatch(ui::SetHudVisibility(false));
    data->SetIsFinalizing(true);
    if (auto* const screens = ui::ScreenManager::Instance()) {
        screens->ShowOverlay<ui::PostMatchScreen>(data);
    }
    render::MxRendererWorldContext::SubStateId =
        render::MxRendererWorldSubStateId::FightResultsScreen;
    if (reported.Error() && CanReportAgain()) co_return OfferToReportAgain(data, reported.Error());
    SendFinalize(data);
    reported.Get();  // rethrows errors, whose message is shown above the result
}

std::shared_ptr<ui::PostMatchScreenData> CompleteResult() {
    const auto* const screens = ui::ScreenManager::Instance();
    const auto top = screens ? screens->TopOfOverlayStack() : std::nullopt;
    const auto data = top ? std::dynamic_pointer_cast<ui::PostMatchScreenData>(top->Data) : nullptr;
    return data && !data->IsFinalizing() ? data : nullptr;
}

base::Task<> OnFinalizeFight(ui::TrovFinalizeFightMessage) { return FinalizeFight(); }

base::Task<> OnGameForfeited(ui::TrovFightForfeitedMessage message) {
    const auto reported = ReportForfeit(message);
    co_await reported.Ended();
    if (message.Callback) message.Callback();
    reported.Get();
}

}  // namespace game
