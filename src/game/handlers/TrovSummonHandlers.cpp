/*
 * Performs summons, downloads the models of the summoned heroes and controls the stages and
 * timelines around them, all in answer to UI messages. OnSummon and OnDownloadCharacters are
 * coroutines that report through the callbacks of their messages. The stage messages go through
 * OnStage, which looks up the stage manager and hands it to a small handler.
 */
#include <algorithm>

#include "base/ClassName.h"
#include "base/Stopwatch.h"
#include "economy/brokerage/BrokerageManager.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/downloads/DownloadSteps.h"
#include "game/downloads/FightDownloads.h"
#include "game/frontstage/FrontEndStageManager.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "heroes/summoning/SummoningManager.h"
#include "platform/core/Errors.h"
#include "trov/assets/summoning/client/summoning.pb.h"
#include "ui/core/messages/SummonMessages.h"

namespace game {
namespace {

/// Returns true for errors that let the player respond first. If money is missing, for example, the
/// player may buy it, and the message is sent again. The sender must not be notified before.
bool WaitsForThePlayer(const std::exception_ptr& error) {
    // Rethrowing is the way to find out the type of a stored exception, so the pointer must not be
    // null. For a collection of errors the function calls itself, and one match is enough: a
    // network error together with missing funds gives true.
    try {
        std::rethrow_exception(error);
    } catch (const economy::NonSufficientFundsException&) {
        return true;
    } catch (const heroes::SummonNotFoundException&) {
        return true;
    } catch (const platform::MultiErrorException& errors) {
        return std::ranges::any_of(errors.Errors(), WaitsForThePlayer);
    } catch (...) {
        return false;
    }
}

base::Task<> OnSummon(ui::TrovSummonMessage message) {
    // Declared outside the try block so that OnComplete can run after it. An exception from
    // OnComplete therefore doesn't cause a call of OnError as well.
    economy::ExchangeResultPtr result;
    try {
        result = co_await ManagerOf<heroes::SummoningManager>().Summon(message.Summon->i_d(),
                                                                       message.Pricing.Id);
    } catch (...) {
        // The error is thrown on in either case; only the notice to the sender depends on its
        // kind.
        if (message.OnError && !WaitsForThePlayer(std::current_exception())) message.OnError();
        throw;
    }
    if (message.OnComplete) message.OnComplete(result);
}

/// Downloads the summoned heroes. Errors are only logged, because the summon can continue without
/// their models.
base::Task<> OnDownloadCharacters(ui::TrovSummonDownloadCharacters message) {
    // Stays false if there is no job or if anything below throws. OnComplete is called in these
    // cases too, so the sender isn't left waiting.
    bool succeeded = false;
    try {
        if (const auto job = FightDownloads::DownloadSummonCharacters(message.Transaction)) {
            if (message.OnStarted) message.OnStarted(job);
            // The shared pointer keeps the download manager alive for as long as the wait lasts.
            co_await DownloadRetries::AwaitSucceeded(
                downloads::DownloadManager::Current()->shared_from_this(), job,
                std::make_shared<base::Stopwatch>());
            succeeded = true;
        }
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "Downloading the summoned heroes");
    }
    if (message.OnComplete) message.OnComplete(succeeded);
}

void OnUnloadStages(FrontEndStageManager& stages, const ui::TrovSummonUnloadStages& message) {
    for (const std::string& stage : message.StageAddressables) stages.UnloadStage(stage);
}

void OnSwitchStage(FrontEndStageManager& stages, const ui::TrovSummonSwitchStage& message) {
    // The name "default" is reserved: it selects the default stage and isn't looked up as an
    // address.
    if (message.StageAddressable == "default") {
        stages.SwitchToDefaultStage();
    } else {
        stages.SwitchStage(message.StageAddressable);
    }
    if (message.OnComplete) message.OnComplete();
}

/// Registers a handler that requires the stages of the home state. In other states the message is
/// dropped.
template <class Message, class F>
void OnStage(Operator& registry, F handler) {
    // Asks for the stage manager at each message and not at registration, because it comes and
    // goes with the home state. The handler is copied into the lambda, which outlives this call.
    // Handlers must return void, as the path with the warning returns nothing. A dropped message
    // gets none of its callbacks called.
    registry.On<Message>([handler](const Message& message) {
        if (auto* const stages = FrontEndStageManager::Instance()) return handler(*stages, message);
        engine::Log::Warning("There is no stage manager; " + base::ClassName(typeid(Message)) +
                             " is dropped");
    });
}

}  // namespace

void TrovSummonHandlers(Operator& registry) {
    registry.On<ui::TrovSummonMessage>(OnSummon);
    registry.LeaveToListeners<ui::TrovSummonOpenScreenDebugMessage>();
    OnStage<ui::TrovSummonLoadStage>(registry, [](auto& stages, const auto& message) {
        stages.LoadAndSwitchToStage(message.StageAddressable, message.Callback);
    });
    OnStage<ui::TrovSummonPreloadStage>(registry, [](auto& stages, const auto& message) {
        stages.LoadStage(message.StageAddressable);
    });
    OnStage<ui::TrovSummonUnloadStages>(registry, OnUnloadStages);
    OnStage<ui::TrovSummonSwitchStage>(registry, OnSwitchStage);
    OnStage<ui::TrovSummonPlayTimeline>(registry, [](auto& stages, const auto& message) {
        stages.PlayTimeline(message.TimelineName, message.OnComplete);
    });
    OnStage<ui::TrovSummonStopTimeline>(registry, [](auto& stages, const auto& message) {
        stages.StopTimeline(message.TimelineName);
    });
    // Runs beside the queue, so that a long download doesn't hold up the messages after it.
    registry.On<ui::TrovSummonDownloadCharacters>(OnDownloadCharacters, {.BesideQueue = true});
}

}  // namespace game
