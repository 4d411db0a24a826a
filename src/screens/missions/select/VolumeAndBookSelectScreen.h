#pragma once

#include "screens/missions/select/VolumeData.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class Book;
class FetchedContent;
class VolumeAndBookSelect;

class VolumeAndBookSelectScreenData : public ScreenData {
public:
    VolumeAndBookSelectScreenData();

    std::string CampaignId;  ///< empty for the story
};

/// The entrance to the story: its volumes, of which one at a time is open, and their books. The
/// player's choice is shown at once and saved on the server.
class VolumeAndBookSelectScreen final : public Screen<VolumeAndBookSelectScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;
    void OnMessage(const ScreenMessage& message) override;

protected:
    void Bind() override;
    void Awake() override;

private:
    void FetchVolumesData();
    /// Gets the player's progress from the server.
    void Refresh();
    void ShowVolumes(const missions::campaigns::CampaignWithState& campaign);
    /// Null closes all volumes.
    void Open(const VolumeDataPtr& volume);
    /// Plays the sound of the open volume and shows its location behind the screen.
    void PresentOpenVolume();
    void Select(Book& book);

    FetchedContent* _content = nullptr;  // contains the menu
    VolumeAndBookSelect* _menu = nullptr;
    std::string _campaignId;  // the campaign shown
    VolumeList _volumes;
    missions::campaigns::VolumePtr _openFromServer;
    bool _hasChosen = false;  // the player has made a choice since the screen was opened
    base::Subscription _changes;
    Animation _animShowHide{*this};
};

}  // namespace ui
