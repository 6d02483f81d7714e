/*
 * Banners of a placement are fetched from the server, queued and shown one at a time. Request
 * fills ms_bannerQueue through Deserialize and starts DequeueBanner if no banner is up. Closing a
 * banner calls DequeueBanner again, so the queue empties itself one popup after the other, and the
 * pending effects get their turn once it has run dry. ms_shown and the queue are static, shared by
 * all requests, so a second request joins the banners that wait instead of opening its own popup.
 */
#include "commerce/banners/kiv_placement.h"

#include "commerce/purchase/purchase_item.h"
#include "commerce/purchase/zorvik_iab_manager.h"
#include "core/game_time.h"
#include "core/looks/image_downloader.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/format.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/widgets/widget.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(KivPlacement)

using namespace KivUI;

// ---- Reading banners

void Location::Read(const JsonObject& json) {
    json.Read("left", left);
    json.Read("right", right);
    json.Read("top", top);
    json.Read("bottom", bottom);
}
void Image::Read(const JsonObject& json) {
    Location::Read(json);
    json.Read("imgURL", imgURL);
}
void KivUI::Button::Read(const JsonObject& json) {
    Location::Read(json);
    json.Read("pid", pid);
    json.Read("type", type);
}
void Banner::Read(const JsonObject& json) {
    json.Read("bannerId", bannerId);
    json.Read("width", width);
    json.Read("height", height);
    json.Read("rotation", rotation);
    json.Read("imgList", imgList);
    json.Read("buttonList", buttonList);
}

// ---- Hidden for today

static std::string HiddenKey(const Banner& banner) {
    // The key joins player and banner, so players on one device hide banners separately: uid 7 and
    // banner 12 give "7_12". The stored text is a day, and the banner stays away while that day
    // equals Today().
    return Format("{0}_{1}", Mine().info->uid, banner.bannerId);
}
static std::string Today() { return Util::GetGMTTime(ServerTime::Now()).ToString("yyyyMMdd"); }

// ---- Showing banners one after the other

void KivPlacement::ShowPlacement(std::string placementId) {
    HttpRequest::instance().StartRoutine(Request(std::move(placementId)));
}
engine::Routine KivPlacement::Request(std::string placementId) {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/security/getKivPlacement", {{"placementId", placementId}});
    if (!reply.success()) co_return;
    Deserialize(reply.packet().Object("placement"));
    // While a banner is up, the new ones just wait, as closing it will fetch them. The second
    // check finds that nothing could be shown, for example because each banner is hidden for
    // today, and tells the player so.
    if (!ms_shown) DequeueBanner();
    if (!ms_shown) PanelPopupCenterText::Show("아직 공지가 없습니다.", 1);
}
void KivPlacement::Deserialize(const JsonObject& placement) {
    std::vector<Banner> banners;
    placement.Read("bannerList", banners);
    // Banners without a picture are dropped here because UpdateUI reads imgList[0] without looking
    // at the size.
    for (Banner& banner : banners)
        if (!banner.imgList.empty()) ms_bannerQueue->push_back(std::move(banner));
}

void KivPlacement::DequeueBanner() {
    while (!ms_bannerQueue->empty()) {
        Banner banner = std::move(ms_bannerQueue->front());
        ms_bannerQueue->pop_front();
        // A hidden banner has left the queue already, so the loop goes on to the next: of three
        // waiting with the first hidden, the second is shown and the third stays queued.
        if (engine::Stored().GetText(HiddenKey(banner)) == Today()) continue;
        auto* const popup = Util::InstantiateOnUIRoot<KivPlacement>(PrefabsLib::kivPlacement());
        if (!popup) return;
        ms_shown = popup;
        popup->m_banner = std::move(banner);
        popup->DepthGrade = DepthManager::Grade::Urgent1st;
        popup->UpdateUI();
        popup->ShowPanel();
        return;
    }
    if (PendingEffectManager::IsOn()) PendingEffectManager::instance().CallNext();
}
void KivPlacement::ClosePanelImpl() {
    // This must come before DequeueBanner, which sets ms_shown to the next popup; clearing it
    // afterwards would forget that one.
    ms_shown = nullptr;
    DequeueBanner();
}

// ---- A banner

void KivPlacement::Place(engine::Object& part, const Location& location) const {
    const bool isTurned = m_banner.rotation == 1;
    // Pixels counted from the upper left corner become a centre position around the banner's
    // middle, with y upwards. In an unturned banner of 1000 x 600, left 100, right 300, top 50 and
    // bottom 150 give a size of 200 x 100, x = 100 - 500 + 100 = -300 and y = 300 - 50 - 50 = 200.
    // For a turned banner, width and height change roles first.
    const int width = isTurned ? m_banner.height : m_banner.width,
              height = isTurned ? m_banner.width : m_banner.height;
    const engine::Vec2 size{static_cast<float>(location.right - location.left),
                            static_cast<float>(location.bottom - location.top)};
    part.SetLocalPosition({static_cast<float>(location.left - width / 2) + size.x / 2,
                           static_cast<float>(height / 2 - location.top) - size.y / 2});
    if (auto* const widget = part.Get<engine::Widget>()) widget->SetSize(size);
}

void KivPlacement::UpdateUI() {
    if (m_banner.rotation == 1) object().SetLocalRotation(-90);
    engine::Object* const background = object().Find("bg");
    if (!background) return;
    Place(*background, m_banner.imgList[0]);
    ImageDownloader::instance().LoadOrDownloadTexture(
        m_banner.imgList[0].imgURL, "", {this, [background](std::shared_ptr<engine::Texture> texture) {
                                             Util::SetUITexture(background, std::move(texture));
                                         }});
    for (const KivUI::Button& button : m_banner.buttonList) {
        engine::Object* const area = Util::InstantiateOn(PrefabsLib::kivPlacementButton(), &object());
        if (!area) return;
        Place(*area, button);
        Util::ReplaceButtonClick(area, {this, [this, button] { OnButtonClicked(button); }});
    }
}

void KivPlacement::OnButtonClicked(const KivUI::Button& button) {
    // The day is stored before closing, since closing leads to DequeueBanner, which reads the same
    // key and so skips a duplicate of this banner.
    if (button.type == KivUI::Button::DoNotShowToday) engine::Stored().SetText(HiddenKey(m_banner), Today());
    if (button.type == KivUI::Button::DoNotShowToday || button.type == KivUI::Button::Close)
        return ClosePanel();
    ZorvikIABManager& store = ZorvikIABManager::instance();
    const ZorvikIAB::SkuDetails* const details =
        button.type == KivUI::Button::Purchase ? store.GetSkuDetails(button.pid) : nullptr;
    // Buttons of other types end here, and so do purchases whose product the store does not know.
    if (!details) return;
    store.purchaseSucceed.Add({this, [this](const ZorvikIAB::Purchase&) { ClosePanel(); }});
    PurchaseItem(details->title, details->price, button.pid);
}
