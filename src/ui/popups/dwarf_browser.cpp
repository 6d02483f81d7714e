/*
 * Shows a web page as a picture inside a popup and passes touches, pointer, wheel and keys on to
 * it. Show stores the address, size and callback, and OnStarted opens the page or, without a
 * browser or picture, offers to open it outside. While a page is open, OnUpdate passes on input
 * and regularly looks whether the page has closed or reached the finish address. Finish then drops
 * the browser, reports the address and closes the popup.
 */
#include "ui/popups/dwarf_browser.h"

#include "core/looks/prefabs_lib.h"
#include "core/outside_pages.h"
#include "engine/application.h"
#include "engine/drawing/camera.h"
#include "engine/files/settings.h"
#include "ui/construction.h"

COMPONENT(DwarfBrowser)

static std::string FinishUrl() {
    return engine::Application::instance().settings().Text("BROWSER_FINISH_URL");
}

void DwarfBrowser::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("texture", &DwarfBrowser::m_texture);
    type.Field("outside", &DwarfBrowser::m_outside);
    type.Field("address", &DwarfBrowser::m_address);
    type.Operation("ClickOpen", &DwarfBrowser::ClickOpen);
    type.Operation("ClickDone", &DwarfBrowser::ClickDone);
}

DwarfBrowser* DwarfBrowser::Show(std::string url, Finished finished) {
    const engine::Vec2 screen = engine::Application::instance().graphics().size();
    return Show(std::move(url), static_cast<int>(screen.x), static_cast<int>(screen.y), false,
                std::move(finished));
}

DwarfBrowser* DwarfBrowser::Show(std::string url, int width, int height, bool enableClose,
                                 Finished finished) {
    auto* const popup =
        Util::InstantiateOnUIRoot<DwarfBrowser>(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/DwarfBrowser"));
    if (!popup) return nullptr;
    // OnStarted opens the page from these fields, so they are set before the panel is shown.
    popup->m_url = std::move(url);
    popup->m_width = width;
    popup->m_height = height;
    popup->m_enableClose = enableClose;
    popup->m_onFinish = std::move(finished);
    popup->ShowPanel();
    return popup;
}

void DwarfBrowser::OnStarted() {
    if (engine::Browser::Open) m_browser = engine::Browser::Open(m_url, m_width, m_height);
    const auto picture = m_browser ? m_browser->picture() : nullptr;
    // A browser without a picture is treated like none at all, so that the player gets the offer
    // instead of an empty frame.
    if (!picture) m_browser.reset();
    m_texture->object().SetActive(m_browser != nullptr);
    m_outside->SetActive(!m_browser);
    // The part of the address behind the "?" may hold a secret of the player's.
    if (!m_browser) return m_address->SetContext({"{0}", m_url.substr(0, m_url.find('?'))});
    // The whole page must be within reach, whatever the screen's size.
    engine::Vec2 size{static_cast<float>(m_width), static_cast<float>(m_height)};
    if (const engine::Camera* const camera = Util::GetUICamera()) {
        const engine::Rect screen = camera->View();
        // The page shrinks with its proportions kept and never grows: 1024 by 768 in a view of
        // 1280 by 720 gives a factor of 0.9375, so 960 by 720.
        size = size * std::min({1.f, screen.width / size.x, screen.height / size.y});
    }
    m_texture->SetSize(size);
    m_texture->SetTexture(picture);
}

void DwarfBrowser::OnUpdate() {
    if (!m_browser) return;
    PassOnInput();
    constexpr double interval = 0.5;
    const double now = engine::Application::instance().time().sinceStart;
    // Input passes in every update, but the address is read only twice a second.
    if (now - m_lookedAt < interval) return;
    m_lookedAt = now;
    // The address is a copy, since Finish destroys the browser before it hands the address on.
    const std::string finish = FinishUrl(), address = m_browser->address();
    if (m_browser->IsClosed())
        Finish(finish + "callback?result=failed");
    else if (!finish.empty() && address.starts_with(finish))
        Finish(address);
}

void DwarfBrowser::PassOnInput() {
    const engine::Input& input = engine::Application::instance().input();
    const engine::Camera* const camera = Util::GetUICamera();
    if (!camera) return;
    // Turns a place on the screen into one on the page, or gives nothing beside it. With 1024
    // pixels shown 960 wide, a point 480 from the left edge becomes 512. The height is flipped,
    // because the page counts from its top.
    const auto placeOf = [&](engine::Vec2 onScreen) -> std::optional<engine::Vec2> {
        const engine::Vec2 at = camera->ScreenToWorld(onScreen);
        const engine::Vec2 inside = m_texture->object().placement().Undo({at.x, at.y, 0}).xy();
        const engine::Rect page = m_texture->Bounds();
        if (!page.Contains(inside)) return std::nullopt;
        const float scale = static_cast<float>(m_width) / page.width;
        return engine::Vec2{std::trunc((inside.x - page.x) * scale),
                            std::trunc((page.y + page.height - inside.y) * scale)};
    };
    for (const engine::Touch& touch : input.touches()) {  // touches include the mouse's left button
        // Only presses and releases count as button changes. Movement in between reaches the page
        // through SendMove.
        const bool isChange = touch.phase == engine::TouchPhase::began || !touch.IsDown();
        if (!isChange) continue;
        const auto place = placeOf(touch.position);
        // The last press or release decides who gets the keys, so a tap beside the page takes them
        // away from it.
        m_objectFocused = place.has_value();
        if (place) m_browser->SendButton(0, touch.IsDown(), *place);
    }
    if (const auto place = placeOf(input.pointer())) {
        for (const int button : {1, 2}) {
            if (input.ButtonWentDown(button)) m_browser->SendButton(button, true, *place);
            if (input.ButtonWentUp(button)) m_browser->SendButton(button, false, *place);
        }
        // The exchange stores the new place and compares the old one with it, so a resting pointer
        // sends nothing.
        if (std::exchange(m_pointer, input.pointer()) != input.pointer()) m_browser->SendMove(*place);
        if (input.wheel() != 0) m_browser->SendWheel(input.wheel(), *place);
    }
    if (!m_objectFocused) return;
    for (const engine::KeyInfo& info : engine::allKeys) {
        if (input.WentDown(info.key)) m_browser->SendKey(info.key, true);
        if (input.WentUp(info.key)) m_browser->SendKey(info.key, false);
    }
}

void DwarfBrowser::Finish(const std::string& address) {
    // Dropped before the callback runs, so that OnUpdate does nothing more even if the panel lives
    // on for a while.
    m_browser.reset();
    engine::TakeAndCall(m_onFinish, address);
    ClosePanel();
}

void DwarfBrowser::OnTappingOutSide() {
    if (!m_enableClose) return;
    // Closing this way leaves out Finish, so the callback isn't called.
    m_browser.reset();
    ClosePanel();
}

// ---- Pages that are opened outside the client

void DwarfBrowser::ClickOpen() { Util::OpenPage(m_url); }
// The client can't know how a page outside has ended, so the result counts as failed.
void DwarfBrowser::ClickDone() { Finish(FinishUrl() + "callback?result=failed"); }
