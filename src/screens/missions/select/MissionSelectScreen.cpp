/*
 * Shows the missions of one book as a list and keeps the rows current while the screen is bound.
 * The screen data looks the book up by ID for its title and background. Bind then asks for the
 * missions' requirements to be evaluated and subscribes to the book, its missions and the running
 * activities. Each change ends in ShowBook, which rebuilds the rows only if the missions differ
 * and otherwise updates them in place. List items turn the row's properties into style classes,
 * and a tap travels back through OnMissionSelected to Go.
 */
#include "screens/missions/select/MissionSelectScreen.h"

#include <algorithm>

#include "base/Operators.h"
#include "missions/campaigns/CampaignManager.h"
#include "pursuits/activities/ActivitiesManager.h"
#include "screens/fightsetup/MissionStartHelper.h"
#include "screens/missions/select/MissionCard.h"
#include "screens/missions/select/VolumeData.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

using namespace missions::campaigns;
using pursuits::ActivitiesManager, pursuits::ActivityWithState;

namespace {

constexpr PressLook Look{.DownSound = AudioEvents::Select, .DisabledSound = AudioEvents::NonActive};

// Returns null if there is no campaign manager or no book has this ID, so callers must check the
// result.
BookPtr BookOf(const std::string& bookId) {
    const auto* const campaigns = GameUIManager::ManagerOfType<CampaignManager>();
    if (!campaigns) return nullptr;
    const auto books = campaigns->Books();
    const auto found = std::ranges::find(books, bookId, &BookWithState::ID);
    return found == books.end() ? nullptr : *found;
}

/// Returns whether the player is currently in the mission.
bool IsRunning(const MissionWithState& mission) {
    const auto* const activities = GameUIManager::ManagerOfType<ActivitiesManager>();
    // Equality decides whether the mission is running, so the activity to look for is built from
    // the mission's category and ID. Without an activities manager no mission counts as running.
    const ActivityWithState own{MissionStartHelper::GetActivityCategory(mission),
                                mission.MissionID()};
    return activities && std::ranges::count(activities->Activities(), own) > 0;
}

}  // namespace

// The texts are set once, here. The row starts as not in progress until ShowBook calls Update with
// the real state.
MissionSelectListItemData::MissionSelectListItemData(MissionPtr mission)
    : Mission(std::move(mission)) {
    SetMissionTitle(Mission->Title());
    SetMissionSubtitle(StringUtils::ToUpper(Mission->Subtitle()));
    SetMissionNumberDescription(Mission->Info());
    SetLockedText(LockedTextOf(*Mission));
    SetItemVisualElementNamePrefix("mission-select-screen__");
    SetItemVisualElementNameSpecifier(Mission->MissionID());
    Update(false);
}

void MissionSelectListItemData::Update(bool isInProgress) {
    SetIsInProgress(isInProgress);
    // Either condition locks the row: the mission's own lock, or prerequisites that it still
    // lists.
    SetIsLockedByPreReqs(Mission->IsLocked() || !Mission->PrereqMissions().empty());
    SetHasEverBeenCompleted(Mission->HasEverBeenCompleted());
}

// The parameter has been moved from, so the body must read BookID. Without a matching book the
// title falls back to the general one and BgType keeps its default.
MissionSelectScreenData::MissionSelectScreenData(std::string bookId) : BookID(std::move(bookId)) {
    HeaderData = std::make_shared<TrovHeaderData>(TrovHeaderState::SHOW_BACK_AND_RESOURCES,
                                                  ResourceBarState::Currencies);
    const BookPtr book = BookOf(BookID);
    HeaderTitle = book ? book->Title() : std::string(MissionStrings::MissionSelect);
    if (book) BgType = GetBackgroundType(SpineTypeOf(*book));
}

std::shared_ptr<MissionSelectScreenData> MissionSelectScreenData::FromMission(
    const std::string& missionId) {
    BookPtr book;
    if (auto* const campaigns = GameUIManager::ManagerOfType<CampaignManager>()) {
        for (const BookPtr& each : campaigns->Books()) {
            // The search stops at the first book that contains the mission. If none does, book
            // stays null and the data is created without a book's ID.
            if (std::ranges::count(each->Missions(), missionId, &MissionWithState::MissionID) > 0) {
                book = each;
                break;
            }
        }
    }
    return std::make_shared<MissionSelectScreenData>(book ? book->ID() : "");
}

MissionSelectListItem::MissionSelectListItem() : _press(*this, Look) {
    _press.OnClick = [this] {
        // The data is read when the click happens rather than captured, so the item follows
        // whatever row it is bound to at that time. ShowBook sets OnMissionSelected before it
        // hands the rows to the list.
        if (const auto* const data = DataSourceOfType()) data->OnMissionSelected();
    };
}

