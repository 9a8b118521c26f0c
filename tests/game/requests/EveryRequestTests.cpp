/*
 * Sends the requests of a table one by one from a freshly signed-in game and compares each with
 * the message the server expects. A row holds the call, the expected arguments, the scripted
 * answer and a check of the player's state after it. The same rows are then run offline, where a
 * request must end at once and send nothing, and their ids are held against the list of known
 * messages so that a new request cannot go untested. Rows do not depend on one another, because
 * each gets its own game.
 */
#include "OnlineGame.h"

#include "game/protocol/AccountRecords.h"
#include "game/protocol/MessageInfo.h"
#include "game/requests/AccountRequests.h"
#include "game/requests/ArenaRequests.h"
#include "game/requests/ArtifactRequests.h"
#include "game/requests/ItemRequests.h"
#include "game/requests/MailRequests.h"
#include "game/requests/PortalRequests.h"
#include "game/requests/ProgressRequests.h"
#include "game/requests/SchoolActivityRequests.h"
#include "game/requests/SchoolRequests.h"
#include "game/requests/StageRequests.h"
#include "game/requests/StoreRequests.h"
#include "game/requests/TowerRequests.h"
#include "game/requests/UnitRequests.h"
#include "game/requests/UserRequests.h"
#include "game/state/BookData.h"
#include "game/state/ItemData.h"
#include "game/state/MailData.h"
#include "game/state/PortalData.h"
#include "game/state/ProgressData.h"
#include "game/state/TowerData.h"
#include "tests/support/Errors.h"

#include <set>

// Makes a lambda without captures, which converts to the plain function pointer in Case. The call
// may use info, and many do not, hence the attribute. To prepare state first, a row passes a comma
// expression in its own parentheses, as in SEND((info.X = 5, Send())). Without them the
// preprocessor would see two arguments.
#define SEND(call) []([[maybe_unused]] GameInfo& info) { return call; }
// Takes the state as const, so a check cannot change what it looks at. The return type is spelled
// out because many conditions are pointers or optionals, and the lambda must match a pointer to a
// function returning bool. A condition with commas inside braces needs parentheses around it, as
// the portal row has around its vector.
#define THEN(condition) []([[maybe_unused]] const GameInfo& info) -> bool { return condition; }

namespace
{
// One row of the table. The texts are JSON with single quotes, and where a message has several
// arguments they are separated by a bar, as in {'str_': 'AB'}|{} for the account code and
// password.
struct Case
{
	// Not unique: 31110 has four rows and 31014 three, where the same message is sent by different
	// functions or from a different state.
	uint16_t id;
	// Gets the state as mutable, since some rows set it up just before sending. The chat row, for
	// example, puts in ordinary entries at 5 and 6 and a club event at 7, and the request must
	// then ask from pos_ 6 and evtPos_ 7, the newest of each kind.
	Request (*send)(GameInfo& info);
	// Fields that are left out are still compared, as their default values. The row for 31110 with
	// 300 turns expects clearTurn_ 255, the most that is sent, and the raid row turns 12345 into
	// pt_ 123, a hundredth rounded down.
	std::string request;
	// Left empty where the row needs nothing particular from the server. Packed numbers are given
	// as they travel: slotCnt_ 13107300 is 200 * 65536 + 100, which the row expects as 200
	// artifact slots and 100 unit slots.
	std::string answer = {};
	// Null for rows that check only how the request is sent and that it ends. Otherwise it runs
	// after the request has finished.
	bool (*effect)(const GameInfo& info) = nullptr;
};
} // namespace

// Pieces of answers, and what they do to the player of OnlineGame::SignIn

static const std::string kTaken = "{'infos_': [{'tid_': 5, 'remainCnt_': 3}]}";
// Some answers hold the list of used items directly as consume_, others one level deeper under
// items_. This is the deeper form with its key. For the direct form the rows write the key
// themselves and put kTaken behind it.
static const std::string kConsume = "'consume_': {'items_': " + kTaken + "}";
// The answer tells how many are left, not how many were used, so the count must become exactly 3.
// Item 5 has to survive the request, as the pointer is not checked. A row that uses up its item
// tests for its absence instead, as the one with item 6 does.
static bool Paid(const GameInfo& info) { return info.GetItemData(5)->Count == 3; }

// log_ tells what was gained and totalGoods_ what the player has afterwards. The balance starts at
// 100, so a gain of 7 goes with a total of 107. Both numbers have to be changed together, or the
// checks of balance and reward list no longer fit each other.
static const std::string kPack =
	"{'log_': [{'goods_': [{'val_': 7}]}], 'totalGoods_': [{'goods_': {'infos_': [{'val_': 107}]}}]}";
static const std::string kProduct = "'product_': " + kPack;
// A whole answer with braces, for messages that take the used items in the direct form.
static const std::string kMade = "{'consume_': " + kTaken + ", " + kProduct + "}";
// Looks at the balance alone. That is enough where no reward is to be shown: using an item must
// raise the balance and yet leave the reward list empty.
static bool Granted(const GameInfo& info) { return info.UserData.Goods[0] == 107; }
static bool Rewarded(const GameInfo& info)
{
	// The list must hold this one entry and nothing else, so a reward that is shown twice fails as
	// well. Where an answer has just the new total, as after deleting arena records, the 7 has to
	// come from 107 - 100.
	return Granted(info) && info.RewardList == std::vector{ RewardData(eREWARDTYPE::GOODS, 0, 7) };
}
// For exchanges: the price must have been taken and the product given from the same answer.
static bool Traded(const GameInfo& info) { return Paid(info) && Rewarded(info); }

// The wire form of what Materials selects: unit 2 and seven of item 5. The two have to be changed
// together.
static const std::string kMaterials = "'maters_': {'uids_': [2]}, 'materItems_': {'infos_': [{'tid_': 5, 'cnt_': 7}]}";
static const std::string kGrow = "{'tgtUID_': 1, " + kMaterials + "}";
// evol_ stands outside comGrow_, next to the part shared by the ways of growing a unit. One text
// therefore serves the rows for level, evolution and skill, and only the evolution row checks the
// 2.
static const std::string kGrown =
	"{'evol_': 2, 'comGrow_': {'tgtUID_': 1, 'mats_': {'uids_': [2]}, 'expLv_': {'lv_': 9}, " + kConsume + "}}";
