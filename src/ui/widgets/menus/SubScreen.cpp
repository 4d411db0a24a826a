/*
 * Swaps the single content of a part of a screen. The old content leaves the hierarchy, the new
 * document is instantiated, and its element gets style sheets, classes and data before it is added
 * to the container.
 */
#include "ui/widgets/menus/SubScreen.h"

#include "engine/device/Log.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void SubScreen::Bind() {
    if (Q(ContentContainerName())) return;
    engine::Log::Error("[" + toolkit::TypeOf(*this).Text() + "] Bind > ContentContainerName '" +
                       ContentContainerName() + "' not found!");
}

void SubScreen::LoadContent(const std::string& document, const toolkit::DataPtr& data) {
    // Happens before the lookup, so an unknown document leaves the part empty rather than with its
    // old content.
    RemoveActiveInstance();
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout(document);
    if (!layout) {
        throw base::ArgumentError("[" + toolkit::TypeOf(*this).Text() +
                                  "] LoadAndAttachContent > ContentAddressable '" + document +
                                  "' not found!");
    }
    const toolkit::ElementPtr instance = layout->Instantiate();
    _activeInstance = VisualElementFromTemplate(instance.get())->shared_from_this();
    // Only the inner element is kept, not the instance around it, so the style sheets of that
    // instance have to be carried over.
    for (const toolkit::StyleSheetPtr& sheet : instance->StyleSheets()) {
        _activeInstance->AddStyleSheet(sheet);
    }
    UpdateNewContentInstance(*_activeInstance);
    _activeInstance->SetDataSource(data);
    // Without a container the content is still kept as the active instance, but it isn't attached.
    if (Element* const container = Q(ContentContainerName())) container->Add(_activeInstance);
}

void SubScreen::RemoveActiveInstance() {
    // The member is cleared first, so a second call finds nothing to remove.
    if (const auto last = std::exchange(_activeInstance, nullptr)) last->RemoveFromHierarchy();
}

}  // namespace ui
