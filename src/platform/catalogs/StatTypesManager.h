#pragma once

#include <optional>
#include <string>

#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "trov/assets/stat_types/client/stat_types.pb.h"

namespace platform {

/// Describes how to display the stats of heroes and gear. A stat without an entry isn't displayed.
class StatTypesManager : public Manager {
public:
    using StatType = trov::assets::stat_types::client::StatType;
    using StatTypeMap = EntityState<std::string, StatType>;

    explicit StatTypesManager(platform::Root& root) : Manager(root, "stat_types") {}
    void Init() override;
    base::Task<> Shut() override;

    StatTypeMap StatTypes() const { return _statTypes.Value(); }
    base::Observable<StatTypeMap> StatTypesObservable() const { return _statTypes; }

private:
    const base::BehaviorSubject<StatTypeMap> _statTypes;
    std::optional<TypedAssetBehaviorSubject<StatType>> _statTypeAssets;
    base::Subscription _subscription;
};

}  // namespace platform
