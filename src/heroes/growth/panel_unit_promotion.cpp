/*
 * Runs the page on which a hero is promoted to the next class. UpdateUI compares the present class
 * with the next and lists the conditions with their progress; at the last class, recognised by a
 * null from GetUnitJobLevel, only the present one is left. AutoPromotionUnit starts Promote, which
 * looks for obstacles, prices all missing steps and asks for payment once. It then raises the
 * level, carries out the equipment plan and promotes, in that order, and stops at the first
 * failure, while steps already done stay done.
 */
#include "heroes/growth/panel_unit_promotion.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/rounding.h"
#include "core/scene_util.h"
#include "data/growth_price.h"
#include "data/job_util.h"
#include "data/level_util.h"
#include "data/permanent_data.h"
#include "data/tables/jobs.h"
#include "data/tables/passives.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/progress_bar.h"
#include "guild/missions/guild_missions.h"
#include "heroes/growth/growth_plan.h"
#include "heroes/growth/growth_report.h"
#include "heroes/growth/promotion_effect.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/goods.h"
#include "player/units/unit_growth.h"
#include "player/units/unit_look.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_center.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_dim.h"
#include "ui/widgets/heroes/unit_sprite_rotate.h"

COMPONENT(PanelUnitPromotion)

using EnumData::GoodsType;
using Toast = PanelPopupCenterText;

void PanelUnitPromotion::Describe(engine::ComponentClass& type) {
    type.Operation("AutoPromotionUnit", &PanelUnitPromotion::AutoPromotionUnit);
}

// ---- Benefits of the next class

namespace {

// Null when the table has no such class.
const Job* JobAt(const UserUnit& hero, int jobLevel) {
    return Rows<Job>()[Util::GetJobId(hero.jobType(), jobLevel)];
}
// The area fields of a class are keys into a table of shapes, so classes are compared by the value
// behind the key. A key without a row counts as 0.
int ShapeOf(const Table<ExpandPassive>& shapes, int range) {
    const ExpandPassive* const shape = shapes[range];
    return shape ? shape->value : 0;
}

// Requires that a next class exists, since its row is dereferenced unchecked; UpdateUI calls this
// only when the hero isn't at the last class.
std::vector<LocalizedText> BenefitsOfNext(const UserUnit& hero) {
    const int jobLevel = hero.jobLevel() + 1;
    const Job &now = *hero.job(), &next = *JobAt(hero, jobLevel);
    std::vector<LocalizedText> benefits{{"최대 LV.{0}", LevelUtil::GetMaxLevel(hero.jobDesc(), jobLevel)}};
    // Every second class opens an effect of the hero: class level 2 opens number 2, class level 4
    // number 3, and odd ones none.
    if (jobLevel % 2 == 0) benefits.push_back({"장수 효과 {0}차 개방", jobLevel / 2 + 1});
    if (now.passive.size() < next.passive.size())
        benefits.push_back({"부대 효과 {0}차 개방", next.passive.size()});
    if (ShapeOf(Tables().expandPassiveMelees, now.targetArea) !=
        ShapeOf(Tables().expandPassiveMelees, next.targetArea))
        benefits.push_back("공격 범위 증가");
    if (ShapeOf(Tables().expandPassiveDamages, now.effectArea) <
        ShapeOf(Tables().expandPassiveDamages, next.effectArea))
        benefits.push_back("효과 범위 증가");
    if (now.move < next.move) benefits.push_back("이동력 상승");
    benefits.push_back("훈련 최대치 증가");
    return benefits;
}

}  // namespace