// Builds the player's choice of materials from objects the game already holds, so unit 2 and item
// 5 must exist when the request is sent.
static std::vector<MaterialSlotData> Materials(const GameInfo& info)
{
	std::vector<MaterialSlotData> materials{ MaterialSlotData(info.GetUnitData(2)), MaterialSlotData(info.GetItemData(5)) };
	// The slots are built from the object alone, so the chosen amount is set afterwards. The 7 is
	// what the request must carry as cnt_.
	materials[0].SelCount = 1;
	materials[1].SelCount = 7;
	return materials;
}
// Does not check for null: a row that makes unit 1 disappear must not use it.
static const UnitData& Unit(const GameInfo& info) { return *info.GetUnitData(1); }
// The used unit must be gone, not just the items. Level 9 comes from expLv_ in the answer and is
// not worked out by the client from the materials.
static bool Grown(const GameInfo& info) { return Paid(info) && !info.GetUnitData(2) && Unit(info).Level == 9; }

// A bare record, so it can be a whole answer or, as in the event reset row, the value of a key.
static const std::string kMissions = "{'step_': {'infos_': [{'gid_': 4}]}}";
// Look gives something that counts as false when the id is not in the list, so this holds only
// after the answer has added group 4.
static bool HasMission(const GameInfo& info) { return info.AchieveStepList.Look(4); }
static const std::string kEvent = "{'infos_': [{'tid_': 8}]}";
static bool HasEvent(const GameInfo& info) { return info.EventList.Look(8); }
// Comes with its key but without outer braces, to be joined with other members. The row that
// resets purchase counts uses it next to kConsume.
static const std::string kSales = "'sales_': {'infos_': [{'tid_': 50, 'val_': 2}]}";
// A purchase names its goods products_, unlike the product_ of other answers, so kProduct cannot
// be used here.
static const std::string kBought = "{'products_': " + kPack + ", 'consume_': " + kTaken + ", " + kSales + "}";
// Three parts of the state must change from one answer: the items, the rewards and the sales count
// of store entry 50.
static bool Bought(const GameInfo& info) { return Traded(info) && info.StoreList.Look(50); }
// Removes mail 21 and brings in mail 22, so a client that only deletes or only adds fails the
// check below.
static const std::string kMailTaken = "{" + kProduct + ", 'dels_': {'uids_': [21]}, 'mails_': {'infos_': [{'mailUID_': 22}]}}";
static bool MailTaken(const GameInfo& info) { return Rewarded(info) && !info.GetMailData(21) && info.GetMailData(22); }
// The school of the signed-in player is 9 and this one is 10, so the id shows whether the answer
// was taken. upClub_ works as a version: a client at count 3 takes the answer and moves to 4,
// while one that is already at 4 must keep school 9.
static const std::string kClub = "{'clubs_': [{'upClub_': 4, 'com_': {'id_': 10, 'name_': {'str_': 'Owls'}}}]}";
// Shared by creating a school and updating it. The update adds the id of the school, and creating
// it adds the name and tag.
static const std::string kClubOptions =
	"'intro_': {'str_': 'i'}, 'noti_': {'str_': 'n'}, 'opt_': {'lang_': 2, 'open_': 1, 'rank_': 6}";
// Checking a name and changing it send the same arguments, so both rows compare with this text.
static const std::string kNameTag = "{'name_': {'str_': 'Owls'}, 'tag_': {'str_': 'OW'}, 'selCost_': 1}";
static const std::string kDeviceId = "'accountID_': {'str_': '0123456789abcdef0123456789abcdef'}";
// Saving a deck and starting a stage must send these six zero bytes rather than leave the field
// empty.
static const std::string kNoAutoSkills = "'optVal_': {'bits_': [0, 0, 0, 0, 0, 0]}";
// The department rows reuse this pair in requests and answers, since a slot is identified by type
// and number together.
static const std::string kSlot = "{'tp_': 1, 'slot_': 1}";

// Writes bytes as a JSON list for use inside a row: the bytes 1 and 2 become [1,2], and no bytes
// become []. Any container works whose elements convert to uint8_t.
static std::string List(const auto& bytes)
{
	std::string list;
	// to_string turns the byte into an int first, so 65 is written as 65 and not as the letter A.
	// The comma goes before every byte but the first, which is recognised by the text still being
	// empty.
	for (const uint8_t byte : bytes)
		list += (list.empty() ? "" : ",") + std::to_string(byte);
	return "[" + list + "]";
}

