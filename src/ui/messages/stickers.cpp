/*
 * Turns sticker messages into ids and pictures, and lets the player write them. StickerInput opens
 * the popup, collects its picks through Add and redraws after each change; message() joins the ids
 * in the form that Read splits again. The popup's close callback ends the input, whether the popup
 * or the input was closed first.
 */
#include "ui/messages/stickers.h"

#include "core/looks/sprites_lib.h"
#include "data/tables/stickers.h"
#include "engine/drawing/text.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(StickerInput)

std::shared_ptr<engine::Texture> Stickers::Picture(std::string_view icon) {
    return SpritesLib::GetTexture("TextureAtlas/UI/Sticker/" + std::string(icon));
}

std::vector<int> Stickers::Read(std::string_view message, bool mayBeText) {
    std::vector<int> stickers;
    if (message.empty()) return stickers;
    for (const std::string_view part : text::Split(message, '_')) {
        const auto id = text::Parse<int>(part);
        const bool isSticker = id && Rows<Sticker>().Contains(*id);
        // With mayBeText "12_hello" gives no stickers at all; without it an unknown part is only
        // skipped and 12 remains.
        if (!isSticker && mayBeText) return {};
        if (isSticker) stickers.push_back(*id);
    }
    return stickers;
}

void Stickers::Show(engine::Object* pictures, const std::vector<int>& stickers) {
    for (int i = 0; pictures && i < pictures->childCount(); ++i) {
        const bool isThere = i < static_cast<int>(stickers.size());
        const Sticker* const sticker =
            isThere ? Rows<Sticker>()[stickers[static_cast<std::size_t>(i)]] : nullptr;
        // A sticker that the table lacks hides its picture but keeps its place; the later ones
        // don't move up.
        pictures->Child(i)->SetActive(sticker != nullptr);
        Util::SetUITexture(pictures->Child(i), sticker ? Picture(sticker->icon) : nullptr);
    }
}

void StickerInput::Open(DepthManager::Grade depth) {
    m_stickers.clear();
    object().SetActive(true);
    UpdateUI();
    m_popup = PopupEmoticon::Show(depth);
    if (!m_popup) return;
    m_popup->onEmoticonClickFunc = {this, &StickerInput::Add};
    m_popup->onPopupCloseFunc = {this, [this] {
                                     // Cleared first, because hiding the object can lead through
                                     // OnDisabled to Close, which must not close the popup again.
                                     // The stickers stay until the next Open, so onClose can still
                                     // read the message.
                                     m_popup = nullptr;
                                     object().SetActive(false);
                                     onClose();
                                 }};
}
void StickerInput::Close() {
    if (m_popup) m_popup->ClosePanel();
}

std::string StickerInput::message() const {
    std::string message;
    for (const int id : m_stickers) message += (message.empty() ? "" : "_") + std::to_string(id);
    return message;
}

void StickerInput::Add(int stickerId) {
    constexpr std::size_t most = 5;
    if (m_stickers.size() >= most)
        return PanelPopupCenterText::Show("감정표현은 한 번에 5개까지만 입력할 수 있습니다.", 1);
    m_stickers.push_back(stickerId);
    UpdateUI();
}
void StickerInput::Remove(int place) {
    // Pictures beyond the last sticker have a click too. Removing place 1 from {12, 7, 3} leaves
    // {12, 3}.
    if (place >= static_cast<int>(m_stickers.size())) return;
    m_stickers.erase(m_stickers.begin() + place);
    UpdateUI();
}
void StickerInput::UpdateUI() {
    engine::Object* const pictures = object().Find("Stickers");
    for (int i = 0; pictures && i < pictures->childCount(); ++i)
        Util::ReplaceButtonClick(pictures->Child(i), {this, [this, i] { Remove(i); }});
    Stickers::Show(pictures, m_stickers);
}
