#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <string>

namespace Game {

/// The game's calls to the publisher's services, by module and function, and a few others of the device.
/// Answers come to QBSDK2BridgeCallback.
class QBSDK2Bridge {
 public:
  static QBSDK2Bridge& GetInstance();

  /// Members go out in their order; a call without any sends an empty text.
  std::string CallFunc(const std::string& sdkName, const std::string& funcName);
  std::string CallFunc(const std::string& sdkName, const std::string& funcName,
                       const nlohmann::ordered_json& info);

  void DoKillGame();
  int64_t GetFreeDiskSpace();
  std::string GetDeviceId();

  // The event log of the social network; starts it with the first event.
  void AddFBEventLog(const std::string& str);
  void AddFBParmsEventLog(const std::string& str, float param);

  // The app log, which starts with the first of these.
  void InitRangersApplog();
  void RangersApplogStart();
  void OnEventRegister(const std::string& name);
  /// `money` in hundredths; whole units are passed on.
  void OnEventPurchase(const std::string& productType, const std::string& productName,
                       const std::string& productID, int productNum, const std::string& payChannel,
                       const std::string& var5, bool isSuccess, const std::string& money);

 private:
  std::string CallWith(const std::string& sdkName, const std::string& funcName, const std::string& json);
  void InitFBEventLog();
  bool event_Fb_ = false;       // it has been started
  bool rangersApplog_ = false;  // likewise
};

}  // namespace Game
