/*
 * Makes the button widgets known to the toolkit's element registry, in one function that receives
 * the registry from its caller.
 */
#include "ui/widgets/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/widgets/buttons/ButtonComic.h"
#include "ui/widgets/buttons/ButtonIcon.h"
#include "ui/widgets/buttons/FEButton.h"
#include "ui/widgets/buttons/GameModeSelectionButton.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/buttons/MapButton.h"
#include "ui/widgets/buttons/ModalCloseButton.h"
#include "ui/widgets/buttons/ShapeButtons.h"
#include "ui/widgets/buttons/ShowLoadingButton.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

void RegisterButtonElements(toolkit::ElementRegistry& registry) {
    // A subclass is listed in its own right even where its base is listed too, as `FEButton` is
    // beside `FEButtonPrimary`. A new element needs its type in one of these lists and its header
    // included above, since the template call must see the type.
    registry.Add<Button, ButtonFlexRow, GameModeSelectionButton, IconButton, StandardButton,
                 StandardButtonRow, StandardButtonWithCost, StandardButtonWithInnerIcon>();
    registry.Add<ButtonBackground, ButtonComic, ButtonIcon, ButtonIconRound, ButtonIconRow,
                 ButtonInteractionNotifier, ButtonPause, ClearButton, FEButton, FEButtonPrimary,
                 InfoButton, MapButton, MapButtonRow, MinusButton, ModalCloseButton, SelectorButton,
                 ShapeIconButton>();
    registry.Add<ShowLoadingButtonBase, ShowLoadingProgressBar, ShowLoadingTextButton>();
}

}  // namespace ui
