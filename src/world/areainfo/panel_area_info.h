// What is known of a place on the world map, beside it, and what the player can do there: a town, an
// instance, or a battle field. Another place that is touched is told in the same panel.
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

    // Places of which the player knows nothing aren't shown. What is done with a town is done with the acting
    // one of WorldMapControlFlow.
    static void Show(int townId);
    static void ShowInstance(int instanceId);
    static void ShowBattleField(int battleFieldId);
    static void ClosePopup();
    static void RefreshUI();  // with the acting town

    // These hold for the open panel; none and nothing without it.
    static const BattleField* battleField();
    static void EnableReconBtn(bool isEnable);

    void ShowPanel() override;
    void ClosePanel() override;
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    static PanelAreaInfo* Open();  // the one that is seen
    static PanelAreaInfo* GetOrCreate();

    engine::Object* Part(std::string_view path) const { return object().Find(path); }
    // Of all groups in the panel these are seen.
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
    std::shared_ptr<UserInstance> m_userInstance;  // may stand in the town's place
    const BattleField* m_battleField = nullptr;
    std::shared_ptr<UserBattleField> m_userBattleField;  // while the player holds the field
    bool m_isOwnTown = false;                            // as it was drawn
    DateTime m_refreshedHolding;  // since when the player held the field whose end was asked for
};
