/*
 * Fills the side drawers for a mission's briefing and for its rewards. OnInit writes what the
 * drawer's data already holds and hides sections that have nothing to show; Bind then subscribes
 * to what can change while the briefing is open, namely the objectives and the running activities.
 * The Prepare button and the notice about another mission both lead to Prepare, which may ask the
 * player first and then goes through Leave. The rewards drawer has no subscriptions and closes
 * itself before it claims.
 */
#include "screens/missions/select/MissionDrawers.h"

#include <algorithm>

#include "missions/campaigns/CampaignWithState.h"
#include "pursuits/activities/ActivitiesManager.h"
#include "screens/fightsetup/MissionInfoElements.h"
#include "screens/missions/select/MissionStart.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/drawers/SideDrawerHeader.h"
#include "ui/drawers/SideDrawerHeroInfo.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/stats/FightPanels.h"

namespace ui {

using economy::objectives::ObjectiveWithState;
using toolkit::Element;
using enum StandardButtonStyle;

namespace {

// Used both to filter the running activities and to ask about a mission in progress, so that the
// notice and the modal look at the same kind of mission.
constexpr const char* StoryCategory = "prg";

void ShowCost(Element& drawer, const std::string& title, const MissionCostData& data) {
    auto& cost = MustQ<MissionCost>(drawer);
    SetVisible(&cost, !data.Costs.empty());
    cost.SetTitle(title);
    cost.SetData(data);
}

// Visibility is set on the heading's parent, so anything else in that container is hidden along
// with the heading when there are no rows.
void ShowList(Element& drawer, const char* heading, const Text& title, const char* list,
              const std::vector<RequirementData>& rows) {
    MustQFromInstance<SideDrawerSubHeader>(drawer, heading).SetLabelText(title);
    MustQ<RequirementList>(drawer, list).SetData(rows);
    SetVisible(drawer.Q(heading)->Parent(), !rows.empty());
}

void ShowObjectives(Element& drawer, const std::vector<RequirementData>& rows) {
    ShowList(drawer, "mission-objectives-header", ObjectivesStrings::Objectives, "objectives",
             rows);
}

}  // namespace

void SideDrawerMissionSelect::OnInit() {
    ScreenWithSideDrawer::OnInit();
    const auto& data = *Data();
    Header()->SetText(data.Title, data.Subtitle, data.Description);
    ShowCost(*this, MissionStrings::RewardCollectionCost, data.Cost);
    ShowList(*this, "mission-requirements-header", MissionStrings::MissionRequirements,
             "requirements", data.Requirements);
    // No objectives are known yet, so the section stays hidden until the subscription in Bind
    // delivers some.
    ShowObjectives(*this, {});
    auto& modifiers = MustQ<MissionModifiers>(*this);
    SetVisible(&modifiers, !data.Modifiers.empty());
    modifiers.SetData(data.Modifiers);
    const auto opponents = std::make_shared<OpponentData>();
    opponents->SetCharacters(data.Opponents);
    MustQ<MissionOpponents>(*this).SetDataSource(opponents);
    auto& rewards = MustQ<FightRewards>(*this);
    SetVisible(&rewards, data.Rewards != nullptr);
    rewards.SetData(data.Rewards, MissionStrings::MissionRewards);
    ShowRewardsButton();

    std::vector<SideDrawerTabSection> tabs;
    // The tabs are added in this order, and each section must exist in the layout under the name
    // given here.
    for (const auto& [icon, section] : {std::pair("mission_overview_gradient", "HeaderTabSection"),
                                        {"mission_enemies_gradient", "OpponentsTabSection"},
                                        {"mission_rewards_gradient", "RewardsTabSection"},
                                        {"mission_objectives_gradient", "ObjectivesTabSection"}}) {
        tabs.push_back({icon, MustQ(*this, section).shared_from_this()});
    }
    SetTabSections(tabs);

    Footer()->SetButtonRowVisible(true);
    auto& buttons = *Footer()->ButtonRow();
    buttons.ClearButtons();
    // Reads ViewMap from the data at the time of the click, not when the button is made.
    buttons.AddButton(Secondary, MissionStrings::ViewMap, [this] { Leave(Data()->ViewMap); });
    buttons.AddButton(Primary, MissionStrings::Prepare, [this] { Prepare(); })
        ->SetName("mission-select__prepare-button");
}

// Adds the button only if the book has a link to its objectives. Without a book or a link the row
// stays empty.
void SideDrawerMissionSelect::ShowRewardsButton() {
    auto& buttons = MustQ<StandardButtonRow>(*this, "button-rewards");
    buttons.ClearButtons();
    const std::string link = Data()->Book ? Data()->Book->ObjectivesCallToAction() : "";
    if (link.empty()) return;
    buttons.AddButton(Tertiary, CommonStrings::RewardsText, [this, link] {
        // The addition begins with "&", so the link from the book must already have a query part.
        GameUIManager::SendUIMessage(
            TrovLinkMessage(link + "&active_category=" + Data()->MissionId));
        Close();
    });
}

void SideDrawerMissionSelect::Bind() {
    ScreenWithSideDrawer::Bind();
    const std::string id = Data()->MissionId;
    // Without an ID there is nothing to match objectives or activities against, so neither is
    // followed and the notice gets no click handler.
    if (id.empty()) return;
    Subs.Add(GameUIManager::Instance()
                 .Store
                 .Select(RootSelectors::ObjectivesConnector.SelectEntitiesWhere,
                         [id](const ObjectiveWithState& each) { return each.Category() == id; })
                 .Subscribe([this](const auto& objectives) {
                     // The rows are built anew from each set of objectives, so those that no
                     // longer match disappear, and an empty set hides the section again.
                     std::vector<RequirementData> rows;
                     for (const auto& each : objectives) {
                         rows.push_back(RequirementData::FromObjective(*each));
                     }
                     ShowObjectives(*this, rows);
                 }));
    MustQ<SideDrawerMissionInProgress>(*this).ClickCallback = [this] { Prepare(); };
    const auto* const activities = GameUIManager::ManagerOfType<pursuits::ActivitiesManager>();
    if (!activities) return;
    Subs.Add(activities->ActivitiesAsObservable().Subscribe([this, id](const auto& running) {
        // The notice shows only for a story activity other than this mission. With "reef-run" in
        // the drawer, a running "harbor-lights" reveals it, while "reef-run" itself keeps it
        // hidden.
        MustQ(*this, "drawer-mission-select__mission-in-progress")
            .EnableClass("hidden", std::ranges::none_of(running, [&](const auto& activity) {
                             return activity.Category == StoryCategory && activity.ID != id;
                         }));
    }));
}

void SideDrawerMissionSelect::Leave(const std::function<void()>& next) {
    // Runs before Close because `next` refers to a function inside the drawer's data. If it isn't
    // set, the drawer just closes.
    if (next) next();
    Close();
}

void SideDrawerMissionSelect::Prepare() {
    // The modal may call this later, when the drawer could be gone, hence WhileAlive.
    const auto begin = WhileAlive(*this, [this] { Leave(Data()->Prepare); });
    const std::string& id = Data()->MissionId;
    // A false result means that no question was asked, so the mission is prepared at once. The
    // same happens without an ID.
    if (id.empty() || !MissionStartHelper::ShowMissionInProgressModal(id, StoryCategory, begin)) {
        begin();
    }
}

void SideDrawerMissionInProgress::Bind() {
    MustQ<toolkit::Label>(*this).SetText(MissionStrings::AnotherMissionInProgress);
    Subs.Add(On<toolkit::ClickEvent>([this](auto&) {
        // Looked up on each click, so the drawer can set ClickCallback after this Bind has run.
        if (ClickCallback) ClickCallback();
    }));
}

void SideDrawerMissionRewards::OnInit() {
    ScreenWithSideDrawer::OnInit();
    const auto& data = *Data();
    const bool hasRewards = data.Rewards != nullptr;
    Header()->SetText(
        data.Title, "",
        hasRewards ? MissionStrings::CompleteRewards : MissionStrings::KeepPlayingRewards);
    auto& rewards = MustQ<FightRewards>(*this);
    SetVisible(&rewards, hasRewards);
    rewards.SetData(data.Rewards, MissionStrings::PossibleRewards);
    ShowCost(*this, data.CostTitle, data.Cost);

    // CanClaim has three cases: empty hides the row and adds no button, while true and false both
    // add one and are passed on to it.
    Footer()->SetButtonRowVisible(data.CanClaim.has_value());
    Footer()->SetSide(UIPosition::Right);
    auto& buttons = *Footer()->ButtonRow();
    buttons.ClearButtons();
    if (!data.CanClaim) return;
    buttons.AddButton(
        Primary, data.ClaimText,
        [this] {
            // Copied first, since the data may not outlast Close. Unlike in Leave, the drawer
            // closes before the action runs.
            const auto claim = Data()->Claim;
            Close();
            if (claim) claim();
        },
        StandardButtonSize::Medium, *data.CanClaim);
}

}  // namespace ui
