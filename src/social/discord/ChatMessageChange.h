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

/// What a message carries beside its text.
struct ChatMedia {
    ChatMediaKind Kind = ChatMediaKind::Other;
    std::string Title;
    int32_t Count = 0;

    bool operator==(const ChatMedia&) const = default;
};

enum class ChatMessageChangeKind : int32_t { Updated, Deleted };

/// A message isn't any more what it was.
struct ChatMessageChange {
    /// The member with whom the player talks there.
    MemberPtr Member;
    std::string MessageId;
    ChatMessageChangeKind Kind = ChatMessageChangeKind::Updated;
};

}  // namespace social
