#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/component.h"
#include "engine/core/math.h"

namespace Game {

/// A web page over the game, as the device shows it. The desktop has none inside of the game: there the
/// system's browser opens, and none of the events comes.
class WebView {
 public:
  virtual ~WebView() = default;  // takes the page away
  virtual void SetFrame(engine::Rect pixels) = 0;
  virtual void SetBackButtonEnabled(bool enabled) = 0;
  virtual void SetJavaScriptEnabled(bool enabled) = 0;
  virtual void Load(const std::string& url) = 0;
  virtual void Show(bool fade, float seconds) = 0;
  /// The answer is "0" when the page took it.
  virtual void AddJavaScript(const std::string& script,
                             std::function<void(const std::string& code)> done) = 0;
  virtual std::string Url() const = 0;

  std::function<void(int status, const std::string& url)> OnPageFinished;
  std::function<bool()> OnShouldClose;                             // by the back button; true: it may
  std::function<void(const std::string& path)> OnMessageReceived;  // "close" of uniwebview://close
  std::function<void(int code, const std::string& text)> OnPageErrorReceived;

  /// Makes the device's; tests make theirs.
  static std::function<std::unique_ptr<WebView>()> Create;
};

/// Shows one page over the whole screen until the page, the back button or the owner closes it. A page closes
/// itself with halvex.onClose().
///
///   page.Add<WebViewController>([&](WebViewController& view) { view.Open(address); });
class WebViewController : public engine::Component {
 public:
  /// Before it starts.
  void Open(const std::string& url) { url_ = url; }
  void CloseWebView();

  void Start() override;
  void OnDestroy() override { CloseWebView(); }

 private:
  void OnPageFinished();

  std::shared_ptr<WebView> web_view_;
  std::string url_;

  DESCRIBE(WebViewController, engine::Component)
};

}  // namespace Game
