/*
 * Lists visits to the popups that open over the lobby, such as buffs, banners, guides and the
 * login bonus. Some read what they show from the account, so Given changes it before they open;
 * others are handed their data in the callback.
 */
#include "Sweep.h"

#include "game/rules/Store.h"
#include "game/state/ProgressData.h"
#include "game/state/ServerTime.h"
#include "game/ui/lobby/banner/UIBannerPopup.h"
#include "game/ui/lobby/bonus/UIDailyLoginBonusPopup.h"
#include "game/ui/lobby/buffs/AccountBuffs.h"
#include "game/ui/lobby/charge/UIAPChargePopup.h"
#include "game/ui/lobby/guide/UIGuidePopup.h"

static void GiveEveryBuff(Player& player)
{
	GameInfo& info = player.Info();
	// Emptied first, or a buff the account already has would be listed twice.
	info.AccountBuffList.clear();
	// Each buff ends two days after the server's present time, so it still runs when looked at. It
	// keeps a pointer to its table row, so the table must outlive the list.
	for (const AccountOptionRow& row : info.GameTable->AccountOptions)
		info.AccountBuffList.Add(AccountBuffData{ row.ID, GetCurrentServerTime(info).AddDays(2), &row });
}

static const Visits visits = {
	Visit<UIAccountBuffInfoPopup>(),
	Visit<UIAccountBuffInfoPopup>().As("Running").Given(GiveEveryBuff),
	Visit<UIAccountEffectInfoPopup>().Given(GiveEveryBuff).Then([](Player& player) {
		// Taps only while the list is out of sight, so one that is already open is left as it is.
		if (!player.Sees("kSubList"))
			player.Tap("kEffectSlotList");
	}),
	Visit<UIAPChargePopup>(),
	Visit<UIAPChargePopup>([](auto& popup) { popup.SetData(eAPChargeMode::Use); }).As("Use"),
	Visit<UIBannerPopup>([](auto& popup) { popup.SetData(GetLobbyBannerList(GameInfo::Instance()), -1); }),
	Visit<UIContentsOpenPopup>([](auto& popup) {
		// Keeps to the rows below rank 6, so a row for rank 5 is shown and one for rank 6 is not.
		popup.SetData(
			GameInfo::Instance().GameClientTable->FindAllContentOpenCond([](const auto& row) { return row.UserRank < 6; }));
	}),
	Visit<UIDailyLoginBonusPopup>().Given([](Player& player) { player.Info().UserData.LoginBonusGroupCnt = 3; }),
	Visit<UIGuidePopup>([](auto& popup) { popup.SetData("ForgePopup"); }),
};
