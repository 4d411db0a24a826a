/*
 * Adapts the generic entity connector to gear templates, which are keyed by their own id, and adds
 * a query that resolves the ids listed in a gear set against the store. The slice given to the
 * constructor tells which member of the root state holds the templates.
 */
#pragma once

#include <string>

#include "platform/statestore/StandardEntityConnector.h"
#include "trov/assets/gears/client/gears.pb.h"

namespace heroes {

/// Connects gear templates to a member of a store's state.
template <class TRootState>
class GearTemplates
    : public platform::StandardEntityConnector<TRootState, trov::assets::gears::client::Template> {
public:
    using Template = trov::assets::gears::client::Template;
    using GearSet = trov::assets::gears::common::GearSet;
    using Connector = platform::StandardEntityConnector<TRootState, Template>;

    explicit GearTemplates(platform::EntityState<std::string, Template> TRootState::*slice)
        : Connector(slice, [](const Template& gear) { return gear.i_d(); }) {}

    /// Observes the known templates of the set, in the set's order.
    base::Observable<typename Connector::Entities> GetTemplatesForGearSet(
        const platform::ReduxStore<TRootState>& store, const GearSet& set) const {
        // The ids are copied into a vector for the selector, so the observable doesn't depend on
        // the lifetime of `set`.
        const auto& ids = set.templates_in_set();
        return store
            .Select(this->SelectEntitiesByIds, std::vector<std::string>(ids.begin(), ids.end()))
            .Select([](typename Connector::Entities gears) {
                // Ids without a known template yield null entries. Removing them means that the
                // result can be shorter than the set, so positions in it don't always match
                // positions in the set.
                std::erase(gears, nullptr);
                return gears;
            });
    }
};

}  // namespace heroes
