/// Everything that the client knows: tables and settings, the player's account as the server last told it, results that
/// wait for a screen, and what one screen leaves for the next.
///
/// Screens reach it as GameInfo::Instance(). Rules and records are handed one, and tests build their own. Answers of the
/// server are copied in by the functions named SetPkt...; nobody else changes the account.
///
/// The fields stand here; what the functions do lies in one file for each family: Account*.cpp for what the server tells,
/// Lookups.cpp, BookScores.cpp and so on.
#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/base/Singleton.h"
#include "game/protocol/AccountRecords.h"
#include "game/protocol/RewardRecords.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/state/ArtifactData.h"
#include "game/state/AutoBattleData.h"
#include "game/state/BattleOrder.h"
#include "game/state/BookData.h"
#include "game/state/DeckData.h"
#include "game/state/DepartmentData.h"
#include "game/state/PortalData.h"
#include "game/state/ProgressData.h"
#include "game/state/RecordList.h"
#include "game/state/ReplayData.h"
#include "game/state/ResultData.h"
#include "game/state/RewardData.h"
#include "game/state/SchoolData.h"
#include "game/state/SelectionData.h"
#include "game/state/ServerData.h"
#include "game/state/ShopData.h"
#include "game/state/UnitData.h"
#include "game/state/UserData.h"
#include "game/tables/BattleConfig.h"
#include "game/tables/DisplayInfo.h"
#include "game/tables/GameClientTable.h"
#include "game/tables/GameConfig.h"
#include "game/tables/GameTable.h"
#include "schema/AppEnums.h"
#include "schema/ScreenEnums.h"
#include "schema/StageEnums.h"

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class FLocalizeString;
class FSaveData;
class RulePorts;

/// What the client state needs from outside. All of it must outlive the state.
struct GameServices
{
	const ::Clock& Clock;
	::Random& Random;
	FSaveData& Settings;
	const FLocalizeString& Texts;
	RulePorts& Ports; // the screens, for rules that open one
};

/// Where LoadTable finds the tables and settings by name, such as "table/game.asset".
class ContentFiles
{
public:
	virtual ~ContentFiles() = default;
	/// Nothing when there is no such file. The bytes must stay in place for the rest of the run.
	virtual std::span<const std::byte> Open(std::string_view name) = 0;
};

class GameInfo : public Singleton<GameInfo>
{
public:
	/// With the services of the running application.
	GameInfo();
	explicit GameInfo(const GameServices& services);
	~GameInfo();

	const ::Clock& Clock;
	::Random& Random; // chance in rules that draw, also where they only read the state
	FSaveData& Settings;
	const FLocalizeString& Texts;
	RulePorts& Ports;

	// Tables and settings. Empty tables until they are loaded, never none. ---------------------------------------------

	::GameConfig GameConfig;
	::BattleConfig BattleConfig;
	std::shared_ptr<const ::GameTable> GameTable;
	std::shared_ptr<const ::GameClientTable> GameClientTable;
	// How figures stand on the stage inside the screens, by screen
	::LobbyUnitInfo TacticsAnalysisUnitInfo;
	::LobbyUnitInfo EquipmentUnitInfo;
	::LobbyUnitInfo LobbyUnitInfo;
	::LobbyUnitInfo WeaponUnitInfo;
	::LobbyUnitInfo BookUnitInfo;
	::LobbyUnitInfo BookDetailUnitInfo;
	::LobbyUnitInfo TowerUnitInfo;
	::GachaUnitInfo GachaUnitInfo;
	::WeaponPrefabInfo WeaponPrefabInfo;
	::UnitSkillColorInfo UnitSkillColorInfo;
	::LobbyUnitTouchInfo LobbyUnitTouchInfo;
	::TowerTouchInfo TowerTouchInfo;
	std::vector<std::string> CommandCheckList; // words that nobody may write
	// By grade, counted from 0: what the statistics of the row are multiplied with
	std::vector<float> StatusRateMin; // at level 1
	std::vector<float> StatusRateMax; // at the highest level of the grade
	std::vector<float> StatusRateGap; // more for each level

	/// False when a file is missing; those that were found are in use then. Throws for a damaged one.
	bool LoadTable(ContentFiles& files);
	/// After the settings changed.
	void BuildStatusRates();

	// The account ------------------------------------------------------------------------------------------------------

