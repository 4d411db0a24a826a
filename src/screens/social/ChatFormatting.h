#pragma once

#include <string>

#include "base/UtcTime.h"
#include "social/discord/ChatMessageChange.h"

/// What chats say beside the messages' own texts, in the player's language and time.
namespace ui::ChatFormatting {

/// "9:05 PM"
std::string MessageTimestamp(base::UtcTime sentAt);
/// The day, for the line above its first message: "TODAY" or "MARCH 7".
std::string DayDivider(base::UtcTime sentAt);
/// As short as it fits a list of conversations: the time, "Yesterday" or "Mar 7".
std::string ConversationTimestamp(base::UtcTime lastMessageAt);
/// What a message carries: "sent a poll “Who joins?”".
std::string MediaText(const social::ChatMedia& media);

}  // namespace ui::ChatFormatting
