// Messages that are made of stickers: their ids with "_" between them, "12_7_3".
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/texture.h"
#include "ui/messages/popup_emoticon.h"

namespace Stickers {

std::shared_ptr<engine::Texture> Picture(std::string_view icon);
// The ids of a message's stickers, without those that this client doesn't know. A message that may be a text
// as well has none when it holds anything else.
std::vector<int> Read(std::string_view message, bool mayBeText = false);
// Shows stickers in the pictures below an object, as many as there are pictures.
void Show(engine::Object* pictures, const std::vector<int>& stickers);

}  // namespace Stickers

// Puts a message together from stickers while the popup to pick them is open. A tap on a sticker removes it.
class StickerInput : public engine::Component {
public:
    void Open(DepthManager::Grade depth);
    void Close();
    bool isOpen() const { return m_popup != nullptr; }
    std::string message() const;

    engine::Callback<void()> onClose;

    void OnDisabled() override { Close(); }  // the popup goes with the window it was opened from

private:
    void Add(int stickerId);
    void Remove(int place);
    void UpdateUI();

    engine::Ref<PopupEmoticon> m_popup;
    std::vector<int> m_stickers;
};
