#pragma once

#include <functional>

#include "engine/core/Tween.h"
#include "ui/widgets/base/Rarity.h"

namespace ui {

/// The animation between the server's reply and the first hero: the runes on the wall fill and
/// tremble until the reveal is ready, then rise to a level that depends on the rarity of the best
/// hero. Main thread only.
class GachaBuildUp {
public:
    struct Events {
        std::function<bool()> IsReady;    ///< returns true once the finale may begin
        std::function<void()> OnWaiting;  ///< called each time the waiting goes on for a while
        std::function<void()> OnFinale;   ///< the finale begins
        std::function<void()> OnFlash;    ///< the screen should turn white
        std::function<void()> OnEnded;
    };

    GachaBuildUp() = default;
    GachaBuildUp(const GachaBuildUp&) = delete;
    ~GachaBuildUp() { Stop(); }

    /// `best` is the rarity of the best hero. Everything but `T3` and `T5` counts as common.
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
