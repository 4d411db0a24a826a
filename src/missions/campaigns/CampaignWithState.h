#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "base/UtcTime.h"
#include "missions/campaigns/MissionWithState.h"
#include "platform/assets/Presentables.h"
#include "platform/data/Asset.h"

/// A campaign consists of volumes, a volume of books, and a book of missions. Each is represented
/// by a single object that changes in place: the `CampaignManager` passes on all changes and then
/// has the objects publish them. Main thread.
namespace missions::campaigns {

enum class CampaignType : int32_t { Story, Grindable, Event };
enum class VolumeType : int32_t { Story, Daily, Weekly, Challenge };
enum class BookType : int32_t { Story, SupplyRun, RuinicPursuit, Challenge };

/// The server identifies books and campaigns by their asset ids, which have a prefix. These
/// functions accept ids with or without it.
namespace Helpers {

inline constexpr const char* BookAssetPrefix = "book/";
inline constexpr const char* CampaignAssetPrefix = "campaign/";

std::string GetBookAssetId(const std::string& bookId);
std::string GetBookId(const std::string& bookAssetId);
std::string GetCampaignAssetId(const std::string& campaignId);
std::string GetCampaignId(const std::string& campaignAssetId);

}  // namespace Helpers

/// The player's view of a campaign, a volume or a book, based on its definition, a message of type
/// `T`.
template <class T>
class WithDefinition : public platform::WithPresentablesContainer {
public:
    using ImagePtr = std::shared_ptr<const presentation::assets::images::client::ParallaxImage>;
    using AssetPtr = std::shared_ptr<const T>;

    explicit WithDefinition(AssetPtr asset) : _asset(std::move(asset)) {}

    const std::string& ID() const;
    // Empty if the text is missing.
    std::string Title() const;
    std::string Subtitle() const;
    std::string Description() const;
    std::string Info() const;
    ImagePtr Image() const;  ///< null if there is none
    const AssetPtr& Asset() const { return _asset; }

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;
    const std::string& TypeKey() const;

