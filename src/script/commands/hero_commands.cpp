// Heroes who join the player in a story.

#include "heroes/growth/popup_get_unit_effect.h"
#include "heroes/lists/panel_popup_add_unit_one.h"
#include "net/http_request.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "script/event_cmd_base.h"

namespace {

// A hero whom the server chooses joins the player, once.
struct EventCmd532 final : EventCmdBase {
    COMMAND(EventCmd532, 532, "RandomUnitAdd", saveFlag)
    int saveFlag = 0;  // the flag that tells whether the hero was given
    bool CanBeDisabled() const override { return false; }

    engine::Routine Run() override {
        const MyUserData& player = Mine();
        if (saveFlag < 1 || player.saveflags->GetSaveFlagValue(saveFlag) != 0) co_return;
        const Reply reply =
            co_await HttpRequest::SendAndWait("/UnitTreeNode/giveUnitOne", {{"saveFlag", saveFlag}});
        if (reply.failed() && reply.body().Get("skip", false))
            player.saveflags->RegisterSaveFlag(saveFlag, 1);
        const auto hero = (*player.units)[reply.body().Get("srl", std::uint64_t{0})];
        if (!reply.success() || !hero) co_return;

        const auto isSeen = std::make_shared<bool>(false);
        const int nodeId = reply.body().Get("nodeId", 0);
        PanelPopupAddUnitOne::Show(
            *hero, [=] { PopupGetUnitEffect::Show(hero->srl, nodeId, false, [=] { *isSeen = true; }); });
        co_await engine::Until([isSeen] { return *isSeen; });
    }
};

}  // namespace
