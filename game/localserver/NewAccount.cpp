/*
 * Fills the records of GameInfo for a new offline account and later keeps its announcing letters
 * up to date. Regist empties the old account, sets up the user and the lists that mirror the
 * tables, and then either stocks everything for tests or gives the starter gifts. Goods, units and
 * mails pass through the Ledger, while plain user fields are set directly. LetOthersWrite works on
 * the letters that the starter gifts have posted, which it knows by their text numbers.
 */
#include "game/localserver/NewAccount.h"

#include "game/base/FLocalizeString.h"
#include "game/localserver/Ledger.h"
#include "game/localserver/Rows.h"
#include "game/rules/DummyOpponent.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Portal.h"
#include "game/state/DepartmentData.h"
#include "game/state/MailData.h"
#include "game/state/ProgressData.h"
#include "game/state/ServerTime.h"

#include <set>
#include <span>

static void InitUser(GameInfo& info, Ledger& ledger)
{
	const GameConfig& config = info.GameConfig;
	const DateTime now = GetCurrentServerTime(info);
	UserData& user = info.UserData;
	const std::string& name = info.Texts.GetText_Label("NickName_New"); // in the player's language
	user.NickName = name.empty() ? config.InitAccountNickName : name;
	user.Level = 1;
	// All timers are due at once, so the first RechargeTickets fills the daily tickets up.
	user.TicketRemainTime.fill(now);
	// The goods table holds more than goods and tickets; rows of other product types are passed
	// over.
	for (const GoodsRow& row : info.GameTable->Goodss)
	{
		if (row.ProductType == eREWARDTYPE::GOODS)
			ledger.SetGoods(static_cast<eGOODSTYPE>(row.ProductIndex), row.Init);
		else if (row.ProductType == eREWARDTYPE::TICKET)
			ledger.SetTicket(static_cast<eTICKETTYPE>(row.ProductIndex), row.Init);
	}
	// One number packs both counts, units in the low 16 bits and artifacts in the high ones:
	// 0x00C80064 means 100 units and 200 artifacts.
	user.MaxUnitSlot = config.InitSlotCount & 0xFFFF;
	user.MaxArtifactSlot = config.InitSlotCount >> 16 & 0xFFFF;
	user.LoginBonusGroupID = config.InitLoginBonusGroupID;
	user.LoginBonusRecentDate = now.AddDays(-1); // so that the first bonus is due
	user.UserMarkID = GetUserMarkID(info, eREWARDTYPE::USERMARK, 0);
	user.UserMainCharID = GetUserMarkID(info, eREWARDTYPE::UNIT, 0);
}

/// Who may announce himself by letter, in the order in which they are asked. Each has a text of his own, numbered after him.
/// Sylva waits for the first summon that is paid for, which would often bring nobody new.
static constexpr int kLetterWriters[] = { 12, 15, 13, 54, 2 };
// Unit 12 writes text 1012. LetOthersWrite also takes this number as the lower bound of such
// letters, so other mails of type StringNumber must stay below it, as the test mails 1 and 2 do.
static constexpr int kFirstLetterText = 1000;
// The first three writers get a letter at the start; the rest are the reserve from which
// LetOthersWrite replaces them.
static constexpr size_t kLetters = 3;

static void GiveStarterGifts(GameInfo& info, Ledger& ledger)
{
	for (const RandomRow* gift : info.GameTable->FindAllRandom(info.GameConfig.InitProvideGroupID))
		ledger.AddReward(*gift);
	// This replaces the default face from InitUser, and only if the gifts included a unit.
	if (!info.UnitList.empty())
	{
		info.UnitList[0]->Grade++; // or whoever comes by the first summon would bench the pupil whom the guide has trained
		info.UserData.UserMainCharID = GetFaceOf(info, info.UnitList[0]->TableID);
	}
	for (const int unit : std::span(kLetterWriters).first(kLetters))
		ledger.AddMailData(eMailType::StringNumber, kFirstLetterText + unit, eREWARDTYPE::UNIT, unit, 1);
}

static void PostTestMails(Ledger& ledger)
{
	using enum eREWARDTYPE;
	constexpr int kGold = static_cast<int>(eGOODSTYPE::GOLD), kCash = static_cast<int>(eGOODSTYPE::CASH);
	ledger.AddMailData(eMailType::Default, 0, GOODS, kGold, 100000);
	ledger.AddMailData(eMailType::Login, 1, GOODS, kCash, 5);
	ledger.AddMailData(eMailType::Rank, 2, GOODS, kGold, 500000);
	ledger.AddMailData(eMailType::Notice, 3, GOODS, kCash, 200);
	ledger.AddMailData(eMailType::Event, 4, TICKET, static_cast<int>(eTICKETTYPE::AP), 50);
	ledger.AddMailData(eMailType::Init, 5, TICKET, static_cast<int>(eTICKETTYPE::ARENA_BATTLE), 25);
	// Two sets of six parts make twelve mails. The set number is added to the part: 664401100
	// becomes 664401101 for set 1 and 664401102 for set 2.
	for (const int set : { 1, 2 })
		for (const int part : { 664401100, 664402100, 664403100, 664404100, 664405100, 664406100 })
			ledger.AddMailData(eMailType::StringNumber, set, ARTIFACTCREATE, part + set, 1);
	for (const int choices : { 8, 9, 12 })
		ledger.AddMailData(eMailType::Event, 4, SELECT, choices, 1);
}

