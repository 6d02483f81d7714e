// Banners that the server sends for a place of the client, one after the other. The history's notice button
// asks for those of "notice".
#pragma once

#include <deque>

#include "core/json.h"
#include "core/of_player.h"
#include "ui/zorvik_ui_modal_popup.h"

namespace KivUI {

// The places are pixels of the banner, counted from its upper left corner.
struct Location {
    int left = 0, right = 0, top = 0, bottom = 0;
    void Read(const JsonObject& json);
};
struct Image : Location {
    std::string imgURL;
    void Read(const JsonObject& json);
};
struct Button : Location {
    enum Type { Purchase = 0, Close = 3, DoNotShowToday = 4 };  // buttons of other types do nothing
    std::string pid;                                            // the store's id of the product
    int type = 1;
    void Read(const JsonObject& json);
};
struct Banner {
    int bannerId = 0, width = 0, height = 0;
    int rotation = 0;  // 1: the banner lies on its side
    std::vector<Image> imgList;
    std::vector<Button> buttonList;
    void Read(const JsonObject& json);
};

}  // namespace KivUI

class KivPlacement : public ZorvikUIModalPopup {
public:
    static void ShowPlacement(std::string placementId);
    // Adds the banners of {"bannerList": […]} after those that wait already.
    static void Deserialize(const JsonObject& placement);
    static void DequeueBanner();

private:
    static engine::Routine Request(std::string placementId);
    void UpdateUI();
    void Place(engine::Object& part, const KivUI::Location& location) const;
    void OnButtonClicked(const KivUI::Button& button);
    void ClosePanelImpl() override;

    KivUI::Banner m_banner;
    static inline OfPlayer<std::deque<KivUI::Banner>> ms_bannerQueue;
    static inline engine::Ref<KivPlacement> ms_shown;
};
