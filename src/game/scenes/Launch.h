#pragma once

#include "base/Task.h"
#include "engine/core/Component.h"
#include "ui/foundation/UIDocument.h"

namespace game {

/// The launch scene's: tells the interface which build this is, and shows the background once the
/// scene is complete.
class Launch : public engine::Component {
public:
    engine::Ref<ui::UIDocument> BackgroundDocument;
    OBJECT_FIELDS(Launch, Component, BackgroundDocument)

    /// Puts the version into the interface's store where a build server has made the program.
    static base::Task<> PublishBuildInfo();

    void OnCreate() override;
    void OnStart() override;
};

}  // namespace game