	::ServerData ServerData;
	::UserData UserData;
	RecordList<DeckData> DeckDataList;
	RecordList<AttributeLevelData> AttributeLevelList;
	RecordList<DispositionLevelData> DispositionLevelList;
	RecordList<AccountBuffData> AccountBuffList;
	RecordList<MailData> MailList;
	RecordList<StageClearData> StageClearList;
	::ArenaInfoData ArenaInfoData;
	RecordList<BookData> BookDataList;       // all that exists, each with its flag
	RecordList<RelationData> RelationList;   // likewise
	RecordList<UnitMaxLvData> UnitMaxLvList; // likewise
	RecordList<AchieveStepData> AchieveStepList;
	RecordList<AchieveGroupInfo> AchieveGroupInfoList;
	RecordList<PassData> PassList;
	RecordList<StoreData> StoreList;
	RecordList<MonthlyFeeData> MonthlyFeeList;
	RecordList<UnitPieceData> UnitPieceList;
	RecordList<UnitData> UnitList;
	RecordList<ArtifactData> ArtifactList;
	RecordList<ItemData> ItemList;
	::SchoolData SchoolData;
	RecordList<DepartmentData> DepartmentList;
	RecordList<DepartmentSlotData> DepartmentSlotList;
	std::vector<::SchoolData> SearchSchoolList;
	std::vector<int64_t> JoinReqSchoolUIDList; // schools that the player asked to join
	::TacticsAnalysisData TacticsAnalysisData;
	::TowerData TowerData;
	RecordList<GuerrillaLoginData> GuerrillaLoginList; // the highest group first
	RecordList<PortalPityData> PortalPityList;
	RecordList<EventData> EventList;

	// Results that wait for a screen -----------------------------------------------------------------------------------

	std::vector<RewardData> RewardList; // for the next popup, which empties it
	std::vector<ExpData> ExpList;
	::BattleResultData BattleResultData;
	::ArenaResultData ArenaResultData;
	::PortalResultData PortalResultData;
	::TowerResultData TowerResultData;
	std::shared_ptr<ReplayData> ArenaReplayData;
	std::shared_ptr<ReplayData> TowerReplayData;
	std::vector<RewardData> RefundReductionList;   // taken back for a refund
	std::vector<RewardData> CheatingReductionList; // taken back as a penalty
	std::vector<DateTime> GuerrilaLimitList;       // until when campaign mails are withheld
	std::vector<DateTime> TowerRankLimitList;      // until when the player is kept out of the tower's ranking

	// What the player has not looked at yet ----------------------------------------------------------------------------

	std::vector<int64_t> NewUnitList; // uids
	std::vector<int64_t> NewCoreList; // uids
	std::vector<int64_t> NewItemList; // rows, as all below
	std::vector<int64_t> NewBookUnitList;
	std::vector<int64_t> NewBookWeaponList;
	std::vector<int64_t> NewBookUserMarkList;
	std::vector<int64_t> NewBookUserMarkCharList;
	std::vector<int64_t> FCMAnalysticIndexList; // events that are reported only once, and were

	/// All eight, at every login, online or not.
	void LoadNewMarks();
	void SaveNewMarks() const;
	bool IsLoggedIn() const { return _isLoggedIn; }

	// What one screen leaves for the next ------------------------------------------------------------------------------

	FilterData InvenUnitFilter;
	FilterData InvenCoreFilter;
	FilterData BattleUnitFilter;
	FilterData AutoBattleUnitFilter;
	FilterData UnitUpgradeMaterialFilter;
	FilterData BookUnitFilter;
	FilterData BookWeaponFilter;
	FilterData WeaponCreateFilter;
	bool IsAutoSelectMaterialItem = false;
	::BulkSettingData BulkSettingData;
	eMoveToUI LobbyOpenUI = eMoveToUI::NONE; // what the lobby opens next
	int LobbyOpenStageTableID = 0;           // where its list of stages stands
	bool IsChangeTable = false;
	int ShowFocusBannerID = 0; // 0: no banners; -1: no certain one
	int BookReleaseNum = 1;    // pages of the book that are out
	bool IsMailForceRefresh = false;
	bool IsDropClup = false; // the player was removed from the school and has not been told
	DateTime SchoolInfoUpdateTime;
	bool IsRefreshSchoolData = false; // something was missed: ask for all of it
	int MailMaxCount = 0;
	bool IsServerTableChange = false;
	int HaveUnitMaxSlot = 0; // how far the storage can grow
	int HaveArtifactMaxSlot = 0;
	bool IsFindArenaRankerOnly = false;
	::BattleOrder BattleOrder;
	std::vector<int> SkillPreviewTIDList;
	int LastCampaignStageTableID = 0;
	int LastDungeonStageTableID = 0;
	int LastDispositionStageTableID = 0;
	std::map<int, std::vector<int>> LastChallengeMissionDic; // by stage
	::AutoBattleData AutoBattleData;
	std::vector<const ContentOpenCondRow*> ContentsOpenList; // to be announced