void MissionSelectListItem::Bind() {
    _press.SetTarget(this);
    RegisterPropertyChangeCallback("HasEverBeenCompleted", [this](MissionSelectListItemData& data) {
        EnableClass("mission-select-list-item--complete", data.HasEverBeenCompleted());
    });
    RegisterPropertyChangeCallback("IsLockedByPreReqs", [this](MissionSelectListItemData& data) {
        EnableClass("mission-select-list-item--locked", data.IsLockedByPreReqs());
        // The class only changes the look. This is what stops a locked row from reacting to a
        // click, which then gets the disabled sound of Look.
        _press.IsEnabled = !data.IsLockedByPreReqs();
    });
    RegisterPropertyChangeCallback("IsInProgress", [this](MissionSelectListItemData& data) {
        EnableClass("mission-select-list-item--in-progress", data.IsInProgress());
    });
}

void MissionSelectScreen::Bind() {
    RegisterPropertyChangeCallback("Cover", [this](MissionSelectScreenData& data) {
        MustQ<TrovImage>(*this, "mission-select-screen__cover").SetImageOrNone(data.Cover());
    });
    // The book is looked up once per binding. If it isn't found, nothing is subscribed and the
    // list stays as it is.
    const BookPtr book = BookOf(Data()->BookID);
    if (!book) return;
    TrovEvaluateMissionRequirementsMessage evaluate({}, {});
    for (const MissionPtr& mission : book->Missions()) {
        evaluate.MissionIDs.push_back(mission->MissionID());
    }
    GameUIManager::SendUIMessage(std::move(evaluate));
    // A book doesn't report changes to its missions.
    const auto changes = book->Changed().SelectSwitch([](const BookPtr& now) {
        // The Return emits once by itself, so a book is shown as soon as its stream emits, even if
        // none of its missions ever changes. Its null mission is harmless because the subscriber
        // ignores the value.
        std::vector<base::Observable<MissionPtr>> missions = {base::Return(MissionPtr())};
        for (const MissionPtr& mission : now->Missions()) {
            // Dropping the first value of each mission's stream leaves the initial refresh to the
            // Return above. If those streams begin with the current state, a book of 8 missions
            // would otherwise be shown nine times in a row.
            missions.push_back(mission->Changed().Skip(1));
        }
        return base::Merge(missions);
    });
    Subs.Add(changes.Subscribe([this, book] { ShowBook(*book); }));
    if (const auto* const activities = GameUIManager::ManagerOfType<ActivitiesManager>()) {
        // Starting or abandoning a mission changes the activities, not necessarily the book, so
        // the in-progress marks need their own subscription.
        Subs.Add(activities->ActivitiesAsObservable().Subscribe([this, book] { ShowBook(*book); }));
    }
}

// Can be called any number of times. The book must be owned by a shared pointer because of
// shared_from_this below.
void MissionSelectScreen::ShowBook(const BookWithState& book) {
    const auto isOfRow = [](const MissionPtr& mission, const auto& row) {
        return mission == row->Mission;
    };
    // Missions and rows are compared pairwise and by length. On the first call 8 missions face 0
    // rows, so the rows are built; a later change of state finds the same 8 and keeps them, and
    // with them the list's items.
    if (!std::ranges::equal(book.Missions(), _rows, isOfRow)) {
        _rows.clear();
        for (const MissionPtr& mission : book.Missions()) {
            _rows.push_back(std::make_shared<MissionSelectListItemData>(mission));
            // The ID is captured by value, since the callback outlives this loop.
            _rows.back()->OnMissionSelected = [this, id = mission->MissionID()] { Go(id); };
        }
        Data()->SetMissionSelectListItems(toolkit::MakeItems(_rows));
    }
    for (const auto& row : _rows) row->Update(IsRunning(*row->Mission));
    // With 3 of 8 missions completed this gives "3/8". The total counts the rows, which match the
    // book's missions by now.
    Data()->SetDescription(std::to_string(std::ranges::count_if(
                               book.Missions(), &MissionWithState::HasEverBeenCompleted)) +
                           "/" + std::to_string(_rows.size()));
    Data()->SetCover(BookData(book.shared_from_this(), 0).CoverAddressable());
}

void MissionSelectScreen::Go(const std::string& missionId) {
    // A second tap, on this row or another one, is ignored.
    const bool isLeaving = ScreenManager::Instance()->CurrentState() != ScreenStates::ShowingScreen;
    // The task starts out as completed, so the first tap passes. While a request is pending or a
    // screen transition is under way, taps do nothing.
    if (!_going.IsDone() || isLeaving) return;
    _going = GameUIManager::Ask(TrovGoToMissionMessage(missionId));
}

}  // namespace ui
