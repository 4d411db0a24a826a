/*
 * Writes the error for the header's unpacking templates, naming the message type but not its
 * contents.
 */
#include "modes/fighting/FightPayloads.h"

namespace modes::FightPayloads {

void LogDamaged(platform::Logger& logger, const google::protobuf::Descriptor& type) {
    logger.Logf(platform::LogLevel::Error, "Ignoring damaged data of the type {0}",
                type.full_name());
}

}  // namespace modes::FightPayloads
