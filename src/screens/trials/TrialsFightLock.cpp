/*
 * Opens a dialog for one of two exclusive cases that FightingManager reports for a mission: a
 * locked fight, which can be abandoned, or an outstanding fight that isn't locked. Without a
 * manager neither dialog appears and both functions return false.
 */
#include "screens/trials/TrialsFightLock.h"

#include "modes/fighting/FightingManager.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/TrialsStrings.h"
#include "ui/modals/ModalUtils.h"

namespace ui::TrialsFightLock {

static const modes::FightingManager* Fighting() {
    return GameUIManager::ManagerOfType<modes::FightingManager>();
}

// True means that the dialog was opened, not that the player agreed; `onAbandon` is handed to the
// dialog.
bool PromptIfLocked(const missions::MissionPtr& mission, std::function<void()> onAbandon) {
    if (!Fighting() || !Fighting()->GetLockedFight(mission)) return false;
    ModalUtils::Confirm(TrialsStrings::LockedFightTitle, TrialsStrings::LockedFightBody,
                        std::move(onAbandon), {}, TrialsStrings::LockedFightAbandon);
    return true;
}

bool InformIfFightInProgress(const missions::MissionPtr& mission) {
    if (!Fighting() || Fighting()->GetLockedFight(mission) ||
        !Fighting()->HasFightOutstanding(mission)) {
        return false;
    }
    ModalUtils::Inform(TrialsStrings::FightInProgressTitle, TrialsStrings::FightInProgressBody);
    return true;
}

}  // namespace ui::TrialsFightLock
