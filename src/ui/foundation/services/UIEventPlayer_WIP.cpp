/*
 * Gives named buttons of a document a click sound while the component is enabled, pairing names
 * and events by their position in the two lists.
 */
#include "ui/foundation/services/UIEventPlayer_WIP.h"

#include "engine/core/Node.h"
#include "engine/device/Log.h"
#include "toolkit/core/Event.h"
#include "ui/foundation/services/AudioEvents.h"

namespace ui {

void UIEventPlayer_WIP::OnEnable() {
    if (!UIDocument) UIDocument = SceneNode().GetComponent<ui::UIDocument>();
    if (!UIDocument || !UIDocument->Root()) {
        return engine::Log::Error("UIDocument reference is null");
    }
    // Checked before the first button is registered, since the loop uses one index for both lists.
    if (AudioEvents.size() != ButtonNames.size()) {
        return engine::Log::Error("Audio events and button names lists are not the same size");
    }
    for (size_t i = 0; i < ButtonNames.size(); ++i) {
        toolkit::Element* const button = UIDocument->Root()->Q(ButtonNames[i]);
        // A name without an element is skipped silently.
        if (!button) continue;
        _audioButtons.Add(button->On<toolkit::ClickEvent>(
            [event = AudioEvents[i]](auto&) { PlayAudioEvent(event); }));
    }
}

}  // namespace ui
