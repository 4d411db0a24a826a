#pragma once

#include <memory>

#include "game/downloads/DownloadSteps.h"

namespace game {

/// Downloads what the game needs to begin, after asking the player, who is asked once for each
/// version of the app and only where it is much. Without the content the game can't go on: a player
/// who declines twice leaves it.
class Behaviour_AskForDownload : public TrovAsyncBehaviour {
public:
    /// Less than this is nobody's business.
    static constexpr std::int64_t MinBytesToAsk = 200'000;

    /// The sweep must have ended before this step starts.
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
