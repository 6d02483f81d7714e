// The head of a letter, in a row of the mail or in a window of its own: its sender, its subject, and how long
// it stays.
#pragma once

#include "engine/objects/object.h"
#include "social/mail/mail_data.h"

class MailView : public engine::Component {
public:
    // rewardLimit 0 shows all rewards
    void SetMail(std::shared_ptr<const MailData> mail, int rewardLimit = 0);
    void UpdateLeftTime();

private:
    struct Sender {
        std::string name;
        int unitId = 0, skinItemId = 0;
    };
    static Sender WriterOf(const MailData& mail);
    void ShowSender(const Sender& sender);

    std::shared_ptr<const MailData> m_mail;
};
