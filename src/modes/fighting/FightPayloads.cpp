#include "modes/fighting/FightPayloads.h"

namespace modes::FightPayloads {

void LogDamaged(platform::Logger& logger, const google::protobuf::Descriptor& type) {
    logger.Logf(platform::LogLevel::Error, "Damaged data of the type {0} counts as none",
                type.full_name());
}

}  // namespace modes::FightPayloads
