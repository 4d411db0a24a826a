#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace engine {

/// Small settings that outlive the program: an int, a float or a string for each key. Changes stay
/// in memory until `Save`. A value of another type reads as the default. Can be used on any thread.
namespace Preferences {

/// Reads the file, to which `Save` writes from now on. Until this is called, everything stays in
/// memory. A damaged file is logged and treated as empty.
void Open(const std::filesystem::path& file);

int GetInt(std::string_view key, int otherwise = 0);
float GetFloat(std::string_view key, float otherwise = 0);
std::string GetString(std::string_view key, std::string otherwise = {});
void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetString(std::string_view key, std::string value);

bool HasKey(std::string_view key);
void DeleteKey(std::string_view key);
void DeleteAll();
/// Writes only what has changed since the last save, so that another running program of the same
/// player keeps its changes. Returns false after a failure, which is logged; the file then keeps
/// its previous contents.
bool Save();

}  // namespace Preferences
}  // namespace engine
