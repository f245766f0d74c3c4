#pragma once

#include <gtest/gtest.h>

#include <string>
#include <string_view>

#include "config/settings_tables.h"

/// Changes a global setting in the loaded table, until that is loaded anew.
inline void SetGlobal(std::string_view key, std::string value) {
  auto* row = Game::Cfg_GlobalConfig_JsonReader::DataInFile().Get(key);
  ASSERT_TRUE(row) << key;
  row->value = std::move(value);
}
