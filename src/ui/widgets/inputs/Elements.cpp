#include "ui/widgets/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/widgets/inputs/FilterButtons.h"
#include "ui/widgets/inputs/SearchBar.h"
#include "ui/widgets/inputs/SelectableList.h"
#include "ui/widgets/inputs/Selector.h"
#include "ui/widgets/inputs/ToggleContainer.h"
#include "ui/widgets/inputs/TrovToggle.h"
#include "ui/widgets/inputs/VolumeSlider.h"

namespace ui {

void RegisterInputElements(toolkit::ElementRegistry& registry) {
    registry.Add<FilterButtons, MinMaxSelector, SearchBar, SelectableButton, SelectableItem,
                 SelectableList, Selector, TextBox, TickBox, ToggleContainer, ToggleContainerButton,
                 TrovTextField, TrovToggle, VolumeSlider>();
}

}  // namespace ui