// `benefits` must hold at least one line, because the first is read without a check; both callers
// always put the highest level there.
void PanelUnitPromotion::ShowClass(engine::Object* part, int jobLevel,
                                   const std::vector<LocalizedText>& benefits) const {
    if (!part) return;
    if (auto* const figure = part->GetInChildren<UnitSpriteRotate>(true)) {
        // Only this copy of the look gets the other class, so the next class can be shown without
        // touching the hero.
        UnitLook look = LookOf(*userUnit());
        look.jobLevel = jobLevel;
        figure->Show(look);
    }
    const Job* const job = JobAt(*userUnit(), jobLevel);
    Util::SetUILabel(part->Find("Name"), job ? job->name : Text());
    auto* const text = Util::GetSpecificComponent<UILabelLocalized>(part, "Benefits");
    if (!text) return;
    text->SetContext(benefits.front());
    for (std::size_t i = 1; i < benefits.size(); ++i) {
        text->AppendLine();
        text->Append(benefits[i]);
    }
}

// ---- Conditions

// The icon depends on the condition's kind, and on its scope: one hero, a lineage or all heroes.
static std::string_view IconOf(const UnitJobLv& row, std::size_t i) {
    constexpr std::string_view icons[][3] = {{"upgrade_icon_03", "upgrade_icon_03", "upgrade_icon_03"},
                                             {"upgrade_icon_02", "upgrade_icon_02", "upgrade_icon_01"},
                                             {"upgrade_icon_04", "upgrade_icon_05", "upgrade_icon_06"},
                                             {"upgrade_icon_07", "upgrade_icon_08", "upgrade_icon_09"},
                                             {"upgrade_icon_10", "upgrade_icon_11", "upgrade_icon_12"}};
    // Kinds and scopes count from 1, the array from 0: kind 2 with scope 3 gives icons[1][2],
    // "upgrade_icon_01". A missing scope counts as 1 and others are clamped to 1–3, while an
    // unknown kind falls back to the last line's icon.
    const int kind = row.type[i], scope = std::clamp(row.typeTree.Get(i, 1), 1, 3);
    return kind >= 1 && kind <= std::ssize(icons) ? icons[kind - 1][scope - 1] : "upgrade_icon_07";
}

// The level comes first, as a condition that the table doesn't list, followed by those of the row.
// At the last class the list is empty.
std::vector<PanelUnitPromotion::Condition> PanelUnitPromotion::GetConditions() const {
    const UserUnit& hero = *userUnit();
    const UnitJobLv* const row = UnitGrowth::GetUnitJobLevel(hero);
    if (!row) return {};
    // Progress in levels runs from the cap of the class before to the cap of this one. With caps
    // of 20 and 30, level 25 gives (25 - 20) / (30 - 20) = 0.5. A level below the start counts as
    // 0, and the divisor is at least 1 in case both caps are equal.
    const int from = hero.jobLevel() == 0 ? 0 : LevelUtil::GetMaxLevel(hero.jobDesc(), hero.jobLevel() - 1);
    const int to = LevelUtil::GetMaxLevel(hero.jobDesc(), hero.jobLevel());
    std::vector<Condition> conditions{{"upgrade_icon_07",
                                       {"{0}의 LV.{1} 달성", hero.unitInfo()->name, to},
                                       std::max(0.0f, static_cast<float>(hero.level() - from) /
                                                          static_cast<float>(std::max(to - from, 1)))}};
    for (std::size_t i = 0; i < static_cast<std::size_t>(row->type.size()); ++i) {
        const auto condition = UnitGrowth::GetPromotionCondition(*row, i);
        conditions.push_back({IconOf(*row, i), condition.text, condition.progress()});
    }
    return conditions;
}

