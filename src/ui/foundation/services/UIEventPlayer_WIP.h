#pragma once

#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "engine/core/Component.h"
#include "ui/foundation/UIDocument.h"

namespace ui {

/// Plays sounds for buttons of a document that have none of their own.
class UIEventPlayer_WIP final : public engine::Component {
public:
    engine::Ref<ui::UIDocument> UIDocument;  ///< defaults to the one on the same node
    std::vector<std::string> AudioEvents;    ///< one for each name in `ButtonNames`
    std::vector<std::string> ButtonNames;
    OBJECT_FIELDS(UIEventPlayer_WIP, Component, UIDocument, AudioEvents, ButtonNames)

    void OnEnable() override;
    void OnDisable() override { _audioButtons.Clear(); }

private:
    base::DisposableCollection _audioButtons;
};

}  // namespace ui
