// A web page over the game, for tasks that only a page can do, such as confirming a payment or writing to the
// support. When the player is done, the page leads to the finish address (BROWSER_FINISH_URL), whose rest
// tells the result.
//
//     DwarfBrowser::Show(url, 1024, 768, false, {this, &Shop::OnAuthorized});
//
// Where the platform can't show pages inside, the page is offered outside the client.
#pragma once

#include "engine/device/browser.h"
#include "engine/objects/callback.h"
#include "engine/widgets/sprite.h"
#include "ui/ui_label_localized.h"
#include "ui/zorvik_ui_modal_popup.h"

class DwarfBrowser : public ZorvikUIModalPopup {
public:
    using Finished = engine::Callback<void(const std::string& address)>;
    static void Describe(engine::ComponentClass& type);

    // Shows a page as large as the screen.
    static DwarfBrowser* Show(std::string url, Finished finished = {});
    // Shows a page of that size. With enableClose a tap beside the page or the back key closes it without a
    // result.
    static DwarfBrowser* Show(std::string url, int width, int height, bool enableClose,
                              Finished finished = {});

    void OnStarted() override;
    void OnUpdate() override;
    void OnTappingOutSide() override;

private:
    void PassOnInput();
    void Finish(const std::string& address);
    void ClickOpen();
    void ClickDone();

    std::string m_url;
    int m_width = 0, m_height = 0;
    bool m_enableClose = false;
    Finished m_onFinish;
    std::unique_ptr<engine::Browser> m_browser;
    bool m_objectFocused = false;  // the page gets the keys
    double m_lookedAt = 0;
    engine::Vec2 m_pointer;
    engine::Ref<engine::TextureView> m_texture;
    engine::Ref<engine::Object> m_outside;  // the offer to open the page outside, shown in its place
    engine::Ref<UILabelLocalized> m_address;
};
