/*
 * Plays the server for a test: wraps a message in a frame with its command number, hands the bytes
 * to the client's dispatcher and fails the test if that returns false.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "foundation/singleton.h"
#include "net/pb_net_mgr.h"
#include "proto/proto_Share/ShareData.pb.h"

/// The client hears this from its server.
inline void Receive(int number, const google::protobuf::MessageLite& body) {
  Protocol::Lv1Msg frame;
  frame.mutable_fields()->set_cmdid(number);
  frame.set_lv2msg(body.SerializeAsString());
  EXPECT_TRUE(Game::Singleton<Game::PBNetMgr>::Ref().Dispatcher().OnDispatch(frame.SerializeAsString()))
      << number;
}
