/*
 * Sets up the client state, derives the multipliers for unit statistics, and carries the account
 * on this device from login to the title. LoadNewMarks raises _isLoggedIn, SaveAccount writes only
 * while it is set, and ClearAccount and RemoveAccountData lower it, so records that were emptied
 * never overwrite saved ones by way of SaveAccount. The table kNewMarks drives loading, saving and
 * clearing of the marks, so a new list needs one entry there.
 */
#include "game/state/GameInfo.h"

#include "engine/core/Text.h"
#include "game/base/Application.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/state/AchieveData.h"
#include "game/state/ArenaData.h"
#include "game/state/BookData.h"
#include "game/state/Connection.h"
#include "game/state/DepartmentData.h"
#include "game/state/ItemData.h"
#include "game/state/MailData.h"
#include "game/state/PortalData.h"
#include "game/state/ProgressData.h"
#include "game/state/ReplayData.h"
#include "game/state/SchoolData.h"
#include "game/state/ShopData.h"
#include "game/state/TowerData.h"

/// Each list with the setting that keeps it.
static constexpr std::pair<eSAVETYPE, std::vector<int64_t> GameInfo::*> kNewMarks[] = {
	{ eSAVETYPE::UNIT_NEW_FLAG, &GameInfo::NewUnitList },
	{ eSAVETYPE::CORE_NEW_FLAG, &GameInfo::NewCoreList },
	{ eSAVETYPE::ITEM_NEW_FLAG, &GameInfo::NewItemList },
	{ eSAVETYPE::BOOK_UNIT_NEW_FLAG, &GameInfo::NewBookUnitList },
	{ eSAVETYPE::BOOK_WEAPON_NEW_FLAG, &GameInfo::NewBookWeaponList },
	{ eSAVETYPE::BOOK_USERMARK_NEW_FLAG, &GameInfo::NewBookUserMarkList },
	{ eSAVETYPE::BOOK_USERMARK_CHAR_NEW_FLAG, &GameInfo::NewBookUserMarkCharList },
	{ eSAVETYPE::FCM_Analystic_Flag, &GameInfo::FCMAnalysticIndexList },
};

/// What the game itself runs with; tests hand in their own.
static GameServices ServicesOfTheApplication()
{
	// GameInfo holds references to these services, so both objects are static and last until the
	// program ends.
	static const Clock clock;
	static Random random = Random::FromDevice();
	return { clock, random, FSaveData::Instance(), FLocalizeString::Instance() };
}

GameInfo::GameInfo() : GameInfo(ServicesOfTheApplication()) {}

GameInfo::GameInfo(const GameServices& services)
	: Clock(services.Clock), Random(services.Random), Settings(services.Settings), Texts(services.Texts),
	  GameTable(std::make_shared<::GameTable>()), GameClientTable(std::make_shared<::GameClientTable>())
{
	// The members are built by now, so this works on the default GameConfig; it has to run again
	// once other settings are loaded.
	BuildStatusRates();
}

GameInfo::~GameInfo() = default;

void GameInfo::BuildStatusRates()
{
	const std::vector<float>& rates = GameConfig.StatusRateByLevel;
	// The copies only give the three lists their size, one entry for each grade; the loop
	// overwrites every value.
	StatusRateMin = StatusRateMax = StatusRateGap = rates;
	// From the highest grade down: where one grade ends, the next begins a little higher.
	float most = GameConfig.StatusStartMaxValue;
	for (size_t grade = rates.size(); grade-- > 0;)
	{
		const float least = most / rates[grade];
		// The entry at index 0 has 10 levels and the one at index 5 has 60. The gap is divided by
		// one less, because 10 levels are 9 steps apart: level 1 has the minimum and level 10
		// reaches the maximum.
		const int levels = 10 * (static_cast<int>(grade) + 1);
		StatusRateMax[grade] = most;
		StatusRateMin[grade] = least;
		StatusRateGap[grade] = (most - least) / static_cast<float>(levels - 1);
		// As an example, a maximum of 2 with a rate of 2 gives a minimum of 1; with a
		// StatusRateByGrade of 1.25 the grade below then ends at 0.8.
		most = least / GameConfig.StatusRateByGrade;
	}
}

// Draws until the index differs from the last one. The index starts at 0, so the first call never
// returns the angle 0.
float GameInfo::GetTransitionRot() const
{
	static constexpr std::array<float, 6> kAngles{ 0, 15, 20, 45, 60, 80 };
	const int last = _transitionIdx;
	while (_transitionIdx == last)
		_transitionIdx = Random.IntInclusive(0, static_cast<int>(kAngles.size()) - 1);
	return kAngles[static_cast<size_t>(_transitionIdx)];
}

// The account on this device ------------------------------------------------------------------------------------------

void GameInfo::DoInitGame(bool netflag)
{
	// Must be set before Start, which chooses between network and inner server by it.
	NetFlag = netflag;
	Connection::Instance().Start();
}

