#pragma once

#include "base/Task.h"
#include "engine/core/Component.h"
#include "ui/foundation/UIDocument.h"

namespace game {

/// Component of the launch scene. It publishes the version of the build and shows the background
/// when the scene is complete.
class Launch : public engine::Component {
public:
    engine::Ref<ui::UIDocument> BackgroundDocument;
    OBJECT_FIELDS(Launch, Component, BackgroundDocument)

    /// Puts the version of the build into the interface's store. Builds that weren't made by a
    /// build server have none.
    static base::Task<> PublishBuildInfo();

    void OnCreate() override;
    void OnStart() override;
};

}  // namespace game
