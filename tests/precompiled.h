#pragma once

// What most tests include: ./check reads it once for all of them. Each file still includes what it uses,
// since nothing else does it for ./check NAME.
#include <gmock/gmock.h>

#include <asio.hpp>
#include <nlohmann/json.hpp>
#include <ranges>
#include <regex>

#include "proto/proto_Share/ShareData.pb.h"
#include "sandbox/state.pb.h"
