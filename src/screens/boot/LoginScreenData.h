#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Task.h"
#include "base/UtcTime.h"
#include "ui/foundation/screens/ScreenData.h"
#include "zek/assets/login/common/login.pb.h"

/// The data of the login screens, with the callbacks for their results.
namespace ui {

/// Data of `StartScreen`, on which the player chooses how to log in.
struct StartScreenData : ScreenData {
    StartScreenData() { BgType = "ABSTRACT"; }

    /// Called with the name of the chosen authenticator.
    std::function<void(const std::string&)> ButtonCallback;
    std::vector<std::string> Available;
};

/// Data of `LogInQueueScreen`, which is shown while the servers are full.
struct LogInQueueData : ScreenData {
    explicit LogInQueueData(base::Ticks timeRemaining = {}) : TimeRemaining(timeRemaining) {}

    base::Ticks TimeRemaining;
};

/// Data of `ServerNotice`, a notice from the game's operators.
struct ServerNoticeData : ScreenData {
    using LegalNotice = zek::assets::login::common::LegalNotice;

    ServerNoticeData(LegalNotice notice, std::function<void()> buttonCallback)
        : Notice(std::move(notice)), ButtonCallback(std::move(buttonCallback)) {
        BgType = "ABSTRACT";
    }

    /// Returns the preference key that keeps an accepted notice from being shown again.
    static std::string AcknowledgedKey(const std::string& noticeId) {
        return "ACKNOWLEDGED_" + noticeId;
    }

    LegalNotice Notice;
    std::function<void()> ButtonCallback;  ///< called when the notice closes, for whatever reason
};

/// Data of `AgeVerificationScreen`, which asks for the player's age.
struct AgeVerificationScreenData : ScreenData {
    using AgeGateOption = zek::assets::login::common::AgeGateOption;
    using LegalDocument = zek::assets::login::common::LegalDocument;

    AgeVerificationScreenData() { BgType = "ABSTRACT"; }

    base::TaskCompletionSource<std::optional<AgeGateOption>> AgeGateOptionCompletion;
    std::vector<AgeGateOption> AgeGateOptions;
    std::vector<LegalDocument> LegalDocuments;
    /// The age range that the device reports for the player.
    std::optional<int> NativeMinimumAge, NativeMaximumAge;
};

}  // namespace ui
