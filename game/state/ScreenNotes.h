/// What screens may write down: the results that they take, the marks that they clear, and what one leaves for the next.
///
/// Part of GameInfo, where everybody reads it. Screens write it as `GameInfo::Notes().LobbyOpenUI = eMoveToUI::Arena`.
#pragma once

#include "engine/core/DateTime.h"
#include "game/state/AutoBattleData.h"
#include "game/state/BattleOrder.h"
#include "game/state/RecordPtr.h"
#include "game/state/ResultData.h"
#include "game/state/RewardData.h"
#include "game/state/SelectionData.h"
#include "schema/AppEnums.h"
#include "schema/ScreenEnums.h"

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

class ReplayData;
struct ArenaResultData;
struct ContentOpenCondRow;
struct StageRow;

struct ScreenNotes
{
	// Results that wait for a screen -----------------------------------------------------------------------------------

	std::vector<RewardData> RewardList; // for the next popup, which empties it
	std::vector<ExpData> ExpList;
	::BattleResultData BattleResultData;
	RecordPtr<::ArenaResultData> ArenaResultData;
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
	bool IsServerTableChange = false;
	bool IsMailForceRefresh = false;
	bool IsDropClup = false;       // the player was removed from the school and has not been told
	DateTime SchoolInfoUpdateTime; // until then the server is not asked for schools again
	bool IsFindArenaRankerOnly = false;
	::BattleOrder BattleOrder;
	std::vector<int> SkillPreviewTIDList;
	int LastCampaignStageTableID = 0;
	int LastDungeonStageTableID = 0;
	int LastDispositionStageTableID = 0;
	std::map<int, std::vector<int>> LastChallengeMissionDic; // by stage
	::AutoBattleData AutoBattleData;
	std::vector<const ContentOpenCondRow*> ContentsOpenList; // to be announced

	/// Which screen the lobby opens after such a battle, whose stage is given.
	void SetLobbyOpenUI(eBattleType battleType, const StageRow* stage);
	void SetLobbyOpenUI(eMoveToUI screen) { LobbyOpenUI = screen; }
	void ResetLobbyOpenUI() { LobbyOpenUI = eMoveToUI::NONE; }
	/// Changes to the lobby, which then opens this screen.
	void MoveToLobby(eMoveToUI screen = eMoveToUI::NONE);
};
