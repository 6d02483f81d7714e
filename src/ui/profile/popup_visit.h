// The list of the nations of interest: the player visits them, looks others up by name, and deletes some from
// the list.
#pragma once

#include "ui/ui_label_localized.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupVisit : public ZorvikUIModalPopup {
public:
    // An entry of the list. All ticked entries are deleted together.
    struct Entry {
        std::uint64_t srl = 0, uid = 0;
        std::string name;
        int faceUnitId = 0, faceUnitSkin = 0;
        bool isTicked = false;
    };

    static void Describe(engine::ComponentClass& type);
    // The visitCallback runs at each visit, the editCallback when nations were deleted from the list.
    static void Show(engine::Callback<void()> visitCallback = {}, engine::Callback<void()> editCallback = {},
                     DepthManager::Grade depth = DepthManager::Grade::Normal5th);

    bool deleteMode() const { return m_deleteMode; }
    void Visit(const Entry& entry);

private:
    engine::Routine Load();
    void UpdateUI();
    void ToggleDeleteMode();
    void OnBtnDeleteMode();
    engine::Routine Delete(std::vector<std::uint64_t> srls);
    void OnBtnMyInfo();
    void OnBtnInput();
    engine::Routine AskForName();
    engine::Callback<void()> Closing();  // closes the list once a profile has opened

    engine::Callback<void()> m_visitCallback, m_editCallback;
    std::vector<std::shared_ptr<Entry>> m_entries;
    bool m_deleteMode = false;
};

class VisitUserListItem : public UIReuseScrollViewCell<std::shared_ptr<PopupVisit::Entry>> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const std::shared_ptr<PopupVisit::Entry>& entry) override;

private:
    void OnBtnVisit();
    void OnBtnCheckDelete();
    std::shared_ptr<PopupVisit::Entry> m_entry;
};
