#pragma once

#include <memory>

#include "base/Observable.h"
#include "base/Task.h"
#include "heroes/roster/ICharacter.h"
#include "trov/services/duels/game/v1/duels.fwd.h"

namespace modes {

/// The data that the screen of a match needs, regardless of how the match came about. The
/// observables start with the current value, which is null if there is none. Main thread.
class IPvPMatchConfiguration {
public:
    using DuelSetupPtr = std::shared_ptr<const trov::services::duels::game::v1::DuelSetup>;

    virtual ~IPvPMatchConfiguration() = default;
    virtual base::Observable<heroes::ICharacterPtr> OpponentMainCharacterAsObservable() const = 0;
    virtual base::Observable<heroes::ICharacterPtr> OpponentBenchCharacterAsObservable() const = 0;
    virtual base::Observable<heroes::ICharacterPtr> SelfMainCharacterAsObservable() const = 0;
    virtual base::Observable<heroes::ICharacterPtr> SelfBenchCharacterAsObservable() const = 0;
    /// Emits the match when it starts, immediately followed by null.
    virtual base::Observable<DuelSetupPtr> EventsAsObservable() const = 0;
    virtual base::Task<> SetLobbyPlayerReady(bool ready) = 0;
};

}  // namespace modes
