// The button that uses the lord's effect for some silver, once it has rested.
#include "data/job_util.h"
#include "data/tables/lords.h"
#include "data/tables/units.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "ui/popups/consuming_popups.h"
#include "ui/price.h"
#include "ui/tooltips/tooltip_parts.h"
#include "ui/widgets/buttons/button_dim.h"

using EnumData::GoodsType;

namespace {

// SetUserUnit chooses the effect and the step in its lists; OnUpdate reads both for the waiting
// time, and Use reads both for the price. Without an effect, OnUpdate does nothing.
class LordEffectUse : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) { type.Operation("Use", &LordEffectUse::StartUse); }

    void SetUserUnit(const UserUnit& lord) {
        m_effect = Rows<LordEffect>()[lord.unitInfo()->lordSkill];
        if (!m_effect) return;
        // A negative index becomes 0 here. Cast as it is, -1 would turn into a huge place in the
        // lists.
        m_step = static_cast<std::size_t>(std::max(0, Util::GetIndexByLevel(m_effect->level, lord.level())));
        Price(GoodsType::Silver, m_effect->silver[m_step]).Show(object().Find("BtnUse/Icon"));
    }
    bool HasEffect() const { return m_effect != nullptr; }

    void OnUpdate() override {
        if (!m_effect) return;
        // The wait covers the effect and its rest together: with 600 and 3000 seconds, the button
        // stays dimmed until an hour after lordEffectBegin, by the server's time.
        const int busy = m_effect->effectTime[m_step] + m_effect->coolTime[m_step];
        const DateTime end = Mine().info->lordEffectBegin + TimeSpan::FromSeconds(busy);
        ButtonDim::Toggle(object().Find("BtnUse"), end > ServerTime::Now());
    }

private:
    void StartUse() { StartRoutine(Use()); }
    engine::Routine Use() {
        // Read before the first wait, so the price asked for and the price tracked agree even if
        // another lord is set meanwhile.
        const int price = m_effect->silver[m_step];
        if (!co_await ConsumingGoodsPopupController::WaitForPayment(
                {.title = "군주 효과", .text = {"{0}을(를) 사용합니다.", m_effect->name}, .button = "사용"},
                {{GoodsType::Silver, price}}))
            co_return;
        // Sent only once the payment popup agrees. If the reply fails, nothing is tracked and the
        // tooltip stays open.
        const Reply reply = co_await HttpRequest::SendAndWait("/user/useLordEffect", {});
        if (!reply.success()) co_return;
        PluginManager::TrackCommodity(GoodsType::Silver, "군주 효과 사용", price, true);
        TooltipParts::Close(object());
    }

    const LordEffect* m_effect = nullptr;
    std::size_t m_step = 0;  // the place in the effect's lists, by the lord's level
};
COMPONENT(LordEffectUse)

}  // namespace

// Returns true only if the lord has a row in the effect table.
bool TooltipParts::LordEffectButton(engine::Object& part, const TooltipSubject& subject) {
    auto* const use = part.Get<LordEffectUse>();
    if (!use || !subject.canUseLordEffect || !subject.userUnit) return false;
    use->SetUserUnit(*subject.userUnit);
    return use->HasEffect();
}
