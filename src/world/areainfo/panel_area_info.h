// The panel about a place on the world map, and what the player can do there: a town, an instance or a battle
// field. One panel serves all places.
#pragma once

#include <memory>

#include "core/date_time.h"
#include "core/enums/modes.h"
#include "ui/self_registering.h"

struct BattleField;
struct UserBattleField;
class UserInstance;
class UserTown;

class PanelAreaInfo : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);

    // Places that the player doesn't know yet aren't shown. The buttons act on the acting town of
    // WorldMapControlFlow.
    static void Show(int townId);
    static void ShowInstance(int instanceId);
    static void ShowBattleField(int battleFieldId);
    static void ClosePopup();
    static void RefreshUI();  // shows the acting town

    // battleField and EnableReconBtn serve the open panel; without one the first returns null and the second
    // does nothing.
    static const BattleField* battleField();
    static void EnableReconBtn(bool isEnable);

    void ShowPanel() override;
    void ClosePanel() override;
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    static PanelAreaInfo* Open();  // the visible panel, or null
    static PanelAreaInfo* GetOrCreate();

    engine::Object* Part(std::string_view path) const { return object().Find(path); }
    // Shows these groups of the panel, and hides all others.
    void ShowGroups(const std::vector<std::string_view>& shown) const;
    void UpdateUI();
    void Tick();

    // ---- Towns (area_info_town.cpp)

    void ShowTown();
    void ShowMayor() const;
    void ShowBuildings() const;
    void ShowStateReward() const;
    void ShowHarvest() const;
    void ShowPlunder() const;
    void Recon();
    void ManageTown();
    void SetDefenceUnitDeck();
    void CollectTax();

    // ---- Instances (area_info_instance.cpp)

    void ShowInstance();
    void ShowPriceOfInstance() const;
    void EnterInstance();
    void AutoClearInstance();

    // ---- Battle fields (area_info_battle_field.cpp)

    void ShowBattleField();
    void ShowHolding();
    void ShowOccupation();
    engine::Routine ReconBattleField();
    void SetBattleFieldDefenseDeck();
    void ShowBattleInfo();

    std::shared_ptr<UserTown> m_userTown;
    std::shared_ptr<UserInstance> m_userInstance;  // set when the place is an instance
    const BattleField* m_battleField = nullptr;
    std::shared_ptr<UserBattleField> m_userBattleField;  // null unless the player holds the field
    bool m_isOwnTown = false;                            // whether the town was the player's when the panel
                                                         // was last drawn
    DateTime m_refreshedHolding;  // the start of the holding whose end the server was asked about
};