void PanelUnitPromotion::ShowConditions() const {
    const std::vector<Condition> conditions = GetConditions();
    Util::SetUILabel(object().Find("Count"),
                     {"({0}/{1})", std::ranges::count_if(conditions, &Condition::isMet), conditions.size()});
    engine::Object* const list = object().Find("Conditions/Scroll View/Grid");
    if (!list) return;
    // Rows are added but never removed; surplus ones are hidden below and used again for a hero
    // with more conditions. The return also ends the loop when a row can't be created, as the
    // count would then never grow.
    while (list->childCount() < std::ssize(conditions))
        if (!Util::InstantiateOn(PrefabsLib::m_unitPromotion_listItem(), list)) return;
    const auto atlas = SpritesLib::GetTextureAtlas("Mission/Mission");
    for (int i = 0; i < list->childCount(); ++i) {
        engine::Object& row = *list->Child(i);
        row.SetActive(i < std::ssize(conditions));
        if (!row.IsActiveSelf()) continue;
        const Condition& condition = conditions[static_cast<std::size_t>(i)];
        if (const engine::SpriteFrame* const icon = atlas ? atlas->Find(condition.icon) : nullptr)
            Util::SetUISprite(row.Find("Icon"), *icon);
        Util::SetUILabel(row.Find("Title"), condition.text);
        // Progress may exceed 1, so both the bar and the text are capped: 1.3 shows a full bar and
        // 100%.
        if (auto* const gauge = row.GetInChildren<engine::ProgressBar>(true))
            gauge->SetValue(std::min(condition.progress, 1.0f));
        Util::SetUILabel(row.Find("GaugeBar/Value"),
                         {"{0}%", std::min(100, RoundToInt(condition.progress * 100))});
    }
    // The layout comes last, once it is settled which rows are visible.
    list->Get<engine::Grid>()->Reposition();
}

void PanelUnitPromotion::UpdateUI() {
    const UserUnit& hero = *userUnit();
    const bool isLast = !UnitGrowth::GetUnitJobLevel(hero);
    std::vector<LocalizedText> present{
        {"최대 LV.{0}", LevelUtil::GetMaxLevel(hero.jobDesc(), hero.jobLevel())}};
    if (isLast) present.push_back({"{0} 최종단계", hero.jobDesc()->name});
    engine::Object* const now = object().Find("Now");
    ShowClass(now, hero.jobLevel(), present);
    if (now) {  // at the last class this part fills the whole page
        now->SetLocalPosition(isLast ? engine::Vec3{0, 56, 0} : engine::Vec3{-216, 168, 0});
        now->SetLocalScale(isLast ? engine::Vec2{1.6f, 1.6f} : engine::Vec2{1, 1});
    }
    for (const char* const part : {"Next", "Arrow", "Conditions", "CountTitle", "Count"})
        Util::SetObjectVisible(object().Find(part), !isLast);
    if (!isLast) {
        ShowClass(object().Find("Next"), hero.jobLevel() + 1, BenefitsOfNext(hero));
        ShowConditions();
    }
    engine::Object* const button = object().Find("BtnExcute");
    engine::Object* const price = button ? button->Find("Icon") : nullptr;
    Util::SetObjectVisible(price, !isLast);
    // This is the price of the promotion alone. Silver for crafting is added only in the payment
    // question, after Promote has made its plan.
    if (!isLast) Price(GoodsType::Silver, GrowthPrice::OfPromotion(hero.jobLevel())).Show(price);
    // These are the same two cases in which Promote returns without a message, so the button and
    // the routine must be changed together.
    ButtonDim::Toggle(button, isLast || TheBattle().isUsingUnitCustomLevel());
}

// ---- Promoting. Missing levels, equipment and reinforcement are made up for on the way where that is
// possible.

void PanelUnitPromotion::AutoPromotionUnit() {
    // A press during a running promotion is ignored, so that two runs don't send their requests
    // side by side.
    if (isProcessing()) return;
    if (MultiplayManager::HasInstance() && Match().IsStepGTE(Multiplay::Step::Pick))
        return Toast::Show("경쟁전 중에는 승급할 수 없습니다.", 1);
    m_work = StartRoutine(Promote());
}

// Materials are mentioned only if something is crafted, and stamps only if levels are missing. The
// {0} is left in the text for LocalizedText to fill with the name.
static LocalizedText QuestionFor(std::string_view name, bool usesMaterials, bool usesStamps) {
    return {usesMaterials && usesStamps ? "재료와 공적을 사용하여 {0}을(를) 승급합니다."
            : usesMaterials             ? "재료를 사용하여 {0}을(를) 승급합니다."
            : usesStamps                ? "공적을 사용하여 {0}을(를) 승급합니다."
                                        : "{0}을(를) 승급합니다.",
            name};
}

