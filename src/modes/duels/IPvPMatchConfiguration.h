#pragma once

#include <memory>

#include "base/Observable.h"
#include "base/Task.h"
#include "heroes/roster/ICharacter.h"
#include "trov/services/duels/game/v1/duels.fwd.h"

namespace modes {

/// What the screen of a match needs, whatever has led to it. The observables begin with the present
/// value, which is null for none. Main thread.
class IPvPMatchConfiguration {
public:
    using DuelSetupPtr = std::shared_ptr<const trov::services::duels::game::v1::DuelSetup>;

    virtual ~IPvPMatchConfiguration() = default;
    virtual base::Observable<heroes::ICharacterPtr> OpponentMainCharacterAsObservable() const = 0;
    virtual base::Observable<heroes::ICharacterPtr> OpponentBenchCharacterAsObservable() const = 0;
    virtual base::Observable<heroes::ICharacterPtr> SelfMainCharacterAsObservable() const = 0;
    virtual base::Observable<heroes::ICharacterPtr> SelfBenchCharacterAsObservable() const = 0;
    /// The match as it starts; null again right after that.
    virtual base::Observable<DuelSetupPtr> EventsAsObservable() const = 0;
    virtual base::Task<> SetLobbyPlayerReady(bool ready) = 0;
};

}  // namespace modes
