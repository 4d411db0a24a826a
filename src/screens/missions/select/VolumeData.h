#pragma once

#include "missions/campaigns/CampaignWithState.h"
#include "ui/foundation/elements/VisualElementData.h"

/// The story's volumes and books, as their elements show them. Both stay while their ids do, and
/// follow the campaign.
namespace ui {

/// The places in which volumes are set, in turn.
enum class SpineTypeEnum : int32_t { Harbour, Rooftop, Courtyard, Foundry, DEFAULT };

/// The type of background that shows the place; none for `DEFAULT`.
const char* GetBackgroundType(SpineTypeEnum spineType);
/// The place of the first volume that has the book.
SpineTypeEnum SpineTypeOf(const missions::campaigns::BookWithState& book);

class BookData : public VisualElementData {
public:
    /// The cover where the book has no picture, by its number in the volume.
    BookData(missions::campaigns::BookPtr book, int number);

    /// Follows the book from now on.
    void SetBook(missions::campaigns::BookPtr book);
    const missions::campaigns::BookPtr& Book() const { return _book; }
    const std::string& Id() const { return _book->ID(); }

    UI_PROP(std::string, Title)
    UI_PROP(std::string, HeroLogoId)        ///< an image key
    UI_PROP(std::string, CoverAddressable)  ///< an image key
    UI_PROP(bool, IsLocked)
    UI_PROP(std::string, LockedText)  ///< why it is; empty where nobody says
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

    bool IsExpanded = false;  ///< its books are seen. The menu is told of each change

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

/// The campaign's volumes but those for developers. What `known` has of them is brought up to date.
VolumeList VolumesOf(const missions::campaigns::CampaignWithState& campaign,
                     const VolumeList& known);

}  // namespace ui
