// The shop of the world boss's season, open once the season is over: better tiers buy more. Beside it the
// ranking, which decides the tier.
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
    // tells the player why the offer can't be bought
    bool OnSelect(const WorldBossShop& offer, const WorldBossTier& tier);
    engine::Routine Exchange(const WorldBossShop& offer, int most);
    void OnClickRanking();

    engine::RoutineHandle m_request;
};

struct WorldBossRanking {
    struct Entry {
        std::uint64_t userId = 0;
        std::string name;
        int rank = 0;  // from 1; 0 without a rank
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
    void Reset() override {}  // the list is filled with each answer

private:
    void ShowPanelImpl() override { StartRoutine(Fill()); }
    engine::Routine Fill() const;
};
