#pragma once

#include <string>

#include "economy/brokerage/BrokerageEntry.h"
#include "platform/statestore/StandardEntityConnector.h"
#include "zek/services/brokerage/game/choices.pb.h"

namespace economy {

/// Connects the player's open choices to a member of a store's state:
///
///     const BrokerageChoices connector(&State::Choices);
///     connector.RegisterForAddAll(store, manager.ChoicesAsObservable());
template <class TRootState>
class BrokerageChoices
    : public platform::StandardEntityConnector<TRootState,
                                               zek::services::brokerage::game::BrokerageChoice> {
public:
    using BrokerageChoice = zek::services::brokerage::game::BrokerageChoice;
    using Connector = platform::StandardEntityConnector<TRootState, BrokerageChoice>;

    explicit BrokerageChoices(
        platform::EntityState<std::string, BrokerageChoice> TRootState::*slice)
        : Connector(slice, [](const BrokerageChoice& choice) { return choice.choice_i_d(); }) {}

    /// Observes the choices to be offered at `triggerLocation` and, with `includeNoLocation`, those
    /// without a location.
    base::Observable<typename Connector::Entities> ChoicesForLocation(
        const platform::ReduxStore<TRootState>& store, const std::string& triggerLocation,
        bool includeNoLocation) const {
        return store.Select(this->SelectEntitiesWhere, [=](const BrokerageChoice& choice) {
            return choice.trigger_location() == triggerLocation ||
                   (includeNoLocation && choice.trigger_location().empty());
        });
    }
};

}  // namespace economy

namespace zek::services::brokerage::game {

/// Returns the list to choose from as text, which serves as the id of the choice's entry.
std::string EncodedForID(const BrokerageChoice& choice);

}  // namespace zek::services::brokerage::game
