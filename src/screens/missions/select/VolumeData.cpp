/*
 * Turns campaigns, volumes and books into the data that the elements bind to. VolumesOf walks the
 * campaign, reuses the data that already exists for an ID and makes the rest; VolumeData does the
 * same for its books, and BookData follows the changes of its own book. Keeping the objects
 * matters, because the menu compares them by pointer and the open state lives in them. A new
 * volume's spine type comes from its position in the list, not from its content.
 */
#include "screens/missions/select/VolumeData.h"

#include <algorithm>

#include "missions/campaigns/CampaignManager.h"
#include "presentation/assets/images/client/parallax.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/frontstage/TrovBackgroundType.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

using namespace missions::campaigns;

namespace {

// DEFAULT has to be the last spine type, as this counts the types up to it and sizes the table of
// backgrounds.
constexpr int Places = static_cast<int>(SpineTypeEnum::DEFAULT) + 1;
constexpr int Covers = 5;

template <class T>
std::string LayerOf(const T& shown, int layer) {
    // An empty result stands for a missing image as well as for too few layers; BookData::Update
    // relies on it to pick a stock cover.
    const auto image = shown.Image();
    return image && image->parallax_layers_size() > layer ? image->parallax_layers(layer).image()
                                                          : std::string();
}

/// Returns the requirements of the first mission: a book is unlocked once any of its missions is.
std::string ReasonOf(const BookWithState& book) {
    if (book.Missions().empty()) return "";
    const auto& presentable = book.Missions().front()->MissionRequirements()->Presentable;
    return presentable ? presentable->description_localized().translated() : "";
}

std::vector<VolumePtr> ForPlayers(const CampaignWithState& campaign) {
    // A copy, so that removing the debug volumes leaves the campaign untouched. Spine types are
    // counted in this shortened list.
    std::vector<VolumePtr> volumes = campaign.Volumes();
    std::erase_if(volumes, [](const VolumePtr& volume) { return volume->IsDebug(); });
    return volumes;
}

/// Returns the known data with that ID, or else new data.
template <class T, class Make>
std::shared_ptr<T> FindOrMake(const std::vector<std::shared_ptr<T>>& known, const std::string& id,
                              Make make) {
    const auto found = std::ranges::find(known, id, [](const auto& data) { return data->Id(); });
    return found == known.end() ? make() : *found;
}

}  // namespace

const char* GetBackgroundType(SpineTypeEnum spineType) {
    constexpr const char* types[Places] = {TrovBackgroundType::HARBOUR, TrovBackgroundType::ROOFTOP,
                                           TrovBackgroundType::COURTYARD,
                                           TrovBackgroundType::FOUNDRY, TrovBackgroundType::NONE};
    return types[static_cast<int>(spineType)];
}

SpineTypeEnum SpineTypeOf(const BookWithState& book) {
    const auto* const manager = GameUIManager::ManagerOfType<CampaignManager>();
    if (!manager) return SpineTypeEnum::DEFAULT;
    for (const auto& campaign : manager->Campaigns()) {
        const auto volumes = ForPlayers(*campaign);
        const auto found = std::ranges::find_if(volumes, [&](const VolumePtr& volume) {
            return std::ranges::count(volume->BooksDetails(), book.ID(), &BookWithState::ID) > 0;
        });
        if (found == volumes.end()) continue;
        // The same rule as in VolumesOf, so that a book matches its volume's place: with five
        // types, index 4 gives DEFAULT and index 6 gives 6 % 5 = 1, the second type.
        return static_cast<SpineTypeEnum>((found - volumes.begin()) % Places);
    }
    return SpineTypeEnum::DEFAULT;
}

BookData::BookData(BookPtr book, int number) : _number(number) { SetBook(std::move(book)); }

void BookData::SetBook(BookPtr book) {
    // Giving the same object again keeps the running subscription. A new one is stored before
    // subscribing, because Update reads _book.
    if (std::exchange(_book, std::move(book)) == _book) return;
    _changes = _book->Changed().Subscribe([this] { Update(); });
}

void BookData::Update() {
    SetTitle(_book->Title());
    const std::string cover = LayerOf(*_book, 0);
    // Without a cover of its own, book number 0 gets comic_cover_001, and number 6 gets 6 % 5 + 1
    // = 2, comic_cover_002.
    SetCoverAddressable(cover.empty() ? "comic_cover_00" + std::to_string(_number % Covers + 1)
                                      : cover);
    SetHeroLogoId(LayerOf(*_book, 1));
    SetLockedText(ReasonOf(*_book));
    SetIsLocked(_book->IsLocked());
    SetTotalMissions(static_cast<int>(_book->Missions().size()));
    SetCompletedMissions(static_cast<int>(
        std::ranges::count_if(_book->Missions(), &MissionWithState::HasEverBeenCompleted)));
}

VolumeData::VolumeData(const VolumePtr& volume, SpineTypeEnum spineType) {
    SetSpineType(spineType);
    SetVolumeInfo(volume);
}

void VolumeData::SetVolumeInfo(VolumePtr volume) {
    _volume = std::move(volume);
    SetTitle(_volume->Title());
    SetSubTitle(_volume->Subtitle());
    SetImage(LayerOf(*_volume, 0));
    SetIsLocked(_volume->IsLocked());
    BookList books;
    for (const BookPtr& book : _volume->BooksDetails()) {
        const int number = static_cast<int>(books.size());
        // Books() still returns the old list here, so known books are found by ID and keep their
        // data and number. The new list replaces it only at the end.
        books.push_back(FindOrMake(Books(), book->ID(),
                                   [&] { return std::make_shared<BookData>(book, number); }));
        books.back()->SetBook(book);
    }
    SetBooks(std::move(books));
}

VolumeList VolumesOf(const CampaignWithState& campaign, const VolumeList& known) {
    VolumeList volumes;
    for (const VolumePtr& volume : ForPlayers(campaign)) {
        // Used only for new data: a known volume keeps the spine type it was made with.
        const auto place = static_cast<SpineTypeEnum>(volumes.size() % Places);
        volumes.push_back(FindOrMake(known, volume->ID(),
                                     [&] { return std::make_shared<VolumeData>(volume, place); }));
        // Needed for known data, whose volume object may have been replaced; the constructor has
        // already done this for new data.
        volumes.back()->SetVolumeInfo(volume);
    }
    return volumes;
}

}  // namespace ui
