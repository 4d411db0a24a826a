#pragma once

#include <optional>
#include <string>

#include "base/Task.h"

/// The phone's store for secrets that belong to the device, kept apart by service. Values are
/// Base64 text. A device without one refuses everything. Any thread.
namespace game::AndroidKeychain {

bool IsAvailable();
/// False when the store can't be read. No value means no entry.
bool TryRead(const std::string& service, const std::string& key,
             std::optional<std::string>& base64Value);
bool TryWrite(const std::string& service, const std::string& key, const std::string& base64Value);
bool TryDelete(const std::string& service, const std::string& key);
bool TryDeleteAll(const std::string& service);

}  // namespace game::AndroidKeychain

/// The store that follows the player's account to the next phone. Values are Base64 text. What it
/// refuses fails with an `InvalidOperationError`, on a device without one everything. Any thread.
namespace game::AndroidBlockStore {

bool IsSupported();
base::Task<std::optional<std::string>> ReadAsync(std::string key);
base::Task<> WriteAsync(std::string key, std::string base64Value);
base::Task<> DeleteAsync(std::string key);
base::Task<> DeleteAllAsync();
base::Task<std::string> IsEndToEndEncryptionAvailableAsync();

}  // namespace game::AndroidBlockStore
