#pragma once

#include <functional>

#include "engine/core/Tween.h"
#include "ui/widgets/base/Rarity.h"

namespace ui {

/// What the stage shows from the server's reply to the first hero: the runes on the wall fill and
/// tremble for as long as it takes, then rise to a height that tells how rare the best hero is.
/// Main thread.
class GachaBuildUp {
public:
    struct Events {
        std::function<bool()> IsReady;    ///< whether it may end
        std::function<void()> OnWaiting;  ///< each time that it goes on for a while
        std::function<void()> OnFinale;   ///< it will end
        std::function<void()> OnFlash;    ///< all turns white
        std::function<void()> OnEnded;
    };

    GachaBuildUp() = default;
    GachaBuildUp(const GachaBuildUp&) = delete;
    ~GachaBuildUp() { Stop(); }

    /// The rarity is that of the best hero: those beside `T3` and `T5` count as common.
    void Begin(Rarity best, Events events);
    void Stop();

private:
    using Sequence = std::shared_ptr<engine::Sequence>;

    Sequence Next();
    void Continue();
    void Suspense();
    void Hold();
    void Finale();

    Rarity _best = Rarity::T1;
    Events _events;
    Sequence _sequence;
};

}  // namespace ui
