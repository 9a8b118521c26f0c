/// Everything that the client knows: tables and settings, the player's account as the server last told it, and the notes of
/// the screens.
///
/// Screens reach it as GameInfo::Instance(), which is const: they show the account and ask the server. What they may write
/// down is in GameInfo::Notes(). Only answers of the server change the account, online or not, by the functions named
/// SetPkt... and with GameInfo::Mutable(). Rules and records are handed one, and tests build their own.
///
/// The fields stand here; what the functions do lies in one file for each family: Account*.cpp for what the server tells,
/// Lookups.cpp, BookScores.cpp and so on. Most records are only declared here. Include the header of those that you look
/// into, so that a new field compiles its users and not the whole game.
#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/base/Singleton.h"
#include "game/state/ArtifactData.h"
#include "game/state/DeckData.h"
#include "game/state/RecordList.h"
#include "game/state/RecordPtr.h"
#include "game/state/ScreenNotes.h"
#include "game/state/ServerData.h"
#include "game/state/UnitData.h"
#include "game/state/UserData.h"
#include "game/tables/BattleConfig.h"
#include "game/tables/DisplayInfo.h"
#include "game/tables/GameClientTable.h"
#include "game/tables/GameConfig.h"
#include "game/tables/GameTable.h"
#include "schema/AppEnums.h"
#include "schema/ItemEnums.h"
#include "schema/ProgressEnums.h"
#include "schema/SchoolEnums.h"
#include "schema/StageEnums.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class FLocalizeString;
class FSaveData;
class ArenaInfoData;
class SchoolData;
class TacticsAnalysisData;
class TowerData;
struct AccountBuffData;
struct AchieveGroupData;
struct AchieveGroupInfo;
struct AchieveStepData;
struct AttributeLevelData;
struct BookData;
struct DepartmentData;
struct DepartmentSlotData;
struct DispositionLevelData;
struct EventData;
struct GuerrillaLoginData;
struct ItemData;
struct MailData;
struct MonthlyFeeData;
struct PassData;
struct PortalPityData;
struct RelationData;
struct StageClearData;
struct StoreData;
struct UnitMaxLvData;
struct UnitPieceData;
struct PktMsgAccountMod;
struct PktMsgAchieve;
struct PktMsgAchieve_Pass;
struct PktMsgArtifact;
struct PktMsgBook;
struct PktMsgConsume;
struct PktMsgDelCnt;
struct PktMsgDepartment;
struct PktMsgDetailUser;
struct PktMsgEffect;
struct PktMsgEffect_ActOpt;
struct PktMsgEffect_AttrStat;
struct PktMsgEffect_DispoStat;
struct PktMsgEventRwd;
struct PktMsgFrag;
struct PktMsgGoods;
struct PktMsgGoodsAll;
struct PktMsgItem;
struct PktMsgMail;
struct PktMsgMonthlyFee;
struct PktMsgProductComGrowReq;
struct PktMsgProductPack;
struct PktMsgProductPack_LogPack;
struct PktMsgStageClear;
struct PktMsgStoreSale;
struct PktMsgTIDVals;
struct PktMsgTicket;
struct PktMsgUnit;
struct PktMsgUnitDeck;
struct PktMsgUnitGrowAck;
struct PktMsgUnitMaxLvFlag;
struct PktMsgUnitRelate;
struct PktMsgUserProdPack;

/// What the client state needs from outside. All of it must outlive the state.
struct GameServices
{
	const ::Clock& Clock;
	::Random& Random;
	FSaveData& Settings;
	const FLocalizeString& Texts;
};

/// Where LoadTable finds the tables and settings by name, such as "table/game.asset".
class ContentFiles
{
public:
	virtual ~ContentFiles() = default;
	/// Nothing when there is no such file. The bytes must stay in place for the rest of the run.
	virtual std::span<const std::byte> Open(std::string_view name) = 0;
};

class GameInfo : public Singleton<GameInfo>, public ScreenNotes
{
public:
	/// With the services of the running application.
	GameInfo();
	explicit GameInfo(const GameServices& services);
	~GameInfo();

	static const GameInfo& Instance() { return Mutable(); }
	/// The way in for what changes the account: answers of the server, login and logout, the offline server.
	static GameInfo& Mutable() { return Singleton::Instance(); }
	static ScreenNotes& Notes() { return Mutable(); }

