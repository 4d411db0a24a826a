/*
 * Keys heroes by their ID in a store's state, so that the generic connector's reducers and
 * selectors work on them.
 */
#pragma once

#include "heroes/roster/ICharacter.h"
#include "platform/statestore/StandardEntityConnector.h"

namespace heroes {

/// Connects heroes to a member of a store's state.
template <class TRootState>
class Characters : public platform::StandardEntityConnector<TRootState, ICharacter> {
public:
    using Connector = platform::StandardEntityConnector<TRootState, ICharacter>;

    explicit Characters(platform::EntityState<std::string, ICharacter> TRootState::*slice)
        : Connector(slice, [](const ICharacter& hero) { return hero.ID(); }) {}

    // Bound to the base's member, which is already constructed when this initialiser runs.
    const decltype(Connector::SelectEntityById)& SelectCharacter = this->SelectEntityById;
    const decltype(Connector::SelectEntitiesByIds)& SelectCharacters = this->SelectEntitiesByIds;
};

}  // namespace heroes
