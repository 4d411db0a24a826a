/*
 * Hides the launch background until the component starts, and meanwhile loads the build's data in
 * the background and dispatches it to the store as one line of text.
 */
#include "game/scenes/Launch.h"

#include "base/CompositeFormat.h"
#include "engine/core/Node.h"
#include "engine/device/Device.h"
#include "platform/core/CloudBuildInfo.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

namespace game {

base::Task<> Launch::PublishBuildInfo() {
    const auto info = co_await platform::CloudBuildInfo::ParseFromResources();
    if (!info) co_return;
    // Version 1.2.0 with build 345 and commit abc1234 would read "1.2.0 (345 - abc1234)".
    ui::GameUIManager::Instance().Store.Dispatch(ui::SetAppVersion(
        base::CompositeFormat("{0} ({1} - {2})", engine::Device::Current().AppVersion,
                              info->BuildNumber, info->ShortCommitSHA())));
}

void Launch::OnCreate() {
    if (BackgroundDocument) BackgroundDocument->SceneNode().SetActive(false);
    base::FireAndForget(PublishBuildInfo());
}

void Launch::OnStart() {
    if (BackgroundDocument) BackgroundDocument->SceneNode().SetActive(true);
}

}  // namespace game
