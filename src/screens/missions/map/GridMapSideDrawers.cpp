/*
 * Provides the drawer that opens for a tapped place on the map, and its contents for gates, fights
 * and rewards. The caller builds the content's data and passes it to Open with the name of a
 * layout document; once that has loaded, the overlay hands the data to the content element. The
 * constructors gather texts and rewards from the mission, and the elements distribute them to
 * their children. Rewards are plain fields, so they reach the child elements only when the data
 * source changes.
 */
#include "screens/missions/map/GridMapSideDrawers.h"

#include "missions/assets/missions/common/encounters/encounters.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "platform/assets/Any.h"
#include "screens/missions/map/MissionHud.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/texts/RichTextElement.h"

namespace ui {

using missions::MissionWithState;

namespace {

constexpr Text FirstTimeHeading{"ID_SCREENS_MISSIONS_BASE_FIRST_TIME_REWARDS_HEADING"},
    ImmediateHeading{"ID_SCREENS_MISSIONS_BASE_IMMEDIATE_REWARDS_HEADING"},
    RepeatableHeading{"ID_SCREENS_MISSIONS_BASE_REPEATABLE_REWARDS_HEADING"};

bool IsEmpty(const economy::BrokerageListPtr& list) {
    return !list || list->BrokerageEntries().empty();
}

/// Returns the node's first-time rewards. Those that the player already has are marked.
economy::BrokerageListPtr FirstTimeRewardsOf(const MissionWithState& mission,
                                             const MissionMapNodeInfo& selected) {
    const auto list = std::make_shared<economy::SimpleBrokerageList>();
    // Without first-time rewards the result is an empty list, not null. IsEmpty treats both alike.
    if (const auto first = mission.GetFirstTimeRewardsByNode(selected.Node->ID())) {
        first->AddToConsolidated(*list);
    }
    return list;
}

}  // namespace

void GridMapSideDrawerOverlay::Open(const std::string& content, VisualElementDataPtr data) {
    // Does nothing while there is no screen manager.
    if (auto* const screens = ScreenManager::Instance()) {
        screens->ShowOverlay<GridMapSideDrawerOverlay>(
            std::make_shared<GridMapSideDrawerData>(content, std::move(data)));
    }
}

void GridMapSideDrawerOverlay::OnSideDrawerContentLoaded() {
    if (auto* const content = Q({}, "grid-map-side-drawer-content")) {
        // The overlay doesn't need to know the type of the data; the content element must match
        // what the caller passed to Open.
        content->SetDataSource(Data()->ContentData);
    }
}

GridMapSideDrawerGateData::GridMapSideDrawerGateData(const missions::GatePtr& gate) {
    SetConditionsHeading(MissionStrings::MissionGateNodeRequirements);
    if (!gate) return;
    // The state is read once, with no subscription, so a drawer that is already open doesn't
    // follow later changes of the gate. For a null gate only the heading is set.
    SetIsOpen(gate->IsOpened());
    SetTitle(IsOpen() ? Text{"ID_SCREENS_MISSIONS_BASE_GATE_OPEN_TITLE"}
                      : Text{"ID_SCREENS_MISSIONS_BASE_GATE_LOCKED_TITLE"});
    std::string conditions;
    for (const std::string& line : gate->Requirements()) {
        // The break goes before each line but the first, so "A" and "B" become "A\nB" with no
        // empty line at the end.
        conditions += (conditions.empty() ? "" : "\n") + line;
    }
    SetConditions(conditions);
}

void GridMapSideDrawerGate::Bind() {
    auto& conditions =
        MustQFromInstance<RichTextElement>(*this, "grid-map-side-drawer-gate__conditions");
    RegisterPropertyChangeCallback("Conditions", [&](GridMapSideDrawerGateData& data) {
        conditions.SetRichText(data.Conditions(), "rich-plaintext");
    });
    RegisterPropertyChangeCallback("IsOpen", [this](GridMapSideDrawerGateData& data) {
        EnableClass("gate-drawer--open", data.IsOpen());
    });
}

GridMapSideDrawerEncounterData::GridMapSideDrawerEncounterData(const MissionWithState& mission,
                                                               const MissionMapNodeInfo& selected)
    : FirstTimeRewards(std::make_shared<MissionRewardsElementData>(
          FirstTimeHeading, FirstTimeRewardsOf(mission, selected))),
      ImmediateRewards(std::make_shared<MissionRewardsElementData>(
          ImmediateHeading, selected.Rewards ? selected.Rewards->ImmediateAwards() : nullptr)) {
    SetTitle(Text{"ID_SCREENS_MISSIONS_BASE_ENCOUNTER_DRAWER_HEADING"});
    SetOpponentsHeading(Text{"ID_SCREENS_MISSIONS_BASE_OPPONENTS"});
    SetStatusEffectsHeading(MissionStrings::Modifiers);
    SetOpponents(CardsOf(selected.Opponents.Characters, "hero-card--large"));
    auto effects = MissionStatusEffectElementData::ListFromNode(selected);
    // Must come before the next statement, which moves the list away.
    SetHasStatusEffects(!effects.empty());
    SetStatusEffects(toolkit::MakeItems(std::move(effects)));
}

bool GridMapSideDrawerEncounter::OnDataSourceChanged(GridMapSideDrawerEncounterData* data) {
    // Without data the reward elements keep their previous source. The same holds for the reward
    // drawer below.
    if (!data) return false;
    MustQFromInstance<MissionRewardsElement>(
        *this, "grid-map-side-drawer-encounter__first-time-deferred-rewards")
        .SetDataSource(data->FirstTimeRewards);
    MustQFromInstance<MissionRewardsElement>(*this,
                                             "grid-map-side-drawer-encounter__immediate-rewards")
        .SetDataSource(data->ImmediateRewards);
    return true;
}

GridMapSideDrawerRewardData::GridMapSideDrawerRewardData(const MissionWithState& mission,
                                                         const MissionMapNodeInfo& selected,
                                                         bool canGo)
    : Move(canGo ? selected.PrimaryButtonAction : nullptr) {
    using missions::assets::missions::common::encounters::SuccessEncounter;
    // The node must have an encounter, since it is dereferenced without a check. If its data isn't
    // a SuccessEncounter, the result is empty, and below the title is chosen by the rewards and
    // nothing is hidden.
    const auto encounter = zek::assets::proto2any::common::TryUnpack<SuccessEncounter>(
        selected.Node->Encounter()->encounter_data().data());
    const economy::BrokerageListPtr first = FirstTimeRewardsOf(mission, selected);
    const economy::BrokerageListPtr always =
        selected.Rewards ? selected.Rewards->DeferredAwards() : nullptr;
    const std::string title = encounter ? encounter->title().translated() : "";
    // The encounter's own title comes first. Otherwise the heading depends on whether there is
    // anything to get: with one first-time reward and no repeatable ones, the normal heading is
    // used.
    SetTitle(!title.empty() ? title
             : IsEmpty(first) && IsEmpty(always)
                 ? Text{"ID_SCREENS_MISSIONS_BASE_REWARDS_DRAWER_EMPTY_HEADING"}
                 : Text{"ID_SCREENS_MISSIONS_BASE_REWARDS_DRAWER_HEADING"});
    // Hidden rewards are passed on as null lists, so the elements get their headings but no
    // entries from here.
    const bool hides = encounter && encounter->hide_rewards();
    FirstTimeRewards =
        std::make_shared<MissionRewardsElementData>(FirstTimeHeading, hides ? nullptr : first);
    DeferredRewards =
        std::make_shared<MissionRewardsElementData>(RepeatableHeading, hides ? nullptr : always);
}

void GridMapSideDrawerReward::Bind() {
    // The message is looked up at the time of the tap, not here, so the button is set up once and
    // still sends the message of the current data. The callback closes the whole drawer, not just
    // this content.
    const auto move = [this]() -> base::Task<> {
        return GameUIManager::Ask(DataSourceOfType()->Move, [] {
            ScreenManager::Instance()->CloseOverlay<GridMapSideDrawerOverlay>();
        });
    };
    MustQFromInstance<StandardButton>(*this, "grid-map-side-drawer-reward__move-button")
        .SetUp(StandardButtonStyle::Primary, Text{"ID_SCREENS_MISSIONS_BASE_MOVE_AND_CLAIM"}, move,
               StandardButtonSize::Large);
}

bool GridMapSideDrawerReward::OnDataSourceChanged(GridMapSideDrawerRewardData* data) {
    if (!data) return false;
    MustQFromInstance<MissionRewardsElement>(
        *this, "grid-map-side-drawer-reward__first-time-deferred-rewards")
        .SetDataSource(data->FirstTimeRewards);
    MustQFromInstance<MissionRewardsElement>(*this, "grid-map-side-drawer-reward__deferred-rewards")
        .SetDataSource(data->DeferredRewards);
    // Visibility follows the message: the button is hidden if the player can't go there, and also
    // if the node came without a primary action. This keeps a tap from sending a null message.
    SetVisible(Q("grid-map-side-drawer-reward__move-button"), data->Move != nullptr);
    return true;
}

}  // namespace ui
