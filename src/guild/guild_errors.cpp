/*
 * Turns the server's error names into the Korean text for the player. One refusal needs an
 * office's name put into its sentence and is built on the spot; the others come from a table that
 * is searched from top to bottom. A name that isn't listed gives an empty string.
 */
#include "guild/guild_errors.h"

#include <algorithm>

#include "core/texts/localization.h"
#include "core/texts/localized_text.h"
#include "guild/guild_texts.h"

std::string GetGuildErrorMsg(std::string_view errorType) {
    using enum EnumData::GuildJopType;
    // Handled apart from the table because its text has a {0}, which is filled with the localized
    // name of the commander's office. This branch returns the finished sentence, while the table
    // gives plain texts without a place to fill.
    if (errorType == "guild_err_owner_cannot_leave")
        return LocalizedText("{0}은(는) 탈퇴할 수 없습니다.",
                             Localization::Get(Util::GetGuildJobDesc(Commander)))
            .Build();
    // Names must match the server's letter for letter, including case, spaces and odd spellings,
    // so they can't be tidied here alone. Some differ very little: gswar_err_atk_deck_not_exists
    // and gswar_err_atk_deck_not_exist are two errors with different texts. Several names may
    // share one text, as dbError, Invalid params and guild_err_internal do. A new refusal needs
    // only a new pair, and its place matters only if a name stands twice, because the first one
    // wins.
    constexpr std::pair<std::string_view, const char*> messages[] = {
        {"guild is not enabled", "연합 기능을 사용할 수 없습니다."},
        {"dbError", "요청이 실패했습니다."},
        {"not enough goods", "금전이 부족합니다."},
        {"Invalid params", "요청이 실패했습니다."},
        {"guild_err_already_exist", "이미 존재하는 연합명입니다."},
        {"guild_err_already_applying", "이미 가입신청을 하였습니다."},
        {"guild_err_not_apply_waiting", "가입신청 상태가 아닙니다."},
        {"guild_err_member_not_exists", "존재하지 않는 연합원입니다."},
        {"guild_err_no_permission", "권한이 없습니다."},
        {"guild_err_not_in_guild", "연합에 속해있지 않습니다."},
        {"guild_err_not_exists", "연합이 존재하지 않습니다."},
        {"guild_err_internal", "요청이 실패했습니다."},
        {"guild_err_already_in", "이미 연합에 가입되었습니다."},
        {"guild_err_full", "인원이 가득 차 가입할 수 없습니다."},
        {"guild_err_no_such_user", "존재하지 않는 유저입니다."},
        {"guild_err_already_gone", "이미 다른 연합에 가입하였습니다."},
        {"guild_err_rank_limit", "랭크 제한 때문에 가입할 수 없습니다."},
        {"guild_err_apply_cooltime", "연합 탈퇴 후 24시간 동안 다른 연합에 가입할 수 없습니다."},
        {"guild_err_cannot_break_no_member", "연합원의 숫자가 동기화되지 않았습니다."},
        {"guild_err_cannot_break_not_proper_member", "연합원의 숫자가 동기화되지 않았습니다."},
        {"guild_err_cannot_break_guest_exist", "객장이 존재하여 해산할 수 없습니다."},
        {"guild_err_cannot_break_not_owner", "권한이 없습니다."},
        {"guild_err_max_job_count", "임명 가능 인원을 초과하였습니다."},
        {"lack guild level", "연합 레벨이 낮아 구매할 수 없습니다."},
        {"cannot buy more", "더 이상 구매할 수 없습니다."},
        {"guild_err_low_level", "랭크가 낮아서 연합을 생성할 수 없습니다."},
        {"no such guild exist", "연합을 찾을 수 없습니다."},
        {"joined in this week", "연합에 가입한 다음 주부터 수령할 수 있습니다."},
        {"guild_err_failed_get_donation", "기부 정보를 가져오지 못했습니다."},
        {"over max limit", "더 이상 수여할 수 없습니다."},
        {"guild_siegewar_not_enabled", "연합전 기능을 사용할 수 없습니다."},
        {"gswar_error_not_appliable_time", "신청할 수 있는 기간이 아닙니다."},
        {"gswar_already_applied", "이미 참가 신청하였습니다."},
        {"gswar_fail_insert_defence_deck", "방어덱을 생성하지 못했습니다."},
        {"gswar_failed_construct_facility", "연합 거점을 생성하지 못했습니다."},
        {"gswar_err_atk_deck_not_exists", "공격군 정보가 없습니다."},
        {"gswar_err_def_deck_not_exists", "방어덱을 찾을 수 없습니다."},
        {"gswar_already_recon", "이미 정찰하였습니다."},
        {"gswar_no_recon_num", "정찰 가능 횟수를 모두 소진하였습니다."},
        {"gswar_not_found_war", "연합 공방전 정보를 가져오지 못했습니다."},
        {"gswar_err_facility_not_enough", "재화가 부족해서 거점을 강화하지 못했습니다."},
        {"gswar_err_facility_reinforce", "시설을 강화하지 못했습니다."},
        {"gswar_err_already_reinforce_facility", "이미 시설을 강화하였습니다."},
        {"gswar_err_no_facility_to_reinforce", "우선 시설을 건설하여야 합니다."},
        {"gswar_err_facility_already_constructed", "이미 건설된 시설입니다."},
        {"gswar_err_facility_not_exist", "건설하지 않은 시설입니다."},
        {"gswar_err_facility_war_not_exist", "할당되지 않은 시설입니다."},
        {"gswar_err_atk_deck_not_exist", "공격덱을 설정하지 못했습니다."},
        {"gswar_err_not_in_league", "연합전에 참가중이 아닙니다."},
        {"gswar_err_not_in_attack_phase", "공격 가능한 기간이 아닙니다."},
        {"gswar_err_not_in_set_defence_phase", "방어 설정이 가능한 기간이 아닙니다."},
        {"gswar_somone_already_attack_now", "다른 연합원이 현재 공격 중입니다."},
        {"gswar_err_already_attacked_facility_type", "현재 공략단계의 공격 기회를 모두 소진하였습니다."},
        {"guild_err_no_facilities", "시설 정보가 없습니다."},
        {"gswar_err_no_attack_battle", "전투 정보가 없습니다."},
        {"gswar_err_battle_was_lost", "전투 시간이 지나 패배로 처리되었습니다."},
    };
    // Compares errorType with the first half of each pair. The result is a plain pointer because
    // messages is a built-in array; with another container this declaration might not compile.
    const auto* const found =
        std::ranges::find(messages, errorType, &std::pair<std::string_view, const char*>::first);
    // The text is copied into the returned string, so nothing refers to the local table
    // afterwards. The end has to be checked before second is read, as an unknown name leaves found
    // behind the last pair.
    return found == std::end(messages) ? "" : found->second;
}