engine::Routine PanelUnitPromotion::Promote() {
    // This copy of the pointer keeps the whole run on one hero across all the waits below.
    const UnitPointer hero = userUnit();
    const UnitJobLv* const row = UnitGrowth::GetUnitJobLevel(*hero);
    if (!row || TheBattle().isUsingUnitCustomLevel()) co_return;
    if (const LocalizedText obstacle = UnitGrowth::FindObstacle(*hero, *row); !obstacle.IsEmpty()) {
        Toast::Show(obstacle, Toast::toRead);
        co_return;
    }
    // The hero must reach the cap of the present class first; the stamps pay for the levels still
    // missing, or are 0 if there are none.
    const int level = LevelUtil::GetMaxLevel(hero->jobDesc(), hero->jobLevel());
    const int stamps = hero->level() < level
                           ? GrowthPrice::InStamps(GrowthPrice::Kind::unit, hero->level(), hero->exp(), level)
                           : 0;
    if (!Util::CanUseGoods(GoodsType::Stamp, stamps)) {
        Toast::Show("공적이 부족해서 장수 LV를 자동으로 올릴 수 없습니다.", Toast::toRead);
        co_return;
    }
    // The plan is made for the level at the cap, not the present one, because the levels are
    // raised before it is carried out.
    const GrowthPlan plan(*hero, UnitGrowth::GetReinforceLevelToPromote(*hero, *row), level,
                          "재료가 부족하여 승급을 할 수 없습니다.");
    if (!plan.refusal.IsEmpty()) {
        Toast::Show(plan.refusal, Toast::toRead);
        co_return;
    }

    PaymentQuestion question{.title = "장수 승급",
                             .text = QuestionFor(hero->unitInfo()->name, plan.HasCrafts(), stamps > 0),
                             .button = "승급"};
    if (plan.HasCrafts())
        question.fill = [materials = plan.materials](PanelPopup2Buttons& popup) {
            PopupCenter::SetItemList(popup, materials);
        };
    // Crafting and promotion share one line of silver: 300 for crafts and 1000 for the promotion
    // are asked as 1300. Stamps get a line only when some are needed.
    std::vector<ConsumingGoodsPopupController::Cost> costs{
        {GoodsType::Silver, plan.silver + GrowthPrice::OfPromotion(hero->jobLevel())}};
    if (stamps > 0) costs.push_back({GoodsType::Stamp, stamps});
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(question, costs)) co_return;

    // The level has to come before the equipment, since the plan counts on it. Once the player has
    // agreed, no further question follows.
    if (hero->level() < level) {
        const int before = hero->level();
        const Reply raised = co_await HttpRequest::SendAndWait(
            "/unit/unitLevPlus",
            {{"unitID", hero->id}, {"targetLevel", level}, {"itemID", 0}, {"cost", stamps}});
        if (!raised.success()) co_return;
        GrowthReport{.levels = hero->level() - before}.Send(*hero);
    }
    // Without the full plan the promotion isn't requested.
    if (!co_await GrowthPlan::CarryOut(hero, plan)) co_return;
    // The old name must be read before the request, because hero->job() is used below for the new
    // class.
    const std::string_view former = hero->job()->name;
    const Reply reply = co_await HttpRequest::SendAndWait("/unit/promotionUnit", {{"unitID", hero->id}});
    if (!reply.success()) co_return;
    // The silver tracked is the sum reported by the server, not the one calculated above.
    PluginManager::TrackCommodity(GoodsType::Silver, "장수 승급", reply.body().Get("costSilver", 0), true);
    GrowthReport{.classes = 1}.Send(*hero);
    GuildMissions::OnUpdateMission(EnumData::GuildMissionCheckType::GET_UNIT_PROMOTION, 1,
                                   GuildMissions::FlushType::Immediately, {hero->jobLevel()});
    const engine::Ref effect = PromotionEffect::Show(
        *hero, "장수 승급", {{"'{0}'에서 '{1}'으(로) 승급하였습니다.", former, hero->job()->name}});
    // The routine lasts until the effect is gone, which the reference shows by turning false.
    co_await engine::Until([effect] { return !effect; });
}
