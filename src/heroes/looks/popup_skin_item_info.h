// How heroes look: the clothes that one of them wears, or the face by which others know the player.
#pragma once

#include "core/enum.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

// A look of a hero that can be chosen.
struct SkinChoice {
    int unitId = 0;
    int skinItemId = 0;  // 0: the hero's own look
    bool isFace = false;
    bool isOwned = false, isApplied = false, isSelected = false;
    engine::Callback<void(int skinItemId)> onTap = {};
};
class SkinItem : public UIReuseScrollViewCell<SkinChoice> {
public:
    void UpdateData(const SkinChoice& entry) override;
};

struct SkinUnitRow {
    int unitId = 0;
    bool isFace = false, isSelected = false;
    engine::Callback<void(int unitId)> onTap = {};
};
class SkinItemUnitList : public UIReuseScrollViewCell<SkinUnitRow> {
public:
    void UpdateData(const SkinUnitRow& entry) override;
};

class PopupSkinItemInfo : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(ChangeType, Face, Skin, Leader)

    static void Describe(engine::ComponentClass& type);
    // Of all heroes that have other clothes, this one first when it has any.
    static void ShowChangeUnitSkin(int unitId);
    static void ShowChangeKingFace();
    static void ShowChanageLeaderFace();  // only which hero, among those who can't learn more
    // The same faces for somebody else, such as a corps: whoever asks keeps the choice.
    struct FaceChoice {
        int unitId = 0, skinItemId = 0;
    };
    static void ChooseFace(FaceChoice now, engine::Callback<void(FaceChoice)> onChoose);

    // Units ids by name. The lord's face always comes first.
    static std::vector<int> GetSortedSkinUnitList(bool isDescending);
    static std::vector<int> GetSortedKingFaceUnitList(bool isDescending);
    static std::vector<int> GetSortedLeaderUnitList(bool isDescending);  // without the one who is it

private:
    static PopupSkinItemInfo* Open(ChangeType type);
    static void Show(ChangeType type, int unitId);
    void OnClickSortOrder();
    void UpdateUI();
    void SelectUnit(int unitId);
    void SelectSkin(int skinItemId);
    std::vector<int> GetUnits() const;
    std::vector<int> GetLooks() const;  // Items ids; 0 for the hero's own
    int GetAppliedLook() const;         // -1: none of this hero
    void ShowLooks();
    void OnChange() { StartRoutine(Change()); }
    engine::Routine Change();

    ChangeType m_changeType = ChangeType::Skin;
    int m_unitId = 0, m_skinItemId = 0;
    bool m_isDescending = false;
    FaceChoice m_face;  // that there is now
    engine::Callback<void(FaceChoice)> m_onChoose;
};
