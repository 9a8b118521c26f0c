/*
 * Lists visits to the mail, profile and rank-up popups. Most of them read the account, so the
 * functions above the list write mails, records or opened contents into it before the popup is
 * shown.
 */
#include "Sweep.h"

#include "game/state/ArenaData.h"
#include "game/state/MailData.h"
#include "game/state/TowerData.h"
#include "game/ui/lobby/mail/UIMailPopup.h"
#include "game/ui/lobby/profile/UIUserProfileEditPopup.h"
#include "game/ui/lobby/profile/UIUserProfilePopup.h"
#include "game/ui/lobby/profile/UIUserRankUpPopup.h"

static void PostEveryKind(Player& player)
{
	using enum eREWARDTYPE;
	// Old mail goes first, so that it doesn't mix with what the ledger adds.
	player.Info().MailList.clear();
	Ledger& ledger = NetLocalSvr::Instance().GetLedger();
	// The five mails differ in their mail type, and between them carry a unit, goods, a selection
	// and an item.
	ledger.AddMailData(eMailType::StringNumber, 2, UNIT, 2, 1);
	ledger.AddMailData(eMailType::Login, 3, GOODS, 0, 12000);
	ledger.AddMailData(eMailType::Event, 0, SELECT, 8, 1);
	ledger.AddMailData(eMailType::GRLLogin, 0, ITEM, 101002, 5);
	ledger.AddMailData(eMailType::Rank, 0, GOODS, 1, 300);
}

static void HoldRecords(Player& player)
{
	// Both pointers are followed unchecked, so the account must already have arena and tower data.
	player.Info().ArenaInfoData->TopRankCount = 2;
	player.Info().TowerData->Floor = 14;
}

static void OpenContents(Player& player)
{
	// The condition accepts each row, so the whole table counts as opened, whatever rank it asks
	// for.
	player.Info().ContentsOpenList = player.Info().GameClientTable->FindAllContentOpenCond([](const auto&) { return true; });
}

static const Visits visits = {
	Visit<UIMailPopup>().Given(PostEveryKind),
	Visit<UIMailPopup>().As("Empty").Given([](Player& player) { player.Info().MailList.clear(); }),
	Visit<UIUserProfilePopup>().Given(HoldRecords),
	Visit<UIUserProfileEditPopup>(),
	Visit<UIUserProfileEditPopup>().As("Frames").Then([](Player& player) { player.Tap("FrameTab"); }),
	Visit<UIUserRankUpPopup>([](auto& popup) { popup.SetData(9, 12); }).Given(OpenContents).Then([](Player& player) {
		// The label has to show before the visit counts as done.
		player.WaitFor("kCloseLabel");
	}),
};
