/// A mail with a gift that waits in the mailbox.
#pragma once

#include "engine/core/DateTime.h"
#include "schema/ItemEnums.h"

#include <cstdint>

class SaveForm;
struct PktMsgMail_Piece;

struct MailData
{
	uint64_t MailUID = 0;
	eREWARDTYPE ProductType = eREWARDTYPE::NONE;
	uint32_t ProductIndex = 0;
	uint32_t ProductValue = 0;
	DateTime RemainTime; // gone after this
	eMailType MailType = eMailType::Default;
	int MailTypeValue = 0; // for the text, by the kind of the mail
	bool IsAhead = false;  // arrived by itself: the server's list has not been read as far as this mail

	int64_t Key() const { return static_cast<int64_t>(MailUID); }
	void SetPktData(const PktMsgMail_Piece& mail);
	void Keep(SaveForm& form, int index);
};
