#pragma once

#include <cstdint>
#include <string>

#include "social/lists/ISocialServerList.h"

namespace social {

enum class ChatMediaKind : int32_t {
    Attachment,
    Poll,
    VoiceMessage,
    Thread,
    Embed,
    Sticker,
    Other
};

/// The content of a message in addition to its text.
struct ChatMedia {
    ChatMediaKind Kind = ChatMediaKind::Other;
    std::string Title;
    int32_t Count = 0;

    bool operator==(const ChatMedia&) const = default;
};

enum class ChatMessageChangeKind : int32_t { Updated, Deleted };

/// Reports that a message was edited or deleted.
struct ChatMessageChange {
    /// The other participant of the conversation.
    MemberPtr Member;
    std::string MessageId;
    ChatMessageChangeKind Kind = ChatMessageChangeKind::Updated;
};

}  // namespace social
