#pragma once

#include <string>

#include "base/UtcTime.h"
#include "social/discord/ChatMessageChange.h"

/// Texts that a chat shows in addition to the messages, in the player's language and time zone.
namespace ui::ChatFormatting {

/// "9:05 PM"
std::string MessageTimestamp(base::UtcTime sentAt);
/// Returns the day for the divider above its first message: "TODAY" or "MARCH 7".
std::string DayDivider(base::UtcTime sentAt);
/// Returns a short time for the list of chats: the time of day, "Yesterday" or "Mar 7".
std::string ConversationTimestamp(base::UtcTime lastMessageAt);
/// Describes the attachment of a message: "sent a poll “Who joins?”".
std::string MediaText(const social::ChatMedia& media);

}  // namespace ui::ChatFormatting
