// Notices that a server pushes to everybody: maintenance, new tables, seasons, and what changes with time alone.
#include "game/ports/ScreenPort.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/ArenaRecords.h"
#include "game/protocol/GlobalMessages.h"
#include "game/protocol/ShopRecords.h"
#include "game/requests/Sending.h"
#include "game/rules/TimeTexts.h"
#include "game/state/ShopData.h"

void RecvNotiCloseServTime(uint32_t leftTime_Sec)
{
	// On the title screen there is nothing to leave, so neither the notice nor the move is needed.
	if (IsScene(eSceneType::Title))
		return;
	const GameInfo& info = Info();
	const int seconds = static_cast<int>(leftTime_Sec);
	// With 0 seconds left the player is sent to the title. From 1 second on there is just a notice
	// with the time that remains, and play goes on.
	if (seconds < 1)
		return ConfirmAndMoveToTitle(info.Texts.GetText("Msg_Network_Disconnect"));
	const std::string left = TimeStringFormat(info, eTimeFormatStyle::Dynamic, TimeSpan::FromSeconds(seconds));
	Screens().ShowNotify(info.Texts.GetText("Msg_Network_DisconnectRemainTime", left));
}

void RecvNotiChangeTableData(const PktMsgTblVersion&)
{
	// Anywhere else the player may finish first: the main screen looks at the flag when it is entered.
	if (IsScene(eSceneType::Lobby) && Screens().TopScreen() == eScreen::MainPopup)
		ConfirmAndMoveToTitle(Info().Texts.GetText("Msg_Data_Update_Required"));
	else
		Info().IsChangeTable = true;
}

void RecvNotiChangeSvrTableData(const PktMsgUserReflash& pkt)
{
	Info().IsServerTableChange = true;
	// The new hot missions arrive in the same packet and are handed over at once; the flag alone
	// would not carry them.
	Info().ServerData.SetPktMsgTblSvrHotMission(pkt.hotMission_);
}

void RecvNotiUpdateTicket(const PktMsgTicket& pkt) { Info().SetPktMsgTickets(pkt); }
void RecvNotiUpdateAchieve(const PktMsgAchieve& pkt) { Info().SetAchieveData(pkt, true); }

void RecvNotiUpdateMonthlyFeeRwdCnt(const PktMsgTIDVals& pkt)
{
	// Each piece pairs a subscription's table id with the count that is left. The count replaces
	// the old one instead of being subtracted, so the same notice arriving twice changes nothing
	// more. An id without a subscription here is skipped.
	for (const PktMsgTIDVals::Piece& left : pkt.infos_)
		if (MonthlyFeeData* subscription = Info().MonthlyFeeList.Look(left.tid_))
			subscription->RewardRemainCount = static_cast<int>(left.val_);
}

// This notice and the next four pass their packet on to ServerData as it came.
void RecvNotiUpdateArenaTime(const PktMsgSeasonTM& pkt) { Info().ServerData.SetPktMsgArenaSeasonTM(pkt); }
void RecvNotiResetArenaUnitBan(const PktMsgArenaUnitUse& pkt) { Info().ServerData.SetPktMsgArenaUnitUse(pkt); }
void RecvNotiUpdateSchRaidInfo(const PktMsgTIDTM& pkt) { Info().ServerData.SetPktSchoolRaid(pkt); }
void RecvNotiUpdateTacticsInfo(const PktMsgTIDTM& pkt) { Info().ServerData.SetPktTacticsAnalysis(pkt); }
void RecvNotiUpdateTowerInfo(const PktMsgTIDSeasonTM& pkt) { Info().ServerData.SetPktTowerSeason(pkt); }
// No state of a roguelite run is kept on the client, so a reset leaves nothing to update.
void RecvNotiRogueliteReset(const PktMsgTIDTM&) {}
