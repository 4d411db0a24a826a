#pragma once

#include <optional>
#include <string>

#include "base/Task.h"

/// The phone's key store for secrets that belong to the device. Each service has its own entries.
/// Values are Base64 text. On devices without a key store all operations fail. Thread-safe.
namespace game::AndroidKeychain {

bool IsAvailable();
/// Returns false if the store can't be read. If there is no entry, `base64Value` has no value.
bool TryRead(const std::string& service, const std::string& key,
             std::optional<std::string>& base64Value);
bool TryWrite(const std::string& service, const std::string& key, const std::string& base64Value);
bool TryDelete(const std::string& service, const std::string& key);
bool TryDeleteAll(const std::string& service);

}  // namespace game::AndroidKeychain

/// The phone's block store, whose secrets are transferred to the player's next phone. Values are
/// Base64 text. Failed operations throw `InvalidOperationError`; on devices without a block store
/// all operations do. Thread-safe.
namespace game::AndroidBlockStore {

bool IsSupported();
base::Task<std::optional<std::string>> ReadAsync(std::string key);
base::Task<> WriteAsync(std::string key, std::string base64Value);
base::Task<> DeleteAsync(std::string key);
base::Task<> DeleteAllAsync();
base::Task<std::string> IsEndToEndEncryptionAvailableAsync();

}  // namespace game::AndroidBlockStore
