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
    uint32_t XP = 0;  ///< within the level

    bool operator==(const Progress&) const = default;
};

/// The levels whose rewards wait, by their tracks, in the server's order.
struct UnclaimedLevels {
    std::vector<uint32_t> FreeLevels;
    std::vector<uint32_t> PremiumLevels;

    bool HasUnclaimedLevels() const { return !FreeLevels.empty() || !PremiumLevels.empty(); }
    /// Each once: those of the free track first.
    std::vector<uint32_t> Levels() const;

    bool operator==(const UnclaimedLevels&) const = default;
};

/// A season of levels: its config data and how far the player has come in it. Either may be there
/// before the other. Main thread.
class BattlepassWithState : public platform::IWithChanges<BattlepassWithState>,
                            public platform::INameDescriptionIcon,
                            public std::enable_shared_from_this<BattlepassWithState> {
public:
    using Asset = assets::battlepasses::client::Battlepass;
    using AssetPtr = std::shared_ptr<const Asset>;

    explicit BattlepassWithState(std::string id);

    const std::string& BattlepassID() const { return _id; }
    /// An empty message before the config is there.
    const AssetPtr& Data() const { return _state->Data; }
    /// None where the season doesn't end.
    std::optional<base::UtcTime> EndDate() const { return _state->EndDate; }

    // Empty where the config doesn't say.
    std::string Name() const override;
    std::string Description() const override;
    std::string Icon() const override;
    const std::string& PremiumOfferId() const;
    const std::string& BattlepassStoreTabId() const;

    pursuits::Progress Progress() const { return _state->Progress; }
    base::Observable<pursuits::Progress> ProgressAsObservable() const {
        return _state.Observe(&State::Progress).DistinctUntilChanged();
    }
    /// What the level needs for the next one; 0 at the last level.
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

    // For the manager.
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
