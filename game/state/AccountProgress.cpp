// How far the account has come: training, purchases, missions, mails, stages, decks and departments.
#include "game/protocol/MailRecords.h"
#include "game/protocol/RewardRecords.h"
#include "game/protocol/SchoolRecords.h"
#include "game/protocol/ShopRecords.h"
#include "game/protocol/StageRecords.h"
#include "game/protocol/UnitRecords.h"
#include "game/protocol/ValueRecords.h"
#include "game/state/AchieveData.h"
#include "game/state/AppliedList.h"
#include "game/state/DepartmentData.h"
#include "game/state/GameInfo.h"
#include "game/state/MailData.h"
#include "game/state/ProgressData.h"
#include "game/state/ServerTime.h"
#include "game/state/ShopData.h"

// Training and boosts -------------------------------------------------------------------------------------------------

void GameInfo::SetPktMsgEffect(const PktMsgEffect& effects, bool bUpdate, bool bReward)
{
	// The entries below are found or added one by one, so without this a level that the full
	// account no longer has would stay.
	if (!bUpdate)
	{
		AttributeLevelList.clear();
		DispositionLevelList.clear();
		AccountBuffList.clear();
	}
	for (const PktMsgEffect::ActOpt& option : effects.actOps_)
	{
		// Of the three kinds only options are listed as rewards; attribute and disposition levels
		// change without an entry.
		if (bReward)
			RewardList.emplace_back(eREWARDTYPE::ACCOUNTOPTION, static_cast<int>(option.tid_), 0);
		SetPktActOpt(option);
	}
	for (const PktMsgEffect::AttrStat& stats : effects.attrs_)
		SetPktAttrStat(stats);
	for (const PktMsgEffect::DispoStat& stats : effects.dispos_)
		SetPktDispoStat(stats);
}

void GameInfo::SetPktActOpt(const PktMsgEffect::ActOpt& option)
{
	// FindOrAdd makes the entry when an option is seen for the first time, so new and changed
	// options take the same path.
	AccountBuffList.FindOrAdd(option.tid_).SetPktData(*this, option);
}
void GameInfo::SetPktAttrStat(const PktMsgEffect::AttrStat& stats)
{
	AttributeLevelList.FindOrAdd(stats.attr_).SetPktData(stats);
}
void GameInfo::SetPktDispoStat(const PktMsgEffect::DispoStat& stats)
{
	DispositionLevelList.FindOrAdd(stats.dispo_).SetPktData(stats);
}

// Purchases -----------------------------------------------------------------------------------------------------------

void GameInfo::SetPktStoreList(const PktMsgStoreSale& sales, bool bUpdate)
{
	ApplyPieces(
		StoreList, sales.infos_, bUpdate, [](const auto& piece) { return piece.tid_; },
		[](StoreData& store, const PktMsgStoreSale::Piece& piece, bool) { store.SetPktData(piece); });
}

void GameInfo::SetPktMsgMonthlyFee(const PktMsgMonthlyFee& fees, bool bUpdate)
{
	ApplyPieces(
		MonthlyFeeList, fees.infos_, bUpdate, [](const auto& piece) { return piece.tid_; },
		[this](MonthlyFeeData& fee, const PktMsgMonthlyFee::Piece& piece, bool) { fee.SetPktData(*this, piece); });
}

// Missions, passes, events and campaigns ------------------------------------------------------------------------------

void GameInfo::SetAchieveData(const PktMsgAchieve& missions, bool bUpdate)
{
	// Steps and groups are both keyed by gid_ but kept in two lists, so the same number in each
	// does not clash.
	ApplyPieces(
		AchieveStepList, missions.step_.infos_, bUpdate, [](const auto& piece) { return piece.gid_; },
		[this](AchieveStepData& step, const PktMsgAchieve::Step::Piece& piece, bool) { step.SetPktData(*this, piece); });
	ApplyPieces(
		AchieveGroupInfoList, missions.group_.infos_, bUpdate, [](const auto& piece) { return piece.gid_; },
		[this](AchieveGroupInfo& group, const PktMsgAchieve::Group::Piece& piece, bool) { group.SetPktData(*this, piece); });
	SetPktPass(missions.pass_, bUpdate);
}

void GameInfo::SetPktPass(const PktMsgAchieve::Pass& passes, bool bUpdate)
{
	ApplyPieces(
		PassList, passes.infos_, bUpdate, [](const auto& piece) { return piece.tid_; },
		[this](PassData& pass, const PktMsgAchieve::Pass::Piece& piece, bool) { pass.SetPktData(*this, piece); });
}

void GameInfo::SetPktMsgEventRwd(const PktMsgEventRwd& events, bool isUpdate)
{
	ApplyPieces(
		EventList, events.infos_, isUpdate, [](const auto& piece) { return piece.tid_; },
		[this](EventData& event, const PktMsgEventRwd::Piece& piece, bool) { event.SetPktMsgEventRewardPiece(*this, piece); });
}