// Builds the table anew for each test that asks for it. The state mentioned in a row is that of
// its own game: nothing a row changes reaches the next one, so rows can be added or moved freely.
// A row that needs more than the signed-in player has must create it inside its SEND.
static std::vector<Case> AllCases()
{
	// Taken from the client's own default emblem instead of written out, so it matches the rows
	// that pass an empty one, and a new default needs no change here.
	const std::string emblem = "'emb_': {'stm_': " + List(SchoolMarkData().GetPktData().stm_) + "}";
	// Packed by ToBytes for the tower replay row, where the client must be able to unpack it
	// again.
	ReplayData replay;
	// A number that is not the default, so the row can tell by StageID 40 that the replay was
	// really read.
	replay.StageTableID = 40;
	// clang-format off
	return {
		// Account and user
		{ 30005, SEND(Send_ReqReConnectUserInfo()), "{'uuid_': 77, " + kDeviceId + "}", "{'nowGoods_': {'vals_': [107, 0, 0, 0, 0]}}", Granted },
		{ 30006, SEND(Send_ReqAccountCode()), "", "{'str_': 'AB'}|{}", THEN(info.UserData.AccountCode == "AB" && !info.UserData.PasswordSet) },
		{ 30007, SEND(Send_ReqAccountSetPassword("pw")), "{'str_': 'pw'}", "", THEN(info.UserData.PasswordSet) },
		{ 30008, SEND(Send_ReqLinkAccountList()), "", "{'infos_': [{}, {}]}", THEN(info.UserData.AccountLinkList.size() == 2) },
		{ 30009, SEND(Send_ReqAddLinkAccountAuth(eAccountType::APPLE, "a", true)), "{'type_': 11, 'linkID_': {'str_': 'a'}, 'updateFlag_': true}",
			"{'type_': 11}", THEN(info.UserData.AccountLinkList.size() == 1) },
		{ 30010, SEND(Send_ReqDelLinkAccountAuth(eAccountType::APPLE)), "{'vals_': [11]}" },
		{ 30011, SEND(Send_ReqGetUserInfoFromAccountLink(eAccountType::APPLE, "a", "p")),
			"{'type_': 11, 'linkID_': {'str_': 'a'}, 'password_': {'str_': 'p'}, " + kDeviceId + "}", "{'uuid_': 88}",
			THEN(info.Settings.GetValueToString(eSAVETYPE::User_AccountUUID) == "88") },
		{ 30012, SEND(Send_ReqPushNotifiTokenSet("t")), "{'token_': {'str_': 't'}}", "", THEN(info.Settings.Store().Has("FCM_PUSH_TOKEN_SERVER")) },
		{ 30013, SEND(Send_ReqUserPlatformInfoSet({ 19991231 })), "{'birthday_': 19991231}" },
		{ 30014, SEND(Send_ReqAccountRwdTake(static_cast<eAccountRwdFlag>(3))), "3", "{'userRwdFlag_': 8, 'rwd_': " + kPack + "}",
			THEN(Rewarded(info) && info.UserData.AccountRwdFlag == 8) },
		{ 30025, SEND(Send_ReqAccountDelete()), "" },
		{ 20203, SEND(Send_ReqUserSetNick("Mina", 1)), "{'nick_': {'str_': 'Mina'}, 'selCost_': 1}", "{'nick_': {'str_': 'Mina'}, " + kConsume + "}",
			THEN(Paid(info) && info.UserData.NickName == "Mina") },
		{ 20204, SEND(Send_ReqUserSetMark(7, 8)), "{'mark1_': 7, 'mark2_': 8}", "{'mark1_': 7, 'mark2_': 8}",
			THEN(info.UserData.UserMainCharID == 7 && info.UserData.UserMarkID == 8) },
		{ 30017, SEND(Send_ReqReflashLoginBonus()), "", "{'lgnRwdInfo_': 1125912791875585}", // 0x0004'0003'0002'0001
			THEN(info.UserData.LoginBonusGroupID == 1 && info.UserData.LoginBonusGroupCnt == 2 && info.UserData.LoginTotalCount == 3 &&
				info.UserData.LoginContinuityCount == 4) },
		{ 31001, SEND(Send_ReqUserSlotCountUp(4, 100, 1)), "{'req_': {'infos_': [{'tid_': 4, 'val_': 100}]}, 'selCost_': 1}",
			"{'slotCnt_': 13107300, " + kConsume + "}", THEN(Paid(info) && info.UserData.MaxUnitSlot == 100 && info.UserData.MaxArtifactSlot == 200) },

		// Stages
		{ 31101, SEND(Send_ReqSetUnitDeck({ .DeckID = 3, .UnitUIDList = { 2, 1 } })), "{'infos_': [{'id_': 3, 'units_': [2, 1, 0, 0, 0], " + kNoAutoSkills + "}]}",
			"{'infos_': [{'id_': 3}]}", THEN(info.DeckDataList.size() == 2) },
		{ 31102, SEND(Send_ReqGetStageInfo()), "", "{'clear_': {'infos_': [{'tid_': 40}]}, 'stageInfo_': {'tower_': {'floor_': 6}}}",
			THEN(info.DeckDataList.empty() && info.StageClearList.Look(40) && info.TowerData->Floor == 6) },
		{ 31103, SEND(Send_ReqStageStart(40, 2, *info.GetDeckData(0), true)),
			"{'tid_': 40, 'mulVal_': 2, 'optFlag_': 1, 'units_': {'uids_': [1, 0, 0, 0]}, " + kNoAutoSkills + "}", "",
			THEN(info.Settings.GetValueToInteger(eSAVETYPE::LAST_STAGE_ID, 0) == 40) },
		{ 31104, SEND(Send_ReqStageEnd(40, true, 900, 3)), "{'starCnt_': 3}",
			"{'tid_': 40, 'clear_': {'infos_': [{'tid_': 40, 'clrVal_': 3}]}, 'rwd_': {'rwd_': " + kPack + ", 'userExp_': {'infos_': [{'exp_': {'lv_': 5}}]},"
			"'units_': {'infos_': [{'tgt_': 1, 'exp_': {'lv_': 4}}, {'tgt_': 2, 'exp_': {'lv_': 4}}]}}}",
			THEN(Rewarded(info) && info.BattleResultData.IsFirstClear && info.BattleResultData.StarCount == 3 &&
				info.UserData.Level == 5 && info.BattleResultData.UnitExpDataList.at(0).BeforeLv == 1 && Unit(info).Level == 4 && info.GetUnitData(2)->Level == 1) },
		{ 31104, SEND((info.BattleOrder.BattleType = eBattleType::QUEST_ARENA_TOWER, Send_ReqStageEnd(40, true, 900, 0))), "", "{'tid_': 40}",
			THEN(info.TowerResultData.bWinLose && info.TowerResultData.StageID == 40) },
		{ 31105, SEND((info.BattleResultData.bStageClear = true, Send_ReqStageEnd(40, false, 900, 0))), "{'playTime_Ms_': 900}", "", THEN(!info.BattleResultData.bStageClear) },
		{ 31106, SEND(Send_ReqTacticsStageStart()), "" },
		{ 31107, SEND(Send_ReqTacticsStageEnd(5000)), "{'rwdRank_': 2}", "{'rwdRank_': 2, 'rwd_': {'rwd_': " + kPack + "}}",
			THEN(Rewarded(info) && info.TacticsAnalysisData->RwdRank == 2) },
		{ 31120, SEND(Send_ReqGetRogueliteUserInfo()), "" },
		{ 31121, SEND(Send_ReqRogueliteReset()), "" },
		{ 31122, SEND(Send_ReqSetRogueliteDisposition(2)), "2" },
		{ 31123, SEND(Send_ReqSetRogueliteCard(300)), "300" },
		{ 31124, SEND(Send_ReqRogueliteStageStart(40)), "{'tid_': 40}" },
		{ 31125, SEND(Send_ReqRogueliteStageEnd(true)), "{'isClear_': true}", "{'tid_': 40, 'rwd_': {'rwd_': " + kPack + "}}",
			THEN(Rewarded(info) && info.BattleResultData.StageID == 40 && !info.BattleResultData.bStageClear) },

		// Units
		{ 20211, SEND(Send_ReqUnitGrowExpLv(1, Materials(info), 50)), kGrow, kGrown, Grown },
		{ 20212, SEND(Send_ReqUnitEvoUp(1, Materials(info), 50)), kGrow, kGrown, THEN(Grown(info) && Unit(info).Evolution == 2) },
		{ 20213, SEND(Send_ReqUnitGradeUp({ 1 }, Materials(info), 50)), "{'tgtUIDs_': {'uids_': [1]}, " + kMaterials + "}",
			"{'maters_': {'uids_': [2]}, 'info_': {'info_': [{'tgtUID_': 1, 'grade_': 4, 'expLv_': {'lv_': 9}}]}, " + kConsume + "}", THEN(Grown(info) && Unit(info).Grade == 4) },
		{ 20214, SEND(Send_ReqUnitSkillUp(1, 2, Materials(info), 50)), "{'req_': " + kGrow + ", 'tgtSkl_': {'infos_': [{'idx_': 2, 'val_': 8}]}}", kGrown, Grown },
		{ 20215, SEND(Send_ReqUnitAttrStatLv(2, 1, 3)), "{'attrTP_': 2, 'optTP_': 11, 'applyLv_': 3}", "{'info_': {'attr_': 2}, 'consume_': " + kTaken + "}",
			THEN(Paid(info) && info.AttributeLevelList.Look(2)) },
		{ 20216, SEND(Send_ReqUnitDispoStatLv(2, 1, 3)), "{'dispoTP_': 2, 'slot_': 1, 'applyLv_': 3}", "{'info_': {'dispo_': 2}, " + kConsume + "}",
			THEN(Paid(info) && info.DispositionLevelList.Look(2)) },
		{ 20217, SEND(Send_GetRelationReward(1)), "{'ids_': {'tids_': [1]}}", "{'ids_': {'tids_': [1, 99]}, 'rwd_': {'infos_': [{'val_': 107}]}, 'relate_': {'flags_': {'bits_': [2]}}}",
			THEN(Granted(info) && info.RewardList.size() == 1 && info.RewardList[0].Value == 30 && info.RelationList.Look(1)->Flag) },
		{ 20218, SEND(Send_ReqUnitMaxLvRwd({ 1 })), "{'ids_': {'uids_': [1]}}", "{'rwd_': " + kPack + "}", Rewarded },
		{ 20219, SEND(Send_ReqUnitWeaponEquip(1, 60)), "{'infos_': [{'uid_': 1, 'val_': 60}]}", "{'infos_': [{'uid_': 1, 'val_': 60}]}", THEN(Unit(info).EquipWeaponTID == 60) },
		{ 20220, SEND((info.UnitList.Look(2)->IsLock = true, Send_ReqUnitSetState(info.UnitList.Items()))), "{'infos_': [{'uid_': 1, 'val_': 1}, {'uid_': 2}]}",
			"{'infos_': [{'uid_': 1, 'val_': 1}, {'uid_': 2}]}", THEN(Unit(info).IsLock && !info.GetUnitData(2)->IsLock) },
		{ 20221, SEND(Send_ReqUnitSell({ info.GetUnitData(2) })), "{'uids_': [2]}", "{'dels_': {'uids_': [2]}, " + kProduct + "}", THEN(Rewarded(info) && !info.GetUnitData(2)) },
		{ 20222, SEND(Send_ReqUnitWeaponCreate(60)), "60", "{" + kConsume + ", " + kProduct + "}", Traded },

		// Portals and items
		{ 31009, SEND(Send_ReqPortalSummon(2, 10, 1)), "{'summonID_': 2, 'cnt_': 10, 'selCost_': 1}",
			"{'req_': {'summonID_': 2}, 'ack_': {'consume_': " + kTaken + ", 'product_': {'log_': [{'goods_': [{'tp_': 3, 'val_': 10}, {'tp_': 3, 'val_': 5}]}],"
			"'pack_': [{'units_': {'infos_': [{'uid_': 3, 'tid_': 7}, {'uid_': 4, 'tid_': 7}]}}]}}}",
			THEN(Paid(info) && info.UnitList.size() == 4 && info.PortalResultData.FixMileage == 10 && (info.PortalResultData.RewardList == std::vector{
				RewardData(3, eREWARDTYPE::UNIT, 7, 1, true), RewardData(4, eREWARDTYPE::UNIT, 7, 1, false), RewardData(eREWARDTYPE::GOODS, 3, 5) })) },
		{ 31010, SEND(Send_ReqPortalDefrag(7)), "{'mats_': {'tids_': [7]}}", "{'ack_': " + kMade + ", 'frags_': {'infos_': [{'tid_': 7}]}}", THEN(Traded(info) && info.UnitPieceList.Look(7)) },
		{ 31011, SEND(Send_ReqGetPityUnitList()), "", "{'infos_': [{'id_': 2}, {'id_': 2}]}", THEN(info.PortalPityList.size() == 1) },
		{ 31012, SEND(Send_ReqSetPityUnitList(2, { 7, 8 })), "{'infos_': [{'id_': 2, 'units_': [7, 8, 0, 0]}]}", "{'infos_': [{'id_': 2, 'units_': [7, 8, 0, 0]}]}",
			THEN(info.PortalPityList.Look(2)->SelectIdList.at(1) == 8) },
		{ 31018, SEND(Send_ReqPityRwdTake(6, 10, 7)), "{'item_': {'tid_': 6, 'cnt_': 10}, 'value1_': 7}", "{'consume_': {'items_': {'infos_': [{'tid_': 6}]}}, " + kProduct + "}",
			THEN(Rewarded(info) && !info.GetItemData(6)) },
		{ 31018, SEND(Send_ReqItemUse(5, 7)), "{'item_': {'tid_': 5, 'cnt_': 7}}", "{" + kConsume + ", " + kProduct + "}", THEN(Paid(info) && Granted(info) && info.RewardList.empty()) },
		{ 31017, SEND(Send_ReqItemFusion(6, 2, 3)), "{'item_': {'tid_': 6, 'cnt_': 2}, 'value1_': 3}", "{" + kConsume + ", " + kProduct + "}", Traded },
		{ 20210, SEND(Send_ReqProductForge({ .ID = 4 }, 6, 2, false)), "{'tid_': 4, 'items_': {'infos_': [{'cnt_': 2}]}}", kMade, Traded },

		// Arena and tower
		{ 31112, SEND((info.ArenaInfoData->LastDefInfoUpdate = 5, Send_ReqGetArenaUserInfo())), "{'tm_': 5}", "{'score_': 1200}", THEN(info.ArenaInfoData->Score == 1200) },
		{ 31113, SEND((info.ArenaInfoData->LastRankInfoUpdate = 5, Send_ReqGetArenaRankingList())), "{'tm_': 5}", "{'infos_': [{}]}", THEN(info.ArenaInfoData->ArenaRankingList.size() == 1) },
		{ 31114, SEND(Send_ReqArenaSeasonStart()), "", "{'rec_': {'tier_': 2}, " + kProduct + "}", THEN(Rewarded(info) && info.ArenaInfoData->Tier == 2) },
		{ 31115, SEND((info.ArenaInfoData->ArenaLogDataList.push_back({ .SlotIdx = 2 }), Send_ReqArenaDefRecDelete({ 2 }))), "{'vals_': [2]}",
			"{'dels_': {'vals_': [2]}, 'goods_': {'infos_': [{'val_': 107}]}}", THEN(Rewarded(info) && info.ArenaInfoData->ArenaLogDataList.empty()) },
		{ 31117, SEND(Send_ReqArenaEnemySearch(&info.ArenaInfoData->ArenaLogDataList.emplace_back(ArenaBattleLogInfoData{ .SlotIdx = 2, .RevengeUUID = 80 }), true)),
			"{'defRecSlot_': 2, 'tgtUUID_': 80}", "{'defRecSlot_': 2, 'enemy_': {'infos_': [{'user_': {'base_': {'uuid_': 80}}}]}, " + kConsume + "}",
			THEN(Paid(info) && info.ArenaInfoData->ArenaLogDataList.empty()) },
		{ 31117, SEND(Send_ReqArenaEnemySearch(nullptr, true)), "{'findInRanker_': true}", "{'findInRanker_': true}", THEN(info.IsFindArenaRankerOnly && info.ArenaInfoData->MatchTeamInfo) },
		{ 31118, SEND(Send_ReqArenaGameStart()), "", "{" + kConsume + "}", Paid },
		{ 31119, SEND((info.ArenaInfoData->MatchTeamInfo.emplace(), Send_ReqArenaEnd(true, 900, {}, { 0, 1 }))), "{'win_': true}", "{'win_': true, 'rec_': {'score_': 30}, " + kProduct + "}",
			THEN(Rewarded(info) && info.ArenaResultData->BeforeScore == 0 && info.ArenaReplayData->ArenaAfterScore == 30 &&
				info.ArenaReplayData->AllyUnitInfo.at(1).UnitUID == 1 && info.ArenaReplayData->listBattleActionData.size() == 3) }, // the starts of battle and round, and the turn that ends it
		{ 31108, SEND(Send_ReqTowerRankingList(10)), "{'floorGroup_': 10}", "{'ranking_': {'floorGroup_': 10, 'infos_': [{}]}}", THEN(info.TowerData->TowerRankingDic.at(10).size() == 1) },
		{ 31109, SEND(Send_ReqTowerReset()), "", "{'viewRwdCnt_': 4, " + kProduct + "}", THEN(Rewarded(info) && info.TowerData->ViewRewardCount == 4) },
		{ 31110, SEND(Send_ReqTowerStageEnd({ 1, 2 }, 10, 6)), "{'rankFloor_': 10, 'clearTurn_': 6, 'isRankReflash_': true, 'replayData_': {'bits_': [1, 2]}}",
			"{'clearTurn_': 6, 'info_': {'floor_': 10}, 'stageInfo_': {'rwd_': {'rwd_': " + kPack + "}}}",
			THEN(Rewarded(info) && info.TowerResultData.bWinLose && info.TowerResultData.ClearTurn == 6 && info.TowerData->Floor == 10) },
		{ 31110, SEND(Send_ReqTowerStageEnd({}, 11, 300)), "{'clearTurn_': 255, 'isRankReflash_': true}" },
		{ 31110, SEND((info.TowerRankLimitList.push_back(DateTime(2030, 1, 1)), Send_ReqTowerStageEnd({ 1 }, 10, 6))), "{'rankFloor_': 10, 'clearTurn_': 6}" },
		{ 31110, SEND((info.TowerData->TowerRankingDic[10].assign(info.GameConfig.TowerFloorRankCnt, { .TopFloor = 10, .ClearTurn = 5 }), Send_ReqTowerStageEnd({ 1 }, 10, 6))),
			"{'rankFloor_': 10, 'clearTurn_': 6}" },
		{ 31111, SEND(Send_ReqGetTowerReplayInfo({ .UserInfo = { .UID = 80 } }, 10)), "{'uuid_': 80, 'floorGroup_': 10}",
			"{'replayData_': {'bits_': " + List(replay.ToBytes()) + "}, " + kConsume + "}", THEN(Paid(info) && info.TowerReplayData && info.TowerResultData.StageID == 40) },

		// Artifacts
		{ 31014, SEND(Send_ReqArtifactEquip(2, 11)), "{'infos_': [{'uid_': 11, 'posVal_': 2, 'posTP_': 1}]}", "{'ret_': {'infos_': [{'uid_': 11, 'posVal_': 2}]}}",
			THEN(Unit(info).EquipArtifacts[0] == 0 && info.GetUnitData(2)->EquipArtifacts[0] == 11) },
		{ 31014, SEND(Send_ReqChangeArtifact(99, 11, 0, 5)), "{'infos_': [{'uid_': 11, 'posVal_': 99, 'posTP_': 1}]}", "{'ret_': {'infos_': [{'uid_': 11, 'posVal_': 99}]}}",
			THEN(Unit(info).EquipArtifacts[0] == 11) },
		{ 31014, SEND(Send_ReqClearArtifact(1, 11, 0, 5)), "{'infos_': [{'uid_': 11}]}", "{'ret_': {'infos_': [{'uid_': 11}]}, " + kConsume + "}", THEN(Paid(info) && Unit(info).EquipArtifacts[0] == 0) },
		{ 31015, SEND(Send_ReqArtifactLvUp(11, true)), "{'tgtUID_': 11, 'isFixGrow_': true}", "{'ret_': {'uid_': 11, 'lv_': 3}, " + kConsume + "}", THEN(Paid(info) && info.GetArtifactData(11)->Level == 3) },
		{ 31016, SEND(Send_ReqArtifactSetState(info.ArtifactList.Items())), "{'infos_': [{'uid_': 11, 'val_': 1}]}", "{'infos_': [{'uid_': 11, 'val_': 1}]}", THEN(info.GetArtifactData(11)->IsLock) },
		{ 31013, SEND(Send_ReqRemoveArtifact(11)), "{'uids_': [11]}", "{'dels_': {'uids_': [11]}, " + kProduct + "}",
			THEN(Rewarded(info) && info.ArtifactList.empty() && Unit(info).EquipArtifacts[0] == 0) },

		// Store and mail
		{ 31002, SEND((info.ServerData.RandomMarketList.Add().TableID = 50, Send_ReqGetStoreList(info.ServerData.RandomMarketList.Items()))),
			"{'rndSlots_': {'infos_': [{'uid_': 50, 'val_': 10101000000000}]}}", "{'rndSlots_': {'infos_': [{'tid_': 51}]}}", THEN(info.ServerData.RandomMarketList.size() == 2) },
		{ 31003, SEND(Send_ReqStorePurchaseCntReset({ 50 })), "{'ids_': {'tids_': [50]}}", "{" + kConsume + ", " + kSales + "}", THEN(Paid(info) && info.StoreList.Look(50)) },
		{ 31004, SEND(ReqStoreSuddenOpen(50)), "50", "{'tid_': 50}", THEN(info.UserData.SuddenPackageTID == 50) },
		{ 31005, SEND((info.UserData.SuddenPackageTID = 9, Send_ReqStorePurchase({ .ID = 50 }, 2, { 7 }))), "{'storeID_': 50, 'cnt_': 2, 'pickList_': {'tids_': [7]}}", kBought,
			THEN(Bought(info) && info.UserData.SuddenPackageTID == 9) },
		{ 31006, SEND(Send_ReqStorePurchaseInApp("gems", "r")), "{'receipt_': {'str_': 'r'}, 'inappKind_': 3, 'req_': {'storeID_': 50, 'cnt_': 1}}", kBought, Bought },
		{ 31007, SEND(Send_ReqStorePurchaseInAppDMM("gems", "r")), "{'receipt_': {'str_': 'r'}, 'inappKind_': 4, 'req_': {'storeID_': 50, 'cnt_': 1}}", kBought, Bought },
		{ 20206, SEND(Send_ReqGetMailList(20, true)), "{'befoerUID_': 21, 'cnt_': 20, 'reload_': true}", "{'mails_': {'infos_': [{'mailUID_': 22}]}}", THEN(info.MailList.size() == 2) },
		{ 20207, SEND(Send_ReqMailTakeProduct(21, 7)), "{'uid_': 21, 'val_': 7}", kMailTaken, MailTaken },
		{ 20208, SEND(Send_ReqMailTakeProductList({ 21 })), "{'mailIDs_': {'uids_': [21]}}", kMailTaken, MailTaken },
		{ 20209, SEND(Send_ReqGuerrillaMailReflash({ 3 })), "{'tids_': [3]}", "{'mailTIDs_': {'tids_': [3, 3]}}", THEN(info.UserData.GllaMails.size() == 1) },
		{ 30026, SEND(Send_ReqSvrRwdMailReflash()), "", "{'mailTIDs_': {'tids_': [3]}}", THEN(info.UserData.SvrRwdMails.size() == 1) },

		// Achievements, passes, events and the tutorial
		{ 30018, SEND(Send_ReqGetAchieveInfo({ 4 })), "{'ids_': {'tids_': [4]}}", kMissions, HasMission },
		{ 30019, SEND(Send_ReqAchieveRwdTake({ 4 })), "{'ids_': {'tids_': [4]}}", "{" + kProduct + "}", Rewarded },
		{ 30019, SEND(Send_ReqHotTimeRwdTake({ { .GroupID = 4, .SlotIdx = 2 } })), "{'hotMissionInfo_': {'infos_': [{'idx_': 4, 'val_': 2}]}}", "{" + kProduct + "}", Rewarded },
		{ 30020, SEND(Send_ReqAchieveReset(4)), "{'tids_': [4]}", kMissions, HasMission },
		{ 30021, SEND(Send_ReqPassReset({ 1 })), "{'tids_': [1]}", kMissions, HasMission },
		{ 30022, SEND(Send_ReqPassExpUp(1, 300)), "{'infos_': [{'tid_': 1, 'val_': 300}]}", "{'pass_': {'infos_': [{'tid_': 1, 'exp_': 300}]}, " + kConsume + "}", THEN(Paid(info) && info.PassList.Look(1)->Exp == 300) },
		{ 30023, SEND((info.PassList.Add().NormalRewardStep = 5, Send_ReqPassRwdTake(*info.PassList[0], 3))), "{'rwdLvB_': 5}", "{" + kProduct + "}", Rewarded },
		{ 30023, SEND((info.PassList.Add().IsPremiumOpen = true, Send_ReqPassRwdTake(*info.PassList[0], 3))), "{'rwdLvB_': 3, 'rwdLvP_': 3}" },
		{ 30024, SEND(Send_ReqSetTutorialVal(eTutorialStep::End)), "99999", "99999", THEN(info.UserData.TutorialStep == eTutorialStep::End) },
		{ 20226, SEND(Send_ReqEventReset({ 8 })), "{'tids_': [8]}", "{'event_': " + kEvent + ", 'eventAch_': " + kMissions + "}", THEN(HasEvent(info) && HasMission(info)) },
		{ 20227, SEND(Send_ReqEventRwdTake(8, 10)), "{'tid_': 8, 'cnt_': 10}", "{'ack_': " + kMade + ", 'rwd_': " + kEvent + "}", THEN(Traded(info) && HasEvent(info)) },
		{ 20228, SEND(Send_ReqEventRwdReset(8)), "8", kEvent, HasEvent },

		// School
		{ 31201, SEND(Send_ReqGetSchoolClubInfo(true)), "{'cnt_': 3, 'force_': true}", kClub, THEN(info.UserData.SchoolUID == 10 && info.SchoolData->RefreshCount == 4) },
		{ 31201, SEND((info.SchoolData->RefreshCount = 4, Send_ReqGetSchoolClubInfo(false))), "{'cnt_': 4}", kClub, THEN(info.SchoolData->SchoolUID == 9) },
		{ 31202, SEND(Send_ReqGetSchoolClubMemberInfo(false)), "", "{'upMem_': 7, 'mems_': [{}]}", THEN(info.SchoolData->MemberList.size() == 1 && info.SchoolData->RefreshMemberCount == 7) },
		{ 31203, SEND(Send_ReqSchoolAchiveInfo(false)), "", "{'upAchv_': 7}", THEN(info.SchoolData->RefreshAchieveCount == 7) },
		{ 31204, SEND(Send_ReqGetSchoolClubActOptInfo(false)), "", "{'upActOpt_': 7}", THEN(info.SchoolData->RefreshActOptCount == 7) },
		{ 31206, SEND(Send_ReqGetSchoolClubJoinTryList()), "", "{'mems_': [{}, {}]}", THEN(info.SchoolData->JoinWaitMemberList.size() == 2) },
		{ 31207, SEND(Send_ReqSchoolClubSearch(static_cast<eLANGUAGE>(2), "O")), "{'text_': {'str_': 'O'}, 'lang_': 2}", "{'clubs_': [{}], 'tryClubs_': [12]}",
			THEN(info.SearchSchoolList.size() == 1 && info.JoinReqSchoolUIDList.at(0) == 12) },
		{ 31208, SEND(Send_ReqSchoolClubNameSameChk("Owls", "OW", 1)), kNameTag },
		{ 31209, SEND(Send_ReqSchoolCreate({}, "Owls", "OW", static_cast<eLANGUAGE>(2), eJoinCondiType::Invite, 6, "i", "n")),
			"{'name_': {'str_': 'Owls'}, 'tag_': {'str_': 'OW'}, " + kClubOptions + ", " + emblem + "}", "{'sch_': " + kClub + ", " + kConsume + "}", THEN(Paid(info) && info.UserData.SchoolUID == 10) },
		{ 31210, SEND(Send_ReqSchoolJoinNow(12)), "12", "{'clubID_': 12}", THEN(info.JoinReqSchoolUIDList.size() == 1) },
		{ 31210, SEND((info.JoinReqSchoolUIDList.push_back(12), Send_ReqSchoolJoin(12))), "12", "{'clubID_': 12}", THEN(info.JoinReqSchoolUIDList.size() == 1) },
		{ 31211, SEND(Send_ReqSchoolClubJoinAccept(79)), "79", "{'uuid_': 79}", THEN(info.SchoolData->JoinWaitMemberList.empty()) },
		{ 31212, SEND((info.JoinReqSchoolUIDList.push_back(12), Send_ReqSchoolJoinCancel(12))), "{'uuid_': 77, 'val_': 12}", "{'clubID_': 12}", THEN(info.JoinReqSchoolUIDList.empty()) },
		{ 31212, SEND(Send_ReqSchoolJoinRefuse(9, 79)), "{'uuid_': 79, 'val_': 9}", "{'clubID_': 9, 'uuid_': 79}", THEN(info.SchoolData->JoinWaitMemberList.empty()) },
		{ 31213, SEND(Send_ReqSchoolClubOut(78)), "78" },
		{ 31214, SEND(Send_ReqSchoolClubNameChange("Owls", "OW", 1)), kNameTag, "{" + kConsume + "}", Paid },
		{ 31215, SEND(Send_ReqSchoolClubInfoUpdate({}, static_cast<eLANGUAGE>(2), eJoinCondiType::Invite, 6, "i", "n")), "{'id_': 9, " + kClubOptions + ", " + emblem + "}", kClub,
			THEN(info.SchoolData->SchoolName == "Owls") },
		{ 31216, SEND(Send_ReqSchoolClubMemberGradeSet(78, eSchoolMemberType::President)), "{'uuid_': 78, 'val_': 3}", "{'infos_': [{'uid_': 78, 'val_': 3}]}",
			THEN(info.SchoolData->FindMember(78)->MemberType == eSchoolMemberType::President) },
		{ 31217, SEND(Send_ReqSchoolClubAchvRwdTake({ .GID = 4, .Index = 2 })), "{'gid_': 4, 'idxs_': {'vals_': [2]}}" },
		{ 31218, SEND(Send_ReqSchoolClubMemberAchvRwdTake({ 4 })), "{'ids_': {'tids_': [4]}}", "{'memAchv_': 15, 'ack_': {" + kProduct + "}}",
			THEN(Rewarded(info) && info.SchoolData->FindMember(77)->SchoolAchvPT == 15) },
		{ 20223, SEND(Send_ReqDepartmentSlotOpen({ .ID = 102, .Type = static_cast<decltype(SchoolDepartmentSlotRow::Type)>(1) })), "{'tp_': 1, 'slot_': 2}",
			"{'slot_': {'info_': {'tp_': 1, 'slot_': 2}}, " + kConsume + "}", THEN(Paid(info) && info.DepartmentSlotList.Look(102)) },
		{ 20224, SEND((info.DepartmentSlotList.Add({ .SlotNum = 2, .UIDList = { 2, 5 } }), Send_ReqDepartmentStart({ *info.DepartmentSlotList[0] }))),
			"{'infos_': [{'slotInfo_': " + kSlot + ", 'units_': {'uids_': [1, 2]}}]}", "{'slots_': [{'info_': " + kSlot + ", 'units_': [1, 2, 0, 0], 'playID_': 6}]}",
			THEN(info.DepartmentSlotList[0]->DepartmentPlayID == 6 && info.DepartmentSlotList[1]->UIDList == std::vector<int64_t>{ 5 }) },
		{ 20225, SEND(Send_ReqDepartmentSlotEnd({ *info.DepartmentSlotList[0] })), "{'slotInfos_': [" + kSlot + "]}",
			"{'rwd_': " + kPack + ", 'units_': {'infos_': [{'tgt_': 1, 'exp_': {'lv_': 4}}, {'tgt_': 99}]}}",
			THEN(Rewarded(info) && Unit(info).Level == 4 && info.ExpList.size() == 1 && info.ExpList[0].BeforeLv == 1) },
		{ 31205, SEND(Send_ReqSchoolRaidInfo(false)), "{'cnt_': 3}", "{'rwd_': " + kPack + ", 'info_': {'club_': {'totalPT_': 500}}}", THEN(Rewarded(info) && info.SchoolData->RaidNowTotalDmg == 500) },
		{ 31219, SEND(Send_ReqRaidGameStart()), "", "{'rwd_': " + kPack + ", 'mem_': {'rwdTM_': 20250601000000000}}", THEN(Rewarded(info) && info.SchoolData->RaidRewardTime.IsSet()) },
		{ 31220, SEND(Send_ReqRaidGameEnd(12345)), "{'pt_': 123}", "{'raid_': {'totalPT_': 500}}", THEN(info.SchoolData->RaidNowTotalDmg == 500) },
		{ 31301, SEND((info.SchoolData->SchoolChatList = std::vector<SchoolChatData>{ { 5 }, { 7, eSchoolChatType::CLUB_EVENT }, { 6 } }, Send_ReqGetSchoolChatInfos())),
			"{'pos_': 6, 'evtPos_': 7}", "{'com_': {'infos_': [{'pos_': 8}]}}", THEN(info.SchoolData->SchoolChatList.size() == 4) },
		{ 31302, SEND(Send_ReqSendChatData(eSchoolChatType::EMOTICON, "hi", 4)), "{'tp_': 255, 'tpStr_': {'str_': 'hi'}, 'tpVal_': 4}", "{'infos_': [{'pos_': 8}]}", THEN(info.SchoolData->SchoolChatList.size() == 1) },
		{ 31303, SEND(Send_ReqChatClubEvtChk({ .ChatUID = 7 })), "{'evtPos_': 7}", "{" + kConsume + "}", Paid },
	};
	// clang-format on
}

