/*
 * Turns the times and attachments of chat messages into display texts. DayDivider and
 * ConversationTimestamp count calendar days with DaysSince, use a fixed word for yesterday and
 * leave older dates to Write. Write converts to local time and applies a format in the game's
 * language. No state is kept, so a text such as the one for today goes stale at midnight unless
 * the caller asks again.
 */
#include "screens/social/ChatFormatting.h"

#include "base/CompositeFormat.h"
#include "base/LocalTime.h"
#include "platform/core/Root.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/AvailabilityWindow.h"

namespace ui {

using namespace FriendsStrings;
using social::ChatMediaKind;

namespace {

/// Returns the number of days since `time`, by the calendar in the player's time zone.
int DaysSince(base::UtcTime time) {
    // Both times become local dates before the subtraction, so 23:50 and 00:10 the next day are 1
    // day apart although only 20 minutes passed.
    const auto day = [](base::UtcTime utc) {
        return std::chrono::sys_days(base::ToLocalTime(utc).Date());
    };
    return static_cast<int>((day(AvailabilityWindow::ServerNow()) - day(time)).count());
}

std::string Write(base::UtcTime time, const std::string& format) {
    base::Culture culture = base::Culture::Device();
    // The format is in the game's language, which may differ from the device's.
    const auto root = GameUIManager::Instance().Store.State()->ZEKRoot.lock();
    // Without a living root or a configured language, the device's locale stays.
    if (root && !root->Config().Language.empty()) culture.Locale = root->Config().Language;
    return base::FormatValue(base::ToLocalTime(time), format, culture);
}

}  // namespace

std::string ChatFormatting::MessageTimestamp(base::UtcTime sentAt) {
    return Write(sentAt, ChatTimeFormat);
}

std::string ChatFormatting::DayDivider(base::UtcTime sentAt) {
    switch (DaysSince(sentAt)) {
        case 0:
            return ChatTodayText;
        case 1:
            return ChatYesterdayText;
        // Also reached for a negative count, when `sentAt` falls on a later day than the server's
        // now.
        default:
            return StringUtils::ToUpper(Write(sentAt, ChatDateFormat));
    }
}

std::string ChatFormatting::ConversationTimestamp(base::UtcTime lastMessageAt) {
    switch (DaysSince(lastMessageAt)) {
        case 0:
            return MessageTimestamp(lastMessageAt);
        case 1:
            return ChatLastYesterdayText;
        default:
            return Write(lastMessageAt, ChatShortDateFormat);
    }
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
                // A count of 1 or less takes the singular text, which also serves kinds not
                // listed.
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
