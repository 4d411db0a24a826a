#pragma once

#include <memory>

#include "game/downloads/DownloadSteps.h"

namespace game {

/// Downloads the content that the game needs to start. Larger downloads require the player's
/// consent, which is asked for once per app version. Since the game can't run without the content,
/// it exits if the player declines twice.
class Behaviour_AskForDownload : public TrovAsyncBehaviour {
public:
    /// Smaller downloads don't require consent.
    static constexpr std::int64_t MinBytesToAsk = 200'000;

    /// `statusSweep` must have ended before this step starts.
    explicit Behaviour_AskForDownload(std::shared_ptr<Behaviour_RunStatusSweep> statusSweep);

    base::Ticks InteractiveTime() const override { return _waitingForRetry->Elapsed(); }

protected:
    base::AnyTask DoTask(GameStateContext& context) override;

private:
    static base::Task<> Run(Behaviour_RunStatusSweep::SweepStats sweep,
                            std::shared_ptr<base::Stopwatch> waitingForRetry);

    const std::shared_ptr<Behaviour_RunStatusSweep> _statusSweep;
    const std::shared_ptr<base::Stopwatch> _waitingForRetry = std::make_shared<base::Stopwatch>();
};

}  // namespace game