void ScreenNotes::MoveToLobby(eMoveToUI screen)
{
	// Noted before the change of scene, so that the lobby can find it when it comes up.
	LobbyOpenUI = screen;
	Application::Instance().LoadScene(eSceneType::Lobby);
}

void GameInfo::MoveToTitle()
{
	// Saving comes first, because Release empties the records and ends the login, after which
	// SaveAccount does nothing.
	SaveAccount();
	Release();
	if (NetFlag)
		Connection::Instance().LogOut();
	Application::Instance().LoadScene(eSceneType::Title);
}

void GameInfo::MoveToTitleRemoveAccount()
{
	RemoveAccountData(true);
	MoveToTitle();
}

// Tells only that an account id is stored on this device, not that somebody is logged in.
bool GameInfo::HasAccount() const { return Settings.HasKey(eSAVETYPE::User_AccountUUID); }

// Removes what is stored for the login but leaves the records in memory; MoveToTitleRemoveAccount
// has them emptied by the Release inside MoveToTitle.
void GameInfo::RemoveAccountData(bool removeTerms)
{
	static constexpr eSAVETYPE kAccount[] = { eSAVETYPE::User_AccountUUID, eSAVETYPE::User_AccountType,
		eSAVETYPE::User_AccountLinkID, eSAVETYPE::User_AccountPW, eSAVETYPE::User_AccountAutoLogin };
	Settings.DeleteKey(kAccount);
	if (removeTerms)
		Settings.DeleteKey(eSAVETYPE::TERMSOFUSE);
	Settings.ChangeAccount();
	// News and the way on were the old account's.
	ContentsOpenList.clear();
	IsDropClup = false;
	ResetLobbyOpenUI();
	_isLoggedIn = false; // or MoveToTitle would save it again
}

void GameInfo::SaveAccount() const
{
	// At the title all records are empty, and saving them would wipe out the account that logs in next.
	if (!_isLoggedIn)
		return;
	SaveNewMarks();
	if (!NetFlag)
		Connection::Instance().SaveLocalData();
}

void GameInfo::Release()
{
	// Requests go first, so that nothing still waits for an answer when the account is emptied.
	Connection::Instance().DropRequests();
	ClearAccount();
}

// A new record of the account needs a line here, or the next account starts with the old one's
// data.
void GameInfo::ClearAccount()
{
	ServerData = {};
	UserData = {};
	DeckDataList.clear();
	AttributeLevelList.clear();
	DispositionLevelList.clear();
	AccountBuffList.clear();
	MailList.clear();
	StageClearList.clear();
	*ArenaInfoData = {};
	BookDataList.clear();
	RelationList.clear();
	UnitMaxLvList.clear();
	StoreList.clear();
	MonthlyFeeList.clear();
	UnitPieceList.clear();
	UnitList.clear();
	ArtifactList.clear();
	ItemList.clear();
	AchieveStepList.clear();
	AchieveGroupInfoList.clear();
	PassList.clear();
	DepartmentList.clear();
	DepartmentSlotList.clear();
	RewardList.clear();
	RefundReductionList.clear();
	CheatingReductionList.clear();
	GuerrilaLimitList.clear();
	TowerRankLimitList.clear();
	BattleResultData = {};
	*ArenaResultData = {};
	PortalResultData = {};
	TowerResultData = {};
	ArenaReplayData.reset();
	TowerReplayData.reset();
	*SchoolData = {};
	SearchSchoolList.clear();
	JoinReqSchoolUIDList.clear();
	*TacticsAnalysisData = {};
	*TowerData = {};
	GuerrillaLoginList.clear();
	PortalPityList.clear();
	EventList.clear();
	// The exempt list stays in memory until the next LoadNewMarks replaces it.
	for (const auto& [setting, list] : kNewMarks)
		if (setting != eSAVETYPE::FCM_Analystic_Flag)
			(this->*list).clear();
	_isLoggedIn = false;
	// The rest of the battle's choice is kept.
	BattleOrder.SelectMultipleIndex = 1;
	AutoBattleData.Reset(); // or the next account would be in the middle of a run
	SchoolInfoUpdateTime = {};
}

// What was not looked at yet ------------------------------------------------------------------------------------------

void GameInfo::SaveNewMarks() const
{
	// Does not look at the login itself, as SaveAccount does; called after ClearAccount, it would
	// store empty lists.
	for (const auto& [setting, list] : kNewMarks)
		Settings.SetValueWithLongList(setting, this->*list);
}

void GameInfo::LoadNewMarks()
{
	_isLoggedIn = true;
	for (const auto& [setting, list] : kNewMarks)
	{
		// Each list has its own try, so a damaged setting costs only that list its marks. The next
		// SaveNewMarks then writes over the damaged text.
		try
		{
			this->*list = Settings.GetValueToLongList(setting);
		}
		catch (const NumberError&)
		{
			(this->*list).clear();
		}
	}
}
