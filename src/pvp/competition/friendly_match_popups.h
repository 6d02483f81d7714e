// The small popups of friendly matches: joining a room, choosing a map, and setting the fair rule.
#pragma once

#include "core/enums/modes.h"
#include "player/units/fair_rule.h"
#include "ui/zorvik_ui_modal_popup.h"

namespace engine {
class TextInput;
}
class FriendlyMatchingRoom;
class PvpMapInfoListItem;

// Asks for the number of a room.
class PopupCompetitionFriendlyJoin : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();
    void OnTappingOutSide() override {}

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    engine::TextInput* field() const;
    void SendFriendlyMatchingCode();
    void OnRoomUpdated(std::shared_ptr<FriendlyMatchingRoom> room);
    void OnError(EnumData::FriendlyMatchingError error, const JsonObject& data);

    static inline engine::Ref<PopupCompetitionFriendlyJoin> s_open;
};

// Lets the host choose a map, or a random one. The popup closes when the server has told the choice to all
// members.
class PopupCompetitionFriendlyBattleMapSelect : public ZorvikUIModalPopup {
public:
    static constexpr int Random_BattleMapId = 0;

    static void Describe(engine::ComponentClass& type);
    static void Show(const std::string& roomId, int selectedMapId);
    static void Close();
    void OnTappingOutSide() override {}

private:
    void ShowPanelImpl() override;
    void AddRow(engine::Object& grid, int mapId);
    void OnSelecteMap(int mapId);
    void OnBtnConfirm();
    void OnBtnCancel();
    void OnMessage(const JsonObject& message);

    static inline engine::Ref<PopupCompetitionFriendlyBattleMapSelect> s_open;
    std::map<int, PvpMapInfoListItem*> m_rows;  // by CompetitionMaps id
    std::string m_roomId;
    int m_selectedMapId = Random_BattleMapId;
};

// Lets the host limit the equipment that counts in the match.
class PopupCompetitionFriendlyMatchFairRuleSetting : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(const FairRule& fairRule);
    static void Close();
    void OnTappingOutSide() override {}

private:
    void ShowPanelImpl() override;
    void UpdateUI() const;
    void Apply();

    static inline engine::Ref<PopupCompetitionFriendlyMatchFairRuleSetting> s_open;
    FairRule m_fairRule;
};
