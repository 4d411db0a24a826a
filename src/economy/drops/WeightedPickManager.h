/*
 * Offers the pick assets by id, as a current value or as a stream that follows later changes. Both
 * read `_picks`, which gets its content from the subscription made in `Init`.
 */
#pragma once

#include <optional>
#include <string>

#include "drop/assets/weightedpick/client/weightedpick.pb.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"

namespace economy {

/// Provides the published odds of random draws, such as summons. The server does the drawing.
class WeightedPickManager : public platform::Manager {
public:
    using Pick = drop::assets::weightedpick::client::Pick;
    using Picks = platform::EntityState<std::string, Pick>;

    explicit WeightedPickManager(platform::Root& root) : Manager(root, "weightedpick") {}
    void Init() override;
    base::Task<> Shut() override;

    Picks PickMap() const { return _picks.Value(); }
    base::Observable<Picks> PickMapAsObservable() const { return _picks; }

private:
    const base::BehaviorSubject<Picks> _picks;
    // Empty until `Init` creates it, so nothing may read it before then.
    std::optional<platform::TypedAssetBehaviorSubject<Pick>> _pickAssets;
    base::Subscription _subscription;
};

}  // namespace economy
