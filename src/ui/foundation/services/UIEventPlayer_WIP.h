#pragma once

#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "engine/core/Component.h"
#include "ui/foundation/UIDocument.h"

namespace ui {

/// Lets buttons of a document sound that know of no sound themselves.
class UIEventPlayer_WIP final : public engine::Component {
public:
    engine::Ref<ui::UIDocument> UIDocument;  ///< by itself that of the same node
    std::vector<std::string> AudioEvents;    ///< one for each button
    std::vector<std::string> ButtonNames;
    OBJECT_FIELDS(UIEventPlayer_WIP, Component, UIDocument, AudioEvents, ButtonNames)

    void OnEnable() override;
    void OnDisable() override { _audioButtons.Clear(); }

private:
    base::DisposableCollection _audioButtons;
};

}  // namespace ui
