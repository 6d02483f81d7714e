#include "guild/presents/popup_get_guild_reward.h"

#include "core/looks/prefabs_lib.h"
#include "ui/construction.h"

COMPONENT(PopupGetGuildReward)

void PopupGetGuildReward::Describe(engine::ComponentClass& type) {
    ZorvikUIPanel::Describe(type);
    type.Operation("OnClickButton", &PopupGetGuildReward::OnClickButton);
}

void PopupGetGuildReward::Show() {
    if (!s_self) s_self = Util::InstantiateOnUIRoot<PopupGetGuildReward>(PrefabsLib::popupGetGulidReward());
    if (s_self) s_self->ShowPanel();
    engine::TakeAndCall(OnNextShow);
}
void PopupGetGuildReward::Hide() {
    if (!s_self) return;
    s_self->ClosePanel();
    engine::TakeAndCall(OnNextHide);
}
void PopupGetGuildReward::Toggle() { s_self && s_self->object().IsActive() ? Hide() : Show(); }
