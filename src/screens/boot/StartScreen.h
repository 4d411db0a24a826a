#pragma once

#include "screens/boot/LoginScreenData.h"
#include "ui/core/utils/StagedScreen.h"

namespace ui {

/// Lets the player log in as a guest, or with a publisher account if old enough. Its document
/// contains "play-container" with "play-button", "login-buttons" with "xj-login-button" and
/// "platform-login-button", and "version-container" with the label "version-label".
class StartScreen : public StagedScreen<StartScreenData> {
protected:
    void OnInit() override;
    void Bind() override;
    Parts PartsIn() override {
        return {Q("play-container"), Q("login-buttons"), Q("version-container")};
    }

private:
    void OnLoginSelected(const std::string& authenticator);
};

}  // namespace ui
