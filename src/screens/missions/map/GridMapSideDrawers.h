#pragma once

#include "missions/state/MissionWithState.h"
#include "screens/fightsetup/MissionInfoElements.h"
#include "ui/core/store/MissionMapNodeInfo.h"
#include "ui/drawers/SideDrawerBaseOverlay.h"

namespace ui {

class GridMapSideDrawerData : public SideDrawerBaseOverlayData {
public:
    GridMapSideDrawerData() = default;
    /// The content is a layout document, whose root is given the data.
    GridMapSideDrawerData(const std::string& content, VisualElementDataPtr data)
        : ContentData(std::move(data)) {
        SetContentAddressable(content);
    }

    const VisualElementDataPtr ContentData;
};

/// What a tap on a mission's map tells of a place there.
class GridMapSideDrawerOverlay : public SideDrawerBaseOverlay<GridMapSideDrawerData> {
public:
    static void Open(const std::string& content, VisualElementDataPtr data);

protected:
    void OnSideDrawerContentLoaded() override;
};

/// What opens a gate.
class GridMapSideDrawerGateData : public VisualElementData {
public:
    explicit GridMapSideDrawerGateData(const missions::GatePtr& gate = nullptr);

    UI_PROP(std::string, Title)
    UI_PROP(std::string, ConditionsHeading)
    UI_PROP(std::string, Conditions)  ///< a line for each
    UI_PROP(bool, IsOpen, false)
};

class GridMapSideDrawerGate : public VisualElementWithSubscriptionsOf<GridMapSideDrawerGateData> {
protected:
    void Bind() override;
};

/// Who waits in a fight, and what winning it brings.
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

/// What a node gives. Where the player may go there, a button leads to it.
class GridMapSideDrawerRewardData : public VisualElementData {
public:
    GridMapSideDrawerRewardData() = default;
    GridMapSideDrawerRewardData(const missions::MissionWithState& mission,
                                const MissionMapNodeInfo& selected, bool canGo);

    const UIMessagePtr Move;  ///< null where the player may not go there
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