	/// Another angle than last time for the picture that covers a change of scenes.
	float GetTransitionRot();

	// Connection and account on this device ----------------------------------------------------------------------------

	bool IsConnect = false;
	bool NetFlag = false;   // false: the server inside the program answers
	bool IsNewUser = false; // the account was made just now: nothing is marked as new
	/// Online, or alone with the server inside the program.
	void DoInitGame(bool netflag);
	bool HasAccount() const;
	void RemoveAccountData(bool removeTerms);
	/// What no server keeps: the new marks and, offline, everything. Does nothing while nobody is logged in.
	void SaveAccount() const;
	/// Drops the account. Tables, filters and the choice of a battle stay.
	void Release();
	/// The same without dropping the requests under way.
	void ClearAccount();
	/// Changes to the lobby, which then opens this screen.
	void MoveToLobby(eMoveToUI screen = eMoveToUI::NONE);
	/// Drops the account and the connection, and changes to the title.
	void MoveToTitle();
	void MoveToTitleRemoveAccount();

	// What the server tells --------------------------------------------------------------------------------------------
	//
	// Without `bUpdate` a list is built anew; with it, entries are changed or added and none is removed. `bReward` also
	// puts what was given into RewardList.

	/// The whole account, after the login.
	void SetPktMsgDetailUser(const PktMsgDetailUser& account);
	void InitBookList();
	void InitRelationList();
	void InitUnitMaxLvList();
	void RefreshRelations();
	/// What an answer gives or changes.
	void SetPktMsgProductPack(const PktMsgProductPack& pack, bool bReward);
	void SetPktProdPack(const PktMsgUserProdPack& pack, bool bUpdate, bool bReward);
	void SetPktLogPack(const PktMsgProductPack::LogPack& log, bool bReward);
	void SetPktItemList(const PktMsgItem& items, bool bUpdate);
	void SetPktPieceList(const PktMsgFrag& pieces, bool bUpdate);
	void SetPktArtifactList(const PktMsgArtifact& artifacts, bool bUpdate, bool bReward);
	void SetPktUnitList(const PktMsgUnit& units, bool bUpdate, bool bReward);
	/// After cores or units changed: who wears what, and which sets are complete.
	void UpdateEquipArtifacts();
	void SetPktMsgEffect(const PktMsgEffect& effects, bool bUpdate, bool bReward);
	void SetPktActOpt(const PktMsgEffect::ActOpt& option);
	void SetPktAttrStat(const PktMsgEffect::AttrStat& stats);
	void SetPktDispoStat(const PktMsgEffect::DispoStat& stats);
	void SetPktBookList(const PktMsgBook& books);
	void SetPktRelationList(const PktMsgUnitRelate& relations);
	void SetPktMsgUnitMaxLvFlag(const PktMsgUnitMaxLvFlag& flags);
	void SetPktStoreList(const PktMsgStoreSale& sales, bool bUpdate);
	void SetPktMsgMonthlyFee(const PktMsgMonthlyFee& fees, bool bUpdate);
	void SetAchieveData(const PktMsgAchieve& missions, bool bUpdate);
	void SetPktPass(const PktMsgAchieve::Pass& passes, bool bUpdate);
	void SetPktMailList(const PktMsgMail& mails, bool bUpdate);
	void SetPktMsgStageClear(const PktMsgStageClear& stages, bool bUpdate);
	void SetPktMsgUnitDeck(const PktMsgUnitDeck& decks, bool isUpdate);
	void SetAccountModData(const PktMsgAccountMod& changes, bool isUpdate);
	/// The account's own record also names campaigns in which nothing was received yet; those are skipped.
	void SetPktGuerrillaLogin(const PktMsgTIDVals& logins, bool isUserPkt);
	void SetPktMsgEventRwd(const PktMsgEventRwd& events, bool isUpdate);
	void SetPktMsgTickets(const PktMsgTicket& tickets) { UserData.SetPktMsgTickets(tickets); }
	void SetPktMsgGoodsAll(const PktMsgGoodsAll& goods) { UserData.SetPktMsgGoodsAll(goods); }
	void SetPktMsgGoods(const PktMsgGoods& goods) { UserData.SetPktMsgGoods(goods); }
	void SetDepartmentData(const PktMsgDepartment& departments, bool bUpdate);
	/// Materials that were used up.
	void ApplyPktMsgMaterItem(const PktMsgDelCnt& materials);
	void ApplyPktMsgMaterItemGoods(const PktMsgConsume& consumed);
	void SetPktUnitGrow(const PktMsgUnitGrowAck& answer);
	static PktMsgProductComGrowReq GetPktMsgProductComGrowReq(uint64_t targetUID, std::span<const MaterialSlotData> materials);
	static int GetDepartmentSlotID(eDepartmentType type, int serverSlot) { return serverSlot + static_cast<int>(type) * 100; }
	static int GetServerDepartmentSlotID(eDepartmentType type, int tableSlot) { return tableSlot - static_cast<int>(type) * 100; }

