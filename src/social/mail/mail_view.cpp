/*
 * Fills the head of a letter and finds out who wrote it. SetMail shows what the letter itself
 * holds. For letters by the game WriterOf then takes the sender from the tables, and for the
 * others the player's data is requested by senderId. SetMail has to come first, because the other
 * methods read m_mail without testing it.
 */
#include "social/mail/mail_view.h"

#include "core/client_const.h"
#include "core/texts/localization.h"
#include "core/texts/localized_text.h"
#include "data/tables/texts.h"
#include "data/tables/units.h"
#include "engine/drawing/text.h"
#include "player/user_data_set.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(MailView)

using enum MailData::MailType;

// Types that aren't named here, such as Guild and Kiv, have their sender looked up as a player.
static bool IsByTheGame(const MailData& mail) {
    return mail.type == GM || mail.type == Refund || mail.type == CustomEvent || mail.type == EventCommand;
}

void MailView::SetMail(std::shared_ptr<const MailData> mail, int rewardLimit) {
    m_mail = std::move(mail);
    Util::SetUILabel(object().Find("Title"), {"{0}", m_mail->shownTitle()});
    Util::SetUILabel(object().Find("SendTime"), m_mail->sendTime());
    Util::AddRewardUI(object().Find("Rewards"), m_mail->rewards,
                      {.scale = 0.9f, .depth = 1, .showLimit = rewardLimit});
    Util::SetObjectVisible(object().Find("Rewards"), m_mail->type != Kiv);
    Util::SetObjectVisible(object().Find("CustomerCenter"), m_mail->type == Kiv);
    UpdateLeftTime();
    if (IsByTheGame(*m_mail)) return ShowSender(WriterOf(*m_mail));
    // Empties the sender first, or a view used again would show the former letter's sender until
    // the answer comes.
    ShowSender({});
    if (m_mail->senderId == 0) return;
    UserDataSet::instance().GetUserInfoAsync(
        m_mail->senderId, {this, [this, mail = m_mail](UserInfo& player) {
                               if (mail == m_mail)  // the view may show another letter when the answer comes
                                   ShowSender({text::AsWritten(player.nationName), player.VisibleFaceUnitID(),
                                               player.SkinItemID});
                           }});
}

// The sender of a letter by the game: a hero, or the person with the face that the letter's Mails row names.
MailView::Sender MailView::WriterOf(const MailData& mail) {
    // In letters by the game senderId is read as the id of a Unit row, not of a player.
    const Unit* const unit = Rows<Unit>()[static_cast<int>(mail.senderId)];
    if (mail.type == EventCommand) return unit ? Sender{Localization::Get(unit->name), unit->id} : Sender();
    const Mail* const row = Rows<Mail>()[mail.mailId];
    Sender sender{Localization::Get(row ? std::string_view(row->sender) : "GM")};
    // The first unit whose hero has the row's face lends its picture, while the name stays the one
    // from the row.
    for (const Unit& each : Rows<Unit>()) {
        const Hero* const hero = row ? Rows<Hero>()[each.heroId] : nullptr;
        if (!hero || hero->faceId != row->face) continue;
        sender.unitId = each.id;
        return sender;
    }
    // Reached only when no unit has that face. The unit from senderId then gives both name and
    // face, except in a CustomEvent letter, which keeps its name without a face.
    if (unit && mail.type != CustomEvent)
        return {LocalizedText("GM{0}", Localization::Get(unit->name)).Build(), unit->id};
    return sender;
}

void MailView::ShowSender(const Sender& sender) {
    constexpr engine::Color white{1, 1, 1}, orange{1, 0.62f, 0.24f};
    constexpr int nobody = ClientConst::GM_UNIT_ID;
    Util::SetUILabel(object().Find("From"), m_mail->type == Normal ? white : orange, {"{0}", sender.name});
    if (auto* const face = object().GetInChildren<UnitUI>(true))
        face->SetUnit(sender.unitId != 0 ? sender.unitId : nobody, sender.skinItemId);
}

void MailView::UpdateLeftTime() {
    const TimeSpan left = m_mail->leftTime();
    // A letter that expires while it is being read has a negative rest, which is shown as 0.
    const auto tell = [this](const char* text, int number) {
        Util::SetUILabel(object().Find("LeftTime"), {text, std::max(number, 0)});
    };
    // Only the largest unit is told, rounded down: 1 day and 5 hours reads as 1 day, 59 minutes
    // and 50 seconds as 59 minutes.
    if (left.days() >= 1) return tell("{0}일 뒤 삭제", left.days());
    if (left.hours() >= 1) return tell("{0}시간 뒤 삭제", left.hours());
    if (left.minutes() >= 1) return tell("{0}분 뒤 삭제", left.minutes());
    tell("{0}초 뒤 삭제", left.seconds());
}
