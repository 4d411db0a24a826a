/*
 * Replaces the children of a container with cards made from the "ItemCard" layout. A null
 * container is left alone, and without the layout the container ends up empty.
 */
#include "ui/modals/ModalRewards.h"

#include "toolkit/look/Documents.h"
#include "ui/foundation/UserInterface.h"
#include "ui/widgets/items/ItemCard.h"

namespace ui {

void ShowRewards(toolkit::Element* container, const economy::PresentationEntries& rewards,
                 bool skipAnim) {
    if (!container) return;
    container->Clear();
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout("ItemCard");
    for (const auto& reward : rewards) {
        const toolkit::ElementPtr instance = layout ? layout->Instantiate() : nullptr;
        auto* const card = instance ? instance->Q<ItemCard>() : nullptr;
        if (!card) continue;
        container->Add(instance);
        // The entry is dereferenced unchecked, so the list must not contain null.
        card->SetData(*reward);
        card->Show(skipAnim);
    }
}

}  // namespace ui
