// The stickers that players send in place of words, by sets. The stickers that were used last have a page of
// their own.
#pragma once

#include "core/enum.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;
struct StickerSet;

class PopupEmoticon : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(TabType, Used, All, Buy)

    static void Describe(engine::ComponentClass& type);
    // Shows a set of stickers, or the one that was looked at last if the set is missing. In a preview no
    // sticker can be picked.
    static PopupEmoticon* Show(int stickerSetId, bool preView, bool hasBg);
    // Shows the stickers beside a message that is put together from them, and leaves the rest of the screen
    // open.
    static PopupEmoticon* Show(DepthManager::Grade depthGrade);

    engine::Callback<void(int stickerId)> onEmoticonClickFunc;
    engine::Callback<void(int stickerId)> onEmoticonClickToClosePopupFunc;  // the popup closes after the pick
    engine::Callback<void()> onPopupCloseFunc;

private:
    static PopupEmoticon* Create(int stickerSetId, bool preView);

    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void UpdateUI();
    void OnTabChanged(ZorvikButton& tab);
    void OnPrevPage() { TurnTo(m_currentPage - 1); }
    void OnNextPage() { TurnTo(m_currentPage + 1); }
    void TurnTo(int page);
    void OnStickerSetClick(int stickerSetId);
    void OnStickerClick(int stickerId);

    std::vector<const StickerSet*> sets() const;  // the sets of the current tab
    int selectedStickerSetId() const;
    void SelectStickerSet(int id);
    int PageOfSelection() const;

    TabType m_tabType = TabType::All;
    int m_currentPage = 1;
    int m_preViewSelectedStickerSetId = -1;
    bool m_preView = false;
    std::vector<int> m_usedStickerIds;  // the latest sticker first
};

struct StickerCellData {
    int id;
    bool isUsable;
    engine::Callback<void(int)> onClick;
};
class StickerListItem : public UIReuseScrollViewCell<StickerCellData> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const StickerCellData& data) override;

private:
    void OnClick();
    StickerCellData m_data;
};
