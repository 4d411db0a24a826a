#include "ui/fightsetup/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/fightsetup/PostMatchScreen.h"

namespace ui {

void RegisterFightSetupElements(toolkit::ElementRegistry& registry) {
    registry.Add<PostMatchDetails, PostMatchScreen>();
}

}  // namespace ui
