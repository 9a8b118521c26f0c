/// Offline answers about the profile, the storage slots and the mailbox.
#pragma once

#include "game/localserver/Answers.h"
#include "schema/ProgressEnums.h"

#include <optional>

class UserAnswers : protected Answers
{
public:
	explicit UserAnswers(const Answers& shared) : Answers(shared) {}

	int Proc_ReqSetTutorialVal(eTutorialStep step);
	int Proc_NickNameChange(const std::string& name, int selectCostIndex);
	int Proc_UserMarkChange(int unitId, int markId);
	/// Pays for every step up to `nextCount`.
	int Proc_ReqUserSlotCountUp(int slotGroup, int nextCount, int selectCostIndex);

	/// Sets expired mails aside.
	int Proc_ReqGetMailList();
	/// `choice` is the Value of a Random row for a mail that offers a choice; other mails ignore it.
	int Proc_ReqMailTakeProduct(uint64_t mailUID, int choice);
	/// Mails that cannot be granted stay in the mailbox.
	int Proc_ReqMailTakeProductList(std::span<const uint64_t> mailUIDs);

private:
	bool TakeMail(uint64_t mailUID, std::optional<int> choice);
};
