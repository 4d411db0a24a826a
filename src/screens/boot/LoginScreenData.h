#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Task.h"
#include "base/UtcTime.h"
#include "ui/foundation/screens/ScreenData.h"
#include "zek/assets/login/common/login.pb.h"

/// What the screens of a login are shown with, and how they answer.
namespace ui {

/// How to log in.
struct StartScreenData : ScreenData {
    StartScreenData() { BgType = "ABSTRACT"; }

    /// Takes the chosen authenticator's name.
    std::function<void(const std::string&)> ButtonCallback;
    std::vector<std::string> Available;
};

/// That the servers are full for now.
struct LogInQueueData : ScreenData {
    explicit LogInQueueData(base::Ticks timeRemaining = {}) : TimeRemaining(timeRemaining) {}

    base::Ticks TimeRemaining;
};

/// A word from the operators.
struct ServerNoticeData : ScreenData {
    using LegalNotice = zek::assets::login::common::LegalNotice;

    ServerNoticeData(LegalNotice notice, std::function<void()> buttonCallback)
        : Notice(std::move(notice)), ButtonCallback(std::move(buttonCallback)) {
        BgType = "ABSTRACT";
    }

    /// The setting that keeps an accepted notice from being shown again.
    static std::string AcknowledgedKey(const std::string& noticeId) {
        return "ACKNOWLEDGED_" + noticeId;
    }

    LegalNotice Notice;
    std::function<void()> ButtonCallback;  ///< when it closes, in whatever way
};

/// The player's age.
struct AgeVerificationScreenData : ScreenData {
    using AgeGateOption = zek::assets::login::common::AgeGateOption;
    using LegalDocument = zek::assets::login::common::LegalDocument;

    AgeVerificationScreenData() { BgType = "ABSTRACT"; }

    base::TaskCompletionSource<std::optional<AgeGateOption>> AgeGateOptionCompletion;
    std::vector<AgeGateOption> AgeGateOptions;
    std::vector<LegalDocument> LegalDocuments;
    /// What the phone knows of the player's age.
    std::optional<int> NativeMinimumAge, NativeMaximumAge;
};

}  // namespace ui
