/*
 * Registers the input widgets of this directory with a toolkit element registry in a single call.
 */
#include "ui/widgets/Elements.h"

#include "toolkit/controls/Documents.h"
#include "ui/widgets/inputs/Choices.h"
#include "ui/widgets/inputs/FilterButtons.h"
#include "ui/widgets/inputs/SearchBar.h"
#include "ui/widgets/inputs/SelectableList.h"
#include "ui/widgets/inputs/Selector.h"
#include "ui/widgets/inputs/Switches.h"
#include "ui/widgets/inputs/ToggleContainer.h"
#include "ui/widgets/inputs/TrovToggle.h"
#include "ui/widgets/inputs/VolumeSlider.h"

namespace ui {

void RegisterInputElements(toolkit::ElementRegistry& registry) {
    // The template arguments are the whole list: including a widget's header does not register it,
    // so a new widget has to be named here as well.
    registry.Add<Checkbox, FilterButtons, MinMaxSelector, Radio, RadioGroup, SearchBar,
                 SelectableButton, SelectableItem, SelectableList, Selector, Slider, TextBox,
                 TickBox, Toggle, ToggleContainer, ToggleContainerButton, ToggleRow, TrovTextField,
                 TrovToggle, VolumeSlider>();
}

}  // namespace ui
