#pragma once

#include "missions/campaigns/CampaignWithState.h"
#include "ui/foundation/elements/VisualElementData.h"

/// The volumes and books of the story, as shown to the player. Data objects are kept as long as
/// their IDs exist, and are updated with the campaign.
namespace ui {

/// The locations in which the volumes are set, in turn.
enum class SpineTypeEnum : int32_t { Harbour, Rooftop, Courtyard, Foundry, DEFAULT };

/// Returns the background type that shows the location; `TrovBackgroundType::NONE` for `DEFAULT`.
const char* GetBackgroundType(SpineTypeEnum spineType);
/// Returns the location of the first volume that contains the book.
SpineTypeEnum SpineTypeOf(const missions::campaigns::BookWithState& book);

class BookData : public VisualElementData {
public:
    /// `number` is the book's position in the volume. It determines the cover if the book has no
    /// image.
    BookData(missions::campaigns::BookPtr book, int number);

    /// Keeps the data up to date with the book.
    void SetBook(missions::campaigns::BookPtr book);
    const missions::campaigns::BookPtr& Book() const { return _book; }
    const std::string& Id() const { return _book->ID(); }

    UI_PROP(std::string, Title)
    UI_PROP(std::string, HeroLogoId)        ///< an image key
    UI_PROP(std::string, CoverAddressable)  ///< an image key
    UI_PROP(bool, IsLocked)
    UI_PROP(std::string, LockedText)  ///< empty if no reason is known
    UI_PROP(int, TotalMissions)
    UI_PROP(int, CompletedMissions)

private:
    void Update();

    const int _number;
    missions::campaigns::BookPtr _book;
    base::Subscription _changes;
};
using BookDataPtr = std::shared_ptr<BookData>;

class VolumeData : public VisualElementData {
public:
    using BookList = std::vector<BookDataPtr>;

    VolumeData(const missions::campaigns::VolumePtr& volume, SpineTypeEnum spineType);

    void SetVolumeInfo(missions::campaigns::VolumePtr volume);
    const missions::campaigns::VolumePtr& VolumeInfo() const { return _volume; }
    const std::string& Id() const { return _volume->ID(); }

    /// Whether the books are visible. `VolumeAndBookSelect` must be told of changes.
    bool IsExpanded = false;

    UI_PROP(SpineTypeEnum, SpineType)
    UI_PROP(std::string, Title)
    UI_PROP(std::string, SubTitle)
    UI_PROP(std::string, Image)  ///< an image key
    UI_PROP(bool, IsLocked)
    UI_PROP(BookList, Books)

private:
    missions::campaigns::VolumePtr _volume;
};
using VolumeDataPtr = std::shared_ptr<VolumeData>;
using VolumeList = std::vector<VolumeDataPtr>;

/// Returns the volumes of the campaign, except those for developers. Data in `known` is updated and
/// reused.
VolumeList VolumesOf(const missions::campaigns::CampaignWithState& campaign,
                     const VolumeList& known);

}  // namespace ui
