/*
 * Shows a hero without header or other controls than a back button, and tells the rest of the UI
 * through a message which hero to present in full length.
 */
#include "screens/herodetails/HeroInspectScreen.h"

#include "ui/core/messages/HeroMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

HeroInspectScreenData::HeroInspectScreenData(std::string heroId) : HeroId(std::move(heroId)) {
    HeaderState = TrovHeaderState::HIDDEN;
    BgType = TrovBackgroundType::EMPTY_INSPECT;
}

void HeroInspectScreen::OnInit() {
    CloseOnBlockingScrimClick = false;  // the player drags there to turn the hero
    MustQ<StandardButton>(*this).SetUp(StandardButtonStyle::Tertiary, CommonStrings::BackText,
                                       [] { BackButtonManager::Get().TryGoBack(); });
    // Sent once the button is set up. An empty ID is passed on as it is and leaves the hero on the
    // stage unchanged.
    TrovHeroDetailsMessage message(TrovHeroDetailsMessage::HeroDetailsType::OnFullBodyInspect);
    message.HeroId = Data()->HeroId;
    GameUIManager::SendUIMessage(std::move(message));
}

HeroInspectScreen::Parts HeroInspectScreen::PartsIn() {
    return {Q("hero-icon"), Q<StandardButton>()};
}

}  // namespace ui
