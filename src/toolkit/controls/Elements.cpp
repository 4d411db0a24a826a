#include "toolkit/controls/Documents.h"
#include "toolkit/controls/DropDown.h"
#include "toolkit/controls/ListView.h"
#include "toolkit/controls/TextField.h"

namespace toolkit {

// Registers all of the toolkit's elements that can be used in markup.
ElementRegistry::ElementRegistry() {
    Add<Element, Label, Button, Toggle, Slider, ProgressBar, TextField, ScrollView, ListView,
        DropDown, Foldout>();
    AddBinding("ui:Bind", [] { return std::make_shared<PropertyBinding>(); });
}

}  // namespace toolkit
