#include "base/Stopwatch.h"
#include "engine/device/Log.h"
#include "game/downloads/DownloadSteps.h"
#include "game/downloads/FightDownloads.h"
#include "game/operators/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "game/platform/ZEK.h"
#include "heroes/summoning/SummoningManager.h"
#include "trov/assets/summoning/client/summoning.pb.h"
#include "ui/core/messages/SummonMessages.h"

namespace game {
namespace {

base::Task<> OnSummon(ui::TrovSummonMessage message) {
    const auto result = co_await ManagerOf<heroes::SummoningManager>().Summon(message.Summon->i_d(),
                                                                              message.Pricing.Id);
    if (message.OnComplete) message.OnComplete(result);
}

/// The summon's screens go on without the heroes' pictures where they can't be had.
base::Task<> OnDownloadCharacters(ui::TrovSummonDownloadCharacters message) {
    bool succeeded = false;
    try {
        if (const auto job = FightDownloads::DownloadSummonCharacters(message.Transaction)) {
            if (message.OnStarted) message.OnStarted(job);
            co_await DownloadRetries::AwaitSucceeded(
                downloads::DownloadManager::Current()->shared_from_this(), job,
                std::make_shared<base::Stopwatch>());
            succeeded = true;
        }
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "The summoned heroes' download ended");
    }
    if (message.OnComplete) message.OnComplete(succeeded);
}

}  // namespace

void TrovSummonHandlers(Operator& registry) {
    registry.On<ui::TrovSummonMessage>(OnSummon,
                                       {.OnError = [](const ui::TrovSummonMessage& message) {
                                           if (message.OnError) message.OnError();
                                       }});
    registry.On<ui::TrovSummonDownloadCharacters>(OnDownloadCharacters, {.BesideQueue = true});
}

}  // namespace game
