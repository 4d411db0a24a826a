#pragma once

#include "missions/state/MissionWithState.h"
#include "screens/fightsetup/MissionInfoElements.h"
#include "ui/core/store/MissionMapNodeInfo.h"
#include "ui/drawers/SideDrawerBaseOverlay.h"

namespace ui {

class GridMapSideDrawerData : public SideDrawerBaseOverlayData {
public:
    GridMapSideDrawerData() = default;
    /// `content` is a layout document, whose root element receives `data`.
    GridMapSideDrawerData(const std::string& content, VisualElementDataPtr data)
        : ContentData(std::move(data)) {
        SetContentAddressable(content);
    }

    const VisualElementDataPtr ContentData;
};

/// A drawer that describes a place on a mission's map after the player has tapped it.
class GridMapSideDrawerOverlay : public SideDrawerBaseOverlay<GridMapSideDrawerData> {
public:
    static void Open(const std::string& content, VisualElementDataPtr data);

protected:
    void OnSideDrawerContentLoaded() override;
};

/// Describes what opens a gate.
class GridMapSideDrawerGateData : public VisualElementData {
public:
    explicit GridMapSideDrawerGateData(const missions::GatePtr& gate = nullptr);

    UI_PROP(std::string, Title)
    UI_PROP(std::string, ConditionsHeading)
    UI_PROP(std::string, Conditions)  ///< one per line
    UI_PROP(bool, IsOpen, false)
};

class GridMapSideDrawerGate : public VisualElementWithSubscriptionsOf<GridMapSideDrawerGateData> {
protected:
    void Bind() override;
};

/// Describes the opponents in a fight, and the rewards for winning it.
class GridMapSideDrawerEncounterData : public VisualElementData {
public:
    GridMapSideDrawerEncounterData() = default;
    GridMapSideDrawerEncounterData(const missions::MissionWithState& mission,
                                   const MissionMapNodeInfo& selected);

    std::shared_ptr<MissionRewardsElementData> FirstTimeRewards, ImmediateRewards;

    UI_PROP(std::string, Title)
    UI_PROP(std::string, OpponentsHeading)
    UI_PROP(std::string, StatusEffectsHeading)
    UI_PROP(toolkit::ItemsPtr, Opponents)
    UI_PROP(toolkit::ItemsPtr, StatusEffects)
    UI_PROP(bool, HasStatusEffects, false)
};

class GridMapSideDrawerEncounter
    : public VisualElementWithSubscriptionsOf<GridMapSideDrawerEncounterData> {
protected:
    bool OnDataSourceChanged(GridMapSideDrawerEncounterData* data) override;
};

/// Describes the rewards of a node. If the player can go there, it has a button to do so.
class GridMapSideDrawerRewardData : public VisualElementData {
public:
    GridMapSideDrawerRewardData() = default;
    GridMapSideDrawerRewardData(const missions::MissionWithState& mission,
                                const MissionMapNodeInfo& selected, bool canGo);

    const UIMessagePtr Move;  ///< null if the player can't go there
    std::shared_ptr<MissionRewardsElementData> FirstTimeRewards, DeferredRewards;

    UI_PROP(std::string, Title)
};

class GridMapSideDrawerReward
    : public VisualElementWithSubscriptionsOf<GridMapSideDrawerRewardData> {
protected:
    void Bind() override;
    bool OnDataSourceChanged(GridMapSideDrawerRewardData* data) override;
};

}  // namespace ui
