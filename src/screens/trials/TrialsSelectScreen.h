#pragma once

#include <map>

#include "screens/trials/TrialCardData.h"
#include "ui/core/store/RootState.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class TrialListData : public VisualElementData {
    UI_PROP(toolkit::ItemsPtr, Trials)
};

class TrialsSelectScreenData : public ScreenData {
public:
    TrialsSelectScreenData();

    const std::shared_ptr<TrialListData> TrialList = std::make_shared<TrialListData>();
    std::string CurrentTrialId;  ///< the chosen one; empty where there is none

    UI_PROP(bool, HasTrials, false)
    UI_PROP(bool, IsListEmpty, true)
};

/// The trials that are open to the player, those that close first in front, and then those to come.
class TrialsSelectScreen final : public Screen<TrialsSelectScreenData> {
protected:
    void Bind() override;

private:
    /// With the next frame.
    void Refresh() { _refresh->ExecuteLater(0); }
    void ShowTrials();
    TrialCardDataPtr CardOf(const std::string& id);
    /// The one that was chosen before, or else where there is most to do.
    void ChooseCurrent();
    /// They rise one after the other.
    void LetCardsIn();

    std::map<std::string, TrialCardDataPtr, IgnoreCase> _cards;  ///< by the trials' ids
    std::vector<TrialCardDataPtr> _shown;
    toolkit::ItemPtr _refresh, _laidOut;
    Animation _coming{*this};
};

}  // namespace ui
