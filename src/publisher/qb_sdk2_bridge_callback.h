#pragma once

#include <string>

#include "engine/core/component.h"

namespace Game {

/// Hears the publisher's services, which address its object by name. Each method takes the text of one JSON
/// object; one that cannot be read changes nothing.
class QBSDK2BridgeCallback : public engine::Component {
 public:
  static constexpr const char* ObjectName = "QBSDK2BridgeCallback";
  /// The one that hears; made when there is none.
  static QBSDK2BridgeCallback& Instance();
  void Awake() override;

  // The publisher's own edition.
  void QBCombineInitCallback(const std::string& text);
  void QBCombineLoginCallback(const std::string& text);
  void QBCombinePayCallback(const std::string& text);
  void QBCombineLogoutCallback(const std::string& text);
  void QBCombineExitGameCallback(const std::string& text);
  void QBCombineGetCountryCodeCallback(const std::string& text);
  void QBSInitCallback(const std::string& text);
  void QBQInitCallback(const std::string& text);
  void QBSHShareFinish(const std::string& text);
  // The answers to the question whether to leave.
  void OnExitEvent();
  void OnCancelExitEvent() {}

  // The Japanese edition.
  void QBJapanInitCallback(const std::string& text);
  void QBJapanLoginCallback(const std::string& text);
  void QBJapanLogoutCallback(const std::string& text);
  void QBJapanPayCallback(const std::string& text);
  void QBJapanGetMigrationCallback(const std::string& text);
  void QBJapanQueryMigrationCallback(const std::string& text);
  void QBJapanConfirmMigrationCallback(const std::string& text);
  void QBJapanUnbindAccountCallback(const std::string& text);
  void QBJapanAdditionalEmailCallback(const std::string& text);
  void QBJapanAccountLinkCheckCallback(const std::string& text);
  void QBJapanAuthLinkCallback(const std::string& text);

  DESCRIBE(QBSDK2BridgeCallback, engine::Component,
           METHODS(QBCombineInitCallback, QBCombineLoginCallback, QBCombinePayCallback,
                   QBCombineLogoutCallback, QBCombineExitGameCallback, QBCombineGetCountryCodeCallback,
                   QBSInitCallback, QBQInitCallback, QBSHShareFinish, QBJapanInitCallback,
                   QBJapanLoginCallback, QBJapanLogoutCallback, QBJapanPayCallback,
                   QBJapanGetMigrationCallback, QBJapanQueryMigrationCallback,
                   QBJapanConfirmMigrationCallback, QBJapanUnbindAccountCallback,
                   QBJapanAdditionalEmailCallback, QBJapanAccountLinkCheckCallback, QBJapanAuthLinkCallback))
};

/// For services of a later kind, which there are none of yet.
class QBSDK3BridgeCallback : public engine::Component {
  DESCRIBE(QBSDK3BridgeCallback, engine::Component)
};

}  // namespace Game
