#pragma once

#include "missions/assets/missions/client/encounters/encounters.fwd.h"
#include "missions/state/NodeWithState.h"
#include "screens/missions/map/NofMList.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

class PickNofMEncounterScreenData : public ScreenData {
public:
    using StartData = missions::assets::missions::client::encounters::PickNofMEncounterStartData;

    PickNofMEncounterScreenData() = default;
    /// In preview mode the player can't pick anything.
    PickNofMEncounterScreenData(missions::NodePtr node, std::shared_ptr<const StartData> offer,
                                bool inPreviewMode);

    const missions::NodePtr Node;
    const bool InPreviewMode = true;
    const bool IsCompleted = false;
    const int NumChoices = 0;
    const std::shared_ptr<NofMListData> Cards = std::make_shared<NofMListData>();

    UI_PROP(std::string, LocalizedTitle)
    UI_PROP(std::string, RemainingText)
};

/// An encounter that offers rewards, of which the player picks a given number in the `NofMList`.
/// Once that many are picked, "pick-n-of-m-encounter-screen__confirm" submits them.
class PickNofMEncounterScreen : public Screen<PickNofMEncounterScreenData> {
protected:
    void Bind() override;

private:
    void ShowChoice();
    base::Task<> Confirm();
};

}  // namespace ui
