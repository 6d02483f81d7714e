#include "modes/pedlar_state_manager.h"

#include "data/tables/instances.h"
#include "net/login_steps.h"
#include "player/my_user_data.h"
#include "player/user_instances.h"

static const bool readsPedlarShop = Steps<LoginStep>::Fill(LoginStep::readPedlarShop, [] {
    PedlarStateManager::packManShopLimit = loginReply.body().Get("packManLimitTime", DateTime::MinValue);
});

std::shared_ptr<UserInstance> PedlarStateManager::GetActivePackManUserInstance() {
    return MyUserData::instance().instances->First([](const UserInstance& instance) {
        return instance.instData->type == PEDLAR_INSTANCE_TYPE && instance.active() && !instance.isExpired();
    });
}