	// Look-ups. None, 0 or an empty list when there is nothing. --------------------------------------------------------

	std::shared_ptr<MailData> GetMailData(uint64_t uid) const;
	ItemRef GetItemData(int tableId) const;
	UnitRef GetUnitData(int64_t uid) const;
	DeckRef GetDeckData(int64_t deckId) const;
	ArtifactRef GetArtifactData(int64_t uid) const;
	AchieveGroupRef GetAchieveGroupInfo(eAchieveType mainType, eAchieveSubType subType) const;
	AchieveGroupRef GetAchieveGroupInfo(int groupId) const;
	/// What the mission screen lists: open, of the player's level, and first those whose reward waits.
	std::vector<AchieveGroupData> GetAchieveGroupDataList(const AchieveGroupInfo* group) const;
	/// A group that the player has not begun stands at its first step.
	AchieveStepData GetAchieveStepData(int groupId) const;
	AchieveStepData GetAchieveStepData(eAchieveType mainType, eAchieveSubType subType) const;
	/// The same, kept in AchieveStepList to be changed.
	AchieveStepData& AddAchieveStepData(int groupId);
	int GetAttrLevel(eUnitAttributeType type, eAttributeOptSlot slot) const;
	int GetDispLevel(eUnitDispositionType type, eDispositionOptSlot slot) const;
	std::vector<std::shared_ptr<AccountBuffData>> GetEnableAccountBuff() const;

	// The collection book; only pages that are out count
	bool CheckBook(eREWARDTYPE type, int tableId) const;
	bool IsEnableBookIndex(int page) const { return page >= 1 && page <= BookReleaseNum; }
	void RefreshBookReleaseTimeNum();
	int GetBookCount(eREWARDTYPE type) const;
	int GetBookMaxCount(eREWARDTYPE type) const;
	int GetRelationCount() const;
	int GetRelationMaxCount() const;
	float GetBookScore() const;
	float GetBookMaxScore() const;
	int GetBookLevel() const;
	int GetBookProgressIndex() const; // 0 to 10
	std::vector<UnitWeaponOptData> GetTotalWeaponOptionValue(int unitTableId) const;
	/// Of the units of a class: rewards taken, and all there are.
	std::pair<int, int> GetUnitMaxLvCount(int classType) const;

	/// Which screen the lobby opens after such a battle, whose stage is given.
	void SetLobbyOpenUI(eBattleType battleType, const StageRow* stage);
	void SetLobbyOpenUI(eMoveToUI screen) { LobbyOpenUI = screen; }
	void ResetLobbyOpenUI() { LobbyOpenUI = eMoveToUI::NONE; }
	void SavePortalSummonLog(int portalId, std::vector<std::string> rewards);
	std::string GetWebURL(eWebURLType type) const;

private:
	void MarkNewBookEntry(const BookData& entry, bool bReward);

	int _transitionIdx = 0;
	bool _isLoggedIn = false; // from LoadNewMarks to Release
};
