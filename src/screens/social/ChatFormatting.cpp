#include "screens/social/ChatFormatting.h"

#include "base/CompositeFormat.h"
#include "base/LocalTime.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/AvailabilityWindow.h"

namespace ui {

using namespace FriendsStrings;
using social::ChatMediaKind;

std::string ChatFormatting::MessageTimestamp(base::UtcTime sentAt) {
    return base::FormatValue(base::ToLocalTime(sentAt), "h:mm tt", base::Culture::Device());
}

std::string ChatFormatting::DayDivider(base::UtcTime sentAt) {
    const base::UtcTime local = base::ToLocalTime(sentAt);
    const std::chrono::sys_days day(local.Date());
    const std::chrono::sys_days today(base::ToLocalTime(AvailabilityWindow::ServerNow()).Date());
    if (day == today) return ChatTodayText;
    if (day == today - std::chrono::days(1)) return ChatYesterdayText;
    return StringUtils::ToUpper(base::FormatValue(local, "MMMM d", base::Culture::Device()));
}

std::string ChatFormatting::MediaText(const social::ChatMedia& media) {
    const auto text = [&]() -> std::string {
        switch (media.Kind) {
            case ChatMediaKind::Poll:
                return ChatMediaPollText;
            case ChatMediaKind::VoiceMessage:
                return ChatMediaVoiceMessageText;
            case ChatMediaKind::Thread:
                return ChatMediaThreadText;
            case ChatMediaKind::Embed:
                return ChatMediaEmbedText;
            case ChatMediaKind::Sticker:
                return ChatMediaStickerText;
            case ChatMediaKind::Attachment:
                if (media.Count > 1)
                    return StringUtils::Format(ChatMediaAttachmentsText, media.Count);
                [[fallthrough]];
            default:
                return ChatMediaAttachmentText;
        }
    }();
    return media.Title.empty() ? text : StringUtils::Format(ChatMediaTitledText, text, media.Title);
}

}  // namespace ui