    AssetPtr _asset;
};

extern template class WithDefinition<assets::campaigns::client::Book>;
extern template class WithDefinition<assets::campaigns::client::Volume>;
extern template class WithDefinition<assets::campaigns::client::Campaign>;

class BookWithState : public WithDefinition<assets::campaigns::client::Book>,
                      public platform::IWithChanges<BookWithState>,
                      public std::enable_shared_from_this<BookWithState> {
public:
    using BookStatus = services::campaigns::game::v1::BookStatus;
    using StatusPtr = std::shared_ptr<const BookStatus>;
    using MissionList = std::vector<MissionPtr>;
    using RequirementsPtr = MissionWithState::RequirementsPtr;

    BookWithState(const MissionRequirementKinds& kinds, AssetPtr asset);

    std::optional<BookType> Type() const;
    /// A link; empty if there is none.
    std::string ObjectivesCallToAction() const;
    const MissionList& Missions() const { return _state->Missions; }
    /// The type of the first mission.
    std::optional<campaigns::MissionType> MissionType() const;
    /// The requirements of all missions. Meeting one of them is enough.
    const RequirementsPtr& MissionRequirements() const { return _state->Requirements; }
    base::Observable<RequirementsPtr> MissionRequirementsAsObservable() const {
        return _state.Observe(&State::Requirements).DistinctUntilChanged();
    }
    /// True if all requirements have a result, none is met, and no unlocked mission is without
    /// requirements.
    bool IsLocked() const { return _state->IsLocked; }
    base::Observable<bool> IsLockedAsObservable() const {
        return _state.Observe(&State::IsLocked).DistinctUntilChanged();
    }
    bool HasEverBeenCompleted() const { return _state->HasEverBeenCompleted; }
    base::Observable<bool> HasEverBeenCompletedAsObservable() const {
        return _state.Observe(&State::HasEverBeenCompleted).DistinctUntilChanged();
    }
    /// Null until the server has sent it.
    const StatusPtr& Status() const { return _state->Status; }
    base::Observable<StatusPtr> StatusAsObservable() const {
        return _state.Observe(&State::Status);
    }
    base::Observable<std::shared_ptr<const BookWithState>> Changed() const override;
    std::string ToString() const;

    // Used by the manager.
    /// Creates new missions if the definition has changed. They take over the results of the
    /// previous ones.
    void OnAsset(const AssetPtr& asset);
    /// Throws if the status contains a mission twice.
    void OnStatus(StatusPtr status);
    const std::vector<std::shared_ptr<MissionWithState>>& MissionsToChange() const {
        return _missions;
    }
    /// Changes one of `MissionsToChange` and updates the book's lock accordingly.
    template <class F>
    void Change(MissionWithState& mission, F change) {
        const auto before = mission.Counts();
        change(mission);
        Count(mission.Counts(), 1);
        Count(before, -1);
        Lock();
    }
    void Publish() const;
    /// Publishes the book's state if no mission but this one has changed.
    void Publish(const MissionWithState& mission) const;

private:
    struct State {
        MissionList Missions;
        RequirementsPtr Requirements = std::make_shared<const MissionRequirementsWithState>();
        StatusPtr Status;
        bool IsLocked = false;
        bool HasEverBeenCompleted = false;
    };
    void MakeMissions();
    void ApplyStatus(const BookStatus& status);
    void Count(const MissionWithState::RequirementCounts& counts, int sign);
    void Lock();

    const MissionRequirementKinds& _kinds;
    std::vector<std::shared_ptr<MissionWithState>> _missions;
    MissionWithState::RequirementCounts _counts;
    bool _hasFreeMission = false;  ///< an unlocked mission without requirements
    platform::Staged<State> _state;
};

using BookPtr = std::shared_ptr<const BookWithState>;
using BooksById = std::map<std::string, std::shared_ptr<BookWithState>>;

class VolumeWithState : public WithDefinition<assets::campaigns::client::Volume>,
                        public platform::IWithChanges<VolumeWithState>,
                        public std::enable_shared_from_this<VolumeWithState> {
public:
    using BookList = std::vector<BookPtr>;

    VolumeWithState(AssetPtr asset, const BooksById& books);

    std::optional<VolumeType> Type() const;
    /// Debug volumes are hidden in lists of books, except for developers.
    bool IsDebug() const;
    /// The ids of all books, including those that are missing in the config data.
    std::vector<std::string> Books() const;
    const BookList& BooksDetails() const { return _state->Books; }
    base::Observable<BookList> BooksAsObservable() const {
        return _state.Observe(&State::Books).DistinctUntilChanged();
    }
    /// The id of the book that the player has selected; empty if there is none.
    const std::string& CurrentBook() const { return _state->CurrentBook; }
    base::Observable<std::string> CurrentBookIDAsObservable() const {
        return _state.Observe(&State::CurrentBook).DistinctUntilChanged();
    }
    /// True if all books are locked.
    bool IsLocked() const { return _state->IsLocked; }
    base::Observable<bool> IsLockedAsObservable() const {
        return _state.Observe(&State::IsLocked).DistinctUntilChanged();
    }
    bool HasEverBeenCompleted() const { return _state->HasEverBeenCompleted; }
    base::Observable<bool> HasEverBeenCompletedAsObservable() const {
        return _state.Observe(&State::HasEverBeenCompleted).DistinctUntilChanged();
    }
    base::Observable<std::shared_ptr<const VolumeWithState>> Changed() const override;
    std::string ToString() const;

    // Used by the campaign.
    void OnAsset(AssetPtr asset, const BooksById& books);
    void ApplyState(const services::campaigns::game::v1::VolumeState& state);
    /// Updates the state from the books.
    void Update();
    void Publish() const { _state.Publish(); }

private:
    struct State {
        BookList Books;
        std::string CurrentBook;
        bool IsLocked = false;
        bool HasEverBeenCompleted = false;
    };
    platform::Staged<State> _state;
};

using VolumePtr = std::shared_ptr<const VolumeWithState>;

class CampaignWithState : public WithDefinition<assets::campaigns::client::Campaign>,
                          public platform::IWithChanges<CampaignWithState>,
                          public std::enable_shared_from_this<CampaignWithState> {
public:
    using Delivery = platform::TypedAsset<assets::campaigns::client::Campaign>;
    using VolumeList = std::vector<VolumePtr>;

    CampaignWithState(const Delivery& asset, const BooksById& books);

    std::optional<CampaignType> Type() const;
    const VolumeList& Volumes() const { return _state->Volumes; }
    base::Observable<VolumeList> VolumesAsObservable() const {
        return _state.Observe(&State::Volumes).DistinctUntilChanged();
    }
    /// The volume that the player has selected; null if there is none.
    const VolumePtr& CurrentVolume() const { return _state->CurrentVolume; }
    base::Observable<VolumePtr> CurrentVolumeAsObservable() const {
        return _state.Observe(&State::CurrentVolume).DistinctUntilChanged();
    }
    /// Not set if the campaign doesn't end.
    std::optional<base::UtcTime> EndDate() const { return _endDate; }
    bool HasEverBeenCompleted() const { return _state->HasEverBeenCompleted; }
    base::Observable<bool> HasEverBeenCompletedAsObservable() const {
        return _state.Observe(&State::HasEverBeenCompleted).DistinctUntilChanged();
    }
    /// Returns the first mission that the player has never completed, even if it is locked, or else
    /// the last mission. Throws an `InvalidOperationError` if there are no missions.
    std::tuple<VolumePtr, BookPtr, MissionPtr> GetFurthestIncompleteMission() const;
    /// Emits when the campaign or one of its volumes has changed.
    base::Observable<std::shared_ptr<const CampaignWithState>> Changed() const override;
    std::string ToString() const;

    // Used by the manager.
    void OnCampaignAsset(const Delivery& asset, const BooksById& books);
    /// Volumes that the state doesn't mention keep their selection.
    void ApplyState(const services::campaigns::game::v1::CampaignState& state);
    /// Updates the state from the books.
    void Update();
    void Publish() const;

private:
    struct State {
        VolumeList Volumes;
        VolumePtr CurrentVolume;
        bool HasEverBeenCompleted = false;
    };
    std::optional<base::UtcTime> _endDate;
    /// Includes volumes that the definition no longer contains.
    std::map<std::string, std::shared_ptr<VolumeWithState>> _volumes;
    platform::Staged<State> _state;
};

using CampaignPtr = std::shared_ptr<const CampaignWithState>;

}  // namespace missions::campaigns
