/*
 * Copies a mail packet into a record and moves the record to and from a save. Neither method
 * touches IsAhead, so that flag is not saved and keeps the value it had.
 */
#include "game/state/MailData.h"

#include "game/protocol/MailRecords.h"
#include "game/state/SaveForm.h"
#include "game/state/ServerTime.h"

void MailData::SetPktData(const PktMsgMail::Piece& mail)
{
	MailUID = mail.mailUID_;
	MailType = static_cast<eMailType>(mail.tpID_);
	MailTypeValue = mail.tpVal_;
	// Despite its name this is the moment at which the mail ends, not a length of time.
	RemainTime = TimeParse(mail.endTM_.tm_);
	ProductType = mail.prod_.tp_;
	ProductIndex = mail.prod_.idx_;
	ProductValue = mail.prod_.val_;
}

void MailData::Keep(SaveForm& form, int index)
{
	// The key texts serve saving and loading alike; a changed one no longer matches what was saved
	// under the old text.
	form.Number(Format("MailData_MailUID_{0}", index), MailUID);
	form.Number(Format("MailData_ProductType_{0}", index), ProductType);
	form.Number(Format("MailData_ProductIndex_{0}", index), ProductIndex);
	form.Number(Format("MailData_ProductValue_{0}", index), ProductValue);
	form.Time(Format("MailData_RemainTime_{0}", index), RemainTime);
	form.Number(Format("MailData_MailType_{0}", index), MailType);
	form.Number(Format("MailData_MailTypeValue_{0}", index), MailTypeValue);
}
