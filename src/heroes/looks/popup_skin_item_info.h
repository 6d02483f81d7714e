// Choosing looks: a hero's clothes, or the face by which others know the player.
#pragma once

#include "core/enum.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

// A look that can be chosen for a hero.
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
    // The popup lists all heroes who have other clothes, and selects this one; 0 selects the first.
    static void ShowChangeUnitSkin(int unitId);
    static void ShowChangeKingFace();
    static void ShowChanageLeaderFace();  // chooses only the hero, among those of level 99
    // Lets the player choose a face for something else, such as a corps. The callback gets the choice, and
    // the player's own face stays as it is.
    struct FaceChoice {
        int unitId = 0, skinItemId = 0;
    };
    static void ChooseFace(FaceChoice now, engine::Callback<void(FaceChoice)> onChoose);

    // The lists of Units ids are sorted by name. The lord always comes first in lists of faces.
    static std::vector<int> GetSortedSkinUnitList(bool isDescending);
    static std::vector<int> GetSortedKingFaceUnitList(bool isDescending);
    // leaves out the hero whose face is shown now
    static std::vector<int> GetSortedLeaderUnitList(bool isDescending);

private:
    static PopupSkinItemInfo* Open(ChangeType type);
    static void Show(ChangeType type, int unitId);
    void OnClickSortOrder();
    void UpdateUI();
    void SelectUnit(int unitId);
    void SelectSkin(int skinItemId);
    std::vector<int> GetUnits() const;
    std::vector<int> GetLooks() const;  // Items ids; 0 for the hero's own look
    int GetAppliedLook() const;         // -1: another hero's look is applied
    void ShowLooks();
    void OnChange() { StartRoutine(Change()); }
    engine::Routine Change();

    ChangeType m_changeType = ChangeType::Skin;
    int m_unitId = 0, m_skinItemId = 0;
    bool m_isDescending = false;
    FaceChoice m_face;  // the face that is applied now
    engine::Callback<void(FaceChoice)> m_onChoose;
};
