#pragma once

#include <string>

namespace engine {

/// From now on a program that dies leaves this file behind: its name, the signal, and who called whom. The
/// latest crash takes the place of older ones. Without a path it tells the terminal.
void LeaveCrashReport(const std::string& path, const std::string& program);
/// Whom it happened to stands there too.
void SignCrashReport(const std::string& user);

}  // namespace engine
