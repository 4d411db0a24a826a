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
    std::string CurrentTrialId;  ///< the selected trial; empty if there is none

    UI_PROP(bool, HasTrials, false)
    UI_PROP(bool, IsListEmpty, true)
};

/// Lists the trials that are open to the player, starting with those that close first, followed by
/// upcoming ones.
class TrialsSelectScreen final : public Screen<TrialsSelectScreenData> {
protected:
    void Bind() override;

private:
    /// Updates the list in the next frame.
    void Refresh() { _refresh->ExecuteLater(0); }
    void ShowTrials();
    TrialCardDataPtr CardOf(const std::string& id);
    /// Keeps the selected trial if it is still there. Otherwise selects one with a pending loss or
    /// a run in progress, or else the first one.
    void ChooseCurrent();
    /// Slides the cards in, one after the other.
    void LetCardsIn();

    std::map<std::string, TrialCardDataPtr, IgnoreCase> _cards;  ///< by trial ID
    std::vector<TrialCardDataPtr> _shown;
    toolkit::ItemPtr _refresh, _laidOut;
    Animation _coming{*this};
};

}  // namespace ui