	const ::Clock& Clock;
	::Random& Random; // chance in rules that draw, also where they only read the state
	FSaveData& Settings;
	const FLocalizeString& Texts;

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
	RecordPtr<::ArenaInfoData> ArenaInfoData;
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
	RecordPtr<::SchoolData> SchoolData;
	RecordList<DepartmentData> DepartmentList;
	RecordList<DepartmentSlotData> DepartmentSlotList;
	std::vector<::SchoolData> SearchSchoolList;
	std::vector<int64_t> JoinReqSchoolUIDList; // schools that the player asked to join
	RecordPtr<::TacticsAnalysisData> TacticsAnalysisData;
	RecordPtr<::TowerData> TowerData;
	RecordList<GuerrillaLoginData> GuerrillaLoginList; // the highest group first
	RecordList<PortalPityData> PortalPityList;
	RecordList<EventData> EventList;

	// What the player has not looked at yet ----------------------------------------------------------------------------

	/// All eight, at every login, online or not.
	void LoadNewMarks();
	void SaveNewMarks() const;
	bool IsLoggedIn() const { return _isLoggedIn; }

	int BookReleaseNum = 1;           // pages of the book that are out
	bool IsRefreshSchoolData = false; // something was missed: ask for all of it
	int MailMaxCount = 0;
	int HaveUnitMaxSlot = 0; // how far the storage can grow
	int HaveArtifactMaxSlot = 0;

	/// Another angle than last time for the picture that covers a change of scenes.
	float GetTransitionRot() const;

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
	void SetPktLogPack(const PktMsgProductPack_LogPack& log, bool bReward);
	void SetPktItemList(const PktMsgItem& items, bool bUpdate);
	void SetPktPieceList(const PktMsgFrag& pieces, bool bUpdate);
	void SetPktArtifactList(const PktMsgArtifact& artifacts, bool bUpdate, bool bReward);
	void SetPktUnitList(const PktMsgUnit& units, bool bUpdate, bool bReward);
	/// After cores or units changed: who wears what, and which sets are complete.
	void UpdateEquipArtifacts();
	void SetPktMsgEffect(const PktMsgEffect& effects, bool bUpdate, bool bReward);
	void SetPktActOpt(const PktMsgEffect_ActOpt& option);
	void SetPktAttrStat(const PktMsgEffect_AttrStat& stats);
	void SetPktDispoStat(const PktMsgEffect_DispoStat& stats);
	void SetPktBookList(const PktMsgBook& books);
	void SetPktRelationList(const PktMsgUnitRelate& relations);
	void SetPktMsgUnitMaxLvFlag(const PktMsgUnitMaxLvFlag& flags);
	void SetPktStoreList(const PktMsgStoreSale& sales, bool bUpdate);
	void SetPktMsgMonthlyFee(const PktMsgMonthlyFee& fees, bool bUpdate);
	void SetAchieveData(const PktMsgAchieve& missions, bool bUpdate);
	void SetPktPass(const PktMsgAchieve_Pass& passes, bool bUpdate);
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

	std::shared_ptr<const MailData> GetMailData(uint64_t uid) const;
	std::shared_ptr<const ItemData> GetItemData(int tableId) const;
	UnitRef GetUnitData(int64_t uid) const;
	DeckRef GetDeckData(int64_t deckId) const;
	ArtifactRef GetArtifactData(int64_t uid) const;
	std::shared_ptr<const AchieveGroupInfo> GetAchieveGroupInfo(eAchieveType mainType, eAchieveSubType subType) const;
	std::shared_ptr<const AchieveGroupInfo> GetAchieveGroupInfo(int groupId) const;
	/// What the mission screen lists: open, of the player's level, and first those whose reward waits.
	std::vector<AchieveGroupData> GetAchieveGroupDataList(const AchieveGroupInfo* group) const;
	/// A group that the player has not begun stands at its first step.
	AchieveStepData GetAchieveStepData(int groupId) const;
	AchieveStepData GetAchieveStepData(eAchieveType mainType, eAchieveSubType subType) const;
	/// The same, kept in AchieveStepList to be changed.
	AchieveStepData& AddAchieveStepData(int groupId);
	int GetAttrLevel(eUnitAttributeType type, eAttributeOptSlot slot) const;
	int GetDispLevel(eUnitDispositionType type, eDispositionOptSlot slot) const;
	std::vector<std::shared_ptr<const AccountBuffData>> GetEnableAccountBuff() const;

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

	void SavePortalSummonLog(int portalId, std::vector<std::string> rewards);
	std::string GetWebURL(eWebURLType type) const;

private:
	void MarkNewBookEntry(const BookData& entry, bool bReward);

	mutable int _transitionIdx = 0;
	bool _isLoggedIn = false; // from LoadNewMarks to Release
};
