/*
 * Joins the asset definitions of books, volumes and campaigns with their changing state, and
 * derives locks and completion from the bottom up: a book from its missions and status, a volume
 * from its books, a campaign from its volumes. New assets and server states arrive separately, and
 * each is merged into what the object already holds. After books change, Update() must run for
 * volumes and campaigns to follow. Changing `_state` and publishing it are separate steps, so
 * several changes can be made before observers are told.
 */
#include "missions/campaigns/CampaignWithState.h"

#include <algorithm>
#include <set>

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "base/ObservableExtensions.h"
#include "missions/assets/campaigns/client/campaigns.pb.h"
#include "missions/services/campaigns/game/v1/campaigns.pb.h"

namespace missions::campaigns {

using namespace services::campaigns::game::v1;

namespace {

// Adds the prefix only if it is not there yet: with prefix `p:`, both `a` and `p:a` give `p:a`.
std::string With(const std::string& prefix, const std::string& id) {
    return id.starts_with(prefix) ? id : prefix + id;
}

// Removes the prefix once at most: with prefix `p:`, `p:a` gives `a`, and `a` stays as it is.
std::string Without(const std::string& prefix, const std::string& id) {
    return id.starts_with(prefix) ? id.substr(prefix.size()) : id;
}

// A key that is not in the table gives no value instead of an error, so an asset with a new type
// can still be loaded.
template <class Enum>
std::optional<Enum> Find(const std::map<std::string, Enum>& types, const std::string& key) {
    const auto found = types.find(key);
    return found == types.end() ? std::nullopt : std::optional(found->second);
}

constexpr auto hasEverBeenCompleted = [](const auto& each) { return each->HasEverBeenCompleted(); };

}  // namespace

std::string Helpers::GetBookAssetId(const std::string& bookId) {
    return With(BookAssetPrefix, bookId);
}
std::string Helpers::GetBookId(const std::string& bookAssetId) {
    return Without(BookAssetPrefix, bookAssetId);
}
std::string Helpers::GetCampaignAssetId(const std::string& campaignId) {
    return With(CampaignAssetPrefix, campaignId);
}
std::string Helpers::GetCampaignId(const std::string& campaignAssetId) {
    return Without(CampaignAssetPrefix, campaignAssetId);
}

template <class T>
const std::string& WithDefinition<T>::ID() const {
    return _asset->i_d();
}

template <class T>
std::string WithDefinition<T>::Title() const {
    return _asset->presentable().title().translated();
}

template <class T>
std::string WithDefinition<T>::Subtitle() const {
    return _asset->presentable().subtitle().translated();
}

template <class T>
std::string WithDefinition<T>::Description() const {
    return _asset->presentable().description().translated();
}

template <class T>
std::string WithDefinition<T>::Info() const {
    return _asset->presentable().info().translated();
}

template <class T>
typename WithDefinition<T>::ImagePtr WithDefinition<T>::Image() const {
    if (!_asset->presentable().has_image()) return nullptr;
    // The pointer refers to the image inside the asset but shares ownership of the whole asset, so
    // the image stays valid after this object moves on to another one.
    return {_asset, &_asset->presentable().image()};
}

// Unlike Image(), this returns a plain pointer without ownership. It is valid only while the asset
// lives, which a later asset update may end.
template <class T>
const platform::WithPresentablesContainer::PresentablesContainer*
WithDefinition<T>::PresentablesContainerFrom() const {
    return _asset->has_presentables() ? &_asset->presentables() : nullptr;
}

template <class T>
const std::string& WithDefinition<T>::TypeKey() const {
    return _asset->presentable().type();
}

// The template's members are defined in this source file, so other sources can link only against
// the instantiations listed here. A further asset type needs its own line.
template class WithDefinition<assets::campaigns::client::Book>;
template class WithDefinition<assets::campaigns::client::Volume>;
template class WithDefinition<assets::campaigns::client::Campaign>;

BookWithState::BookWithState(const MissionRequirementKinds& kinds, AssetPtr asset)
    : WithDefinition(std::move(asset)), _kinds(kinds) {
    MakeMissions();
    Publish();
}

std::optional<BookType> BookWithState::Type() const {
    static const std::map<std::string, BookType> types = {
        {"story", BookType::Story},
        {"supplyRun", BookType::SupplyRun},
        {"ruinicPursuit", BookType::RuinicPursuit},
        {"challenge", BookType::Challenge}};
    return Find(types, TypeKey());
}

std::string BookWithState::ObjectivesCallToAction() const {
    return Asset()->objectives_call_to_action().url();
}

// Only the first mission decides; a book without missions has no type.
std::optional<MissionType> BookWithState::MissionType() const {
    return Missions().empty() ? std::nullopt : Missions().front()->MissionType();
}

// shared_from_this() needs the book to be owned by a shared_ptr already, so this cannot be called
// from the constructor.
base::Observable<std::shared_ptr<const BookWithState>> BookWithState::Changed() const {
    return base::ObserveChanges(shared_from_this(), _state.AsObservable());
}

std::string BookWithState::ToString() const {
    return base::CompositeFormat("{0} - {1} - Missions:{2} - Locked:{3}", ID(), Title(),
                                 Missions().size(), IsLocked());
}

// An equal asset keeps the present mission objects. A different one replaces them all, and the
// caller still has to publish.
void BookWithState::OnAsset(const AssetPtr& asset) {
    if (base::Equal(_asset, asset)) return;
    _asset = asset;
    MakeMissions();
}

// Builds new mission objects from the asset and gives them the state of their predecessors with
// the same id. The totals and the lock are then worked out again from the new set.
void BookWithState::MakeMissions() {
    std::map<std::string, std::shared_ptr<MissionWithState>> previous;
    for (const auto& mission : std::exchange(_missions, {})) {
        // Missions without an id cannot be matched and start afresh. If an id repeats, emplace()
        // keeps the first mission.
        if (!mission->MissionID().empty()) previous.emplace(mission->MissionID(), mission);
    }
    _counts = {};
    _hasFreeMission = false;
    std::vector<MissionRequirementsWithState::Requirement> requirements;
    for (const auto& details : _asset->missions()) {
        // Points at the details inside the asset while sharing ownership of the asset, so no copy
        // is needed.
        const auto mission = std::make_shared<MissionWithState>(
            _kinds, std::shared_ptr<const MissionWithState::MissionDetails>(_asset, &details));
        const auto before = previous.find(mission->MissionID());
        // Must come before the counts are read below, so that whatever it changes in them reaches
        // the book's totals.
        if (before != previous.end()) mission->CarryOverFrom(*before->second);
        const auto& all = mission->MissionRequirements()->Requirements;
        requirements.insert(requirements.end(), all.begin(), all.end());
        Count(mission->Counts(), 1);
        // A free mission has no requirements and is not locked by the asset. One is enough to keep
        // the whole book unlocked.
        _hasFreeMission |= all.empty() && !details.locked();
        _missions.push_back(mission);
    }
    // The last status was applied to the old objects, so the new ones need it again.
    if (Status()) ApplyStatus(*Status());

    State state = *_state;
    state.Missions = {_missions.begin(), _missions.end()};
    MissionRequirementsWithState::PresentablePtr presentable;
    if (_asset->requirements().has_presentable()) {
        presentable = {_asset, &_asset->requirements().presentable()};
    }
    state.Requirements = std::make_shared<const MissionRequirementsWithState>(
        std::move(requirements), std::move(presentable), true);
    _state.Set(std::move(state));
    // Comes last because it needs the final totals and the free mission flag.
    Lock();
}

// With sign 1 the counts are added, with -1 taken out: a total of 5 and a count of 2 give 7 or 3.
void BookWithState::Count(const MissionWithState::RequirementCounts& counts, int sign) {
    _counts.All += sign * counts.All;
    _counts.Evaluated += sign * counts.Evaluated;
    _counts.Satisfied += sign * counts.Satisfied;
}

// Locks a book that has requirements, none of them satisfied, and no free mission. Until all
// requirements are evaluated the old lock stays, unless a free mission settles it. With 4
// requirements, 3 evaluated changes nothing; 4 evaluated and 0 satisfied locks; 4 evaluated and 1
// satisfied unlocks. A book with no requirements is unlocked.
void BookWithState::Lock() {
    const bool isLocked = !_hasFreeMission && _counts.All > 0 && _counts.Satisfied == 0;
    const bool isKnown = _hasFreeMission || _counts.Evaluated == _counts.All;
    if (!isKnown || isLocked == IsLocked()) return;
    State state = *_state;
    state.IsLocked = isLocked;
    _state.Set(std::move(state));
}

// Checks for repeated mission ids before touching anything, so a throw leaves the book unchanged.
// Empty ids may repeat, as they are never matched to a mission.
void BookWithState::OnStatus(StatusPtr status) {
    std::set<std::string> ids;
    for (const MissionStatus& mission : status->missions()) {
        if (!mission.mission_id().empty() && !ids.insert(mission.mission_id()).second) {
            throw base::ArgumentError("The status of book " + ID() + " repeats mission " +
                                      mission.mission_id());
        }
    }
    ApplyStatus(*status);
    State state = *_state;
    // all_of() is true for an empty list, so a status without missions must be excluded
    // explicitly. Completion counts 2 and 1 complete the book; 2 and 0 do not.
    state.HasEverBeenCompleted = !status->missions().empty() &&
                                 std::ranges::all_of(status->missions(), [](const auto& each) {
                                     return each.successful_completions() > 0;
                                 });
    // Moved only now, because the steps above still read the status.
    state.Status = std::move(status);
    _state.Set(std::move(state));
}

// Missions that the status does not mention keep what they have. The map points into `status` and
// is used only during this call.
void BookWithState::ApplyStatus(const BookStatus& status) {
    std::map<std::string, const MissionStatus*> byId;
    for (const MissionStatus& mission : status.missions()) byId[mission.mission_id()] = &mission;
    for (const auto& mission : _missions) {
        const auto found = byId.find(mission->MissionID());
        if (found != byId.end() && !found->first.empty()) mission->OnMissionStatus(*found->second);
    }
}

// Missions go first, so an observer of the book finds them already published.
void BookWithState::Publish() const {
    for (const auto& mission : _missions) mission->Publish();
    _state.Publish();
}

void BookWithState::Publish(const MissionWithState& mission) const {
    mission.Publish();
    _state.Publish();
}

// Update() needs the book list that OnAsset() fills, and Publish() then sends both results
// together.
VolumeWithState::VolumeWithState(AssetPtr asset, const BooksById& books) : WithDefinition(asset) {
    OnAsset(asset, books);
    Update();
    Publish();
}

std::optional<VolumeType> VolumeWithState::Type() const {
    static const std::map<std::string, VolumeType> types = {{"story", VolumeType::Story},
                                                            {"daily", VolumeType::Daily},
                                                            {"weekly", VolumeType::Weekly},
                                                            {"challenge", VolumeType::Challenge}};
    return Find(types, TypeKey());
}

bool VolumeWithState::IsDebug() const { return Asset()->is_debug(); }

std::vector<std::string> VolumeWithState::Books() const {
    std::vector<std::string> ids;
    for (const auto& id : Asset()->books()) ids.push_back(Helpers::GetBookId(id));
    return ids;
}

base::Observable<std::shared_ptr<const VolumeWithState>> VolumeWithState::Changed() const {
    return base::ObserveChanges(shared_from_this(), _state.AsObservable());
}

std::string VolumeWithState::ToString() const {
    return base::CompositeFormat("{0} - {1} - Books:{2} Locked:{3}", ID(), Title(),
                                 Asset()->books_size(), IsLocked());
}

// Resolves the asset's book ids to objects in asset order, dropping unknown and repeated ones: `a,
// b, a` with `b` unknown gives just `a`. BooksDetails() can therefore be shorter than Books().
// Starting from a copy of the state keeps the current book; lock and completion follow with the
// next Update().
void VolumeWithState::OnAsset(AssetPtr asset, const BooksById& books) {
    _asset = std::move(asset);
    State state = *_state;
    state.Books.clear();
    std::set<std::string> seen;
    for (const std::string& id : Books()) {
        const auto book = books.find(id);
        if (book != books.end() && seen.insert(id).second) state.Books.push_back(book->second);
    }
    _state.Set(std::move(state));
}

void VolumeWithState::ApplyState(const VolumeState& selection) {
    // Brought to the bare form first, since the stored id is bare and a prefixed one would look
    // like a change.
    const std::string book = Helpers::GetBookId(selection.current_book());
    if (book == CurrentBook()) return;
    State state = *_state;
    state.CurrentBook = book;
    _state.Set(std::move(state));
}

void VolumeWithState::Update() {
    const auto& books = BooksDetails();
    // With no books, both checks below would be true and the volume would count as locked and
    // completed. It keeps its old values instead.
    if (books.empty()) return;
    const bool isLocked =
        std::ranges::all_of(books, [](const auto& book) { return book->IsLocked(); });
    const bool isCompleted = std::ranges::all_of(books, hasEverBeenCompleted);
    // Leaves the state untouched if neither value changed. One unlocked book is enough to unlock
    // the volume, but completion needs every book.
    if (isLocked == IsLocked() && isCompleted == HasEverBeenCompleted()) return;
    State state = *_state;
    state.IsLocked = isLocked;
    state.HasEverBeenCompleted = isCompleted;
    _state.Set(std::move(state));
}

CampaignWithState::CampaignWithState(const Delivery& asset, const BooksById& books)
    : WithDefinition(asset.Value) {
    OnCampaignAsset(asset, books);
    Publish();
}

std::optional<CampaignType> CampaignWithState::Type() const {
    static const std::map<std::string, CampaignType> types = {
        {"campaign", CampaignType::Story},
        {"grindable", CampaignType::Grindable},
        {"event", CampaignType::Event}};
    return Find(types, TypeKey());
}

// Reports changes of the campaign and of its present volumes; a new state switches to the new list
// of volumes. Return() supplies one item for the campaign's own change, and Skip(1) drops the
// first item of each volume. With three volumes, a new state thus gives one item at once, not up
// to four.
base::Observable<std::shared_ptr<const CampaignWithState>> CampaignWithState::Changed() const {
    const auto changes = _state.AsObservable().SelectSwitch([](const auto& state) {
        std::vector<base::Observable<VolumePtr>> volumes = {base::Return(VolumePtr())};
        for (const auto& volume : state->Volumes) volumes.push_back(volume->Changed().Skip(1));
        return base::Merge(volumes);
    });
    return base::ObserveChanges(shared_from_this(), changes);
}

std::string CampaignWithState::ToString() const {
    return base::CompositeFormat("{0} - {1} - Volumes: {2}", ID(), Title(), Volumes().size());
}

// Reuses the volume object of a known id, so its selection survives a new asset. A volume that is
// gone from the asset leaves Volumes() but stays in `_volumes`, and resumes with its state if it
// returns.
void CampaignWithState::OnCampaignAsset(const Delivery& asset, const BooksById& books) {
    _asset = asset.Value;
    _endDate = asset.Metadata.EndDate;
    State state = *_state;
    state.Volumes.clear();
    for (const auto& record : _asset->volumes()) {
        const VolumeWithState::AssetPtr definition(_asset, &record);
        // For a new id, operator[] inserts a null pointer, which the branch below fills through
        // the reference.
        auto& volume = _volumes[record.i_d()];
        if (volume) {
            volume->OnAsset(definition, books);
        } else {
            volume = std::make_shared<VolumeWithState>(definition, books);
        }
        // If several volumes have the same id, the last definition counts.
        if (std::ranges::find(state.Volumes, volume) == state.Volumes.end()) {
            state.Volumes.push_back(volume);
        }
    }
    _state.Set(std::move(state));
    // Reads Volumes(), so the new list must be set before this call.
    Update();
}

// An unknown or empty current volume id that matches no volume clears the selection. Entries for
// unknown volumes are ignored. Nothing is published here; the caller does that.
void CampaignWithState::ApplyState(const CampaignState& selection) {
    const auto current = _volumes.find(selection.current_volume());
    const VolumePtr volume = current == _volumes.end() ? nullptr : current->second;
    if (volume != CurrentVolume()) {
        State state = *_state;
        state.CurrentVolume = volume;
        _state.Set(std::move(state));
    }
    for (const VolumeState& each : selection.volumes()) {
        const auto found = _volumes.find(each.volume_id());
        if (found != _volumes.end()) found->second->ApplyState(each);
    }
}

void CampaignWithState::Update() {
    // Volumes first, because the campaign's completion is computed from theirs.
    for (const auto& [id, volume] : _volumes) volume->Update();
    // As for a volume, an empty list would pass as completed, so the old value stays.
    if (Volumes().empty()) return;
    const bool isCompleted = std::ranges::all_of(Volumes(), hasEverBeenCompleted);
    if (isCompleted == HasEverBeenCompleted()) return;
    State state = *_state;
    state.HasEverBeenCompleted = isCompleted;
    _state.Set(std::move(state));
}

// Publishes the volumes and then the campaign, but not the books, which have their own Publish().
void CampaignWithState::Publish() const {
    for (const auto& [id, volume] : _volumes) volume->Publish();
    _state.Publish();
}

// Searches volumes, books and missions in order for the first mission never completed. If there is
// none, the last mission of the last book in the last volume is returned, so a finished campaign
// still has a result.
std::tuple<VolumePtr, BookPtr, MissionPtr> CampaignWithState::GetFurthestIncompleteMission() const {
    for (const VolumePtr& volume : Volumes()) {
        if (volume->HasEverBeenCompleted()) continue;
        for (const BookPtr& book : volume->BooksDetails()) {
            if (book->HasEverBeenCompleted()) continue;
            const auto& missions = book->Missions();
            const auto open = std::ranges::find_if_not(missions, hasEverBeenCompleted);
            // A book can be incomplete although all its missions are completed, since its own flag
            // comes from the status entries. The search then goes on to the next book.
            if (open != missions.end()) return {volume, book, *open};
        }
    }
    const VolumePtr last = Volumes().empty() ? nullptr : Volumes().back();
    // The checks run from the outside in: each one makes sure that the next back() is not called
    // on an empty list.
    if (!last || last->BooksDetails().empty() || last->BooksDetails().back()->Missions().empty()) {
        throw base::InvalidOperationError(
            "Unable to determine furthest incomplete mission due to missing IBook and/or "
            "IMissionDetails data in Campaign " +
            ID() + " Volume " + (last ? last->ID() : ""));
    }
    const BookPtr& book = last->BooksDetails().back();
    return {last, book, book->Missions().back()};
}

}  // namespace missions::campaigns
