// The units of both sides in a battle against another player or in the arena, with their state and passives.
// A battle of the arena is paused meanwhile.
#pragma once

#include "core/enums/battle.h"
#include "core/enums/sides.h"
#include "core/texts/localized_text.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

struct Tier;
class UnitData;
class UserInfo;
class ZorvikButton;

class PopupBattleUnitInfoList : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(EnumData::BattleMode mode);  // shows nothing in modes without such an opponent

private:
    struct Player {
        std::uint64_t uid = 0;
        LocalizedText name = {};
        int faceUnitId = 0, skinItemId = 0;
        std::optional<int> points = {};  // none in modes without points
        const Tier* tier = nullptr;
    };
    static Player Of(const UserInfo& info);
    bool FindPlayers();
    std::vector<UnitData*> UnitsOf(Zorvik::UnitSide side) const;

    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void OnTabChanged(ZorvikButton& tab);
    void ShowProfile(const engine::Object& tab, const Player& player) const;
    void OnTurnOwnerChanged();

    EnumData::BattleMode m_mode = {};
    std::array<Player, 2> m_players;  // the player's own side first
    bool m_hasStoppedBattle = false;
};

class BattleUnitInfoListItem : public UIReuseScrollViewCell<UnitData*> {
public:
    static void Describe(engine::ComponentClass&) {}
    void UpdateData(UnitData* const& unit) override;
};
