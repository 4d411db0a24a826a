/*
 * Follows a mission's map and shows it, with a HUD, until the mission ends. Bind subscribes to the
 * map, to the win and to the loss, while FollowMap rebuilds the grid when nodes or edges differ
 * from those last shown. Taps on nodes go through SelectNode to the store and then to
 * GridMapDataManager, one step at a time. In view-only mode Bind stops once the map is followed,
 * so the HUD gets no data and the mission's end isn't watched.
 */
#include "screens/missions/map/MissionGridScreen.h"

#include "base/Operators.h"
#include "missions/state/MissionMessages.h"
#include "modes/fighting/FightingManager.h"
#include "screens/fightsetup/MissionMapUtils.h"
#include "screens/fightsetup/MissionStartHelper.h"
#include "screens/missions/map/GridMapDataManager.h"
#include "screens/missions/map/GridMapSideDrawers.h"
#include "screens/missions/map/LeavingMissions.h"
#include "screens/missions/map/MissionCompleteScreen.h"
#include "screens/missions/map/MissionHud.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/messages/SocialMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/frontstage/TrovBackgroundType.h"
#include "ui/modals/ModalUtils.h"

namespace ui {

using missions::MissionPtr;

MissionGridScreenData::MissionGridScreenData(MissionPtr mission, bool viewMapOnly)
    : Mission(std::move(mission)), ViewMapOnly(viewMapOnly) {
    BgType = TrovBackgroundType::MISSIONS;
}

void MissionGridScreen::Bind() {
    _portraits.emplace();
    const MissionPtr& mission = Data()->Mission;
    auto& hud = MustQ<MissionHud>(*this);
    SetVisible(&hud, mission && !Data()->ViewMapOnly);
    if (!mission) return;
    FollowMap(mission->Map());
    // An asset update may bring a new map object. If it is still the same one, FollowMap returns
    // early.
    Subs.Add(mission->AssetObservable().ObserveOnMainThread().Subscribe(
        [this, mission] { FollowMap(mission->Map()); }));
    if (Data()->ViewMapOnly) return;

    const auto* const fighting = GameUIManager::ManagerOfType<modes::FightingManager>();
    hud.SetDataSource(std::make_shared<MissionHudData>(
        mission,
        fighting ? fighting->GetFightEncounterTeam(mission) : modes::CharactersWithHealth()));
    FollowEnd();
    FollowLoss();
    GameUIManager::SendUIMessage(TrovSetPresenceMessage(
        StringUtils::Format(PresenceStrings::InMissionPresenceFormat, mission->Title())));
    GameUIManager::SendUIMessage(TrovFteEventMessage(
        FteEventType::MissionMapReady, MissionStartHelper::GetActivityCategory(*mission)));
}

void MissionGridScreen::OnDetach() {
    _mapChanges.End();
    // Without this, FollowMap would take the same map for one already followed and return before
    // subscribing again.
    _map = nullptr;
    _panAndZoom.reset();
    _portraits.reset();
}

void MissionGridScreen::FollowMap(const missions::MapPtr& map) {
    // A null map leaves the current one in place.
    if (!map || map == _map) return;
    _map = map;
    auto& view = MustQ<GridMap>(*this);
    // Recorded before subscribing, so that the first change glides only if the player has moved
    // since.
    _here = map->HereNode();
    _mapChanges = map->Changed().Subscribe([this, &view](const auto& now) {
        // Progress that leaves both lists equal keeps the data source, so the grid isn't rebuilt
        // for it.
        if (now->Nodes() != _nodes || now->Edges() != _edges) {
            _nodes = now->Nodes();
            _edges = now->Edges();
            view.SetDataSource(
                GridMapDataManager::BuildGridMapData(*Data()->Mission, Data()->ViewMapOnly));
        }
        // Compares the new node with the previous one and stores it in one go. Moving from a to b
        // glides once; the next change, still at b, compares b with b and doesn't.
        if (now->HereNode() != std::exchange(_here, now->HereNode())) view.GlideToPlayer();
    });
    view.OnNodeClicked = [this](const GridNodeData& node) {
        SelectNode(node.TemplateData()->NodeElement()->Node());
    };
    view.OnGateClicked = [](const GridGateData& gate) {
        GridMapSideDrawerOverlay::Open("GridMapSideDrawerGate",
                                       std::make_shared<GridMapSideDrawerGateData>(gate.Gate));
    };
    // A zoom of zero or less counts as unset and becomes 1. The maximum is then raised to the
    // minimum if needed: with a minimum of 2 and no maximum, both limits are 2.
    const auto orOne = [](float zoom) { return zoom > 0 ? zoom : 1; };
    const float least = orOne(map->MinZoom());
    _panAndZoom.reset();
    _panAndZoom.emplace(*this, view, least, std::max(least, orOne(map->MaxZoom())),
                        orOne(map->InitialZoom()));
}

void MissionGridScreen::FollowEnd() {
    const MissionPtr& mission = Data()->Mission;
    // Being ready isn't enough: the mission also needs a resolution, and that must be a win.
    const auto isWon = [mission](bool isReady) {
        const auto end = mission->MissionResolved();
        return isReady && end && Won(*end);
    };
    // After the last fight, show the completed map before the completion screen replaces it.
    Subs.Add(OnTransitionCompleteWith(mission->IsReadyToCompleteAsObservable().Where(isWon))
                 .Subscribe([mission] {
                     auto* const screens = ScreenManager::Instance();
                     screens->ReplaceScreen(screens->IdOf<MissionCompleteScreen>(),
                                            std::make_shared<MissionCompleteScreenData>(mission));
                 }));
}

void MissionGridScreen::FollowLoss() {
    const MissionPtr& mission = Data()->Mission;
    const auto leave = [mission] {
        ModalUtils::Inform(mission->Title(), CommonStrings::Ended);
        MissionMapUtils::GoToMissionTypeSelect(mission->ID(), mission->MissionType());
    };
    // The mission may have ended while the map wasn't visible, for example during a fight.
    if (!mission->IsStarted() && !mission->IsComplete()) {
        Subs.Add(OnTransitionCompleteWith(base::Constant(base::Unit())).Subscribe(leave));
    }
    // The value is dropped so that this stream has the same type as the expiry and can be merged
    // with it.
    const auto abandoned =
        mission->ForceAbandonedAsObservable().Select([](auto) { return base::Unit(); });
    // Expiry and abandonment can both arrive, but the player should be told and sent away just
    // once.
    Subs.Add(base::Merge(mission->ExpiryObservable(), abandoned)
                 .First()
                 .ObserveOnMainThread()
                 .Subscribe([leave] {
                     ScreenManager::Instance()->CloseAllOverlays();  // such as the mission's menu
                     leave();
                 }));
}

void MissionGridScreen::SelectNode(const missions::NodePtr& node) {
    // Ignore taps while a step is in progress: the next one depends on its result.
    if (_step && !_step.IsDone()) return;
    const auto selected = MissionMapUtils::BuildSelectedNode(node);
    // Dispatched even when the node gives no selection, which clears the previous one from the
    // store.
    GameUIManager::Instance().Store.Dispatch(SetSelectedMapNode(selected));
    if (!selected) return;
    _step = GridMapDataManager::OnNodeSelected(Data()->Mission, *selected, Data()->ViewMapOnly);
}

}  // namespace ui
