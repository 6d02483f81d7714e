// Codes that bring gifts on the local game server.
#include "engine/drawing/text.h"
#include "server/call.h"
#include "server/goods.h"
#include "server/people/mail.h"

namespace {

// Codes are compared without regard to case. The rewardId also marks a coupon as used, so two
// codes with the same reward would count as one for a player.
constexpr struct {
    std::string_view code;
    int rewardId;  // Rewards id
} coupons[] = {{"WELCOME", 6500005}, {"BOXES", 6500008}};

// The client shows the message of a refusal as it comes.
void RequireCoupon(bool isFulfilled, const char* message) {
    if (!isFulfilled) throw Refusal("", {{"result", {{"resultMessage", message}}}});
}

// Looks the code up, refuses a reward that the player's "_coupons" already hold, and sends it by
// mail.
void UseCoupon(Call& call) {
    const std::string code = call.arguments.Get("couponNum", "");
    const auto* const coupon = std::ranges::find_if(
        coupons, [&](const auto& each) { return text::EqualsIgnoreCase(each.code, code); });
    RequireCoupon(coupon != std::end(coupons), "사용할 수 없는 쿠폰 번호입니다.");
    ServerRecords& used = call.player["_coupons"];
    RequireCoupon(!used.First("reward", coupon->rewardId), "이미 보상을 받았습니다.");
    // The use is recorded before the reward is drawn and sent; the check above relies on this
    // record.
    used.Add({{"reward", coupon->rewardId}});
    SendMail(
        call.world, call.player,
        {{"type", mailOfTheGame},
         {"title", "쿠폰"},
         {"message", "쿠폰 보상을 보내 드립니다."},
         {"rewards", DrawReward(call.world, call.player, EnumData::RewardType::Normal, coupon->rewardId)}});
}

const Serves serves({{"/coupon/useCoupon", UseCoupon}});

}  // namespace