// The expected way of travel, kept apart from the rows so that the exceptions stand together. It
// depends on the id alone: rows with the same id must travel alike, whatever their arguments.
static SendContext ContextOf(uint16_t id)
{
	// An id belongs in one group at most, since the first group that has it decides. The sets hold
	// int, to which the 16-bit id converts without loss.
	const std::pair<SendContext, std::set<int>> special[] = {
		{ kSecureReliable, { 30005, 30007, 30009, 30010, 30011, 30012, 30013, 30025, 31104, 31119 } },
		{ kSecureZipped, { 31006, 31007 } },
		{ kZipped, { 31209, 31215 } },
		{ kFastReliable, { 31219, 31220 } },
	};
	for (const auto& [context, ids] : special)
		if (ids.contains(id))
			return context;
	// The rule for ids without an entry. A request sent in another way therefore fails until its
	// id is added above.
	return kReliable;
}

TEST(EveryRequest, TravelsAsTheServerExpectsAndItsAnswerReachesTheState)
{
	// Accepting a member and leaving a school are not finished by their own answer but by the
	// change of members that the server reports afterwards.
	constexpr uint16_t kJoinAccept = 31211, kClubOut = 31213, kMemberChange = 31253;
	for (const Case& each : AllCases())
	{
		// Names the message and its arguments in a failure, as the id alone does not tell rows
		// with the same message apart.
		SCOPED_TRACE(MessageName(each.id) + " " + each.request);
		OnlineGame game;
		// Gives the tactics row something to find: for a score of 5000 the client must look up
		// rank 2 in this table and send it.
		game.tables->TacticsRewards.Add({ .RwdRank = 2, .RankScore = 1000 });
		game.SignIn();
		// Set before sending, so the answer is ready when the request arrives. It replaces
		// whatever the signed-in server would do with this id.
		game.server.Answer(each.id, each.answer);
		const Request request = each.send(game.info);
		if (each.id == kJoinAccept || each.id == kClubOut)
		{
			// Lets the request's own answer arrive, so the next check shows that it was received
			// and still did not end the request.
			game.Pass();
			EXPECT_FALSE(request.Outcome()) << "Its own answer must not end it.";
			// One message serves both rows: 78 is the member who leaves, and 79 the one who was
			// accepted.
			game.server.Push(kMemberChange, "{'outs_': {'uids_': [78]}, 'mems_': [{'user_': {'base_': {'uuid_': 79}}}]}");
		}

		EXPECT_TRUE(game.Finish(request));
		// Exactly one message may go out, so a request sent twice fails too. The test stops here
		// because the next line reads the first entry.
		ASSERT_EQ(game.server.received.size(), 1u);
		const ScriptedServer::Received& sent = game.server.received[0];
		// Arguments are described according to their id, so comparing them makes sense only when
		// the ids agree.
		ASSERT_EQ(sent.id, each.id);
		EXPECT_EQ(sent.context, ContextOf(each.id));
		// The expected text is encoded and described again before it is compared. Spacing, quotes
		// and omitted defaults thus make no difference, while a wrong value in any field does.
		EXPECT_EQ(sent.arguments, ScriptedServer::Describe(ScriptedServer::Encode(each.id, each.request)));
		// A row without an effect passes here. With one, the answer has already been applied,
		// because Finish came first.
		EXPECT_TRUE(!each.effect || each.effect(game.info));
		// A request that succeeds must not show the player a message, nor leave the waiting screen
		// up.
		EXPECT_EQ(game.screens.messages, Texts());
		EXPECT_FALSE(game.screens.isWaiting);
		CheckErrors();
	}
}

