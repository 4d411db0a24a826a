/*
 * Connects the campaign data to the volume menu and keeps track of which volume is open. Awake
 * subscribes to the campaigns; once the wanted one is found, Refresh asks for the latest progress,
 * and changes of the campaign reach the menu through ShowVolumes. Taps on volumes and messages end
 * in Open, which updates the menu first and then sends the choice to the server. The IsExpanded
 * flags in the volume data are the shared state: set them before calling UpdateData or
 * PresentOpenVolume, since both read them.
 */
#include "screens/missions/select/VolumeAndBookSelectScreen.h"

#include <algorithm>

#include "engine/device/Log.h"
#include "missions/campaigns/CampaignManager.h"
#include "screens/missions/select/MissionSelectScreen.h"
#include "screens/missions/select/VolumeAndBookSelect.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/frontstage/TrovBackgroundType.h"
#include "ui/widgets/menus/FetchedContent.h"

namespace ui {

using engine::Ease;
using namespace missions::campaigns;

namespace {

/// Saves the player's choice on the server. If that fails, the screen still keeps the choice.
template <class T>
void Remember(base::Task<T> call, const std::string& what) {
    // The name is copied into the callback, which may run after the caller's string is gone.
    base::FireAndForget(std::move(call), [what](const std::exception_ptr& error) {
        engine::Log::Exception(error, "Error in " + what);
    });
}

}  // namespace

VolumeAndBookSelectScreenData::VolumeAndBookSelectScreenData() {
    BgType = TrovBackgroundType::DARK;
    HeaderTitle = "ID_COMMON_TITLES_BASE_STORIES";
    HeaderState = TrovHeaderState::SHOW_BACK;
}

void VolumeAndBookSelectScreen::Bind() {
    _content = &MustQ<FetchedContent>(*this, "volumes");
    _content->OnTryAgain = [this] {
        _content->SetState(ContentState::Waiting);
        Refresh();
    };
    _menu = &MustQ<VolumeAndBookSelect>(*this);
    _menu->OnVolumeToggled = [this](const std::string& id) {
        const auto volume = std::ranges::find(_volumes, id, &VolumeData::Id);
        // Tapping the open volume closes it. An ID that is no longer in the list is ignored.
        if (volume != _volumes.end()) Open((*volume)->IsExpanded ? nullptr : *volume);
    };
    _menu->OnBookSelected = [this](Book& book) { Select(book); };
}

void VolumeAndBookSelectScreen::Awake() {
    Screen::Awake();
    // Reset before the subscription, which can lead to ShowVolumes: with the flag still set, the
    // server's choice would be passed over.
    _hasChosen = false;
    FetchVolumesData();
}

void VolumeAndBookSelectScreen::FetchVolumesData() {
    auto* const manager = GameUIManager::ManagerOfType<CampaignManager>();
    if (!manager) return;
    // Without an ID the first campaign of type Story is taken; with one, only that campaign,
    // whatever its type.
    const auto isShown = [id = Data()->CampaignId](const CampaignPtr& campaign) {
        return id.empty() ? campaign->Type() == CampaignType::Story : campaign->ID() == id;
    };
    const auto find = [isShown](const CampaignManager::CampaignList& campaigns) {
        const auto found = std::ranges::find_if(campaigns, isShown);
        return found == campaigns.end() ? nullptr : *found;
    };
    // As long as the campaign is missing, nothing happens and the subscription keeps waiting. The
    // same campaign coming up again in a row does not cause another refresh.
    Subs.Add(manager->CampaignsAsObservable()
                 .Select(find)
                 .WhereNotNull()
                 .DistinctUntilChanged()
                 .Subscribe([this](const CampaignPtr& campaign) {
                     // Refresh reads _campaignId, so it is set first.
                     _campaignId = campaign->ID();
                     Refresh();
                     _changes = campaign->Changed().Subscribe(
                         [this](const CampaignPtr& now) { ShowVolumes(*now); });
                 }));
}

void VolumeAndBookSelectScreen::Refresh() {
    auto* const manager = GameUIManager::ManagerOfType<CampaignManager>();
    if (!manager) return;
    // The outcome only switches the state of the content; the volumes themselves come through the
    // campaign's Changed(). Both callbacks use the screen, which may be gone when the answer
    // arrives, hence WhileAlive.
    base::FireAndForget(
        manager->RefreshCampaignState(_campaignId, true),
        WhileAlive(*this, [this](const std::exception_ptr& error) { _content->Fail(error); }),
        WhileAlive(*this, [this] { _content->SetState(ContentState::Ready); }));
}

void VolumeAndBookSelectScreen::ShowVolumes(const CampaignWithState& campaign) {
    // Passing the current list keeps the data of known volumes, and with it their IsExpanded
    // flags.
    _volumes = VolumesOf(campaign, _volumes);
    _menu->SetData(_volumes);
    // The choice saved on the server arrives later. By then the player may have made another one.
    if (std::exchange(_openFromServer, campaign.CurrentVolume()) == campaign.CurrentVolume())
        return;
    // The server's choice has been recorded by now. If it was A, the player opens B and the server
    // then reports B, the change is noted but the menu is left alone.
    if (_hasChosen) return;
    for (const VolumeDataPtr& volume : _volumes) {
        // VolumesOf has just put the campaign's own volume objects into the data, so comparing
        // pointers is enough. If none matches, all volumes are closed.
        volume->IsExpanded = volume->VolumeInfo() == campaign.CurrentVolume();
    }
    _menu->UpdateData();
    PresentOpenVolume();
}

void VolumeAndBookSelectScreen::OnMessage(const ScreenMessage& message) {
    const auto* const open = dynamic_cast<const TrovOpenVolumeScreenMessage*>(&message);
    if (!open) return;
    const auto volume = std::ranges::find(_volumes, open->VolumeID, &VolumeData::Id);
    // Unlike a tap, a message never closes a volume that is already open.
    if (volume != _volumes.end()) Open(*volume);
}

void VolumeAndBookSelectScreen::Open(const VolumeDataPtr& volume) {
    _hasChosen = true;
    // Leaves at most one volume expanded, and none if `volume` is null.
    for (const VolumeDataPtr& other : _volumes) other->IsExpanded = other == volume;
    if (volume) {
        PresentOpenVolume();
    } else {
        PlayAudioEvent("event:/Sfx/_UI/Home/UI_Volume_Close");
        ScreenManager::Instance()->SetBackgroundType(TrovBackgroundType::PROFILE,
                                                     ScreenDirection::Backward);
    }
    _menu->UpdateData();
    auto* const manager = GameUIManager::ManagerOfType<CampaignManager>();
    if (!manager) return;
    Remember(manager->SelectVolume(_campaignId, volume ? volume->Id() : ""), "ToggleVolume");
    if (!volume) return;
    Remember(manager->EvaluateMissionRequirementsForVolumes({volume->VolumeInfo()}, false, true),
             "evaluating mission requirements for volume " + volume->Id());
}

void VolumeAndBookSelectScreen::PresentOpenVolume() {
    const auto open = std::ranges::find_if(
        _volumes, [](const VolumeDataPtr& volume) { return volume->IsExpanded; });
    if (open == _volumes.end()) return;
    PlayAudioEvent("event:/Sfx/_UI/Home/UI_Volume_Open");
    ScreenManager::Instance()->SetBackgroundType(GetBackgroundType((*open)->SpineType()),
                                                 ScreenDirection::Forward);
}

void VolumeAndBookSelectScreen::Select(Book& element) {
    // The cast relies on Volume::MakeBooks, which gives each book element a BookData as its
    // source.
    const BookDataPtr book = std::static_pointer_cast<BookData>(element.OwnDataSource());
    // Saving the choice takes the volume's ID as well. A book that an update has removed belongs
    // to no volume and is ignored, as is a locked one.
    const auto volume = std::ranges::find_if(_volumes, [&](const VolumeDataPtr& volume) {
        return std::ranges::count(volume->Books(), book) > 0;
    });
    if (volume == _volumes.end() || book->IsLocked()) return;
    // The callback shares ownership of the book's data, so its ID can still be read after the
    // animation even if the list has changed.
    _menu->SelectBook(element, [this, book] {
        auto& screens = *ScreenManager::Instance();
        // The player has left the screen, or the session has ended.
        if (!screens.IsShowing(Id())) return;
        screens.ShowScreen<MissionSelectScreen>(
            std::make_shared<MissionSelectScreenData>(book->Id()));
    });
    if (auto* const manager = GameUIManager::ManagerOfType<CampaignManager>()) {
        Remember(manager->SelectBook(_campaignId, (*volume)->Id(), book->Id()), "SelectBook");
    }
}

std::shared_ptr<engine::Sequence> VolumeAndBookSelectScreen::ShowSequence(Callback done,
                                                                          Direction direction) {
    using namespace MarbolenTween;
    // Going back zooms out, from 1.25 to 1; going forward zooms in, from 0.5 to 1. HideSequence
    // moves in the same sense, down to 0 or up to 1.5.
    const float from = direction == ScreenDirection::Backward ? 1.25f : 0.5f;
    const auto sequence = _animShowHide.Begin();
    sequence->Insert(0, FadeFromTo(MustQ(*this, "screen-scrim"), 0, 1, 0.25f));
    sequence->Insert(0.1f, FadeFromTo(*_menu, 0, 1, 0.1f));
    sequence->Insert(0, ScaleFromTo(*_menu, 0.85f, from, 1, Ease::OutBack));
    sequence->OnComplete = std::move(done);
    // The fade starts only at 0.1, and the menu must not be seen before.
    _menu->InlineStyle().SetOpacity(0);
    return sequence;
}

std::shared_ptr<engine::Sequence> VolumeAndBookSelectScreen::HideSequence(Callback done,
                                                                          Direction direction) {
    using namespace MarbolenTween;
    const float to = direction == ScreenDirection::Backward ? 0 : 1.5f;
    const auto sequence = _animShowHide.Begin();
    sequence->Insert(0, Fade(MustQ(*this, "screen-scrim"), 0, 0.25f, Ease::InCirc));
    sequence->Insert(0, Fade(*_menu, 0, 0.25f, Ease::InCirc));
    sequence->Insert(0, Scale(*_menu, to, 0.35f, Ease::InBack));
    sequence->OnComplete = std::move(done);
    return sequence;
}

}  // namespace ui
