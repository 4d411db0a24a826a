#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/UtcTime.h"
#include "platform/assets/StandardPresentables.h"
#include "platform/data/Asset.h"
#include "platform/statestore/Staged.h"
#include "platform/statestore/WithChanges.h"
#include "pursuits/assets/battlepasses/client/battlepasses.fwd.h"
#include "pursuits/services/battlepasses/common/v1/battlepasses.fwd.h"

namespace pursuits {

struct Progress {
    uint32_t Level = 1;
    uint32_t XP = 0;  ///< within the current level

    bool operator==(const Progress&) const = default;
};

/// The levels with unclaimed rewards on each track, in the server's order.
struct UnclaimedLevels {
    std::vector<uint32_t> FreeLevels;
    std::vector<uint32_t> PremiumLevels;

    bool HasUnclaimedLevels() const { return !FreeLevels.empty() || !PremiumLevels.empty(); }
    /// Returns each level once, starting with those of the free track.
    std::vector<uint32_t> Levels() const;

    bool operator==(const UnclaimedLevels&) const = default;
};

/// A season of levels: its config data and the player's progress. Either can arrive before the
/// other. Main thread.
class BattlepassWithState : public platform::IWithChanges<BattlepassWithState>,
                            public platform::INameDescriptionIcon,
                            public std::enable_shared_from_this<BattlepassWithState> {
public:
    using Asset = assets::battlepasses::client::Battlepass;
    using AssetPtr = std::shared_ptr<const Asset>;

    explicit BattlepassWithState(std::string id);

    const std::string& BattlepassID() const { return _id; }
    /// An empty message until the config data has arrived.
    const AssetPtr& Data() const { return _state->Data; }
    /// Not set if the season doesn't end.
    std::optional<base::UtcTime> EndDate() const { return _state->EndDate; }

    // Empty if the config data doesn't specify them.
    std::string Name() const override;
    std::string Description() const override;
    std::string Icon() const override;
    const std::string& PremiumOfferId() const;
    const std::string& BattlepassStoreTabId() const;

    pursuits::Progress Progress() const { return _state->Progress; }
    base::Observable<pursuits::Progress> ProgressAsObservable() const {
        return _state.Observe(&State::Progress).DistinctUntilChanged();
    }
    /// The XP needed to complete the current level; 0 at the last level.
    uint32_t LevelXPTotal() const { return _state->LevelXPTotal; }
    base::Observable<uint32_t> LevelXPTotalAsObservable() const {
        return _state.Observe(&State::LevelXPTotal).DistinctUntilChanged();
    }
    bool PremiumUnlocked() const { return _state->PremiumUnlocked; }
    base::Observable<bool> PremiumUnlockedAsObservable() const {
        return _state.Observe(&State::PremiumUnlocked).DistinctUntilChanged();
    }
    const pursuits::UnclaimedLevels& UnclaimedLevels() const { return _state->UnclaimedLevels; }
    base::Observable<pursuits::UnclaimedLevels> UnclaimedLevelsAsObservable() const {
        return _state.Observe(&State::UnclaimedLevels).DistinctUntilChanged();
    }

    base::Observable<std::shared_ptr<const BattlepassWithState>> Changed() const override;

    // Used by the manager.
    void OnData(const platform::TypedAsset<Asset>& asset);
    void OnState(const services::battlepasses::common::v1::Battlepass& state);

private:
    struct State {
        AssetPtr Data;
        std::optional<base::UtcTime> EndDate;
        pursuits::Progress Progress;
        uint32_t LevelXPTotal = 0;
        bool PremiumUnlocked = false;
        pursuits::UnclaimedLevels UnclaimedLevels;
    };
    void Set(State state);

    const std::string _id;
    platform::Staged<State> _state;
};

using BattlepassPtr = std::shared_ptr<const BattlepassWithState>;

}  // namespace pursuits
