#pragma once

#include <filesystem>
#include <functional>
#include <string>

namespace Runtime::Device {

// The persistent one, writable: the player's, or one beside his files for whoever starts with another scene.
std::filesystem::path dataFolder();
// The folder that this variable of the environment names, or the one in the user's home.
std::filesystem::path userFolder(const char* variable, const char* inHome);
std::string uniqueId();  // made once and kept in the data folder, or "n/a"; it is the player's login
std::string key();       // what proves that login, kept likewise
std::string model();
std::string system();
std::string processor();
std::string layerVersion();
bool networkReachable();                     // asked each frame: a cached answer, at most 1 s old
void setServerAddress(std::string address);  // one on this machine is always reachable
void openLink(const std::string& address);   // http, https and market addresses only; headless only recorded

// Answers later, on the main thread; on a desktop always "not supported".
void requestAdvertisingId(std::function<void(const std::string& id, bool tracking, const std::string& error)> answer);

}  // namespace Runtime::Device
