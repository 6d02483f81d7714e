// The stickers that players send in place of words, by sets. The last ones used stand on a page of their own.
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
    // A set that isn't there keeps the one that was looked at last. A preview only shows.
    static PopupEmoticon* Show(int stickerSetId, bool preView, bool hasBg);
    // For a message that is put together meanwhile: what lies beside it can be used.
    static PopupEmoticon* Show(DepthManager::Grade depthGrade);

    engine::Callback<void(int stickerId)> onEmoticonClickFunc;
    engine::Callback<void(int stickerId)> onEmoticonClickToClosePopupFunc;  // the pick ends it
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

    std::vector<const StickerSet*> sets() const;  // of the tab
    int selectedStickerSetId() const;
    void SelectStickerSet(int id);
    int PageOfSelection() const;

    TabType m_tabType = TabType::All;
    int m_currentPage = 1;
    int m_preViewSelectedStickerSetId = -1;
    bool m_preView = false;
    std::vector<int> m_usedStickerIds;  // the latest first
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
