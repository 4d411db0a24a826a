/*
 * Turns a received JSON text into a whole rendering config and tells subscribers when the particle
 * detail differs. Messages are matched by a GUID hashed from the config's type name, and both the
 * listener and the direct entry point end in the same handler.
 */
#include "render/pipeline/MxPlayerConnectionSupport.h"

#include "base/Crypto.h"
#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Json.h"
#include "engine/services/PlayerConnection.h"
#include "render/pipeline/MxRenderingConfig.h"

namespace render {
namespace {

void OnRenderingConfig(std::string_view data) {
    MxRenderingConfig config;
    // The local starts from the defaults, not from the live settings, and a throw while parsing
    // leaves those as they were.
    base::ReadJson(base::ParseJson(data), config);
    const float before = std::exchange(MxRenderingConfig::Instance, config).particleLod;
    if (before != config.particleLod) {
        // Subscribers run after the swap, so they read the new config.
        MxPlayerConnectionSupport::ParticleLodEvent.OnNext(config.particleLod);
    }
}

const std::string& RenderingConfigGuid() {
    static const std::string guid = MxConnectionHelper::GetTypeGuid(MxRenderingConfig::kTypeName);
    return guid;
}

}  // namespace

const base::Subject<float> MxPlayerConnectionSupport::ParticleLodEvent;

base::Subscription MxPlayerConnectionSupport::Register() {
    using engine::PlayerConnection::Listen;
    return Listen ? Listen(RenderingConfigGuid(), OnRenderingConfig) : base::Subscription();
}

void MxPlayerConnectionSupport::Receive(std::string_view guid, std::string_view data) {
    if (guid != RenderingConfigGuid()) {
        throw base::NotFoundError("No message " + std::string(guid));
    }
    OnRenderingConfig(data);
}

// Formats the first 16 bytes of the name's digest as a GUID. The first three groups are
// little-endian numbers.
std::string MxConnectionHelper::GetTypeGuid(std::string_view typeName) {
    const std::string digest = base::Sha256(typeName);
    std::string guid;
    // Indexes digest bytes, with -1 for a hyphen; a digest starting with bytes 12 34 56 78 gives
    // 78563412.
    for (const int at : {3, 2, 1, 0, -1, 5, 4, -1, 7, 6, -1, 8, 9, -1, 10, 11, 12, 13, 14, 15}) {
        constexpr const char* Digits = "0123456789abcdef";
        if (at < 0) {
            guid += '-';
            continue;
        }
        const auto byte = static_cast<unsigned char>(digest[static_cast<size_t>(at)]);
        guid += Digits[byte >> 4];
        guid += Digits[byte & 15];
    }
    return guid;
}

}  // namespace render
