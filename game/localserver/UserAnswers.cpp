/*
 * Changes the profile, extends storage and hands out mail, with `Commit` at the end of each
 * success. Both requests that take mail go through `TakeMail`, which grants one gift and removes
 * its mail. They clear `RewardList` first, so it gathers the gifts of that request alone.
 */
#include "game/localserver/UserAnswers.h"

#include "game/base/FSaveData.h"
#include "game/localserver/Ledger.h"
#include "game/localserver/LocalAccount.h"
#include "game/localserver/Rows.h"
#include "game/rules/Portal.h"
#include "game/state/MailData.h"
#include "game/state/ServerTime.h"

int UserAnswers::Proc_ReqSetTutorialVal(eTutorialStep step)
{
	// Written here alone: in memory the step runs ahead, to places where a restart could not resume.
	_info.UserData.TutorialStep = step;
	_info.Settings.Store().SetInt("UserData_TutorialStep", static_cast<int>(step));
	return Commit();
}

int UserAnswers::Proc_NickNameChange(const std::string& name, int selectCostIndex)
{
	const SelectCostRow* cost = _info.GameTable->FindSelectCost(_info.GameConfig.UserNameEditSelectGroup);
	if (!cost)
		return LocalResult::kMissing;
	_ledger.SubCost(GetSelectCostData(*cost, selectCostIndex, 1));
	_info.UserData.NickName = name;
	return Commit();
}

int UserAnswers::Proc_UserMarkChange(int unitId, int markId)
{
	_info.UserData.UserMainCharID = unitId;
	_info.UserData.UserMarkID = markId;
	return Commit();
}

int UserAnswers::Proc_ReqUserSlotCountUp(int slotGroup, int nextCount, int selectCostIndex)
{
	const bool isUnits = slotGroup == _info.GameConfig.UnitSlotSelectGroup;
	// A reference, so that the new count lands in the profile. An unknown group gets the artifact
	// count here, but the next check turns it away before anything is written.
	int& slots = isUnits ? _info.UserData.MaxUnitSlot : _info.UserData.MaxArtifactSlot;
	if ((!isUnits && slotGroup != _info.GameConfig.ArtifactSlotSelectGroup) || nextCount < slots)
		return LocalResult::kMissing;
	const int before = std::exchange(slots, nextCount);
	// From 30 to 40, with steps at 30, 35 and 40, he pays for 35 and 40. An unchanged count costs
	// nothing and succeeds.
	for (const SelectCostRow& step : _info.GameTable->SelectCosts)
		if (step.Group == slotGroup && step.Index > before && step.Index <= nextCount)
			_ledger.SubCost(GetSelectCostData(step, selectCostIndex, 1));
	return Commit();
}

int UserAnswers::Proc_ReqGetMailList() { return Commit(); } // which also counts them, and throws away what has expired

int UserAnswers::Proc_ReqMailTakeProduct(uint64_t mailUID, int choice)
{
	_info.RewardList.clear();
	return TakeMail(mailUID, choice) ? Commit() : LocalResult::kMissing;
}

int UserAnswers::Proc_ReqMailTakeProductList(std::span<const uint64_t> mailUIDs)
{
	_info.RewardList.clear();
	// Results are ignored, so one refused mail does not hold up the others.
	for (const uint64_t uid : mailUIDs)
		TakeMail(uid, std::nullopt);
	return Commit();
}

bool UserAnswers::TakeMail(uint64_t mailUID, std::optional<int> choice)
{
	const auto mail = _info.GetMailData(mailUID);
	if (!mail)
		return false;
	RewardData gift(mail->ProductType, static_cast<int>(mail->ProductIndex), static_cast<int>(mail->ProductValue));
	// Without a choice, or with one that has no row, the gift stays a `SELECT`, and `CanGrant`
	// decides about it.
	if (const RandomRow* picked = gift.Type == eREWARDTYPE::SELECT && choice ? FindPick(_info, gift.Index, *choice) : nullptr)
		gift = RewardData(picked->ProductType, picked->ProductIndex, picked->ProductValue);
	if (!_ledger.CanGrant(gift.Type, gift.Index))
		return false;

	const auto isGift = [&gift](const RewardData& taken) { return taken.Type == gift.Type && taken.Index == gift.Index; };
	// Worked out before the grant. If two mails of one request hold the same unit, the list shows
	// the first, and the second is not new.
	const bool isNew = gift.Type == eREWARDTYPE::UNIT && !_info.CheckBook(gift.Type, gift.Index) &&
		std::ranges::none_of(_info.RewardList, isGift);
	_ledger.AddReward(gift.Type, gift.Index, gift.Value, isNew);
	_info.MailList.Remove(mail->Key());
	return true;
}
