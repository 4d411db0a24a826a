/*
 * Makes the elements of the trial screens known to a toolkit registry in a single call.
 */
#include "screens/trials/Elements.h"

#include "screens/trials/TrialCard.h"
#include "screens/trials/TrialDetails.h"
#include "screens/trials/TrialLadder.h"
#include "screens/trials/TrialsDialogs.h"
#include "screens/trials/TrialsScreen.h"
#include "screens/trials/TrialsSelectScreen.h"
#include "screens/trials/TrialsTeamSelectScreen.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterTrialElements(toolkit::ElementRegistry& registry) {
    // A new trial element belongs in this list, and its header above, since the template needs the
    // complete type.
    registry.Add<TrialCard, TrialDetails, TrialLadder, TrialList, TrialRewardNode,
                 TrialsModeDescriptionDialog, TrialsRecoveryModal, TrialsScreen, TrialsSelectScreen,
                 TrialsTeamSelectScreen>();
}

}  // namespace ui
