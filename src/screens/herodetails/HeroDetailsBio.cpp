/*
 * Fills the page with the hero's names, long biography and logo, and opens a separate screen for
 * inspecting the hero. The base class's `Bind` subscribes to the hero, which leads to `ShowHero`
 * for the first values and for each change.
 */
#include "screens/herodetails/HeroDetailsBio.h"

#include "heroes/schemas/Characters.h"
#include "screens/herodetails/HeroInspectScreen.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

void HeroDetailsBio::Bind() {
    HeroDetailsPage::Bind();
    auto& inspect = MustQFromInstance<StandardButton>(*this, "temp-inspect-button");
    const auto data = inspect.SetUp(StandardButtonStyle::Tertiary,
                                    Text{"ID_COMMON_BUTTONS_BASE_INSPECT"}, [this] {
                                        // Reads the hero at the time of the tap, so setting up the
                                        // button needs no hero yet.
                                        ScreenManager::Instance()->ShowScreen<HeroInspectScreen>(
                                            std::make_shared<HeroInspectScreenData>(Hero()->ID()));
                                        return LeadingAway(*this);
                                    });
    data->SetIcon("icon-eye");
}

void HeroDetailsBio::ShowHero(const heroes::CharacterValues& now) {
    using trov::assets::characters::common::Name;
    const auto& presentable = now.Template->presentable();
    WriteText(*this, "hero-details__name", Name(*now.Template));
    WriteText(*this, "hero-details__alias-label", presentable.alter_ego().translated());
    WriteText(*this, "hero-details__bio", presentable.long_bio().translated());
    // The logo is optional in the layout. A hero without an icon still goes through
    // `SetImageOrNone`, so that no earlier picture remains.
    if (auto* const logo = Q<TrovImage>("hero-details__hero-logo")) {
        logo->SetImageOrNone(presentable.icon());
    }
}

}  // namespace ui
