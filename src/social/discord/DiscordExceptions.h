#pragma once

#include "base/UtcTime.h"
#include "platform/core/Errors.h"
#include "social/discordclient/DiscordClient.h"

namespace social {

/// The Discord account is already linked to another player.
class DiscordAccountAlreadyLinkedException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    DiscordAccountAlreadyLinkedException() : CustomException("account already linked") {}
};

/// Discord isn't available, or nobody is signed in.
class DiscordNotAvailableException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    DiscordNotAvailableException() : CustomException("discord sdk is not available!") {}
};

class DiscordOperationFailedException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    explicit DiscordOperationFailedException(DiscordResult result)
        : CustomException("discord operation failed"), Result(std::move(result)) {}

    DiscordResult Result;
};

/// The operation wasn't attempted, because Discord has asked not to repeat it for a while.
class DiscordRateLimitedException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    DiscordRateLimitedException(std::string operation, base::Ticks retryAfter)
        : CustomException("discord rate limited"),
          Operation(std::move(operation)),
          RetryAfter(retryAfter) {}

    std::string Operation;
    base::Ticks RetryAfter;
};

class DiscordCannotMessageUserException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    explicit DiscordCannotMessageUserException(uint64_t discordId)
        : CustomException("discord user cannot be messaged"), DiscordId(discordId) {}

    uint64_t DiscordId;
};

namespace DiscordErrorCodes {

inline constexpr int32_t UnknownChannel = 10003;
inline constexpr int32_t UnknownSession = 10020;
inline constexpr int32_t CannotSendMessagesToUser = 50007;
inline constexpr int32_t InvalidActivityAction = 50039;
inline constexpr int32_t NoIncomingFriendRequest = 80005;
inline constexpr int32_t NotFriends = 80006;
inline constexpr int32_t AlreadyFriends = 80007;

}  // namespace DiscordErrorCodes

}  // namespace social