// Guards the table itself: a request added to the protocol fails here until it gets a row or is
// listed as an exception.
TEST(EveryRequest, IsInTheTable)
{
	// Those of signing in, and those that this client never sends
	std::set<uint16_t> covered{ 20101, 20102, 20201, 20202, 20301, 20901, 30001, 30002, 20205, 30003, 30004, 30015, 30016, 31008,
		31116 };
	// Several rows with one id count once, so this shows that a request is tested, not that each
	// function sending it is.
	for (const Case& each : AllCases())
		covered.insert(each.id);
	// Answers and other messages from the server pass at once. Only requests need a row.
	for (const MessageInfo& message : AllMessages())
		EXPECT_TRUE(!message.request || covered.contains(message.id)) << message.name;
}

TEST(EveryRequest, EndsAtOnceOfflineAndSendsNothing)
{
	// Requests that the offline side does not serve. They must end as Unserved and the others must
	// not, so the list has to be kept exact in both directions.
	const std::set<int> unserved{ 30005, 30010, 30012, 30025, 31006, 31007, 31121, 31122, 31123, 31124, 31125 };
	for (const Case& each : AllCases())
	{
		SCOPED_TRACE(MessageName(each.id));
		OnlineGame game;
		game.SignIn();
		// Switched off after signing in, so the player's data is the same as in the online test
		// and just the request itself meets the missing network.
		game.info.NetFlag = false;
		const Request request = each.send(game.info);
		// No pass has been made since sending, so the outcome must be there already. Stopping here
		// also keeps the next line from reading an outcome that does not exist.
		ASSERT_TRUE(request.Outcome());
		// Compares two truth values: for 30005 both must be true, for 31101 both false.
		EXPECT_EQ(request.Outcome()->end == eRequestEnd::Unserved, unserved.contains(each.id));
		// Gives anything left in the queue the chance to go out, as the check for sent messages
		// would otherwise come too early to notice it.
		game.Pass();
		EXPECT_EQ(game.TakeSent(), Texts());
	}
}