// The login passes isUserPkt as true for the user's own data, where a value of 0 is left out; a
// product pack passes false, and there 0 counts as well. So tid 12 with value 0 gets an entry from
// a pack, but not from the user's data. Nothing is cleared here, because the login applies both
// sources, the pack first.
void GameInfo::SetPktGuerrillaLogin(const PktMsgTIDVals& logins, bool isUserPkt)
{
	for (const PktMsgTIDVals::Piece& piece : logins.infos_)
		if (!isUserPkt || piece.val_ != 0)
			GuerrillaLoginList.FindOrAdd(piece.tid_).SetPktGuerrillaLoginData(*this, piece);
	// Highest GroupID first, and sorted anew each time, since the loop may have added entries.
	GuerrillaLoginList.Sort([](const GuerrillaLoginData& a, const GuerrillaLoginData& b) { return a.GroupID > b.GroupID; });
}

// Mails, stages and decks ---------------------------------------------------------------------------------------------

void GameInfo::SetPktMailList(const PktMsgMail& mails, bool bUpdate)
{
	// The total is optional: a message without it leaves MailMaxCount as it was.
	if (!mails.totalCnt_.vals_.empty())
		MailMaxCount = mails.totalCnt_.vals_.front();
	ApplyPieces(
		MailList, mails.infos_, bUpdate, [](const auto& piece) { return piece.mailUID_; },
		[bUpdate](MailData& mail, const PktMsgMail::Piece& piece, bool isNew) {
			mail.SetPktData(piece);
			// A new mail is ahead when it comes with an update and not when it comes with the
			// login; a known mail keeps its value when it is sent again.
			mail.IsAhead = isNew ? bUpdate : mail.IsAhead;
		});
}

void GameInfo::SetPktMsgStageClear(const PktMsgStageClear& stages, bool bUpdate)
{
	ApplyPieces(
		StageClearList, stages.infos_, bUpdate, [](const auto& piece) { return piece.tid_; },
		[this](StageClearData& stage, const PktMsgStageClear::Piece& piece, bool) { stage.SetPktData(*this, piece); });
}

void GameInfo::SetPktMsgUnitDeck(const PktMsgUnitDeck& decks, bool isUpdate)
{
	// Keyed by the deck's own id_, so a deck that is sent again is set in place.
	ApplyPieces(
		DeckDataList, decks.infos_, isUpdate, [](const auto& piece) { return piece.id_; },
		[](DeckData& deck, const PktMsgUnitDeck::Piece& piece, bool) { deck.SetPktData(piece); });
}

// Departments ---------------------------------------------------------------------------------------------------------

void GameInfo::SetDepartmentData(const PktMsgDepartment& departments, bool bUpdate)
{
	ApplyPieces(
		DepartmentList, departments.infos_, bUpdate, [](const auto& piece) { return piece.tp_; },
		[this](DepartmentData& department, const PktMsgDepartment::Info& piece, bool) {
			department.SetPktMsgDepartment(*this, piece);
		});
	// A slot number alone does not tell the department, so the key joins both: slot 1 of type 2
	// and slot 1 of type 3 stay apart.
	const auto keyOf = [](const PktMsgDepartment::Slot& piece) {
		return DepartmentSlotData::KeyOf(static_cast<eDepartmentType>(piece.info_.tp_), piece.info_.slot_);
	};
	ApplyPieces(DepartmentSlotList, departments.slots_, bUpdate, keyOf,
		[bUpdate](DepartmentSlotData& slot, const PktMsgDepartment::Slot& piece, bool isNew) {
			// Only a slot that is already there and gets a change goes through
			// UpdatePktMsgDepartmentSlot; a new slot, or one from the full account, is set from
			// the start.
			if (isNew || !bUpdate)
				slot.SetPktMsgDepartmentSlot(piece);
			else
				slot.UpdatePktMsgDepartmentSlot(piece);
		});
}

// What the server took back or forbids --------------------------------------------------------------------------------

void GameInfo::SetAccountModData(const PktMsgAccountMod& changes, bool isUpdate)
{
	// These lists are only appended to, with no key by which an entry could be replaced, so a full
	// account has to start from empty lists or a second login would enter everything twice.
	if (!isUpdate)
	{
		RefundReductionList.clear();
		CheatingReductionList.clear();
		GuerrilaLimitList.clear();
		TowerRankLimitList.clear();
	}
	for (const PktMsgAccountMod::Piece& piece : changes.infos_)
	{
		const auto type = static_cast<eAccountModType>(piece.modType_);
		// For the two limits only the time is kept; the index and value of the piece are not read.
		if (type == eAccountModType::GRL_MAIL_LIMIT)
			GuerrilaLimitList.push_back(TimeParse(piece.updateTM_.tm_));
		else if (type == eAccountModType::TOWER_RANK_LIMIT)
			TowerRankLimitList.push_back(TimeParse(piece.updateTM_.tm_));
		else if (type == eAccountModType::GOODS || type == eAccountModType::TICKET || type == eAccountModType::ITEM)
		{
			// These three are numbered as the rewards are; the thousands of the order tell why it was given.
			const RewardData taken(
				static_cast<eREWARDTYPE>(piece.modType_), static_cast<int>(piece.modIdx_), static_cast<int>(piece.modVal_));
			// Whole-number division: 1000 to 1999 gives 1 and goes to the refunds, 2000 to 2999
			// gives 2 and goes to the cheating list. Any other number, such as 999 or 3001, enters
			// neither.
			if (piece.number_ / 1000 == 1)
				RefundReductionList.push_back(taken);
			else if (piece.number_ / 1000 == 2)
				CheatingReductionList.push_back(taken);
		}
	}
}