static void StockForTesting(GameInfo& info, Ledger& ledger)
{
	const GameConfig& config = info.GameConfig;
	const GameTable& tables = *info.GameTable;
	// Goods start at their limit here, which overrides the initial amounts that InitUser has set.
	for (const GoodsRow& row : tables.Goodss)
		if (row.ProductType == eREWARDTYPE::GOODS)
			ledger.SetGoods(static_cast<eGOODSTYPE>(row.ProductIndex), row.Limit);
	// Counts through the enum values, so ARENA_TOWER has to remain the last ticket for all of them
	// to be stocked.
	for (int ticket = 0; ticket <= static_cast<int>(eTICKETTYPE::ARENA_TOWER); ticket++)
		ledger.SetTicket(static_cast<eTICKETTYPE>(ticket), 999);
	info.UserData.MaxUnitSlot = GetLastSelectCostIndex(info, config.UnitSlotSelectGroup);

	for (const int unit : config.TestUnitList)
		ledger.AddUnit(unit, config.TestLevel);
	for (const int mark : config.TestUserMarkList)
		ledger.AddBookData(eREWARDTYPE::USERMARK, mark);
	// User marks come from the test list above instead, and emoticons are left out.
	for (const BookRow& row : tables.Books)
		if (row.GroupID != eREWARDTYPE::USERMARK && row.GroupID != eREWARDTYPE::EMOTICON)
			ledger.AddBookData(row.GroupID, row.TableID);
	// Items that some portal uses as its pity counter are not handed out.
	for (const ItemTbLRow& item : tables.ItemTbLs)
		if (!tables.FindPortalSummon([&item](const PortalSummonRow& portal) { return portal.PityItemID == item.ID; }))
			ledger.AddItem(item.ID, 9999);
	for (const PortalFragmentRow& row : tables.PortalFragments)
		ledger.AddUnitPieceData(row.ID, 200);
	// Purple stages are recorded with 9, the others with 3. Negative ids and chapters below 1 are
	// skipped, and a stage that already has a record keeps it.
	for (const StageRow& stage : tables.Stages)
		if (stage.ID >= 0 && stage.Chapter >= 1 && !info.StageClearList.Look(stage.ID))
			info.StageClearList.Add(StageClearData(info, stage.ID, stage.StarType == eStarType::PURPLE_STAR ? 9 : 3));
	PostTestMails(ledger);
}

// A letter is stale if its pupil is already owned or was announced by an earlier letter; it then
// goes to the first writer who is neither. With letters from 12, 15 and 13 and a summoned 15, the
// second letter passes to 54 and its text becomes 1054.
void LetOthersWrite(GameInfo& info)
{
	std::set<int> known;
	for (const UnitRef& unit : info.UnitList)
		known.insert(unit->TableID);
	// Stale letters are only collected at first. Replacing them at once could pick somebody whom a
	// later letter announces.
	std::vector<MailData*> stale;
	for (MailData& mail : info.MailList.Mutable())
		if (mail.MailType == eMailType::StringNumber && mail.MailTypeValue >= kFirstLetterText &&
			!known.insert(static_cast<int>(mail.ProductIndex)).second)
			stale.push_back(&mail);
	std::vector<int64_t> unneeded;
	for (MailData* mail : stale)
	{
		// The successful insert both finds the writer and reserves him, so two stale letters never
		// get the same one.
		const auto writer = std::ranges::find_if(kLetterWriters, [&](int unit) { return known.insert(unit).second; });
		if (writer == std::end(kLetterWriters)) // all of them are here
		{
			unneeded.push_back(mail->Key());
			continue;
		}
		mail->ProductIndex = static_cast<uint32_t>(*writer);
		mail->MailTypeValue = kFirstLetterText + *writer;
	}
	// Removal waits until here because `stale` points into the mail list, and erasing from it
	// could leave those pointers dangling.
	for (const int64_t mail : unneeded)
		info.MailList.Remove(mail);
}

void Regist(GameInfo& info, Ledger& ledger)
{
	// Emptying comes first, since everything below adds to the lists or sets fields anew.
	info.ClearAccount();
	info.ArtifactList.clear(); // those of the last account outlive it
	InitUser(info, ledger);
	info.ServerData.MainVersion = info.ServerData.SubVersion = 1;
	for (const SchoolDepartmentRow& row : info.GameTable->SchoolDepartments)
		info.DepartmentList.Add(DepartmentData(row));
	info.InitBookList();
	info.InitRelationList();
	info.InitUnitMaxLvList();

	if (info.GameConfig.TestMode)
		StockForTesting(info, ledger);
	else
		GiveStarterGifts(info, ledger);
	info.RewardList.clear(); // no popup is waiting for these
}
