/*
 * Keeps the one factory behind `Create`; as a function's static variable, it is constructed on
 * first use, whoever calls first.
 */
#include "social/discordclient/DiscordClient.h"

namespace social {
namespace {

DiscordClient::Factory& Instance() {
    static DiscordClient::Factory factory;
    return factory;
}

}  // namespace

std::unique_ptr<DiscordClient> DiscordClient::Create(Events events) {
    return Instance() ? Instance()(std::move(events)) : nullptr;
}

void DiscordClient::SetFactory(Factory factory) { Instance() = std::move(factory); }

}  // namespace social
