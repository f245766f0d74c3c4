/*
 * Opens a page over the game and takes it away again. Start makes a view through WebView::Create,
 * attaches the handlers and loads the address given to Open; closing by page, back button or owner
 * ends in CloseWebView. Where no other maker is set, the system's browser stands behind the same
 * interface.
 */
#include "publisher/web_view_controller.h"

#include "engine/core/log.h"
#include "engine/services/device.h"
#include "foundation/constant.h"

namespace Game {

DESCRIBED(WebViewController)

namespace {

// Going to this address reaches OnMessageReceived as "close".
constexpr const char* kCloseScript =
    "var halvex = new Object();"
    "halvex.onClose = function()"
    "{ window.location.href =\"uniwebview://close\";};";

// The page lives in another program, so most calls do nothing; failing to open is reported.
class SystemBrowser : public WebView {
 public:
  void SetFrame(engine::Rect) override {}
  void SetBackButtonEnabled(bool) override {}
  void SetJavaScriptEnabled(bool) override {}
  void Load(const std::string& url) override {
    url_ = url;
    if (!engine::Device::OpenAddress(url) && OnPageErrorReceived) OnPageErrorReceived(-1, "no browser");
  }
  void Show(bool, float) override {}
  void AddJavaScript(const std::string&, std::function<void(const std::string&)>) override {}
  std::string Url() const override { return url_; }

 private:
  std::string url_;
};

}  // namespace

std::function<std::unique_ptr<WebView>()> WebView::Create = [] { return std::make_unique<SystemBrowser>(); };

void WebViewController::Start() {
  const engine::Vec2 screen = Constant::ScreenResolutionOriginal;
  web_view_ = WebView::Create();
  engine::LogUsual("Screen:{} x {}", screen.x, screen.y);
  web_view_->SetFrame({engine::Vec2(0), screen});
  web_view_->SetBackButtonEnabled(true);
  web_view_->SetJavaScriptEnabled(true);
  web_view_->OnPageFinished = [this](int, const std::string&) { OnPageFinished(); };
  web_view_->OnShouldClose = [this] {
    engine::LogInfo("uniwebview OnShouldClose");
    CloseWebView();
    return true;
  };
  web_view_->OnMessageReceived = [this](const std::string& path) {
    if (path == "close") CloseWebView();
  };
  web_view_->OnPageErrorReceived = [this](int code, const std::string& text) {
    engine::LogInfo("{} {} {}", code, text, web_view_ ? web_view_->Url() : url_);
  };
  // Comes after the handlers, because SystemBrowser may report an error from within Load.
  web_view_->Load(url_);
  web_view_->Show(/*fade=*/false, 0.4f);
}

void WebViewController::OnPageFinished() {
  if (!web_view_) return;  // a page that has closed itself while it was loading
  web_view_->AddJavaScript(kCloseScript, [](const std::string& code) {
    if (code == "0") engine::LogInfo("Adding JavaScript Finished without error.");
  });
}

/// The view itself may be calling: it goes once it has returned.
void WebViewController::CloseWebView() {
  if (!web_view_) return;
  // Emptying web_view_ first makes a second call harmless. The lambda holds the view until the
  // invocation is over; std::function needs it copyable, hence the shared_ptr.
  Invoke("Forget", 0, 0, [view = std::exchange(web_view_, nullptr)] {});
}

}  // namespace Game
