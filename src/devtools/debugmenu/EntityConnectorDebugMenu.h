#pragma once

#include "devtools/panels/IDebugMenuPanel.h"
#include "platform/statestore/StandardEntityConnector.h"
#include "platform/statestore/WithChanges.h"

namespace devtools {

template <class TEntity>
struct EntityMenuOptions {
    using Entity = platform::EntityPtr<TEntity>;

    /// Returns the collection's new content. Without it, the panel has no reload button.
    std::function<std::vector<Entity>()> Reload;
    bool CanClear = false;
    bool CanDelete = false;
    std::vector<std::pair<std::string, std::function<void(const Entity&)>>> Operations;
};

/// Adds a panel that lists the entities of a store's collection, and keeps up with changes of the
/// collection and of entities that change in place. `textOf` returns an entity's text. The
/// connector must live as long as the program.
template <class TRootState, class TEntity, class F>
DebugPanel& AddEntityConnectorDebugMenu(
    IDebugMenuPanel& parent, const std::string& name, platform::ReduxStore<TRootState>& store,
    const platform::StandardEntityConnector<TRootState, TEntity>& connector, F textOf,
    EntityMenuOptions<TEntity> options = {}) {
    using Connector = platform::StandardEntityConnector<TRootState, TEntity>;
    using Entity = platform::EntityPtr<TEntity>;
    DebugPanel& panel = parent.AddPanel(name);
    if (options.CanDelete) {
        options.Operations.push_back({"Delete", [&store](const Entity& entity) {
                                          store.Dispatch(typename Connector::RemoveOne(entity));
                                      }});
    }
    const auto follow = [textOf](const Entity& entity) {
        if constexpr (std::derived_from<TEntity, platform::IWithChanges<TEntity>>) {
            return entity->Changed().Select([textOf](const Entity& now) { return textOf(*now); });
        } else {
            return base::Return(textOf(*entity));
        }
    };
    panel.AddLabelledList(name, store.Select(connector.SelectEntities), follow,
                          std::move(options.Operations));
    if (options.Reload) {
        panel.AddButton("Reload " + name, [&store, reload = std::move(options.Reload)] {
            store.Dispatch(typename Connector::AddAll(reload()));
        });
    }
    if (options.CanClear) {
        panel.AddButton("Clear All " + name,
                        [&store] { store.Dispatch(typename Connector::RemoveAll()); });
    }
    return panel;
}

}  // namespace devtools
