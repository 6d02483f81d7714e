// What the season's tokens buy once it is over: the better a player's grade, the more of it. And the ranking,
// which decides the grade.
#pragma once

#include "engine/objects/object.h"
#include "net/http_request.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class RewardItemUI;
struct WorldBossShop;
struct WorldBossTier;

class UIWorldBossShop : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI();

private:
    void UpdateTier(const engine::Object& row, const WorldBossTier& tier);
    int GetExchangesLeft(const WorldBossShop& offer, const WorldBossTier& tier) const;
    bool OnSelect(const WorldBossShop& offer, const WorldBossTier& tier);  // or tells why not
    engine::Routine Exchange(const WorldBossShop& offer, int most);
    void OnClickRanking();

    engine::RoutineHandle m_request;
};

struct WorldBossRanking {
    struct Entry {
        std::uint64_t userId = 0;
        std::string name;
        int rank = 0;  // from 1; 0: none
        std::uint64_t rankPoint = 0;
        int faceUnitId = 0, skinItemId = 0;
        void Read(const JsonObject& json);
    };
    Entry mine;
    std::vector<Entry> all;

    explicit WorldBossRanking(const Reply& reply);
    static engine::RoutineOf<Reply> Ask();
};

class WorldBossRankingListItem : public UIReuseScrollViewCell<WorldBossRanking::Entry> {
public:
    static void Describe(engine::ComponentClass&) {}
    void UpdateData(const WorldBossRanking::Entry& entry) override;
};

class PopupTotalRanking : public ZorvikReusableUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    void Reset() override {}  // the list comes anew with the answer

private:
    void ShowPanelImpl() override { StartRoutine(Fill()); }
    engine::Routine Fill() const;
};
